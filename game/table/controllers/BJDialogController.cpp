#include "game/table/controllers/BJDialogController.h"

#include "engine/tasks/Answer.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/collectibles/views/UnlockRoomDialog.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/BlackjackGameManager.h"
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
  // The player may have left a table before it could show him.
  hasSeatBecomeUnlocked |= BlackjackTutorialManager::GetInstance()->IsSeatTutorialInProgress();
  const bool hasAny = hasSeatBecomeUnlocked || unlockedRoomId;
  if (std::exchange(hasSeatBecomeUnlocked, false)) SetupSeatUnlockChoreography();
  if (const auto roomId = std::exchange(unlockedRoomId, std::nullopt))
    ChoreographyManager::GetInstance()->AddSequence(coPresentRoom(*roomId),
                                                    {.priority = PriorityConfig::ROOM_UNLOCK});
  return hasAny;
}

void BJDialogController::SetupSeatUnlockChoreography() {
  const auto sequence = ChoreographyManager::GetInstance()->AddSequenceViaAction(
      {*this, [] { PlayTableSound("seat_unlock_window_appears"); }},
      {.priority = PriorityConfig::SEAT_UNLOCK});
  sequence->AppendDialogTerm(std::string(BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC),
                             "prefabs/Dialogs/SeatUnlockDialog");
  sequence->AppendTerm(coSeatUnlocked());
}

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
  BlackjackTutorialManager::GetInstance()->CompleteSeatTutorial();
  hands->UpdateSeatAvailability();
  table->uiController->UpdateBetMaxButton();
  hands->ShowBetCircleDragToBetEffect();
  table->chipsController->EnableChipsUI(true);
}

FrameTask BJDialogController::coTeachAutoBet() {
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  if (table->isBetMode || !tutorials->IsTutorialInProgress(TutorialStep::AutoBet)) co_return;
  co_await tutorials->coActivateShrouding({.target = table->uiController->buttonBet->Object(),
                                           .scale = 2.5f,
                                           .effect = "TutorialSpinButtonEffect",
                                           .tip = "Hold Bet to Auto Bet"});
  tutorials->CompleteTutorial(TutorialStep::AutoBet, true);
}

FrameTask BJDialogController::coShowRoomUnlock() {
  if (const auto roomId = std::exchange(unlockedRoomId, std::nullopt)) co_await coPresentRoom(*roomId);
}

FrameTask BJDialogController::coPresentRoom(int roomId) {
  // Another open room raises the limits of all rooms of the game.
  table->chipsController->RecreateChipsUI();
  const Ref<UnlockRoomDialog> dialog =
      co_await DialogManager::coOpen<UnlockRoomDialog>("main", "prefabs/Dialogs/UnlockRoomDialog");
  if (!dialog) co_return;
  dialog->Init(BlackjackGameManager::GetInstance()->gameID, roomId, std::exchange(roomUnlockAwards, {}));
  co_await UntilClosed(dialog);
}

}  // namespace Velmora
