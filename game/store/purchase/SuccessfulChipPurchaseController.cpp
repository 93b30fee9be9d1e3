/*
 * Shows the celebration of bought chips and reports its view and its collection. The amounts come
 * from the server's answer, not from the product list, so they are what was really credited.
 */
#include "game/store/purchase/SuccessfulChipPurchaseController.h"

#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/fx/celebrations/EffectsControllerBase.h"
#include "game/store/purchase/StoreAnalytics.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

// Lower bounds that belong to their step. `Play` adds the comparisons up, so the huge one must
// stay above the large one.
constexpr std::int64_t LARGE_CHIPS = 800'000, HUGE_CHIPS = 3'000'000;
constexpr float DEPTH = 325;

}  // namespace

Ref<SuccessfulChipPurchaseController> SuccessfulChipPurchaseController::Celebrate(
    const std::string& productId, const IAPValidationResult& bought) {
  const Vector3 middle = ScreenUtils::ScreenCenterPosition();
  const Ref<SceneObject> effect =
      NewEffect("prefabs/effects/SuccessfulChipPurchaseEffect", {middle.x, middle.y, DEPTH});
  // Without an effect nothing is reported or launched, and the caller gets an empty reference.
  if (!effect) return {};

  const std::int64_t chips = bought.GetCreditsPurchased().ToInt64();
  // A product that is no longer listed still gives an event, with just its id filled in.
  const IapProduct product =
      UniversalIAPManager::GetInstance()->GetIAPProductWithIdentifier(productId).value_or(
          IapProduct{.productId = productId});
  UniversalAnalyticsManager::LogEvent(StoreEvent(TrackingCommon::MonetizationCelebrationView, product),
                                      {{"chips", std::to_string(chips)}});
  const auto celebration = effect->Get<SuccessfulChipPurchaseController>();
  // Captures copies, because the parameters are references that may be gone when the chips are
  // collected.
  celebration->LaunchCelebration(chips, bought.GetLoyaltyPurchased().ToInt64(), [=] {
    UniversalAnalyticsManager::LogEvent(
        StoreEvent(TrackingCommon::MonetizationCelebrationCollect),
        {{"st3", UniversalIAPManager::GetShortProductId(productId)}, {"v", std::to_string(chips)}});
  });
  return celebration;
}

void SuccessfulChipPurchaseController::Play(std::int64_t numChips) {
  PlayMainSound(SoundList::SFX_prog_jackpot_celebration);
  // 799,999 chips run trigger 0, 800,000 trigger 1 and 3,000,000 trigger 2.
  RunTrigger((numChips >= LARGE_CHIPS) + (numChips >= HUGE_CHIPS));
}

}  // namespace Velmora
