/*
 * Runs a banner that invites the player to log in or to visit the store, and fills bonus and
 * jackpot texts on request. Awake subscribes to the events and then calls Prepare, which picks the
 * view to show. Bonus texts come from the packs on sale and are written anew when products arrive.
 * A jackpot text is remembered in jackpotTextMesh and updated frame by frame by one task, which
 * unlocking the view starts again.
 */
#include "game/store/PromoBanner.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/events/EventManager.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/framework/text/Util.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/social/AuthManager.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr int LEAST_PERCENT = 100;
constexpr float ANSWER_SECONDS = 1.5f;

void ShowBestBonus(Ref<RichText> text) {
  // The least percentage is also the starting value: packs of 40 and 80, or no packs, show "100%",
  // while one of 120 shows "120%".
  int best = LEAST_PERCENT;
  for (const IapProduct& pack : UniversalIAPManager::GetInstance()->GetChipProducts())
    best = std::max(best, pack.bonusCreditsPercent);
  if (text) text->text = std::to_string(best) + "%";
}

}  // namespace

void PromoBanner::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PromoBanner::facebookView, &PromoBanner::storeView>();
  table.Operations<&PromoBanner::Prepare>();
}

void PromoBanner::Awake() {
  Component::Awake();
  if (const Ref<ScalingButton> button = storeView ? storeView->Find<ScalingButton>("StoreBtn") : nullptr)
    button->ButtonPressedEvent.Subscribe(*this, [this] { OpenStore(); });
  EventManager::IapProductRecieved.Subscribe(*this, &PromoBanner::ConfigureStoreView);
  EventManager::SetIAPValuePercentage.Subscribe(*this, &PromoBanner::OnSetIAPValueText);
  EventManager::SetJackpotValue.Subscribe(*this, &PromoBanner::OnSetJackpotValueText);
  EventManager::LockView.Subscribe(*this, [this] { SetLocked(true); });
  EventManager::UnlockView.Subscribe(*this, [this] { SetLocked(false); });
  // After the subscriptions, so the banner starts from the present state and later products still
  // reach it.
  Prepare();
}

void PromoBanner::Prepare() {
  // Without a login view nobody is invited, so the store view shows even when the player isn't
  // logged in.
  const bool invitesToLogIn = facebookView && !AuthManager::GetInstance()->IsAnyAuthLoggedIn();
  SetActive(facebookView, invitesToLogIn);
  SetActive(storeView, !invitesToLogIn);
  if (const Ref<SceneObject> promoView = Object()->Find("PromoView")) promoView->SetActive(false);
  ConfigureStoreView();
}

void PromoBanner::OpenStore() {
  const Ref<ViewManager> views = ViewManager::GetInstance();
  const std::string source = views->GetTopViewName() + "_PromoBanner";
  UniversalAnalyticsManager::LogEvent(TrackingCommon::PromoBannerClick,
                                      {{"st2", source}, {"st3", "Store_Promo"}});
  // Opened directly and not through VisitStoreInNeed, so closing the store isn't tied to the
  // free-chip offer here.
  views->GetMainView()->DisplayStore(source);
}

void PromoBanner::ConfigureStoreView() {
  // Also runs straight from the product event, so it has to check for itself that this banner has
  // a store view.
  if (!storeView) return;
  if (const auto text = SceneObjectUtils::GetChildSceneObjectByName(storeView, "PercentageDiscountText"))
    ShowBestBonus(text->Get<RichText>());
}

void PromoBanner::OnSetIAPValueText(Ref<RichText> text) {
  if (Object()->IsActiveInScene())
    StartTask(After(GameSeconds(ANSWER_SECONDS), [text] { ShowBestBonus(text); }));
}

void PromoBanner::OnSetJackpotValueText(Ref<RichText> text) {
  // Kept even while the banner is inactive, so that a later unlock can start the display.
  jackpotTextMesh = text;
  // Replaces the running task, so two loops don't write jackpots at once.
  if (Object()->IsActiveInScene()) ReplaceTask(jackpotText, coShowJackpot());
}

FrameTask PromoBanner::coShowJackpot() {
  co_await NextFrame();
  const Ref<BlackjackProgressiveController> jackpots = BlackjackProgressiveController::GetInstance();
  // The largest jackpot is chosen once per run of this task; after that just its value is
  // followed, even if another overtakes it.
  const std::string largest = jackpots->getMaximumProgressiveValue();
  // Ends when the text has gone or the game no longer has that jackpot; a new request or an unlock
  // starts it again.
  while (jackpotTextMesh && jackpots->getGameHasProgressive(largest)) {
    jackpotTextMesh->text = Util::formatNumber(jackpots->getProgressiveValue(largest));
    co_await NextFrame();
  }
}

void PromoBanner::SetLocked(bool isLocked) {
  // Includes inactive objects, so that buttons in the hidden view are in the right state when it
  // is shown.
  for (const Ref<ScalingButton>& button : Object()->AllBelow<ScalingButton>(Inactive::Include))
    button->SetButtonEnabled(!isLocked);
  if (!isLocked && jackpotTextMesh) OnSetJackpotValueText(jackpotTextMesh);
}

}  // namespace Velmora
