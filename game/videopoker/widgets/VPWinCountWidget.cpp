/*
 * Shows the total of a finished draw and passes it on as a chip claim. The display is placed once,
 * comes up when a completed hold has won something, and is switched off when the deal button is
 * pressed.
 */
#include "game/videopoker/widgets/VPWinCountWidget.h"

#include "engine/motion/ParticleSystem.h"
#include "game/events/BlackjackEventManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {

FrameTask VPWinCountWidget::Initialize() {
  vpWinCount = co_await subView->coPlace("Widgets/VPWinCount", Object());
  BlackjackEventManager::PokerHoldComplete.Subscribe(*this, &VPWinCountWidget::OnPokerHoldComplete);
  subView->DealButtonPressed.Subscribe(*this, [this] { vpWinCount->SetActive(false); });
}

void VPWinCountWidget::OnPokerHoldComplete(
    const std::vector<std::shared_ptr<const VideoPoker::Hand>>& hands) {
  Decimal sum;
  // A hand without an amount adds nothing.
  for (const auto& hand : hands) sum += hand->winAmount.value_or(0);
  const std::int64_t total = sum.ToInt64();
  // A draw without a win ends here, with no display, sound or claim.
  if (total <= 0) return;

  vpWinCount->SetActive(true);
  const Ref<RollUpTextField> counter = vpWinCount->Find<RollUpTextField>("WinCountText");
  // Without this the roll would start from the total of the win before.
  counter->ForceJumpToValue(0);
  counter->SetRollUpTarget(total, false);
  vpWinCount->Find<ParticleSystem>("Sparkles")->Play();
  subView->PlaySound("win");
  EventManager::OnClaimChips(ViewManager::GetInstance()->GetMainView()->AddChipClaim(total), false);
}

}  // namespace Velmora
