/*
 * A gift event becomes a queued dialog here. The manager subscribes as it awakes and adds one
 * dialog sequence for each event, with a callback that fills in the amount. The dialog plays its
 * sound at the start and adds the chip effect after it has animated in.
 */
#include "game/player/bonuses/LadyLuckDialog.h"

#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/ChipPurchaseEffect.h"

namespace Velmora {
namespace {

constexpr float RAYS_DEPTH = 50;

}  // namespace

void LadyLuckFlow::Awake() {
  Manager::Awake();
  // The amount is captured by value, because the inner callback runs on the dialog, after this
  // handler may have returned.
  BlackjackEventManager::LadyLuckBonus.Subscribe(*this, [](Decimal chips) {
    ChoreographyManager::GetInstance()->AddDialogSequence(
        "main", "prefabs/Dialogs/LadyLuckDialog",
        [chips](Ref<Dialog> dialog) { dialog.As<LadyLuckDialog>()->SetNumberChips(chips); },
        {.priority = PriorityConfig::LADY_LUCK_DIALOG, .viewIndependent = true});
  });
}

void LadyLuckDialog::SetNumberChips(Decimal chips) {
  // The view is logged here, where the amount is known, and not in Start.
  UniversalAnalyticsManager::LogEvent(TrackingCommon::LadyLuckView, {{"v", std::to_string(chips.ToInt64())}});
  bodyTransform->Find<RichText>("ChipText")->text =
      ExtensionUltilities::FormatNumberWithSeperators(chips.Truncate(), CommonConfig::CHIP_FORMAT);
}

void LadyLuckDialog::Start() {
  Dialog::Start();
  PlayMainSound(SoundList::SFX_challenge_window_appear, 0.5f);
}

void LadyLuckDialog::OnAnimateInComplete() {
  // A layout without a stack just goes without the effect; the base class still finishes its part
  // below.
  if (const Ref<SceneObject> stack = bodyTransform->Find("ChipStack")) {
    effect = ChipPurchaseEffectControllerScript::Create(stack->WorldPosition(), stack, RAYS_DEPTH);
    // Beside the body, which shrinks without it; it is hidden and ends with the dialog.
    effect->Object()->SetParent(Object());
  }
  Dialog::OnAnimateInComplete();
}

}  // namespace Velmora
