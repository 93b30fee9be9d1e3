#include "game/slots/machines/rizazed/RizazedSlotsSpinController.h"

#include <utility>

#include "game/events/EventManager.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/views/HUDItem.h"

namespace Velmora {
namespace {

constexpr float SECONDS_BEFORE_REELS = 1, SECONDS_AFTER_REELS = 0.5f;

}  // namespace

FrameTask JungleSpinController::coEnter() {
  wasInFreeSpinMode = true;
  EventManager::OnUnlockView();
  popsicle->Object()->SetActive(true);
  SubView->SetNormalSpinButton();
  spinButton->SetButtonEnabled(false);
  co_await GameSeconds(SECONDS_BEFORE_REELS);
  co_await SubView->coAnimateReelsIntoPlace();
  co_await GameSeconds(SECONDS_AFTER_REELS);
  // He may have gone, or started automatic spins from the panel.
  if (isLeaving || IsSpinning()) co_return;
  spinButton->Object()->Get<HUDItem>()->Show();
  SlotsSpinController::Enter();
}

void JungleSpinController::SpinResultHelper(SpinOutcome result) {
  if (!std::exchange(wasInFreeSpinMode, false)) SlotsSpinController::SpinResultHelper(result);
}

void RizazedSlotsSpinController::Exit() {
  const bool wasAutomatic = IsAutoSpinMode();
  SlotsSpinController::Exit();
  if (wasAutomatic) popsicle->StopAutospin(false);
}

void RizazedTwoSlotsSpinController::Enter() {
  JungleSpinController::Enter();
  popsicle->Unlock();
}

}  // namespace Velmora
