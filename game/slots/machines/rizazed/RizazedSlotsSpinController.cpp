/*
 * Takes the jungle machines back to ordinary spins. coEnter unlocks the view and readies the
 * controls, then waits before it enables play through the base's Enter. The two page controllers
 * add their own steps to entry, exit and result.
 */
#include "game/slots/machines/rizazed/RizazedSlotsSpinController.h"

#include <utility>

#include "game/events/EventManager.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/views/HUDItem.h"

namespace Velmora {
namespace {

/// From the reels, which are there at once, to their button.
constexpr float SECONDS_AFTER_REELS = 0.5f;

}  // namespace

FrameTask JungleSpinController::coEnter() {
  EventManager::OnUnlockView();
  popsicle->Object()->SetActive(true);
  SubView->SetNormalSpinButton();
  spinButton->SetButtonEnabled(false);
  co_await GameSeconds(SECONDS_AFTER_REELS);
  co_await SlotsSubView::coUntilFree();
  // Tested after both waits, because a spin can begin during either of them.
  if (IsSpinning()) co_return;  // he has begun from the panel
  spinButton->Object()->Get<HUDItem>()->Show();
  SlotsSpinController::Enter();
}

void RizazedSlotsSpinController::Enter() {
  // Makes SpinResultHelper pass over the first result after this entry; it clears the flag, so the
  // second goes to the base.
  wasInFreeSpinMode = true;
  JungleSpinController::Enter();
}

void RizazedSlotsSpinController::Exit() {
  // Read before the base's Exit, which may change the mode.
  const bool wasAutomatic = IsAutoSpinMode();
  SlotsSpinController::Exit();
  if (wasAutomatic) popsicle->StopAutospin(false);
}

void RizazedSlotsSpinController::SpinResultHelper(SpinOutcome result) {
  if (!std::exchange(wasInFreeSpinMode, false)) JungleSpinController::SpinResultHelper(result);
}

void RizazedTwoSlotsSpinController::Enter() {
  JungleSpinController::Enter();
  popsicle->Unlock();
}

}  // namespace Velmora
