/*
 * Flies chips into the chip meter and pays an amount in shares as they land. The controller splits
 * its amount over the stack and launches one flight for each chip, each an interval later than the
 * one before. A flight holds its share as a claim, so the share is paid even if the flight is cut
 * short. `SetChipAmount` has to come before the fly-off, which reads the amount as it launches.
 */
#include "game/fx/celebrations/flights/ChipFlyOff.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/fx/celebrations/WinCelebrationEffectsController.h"
#include "game/fx/particles/ParticleEmitControllerScript.h"
#include "game/localization/Language.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr float SCALE_ON_ARRIVAL = 0.25f, SECONDS_BETWEEN_METER_EFFECTS = 5, CLOSING_SECONDS = 0.25f;
constexpr Vector3 BEFORE_THE_METER{0, 0, -50};

struct MeterEffectCooldown {
  double until = 0;
};

void ShowArrival(Vector3 place) {
  const auto wins = EffectsManager::GetInstance()->Controller<WinCelebrationEffectsController>();
  const Ref<SceneObject> hit = wins->AddObjToClearList(NewEffect("prefabs/widgets/Doober_Hit", place));
  if (const auto emitter = hit ? hit->Get<ParticleEmitControllerScript>() : nullptr) {
    emitter->EmitTime = 0.2f;
    emitter->LifeTime = 2;
  }
  const double now = GameTime();
  // The hit above shows for each chip, but this effect waits until five seconds after it last
  // began, so chips that land 0.15 seconds apart share one.
  if (now < The<MeterEffectCooldown>().until) return;
  The<MeterEffectCooldown>().until = now + SECONDS_BETWEEN_METER_EFFECTS;
  wins->AddObjToClearList(NewEffect("prefabs/widgets/ChipsMeterEffect", place));
}

void Pay(std::int64_t amount) {
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  // An amount of 0, or no main view to take a claim, only refreshes the chip display.
  MeterClaim::Chips(amount && view ? view->AddChipClaim(amount) : NO_CLAIM, true).Settle();
}

}  // namespace

std::int64_t ShareOfChip(std::int64_t amount, std::size_t index, std::size_t count) {
  // The division rounds down and the last chip makes up for it: 100 over 3 gives 33, 33 and 34.
  // `count` must not be 0.
  const std::int64_t share = amount / std::int64_t(count);
  return index + 1 < count ? share : amount - share * std::int64_t(count - 1);
}

void ChipStackFly::Launch(Ref<SceneObject> chip, float delay, std::int64_t amount) {
  // Made before the check, so that returning early pays through the claim's destructor.
  MeterClaim claim([amount] { Pay(amount); });
  if (!chip || !chip->IsActiveInScene()) return;
  const Ref<ChipStackFly> flight = chip->Add<ChipStackFly>();
  flight->StartTask(flight->coFly(std::max(delay, 0.f), std::move(claim)));
}

FrameTask ChipStackFly::coFly(float delay, MeterClaim claim) {
  if (const Ref<SceneObject> meter = MeterIcon(DooberHitTarget::Chip)) {
    const Vector3 place = meter->WorldPosition();
    co_await Together({MoveWorldTo(Object(), place + BEFORE_THE_METER, FLY_TIME, Ease::Linear),
                       ScaleTo(Object(), Object()->LocalScale() * SCALE_ON_ARRIVAL, FLY_TIME, Ease::Linear)})
        .After(delay);
    ShowArrival(place);
  }
  // Without a meter the delay and the flight are skipped, and the share is paid at once.
  claim.Settle();
  Destroy(Object());
}

void ChipFlyOffController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ChipFlyOffController::ChipStack, &ChipFlyOffController::RewardText,
               &ChipFlyOffController::AltRewardText, &ChipFlyOffController::ChipFlyInterval>();
  table.Operations<&ChipFlyOffController::StartFlyOff>();
}

void ChipFlyOffController::SetChipAmount(std::int64_t amount) {
  Amount = amount;
  for (const Ref<RichText>& text : {RewardText, AltRewardText}) {
    if (text) text->text = Localized("CELEBRATION_CHIP_AMOUNT", amount);
  }
}

FrameTask ChipFlyOffController::coStartFlyOff() {
  if (ChipStack) {
    const std::size_t count = ChipStack->size();
    for (std::size_t i = 0; i < count; ++i)
      ChipStackFly::Launch((*ChipStack)[i], ChipFlyInterval * float(i), ShareOfChip(Amount, i, count));
    // Reckoned for four chips, the last starting after three intervals: 0.15 * 3 + 0.3 is 0.75
    // seconds. The texts fade over about 1.01 seconds, roughly until the pop-up goes.
    const float seconds = ChipFlyInterval * 3 + ChipStackFly::FLY_TIME;
    for (const Ref<RichText>& text : Object()->AllBelow<RichText>())
      FadeTo(text, 0, seconds * 1.35f, Ease::Linear);
    co_await GameSeconds(seconds);
  }
  DestroyAfter(Object(), CLOSING_SECONDS);
}

}  // namespace Velmora
