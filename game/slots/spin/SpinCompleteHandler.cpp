/*
 * Decides what follows a spin's answer. CheckBlockingBonusEvents notes whether a bonus has been
 * won; HandleBonusEvents then changes to free spins, launches a bonus game, or does both in that
 * order. Its two flags together form IsBonusComing, which keeps SlotsSpinController from starting
 * or unlocking paid spins.
 */
#include "game/slots/spin/SpinCompleteHandler.h"

#include <algorithm>

#include "game/slots/SlotsSubView.h"
#include "game/slots/freespins/FreeSpinController.h"
#include "game/slots/spin/SlotsSpinController.h"

namespace Velmora {
namespace {

constexpr float SECONDS_BEFORE_BONUS_GAME = 1.2f;

bool IsFreeSpins(const SlotsBonusComponent* bonus) {
  return dynamic_cast<const AccumulatedFreeSpinsSpinResult*>(bonus) ||
         dynamic_cast<const InstantFreeSpinsSpinResult*>(bonus);
}

}  // namespace

void SpinCompleteHandler::Initialize(Ref<SlotsSubView> page) {
  SubView = page;
  Choose(page->recoveringFreeSpinMode ? SpinState::FREESPIN : SpinState::SPIN);
}

// Calls neither Exit nor Enter, so Initialize can set the first controller without entering it.
void SpinCompleteHandler::Choose(SpinState newState) {
  state = newState;
  if (state == SpinState::FREESPIN) {
    SubView->CurrentSpinController = SubView->GetSpinController<FreeSpinController>();
  } else {
    SubView->CurrentSpinController = SubView->GetSpinController<SlotsSpinController>();
    // Cleared before the paid controller's Enter, whose resumed automatic spins StartSpinReels
    // would otherwise refuse.
    blockingBonusInProgress = false;
  }
}

void SpinCompleteHandler::TransitionToState(SpinState newState) {
  if (newState == state) return;
  // Exit runs before Choose, while the old controller is still the current one and
  // blockingBonusInProgress is still set; thus a paid controller that ends its automatic spins
  // here doesn't unlock the machine.
  SubView->CurrentSpinController->Exit();
  Choose(newState);
  SubView->CurrentSpinController->Enter();
}

void SpinCompleteHandler::ExitCurrentState() {
  TransitionToState(state == SpinState::SPIN ? SpinState::FREESPIN : SpinState::SPIN);
}

void SpinCompleteHandler::CheckBlockingBonusEvents(SpinOutcome result) {
  blockingBonusInProgress = std::ranges::any_of(result->bonusComponents, [this](const auto& bonus) {
    // A triggered bonus that isn't free spins blocks only on machines that launch bonus games.
    return bonus->HasTriggered() && (launchesBonusGames || IsFreeSpins(bonus.get()));
  });
}

FrameTask SpinCompleteHandler::HandleBonusEvents(SpinOutcome result) {
  co_await NextFrame();
  bool hasFreeSpins = false;
  std::shared_ptr<const SlotsBonusComponent> bonusGame;
  for (const auto& bonus : result->bonusComponents) {
    if (!bonus->HasTriggered()) continue;
    if (IsFreeSpins(bonus.get())) {
      // Just the first triggered bonus game is kept; later ones in the same answer aren't launched
      // here.
      hasFreeSpins = true;
    } else if (launchesBonusGames && !bonusGame) {
      bonusGame = bonus;
    }
  }
  // Before free spins begin: the server keeps them until the player is back.
  if (bonusGame) willEnterBonusGame = true;
  if (hasFreeSpins) {
    co_await SlotsSubView::coUntilFree();
    TransitionToState(SpinState::FREESPIN);
    co_await SubView->GetSpinController<FreeSpinController>()->HandleBonusResult(result);
  }
  if (bonusGame) co_await coLaunch(result, bonusGame);
}

FrameTask SpinCompleteHandler::coLaunch(SpinOutcome result,
                                        std::shared_ptr<const SlotsBonusComponent> bonusGame) {
  SubView->StartTask(ViewController::CleanUpMemory());
  SubView->HandleBonusHighlights(result);
  co_await GameSeconds(SECONDS_BEFORE_BONUS_GAME);
  co_await SlotsSubView::coUntilFree();
  const bool isLaunched = co_await SubView->PlayBonusGame(bonusGame);
  // Without this, IsBonusComing would stay true after a failed launch and no paid spin could
  // begin.
  if (!isLaunched) willEnterBonusGame = blockingBonusInProgress = false;
}

}  // namespace Velmora
