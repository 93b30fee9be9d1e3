/*
 * Queues the news of unlocked seats and rooms with the choreography, and teaches auto-bet directly
 * at the table. A seat's sequence runs from sound to dialog to a task that resets the table for
 * betting and shows the new circle. A room's task takes the news out of the collectible manager,
 * so it is told once.
 */
#include "game/table/controllers/BJDialogController.h"

#include "engine/tasks/Answer.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/views/UnlockRoomDialog.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/hands/BJHandController.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {

bool BJDialogController::QueueUnlocks() {
  // Both are read before anything is queued, because `coShowRoomUnlock` empties `newRoom`.
  const bool hasSeats = BlackjackTutorialManager::GetInstance()->IsSeatTutorialInProgress();
  const bool hasRoom = CollectibleManager::GetInstance()->newRoom.has_value();
  if (hasSeats) SetupSeatUnlockChoreography();
  if (hasRoom)
    ChoreographyManager::GetInstance()->AddSequence(coShowRoomUnlock(),
                                                    {.priority = PriorityConfig::ROOM_UNLOCK});
  return hasSeats || hasRoom;
}

void BJDialogController::SetupSeatUnlockChoreography() {
  const auto sequence = ChoreographyManager::GetInstance()->AddSequenceViaAction(
      {*this, [] { PlayTableSound("seat_unlock_window_appears"); }},
      {.priority = PriorityConfig::SEAT_UNLOCK});
  // Dialog and task are terms of one sequence, so the table changes after the dialog's turn and
  // not behind it.
  sequence->AppendDialogTerm(std::string(BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC),
                             "prefabs/Dialogs/SeatUnlockDialog");
  sequence->AppendTerm(coSeatUnlocked());
}

// The old card and bets are cleared before the table goes to bet mode. The chips stay disabled
// while the effect plays, so no bet can be dragged before the seats are up to date.
FrameTask BJDialogController::coSeatUnlocked() {
  const Ref<BJHandController> hands = table->handController;
  table->collectibleController->ClearCollectible();
  hands->ClearBets();
  co_await table->coSwitchToBetMode(true);
  table->chipsController->UpdateBettingChipsAvailability();
  table->chipsController->EnableChipsUI(false);
  hands->ShowBetCircleUnlockEffect();
  co_await GameSeconds(table->BET_CIRCLE_UNLOCK_EFFECT_INTERVAL() +
                       table->BET_CIRCLE_DRAG_TO_BET_DELAY_INTERVAL());
  // Completed first, so that the seats and the button updated below already find the tutorial
  // done.
  BlackjackTutorialManager::GetInstance()->CompleteSeatTutorial();
  hands->UpdateSeatAvailability();
  table->uiController->UpdateBetMaxButton();
  hands->ShowBetCircleDragToBetEffect();
  table->chipsController->EnableChipsUI(true);
}

FrameTask BJDialogController::coTeachAutoBet() {
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  // The lesson points at the bet button outside bet mode, and is left out once its step is no
  // longer in progress.
  if (table->isBetMode || !tutorials->IsTutorialInProgress(TutorialStep::AutoBet)) co_return;
  co_await tutorials->coActivateShrouding({.target = table->uiController->buttonBet->Object(),
                                           .scale = 2.5f,
                                           .effect = "TutorialSpinButtonEffect",
                                           .tip = "Hold Rebet for Auto-Bet"});
  tutorials->CompleteTutorial(TutorialStep::AutoBet, true);
}

FrameTask BJDialogController::coShowRoomUnlock() {
  const Ref<CollectibleManager> collectibles = CollectibleManager::GetInstance();
  // Taken out at once, so a second call returns without a dialog, while the local copy lasts
  // through the waits below.
  const auto room = std::exchange(collectibles->newRoom, std::nullopt);
  if (!room) co_return;
  // Another open room raises the limits of all rooms of the game.
  table->chipsController->RecreateChipsUI();
  const Ref<UnlockRoomDialog> dialog =
      co_await DialogManager::coOpen<UnlockRoomDialog>("main", "prefabs/Dialogs/UnlockRoomDialog");
  if (!dialog) co_return;
  // The awards are taken once the dialog is there to show them; until then they stay with the
  // manager.
  dialog->Init(room->gameName, room->id, std::exchange(collectibles->setAwards, {}));
  // Keeps the task running while the dialog is open, so whoever waits for it goes on after the
  // player has closed it.
  co_await UntilClosed(dialog);
}

}  // namespace Velmora
