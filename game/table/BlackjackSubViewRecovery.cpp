// The server keeps a swing until the player has seen its end. What it still has is laid out again.
#include "game/table/BlackjackSubView.h"
#include "game/table/bonus/BJBonusController.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/table/hands/CardList.h"
#include "game/tutorial/BlackjackTutorialManager.h"

namespace Velmora {
namespace {

/// Before a player who can't make the smallest bet is offered chips.
constexpr float LOW_FUNDS_DELAY_SECONDS = 1.5f;
constexpr float TUTORIAL_FIRST_GAME_DELAY_INTERVAL = 2;

}  // namespace

FrameTask BlackjackSubView::coTakeGetStateAction() {
  handController->UpdateSeatAvailability();
  if (state->HasSwing()) co_await coTakeRecoveryAction();
  isRecovering = false;
  if (state->HasSwing()) co_return;
  if (BlackjackTutorialManager::GetInstance()->IsFirstGamePending()) {
    StartTask(coStartFirstGameTutorial());
    co_return;
  }
  co_await coSwitchToBetMode(false);
  chipsController->UpdateBettingChipsAvailability(LOW_FUNDS_DELAY_SECONDS, true);
}

/// A newcomer's first swing begins by itself.
FrameTask BlackjackSubView::coStartFirstGameTutorial() {
  co_await Until([this] { return inputEnabled; });
  co_await GameSeconds(TUTORIAL_FIRST_GAME_DELAY_INTERVAL);
  if (!inputEnabled) co_return;
  BlackjackTutorialManager::GetInstance()->StartTutorial(TutorialStep::FirstGame);
  handController->PlaceTutorialBet();
  Deal();
}

/// Who left before he saw the end of a swing is told now what it has brought.
FrameTask BlackjackSubView::coTakeRecoveryAction() {
  const bool isOver = state->IsSwingOver();
  isGameEnded = false;
  co_await handController->RecoverPlayersState();
  co_await collectibleController->coRecoverCollectible();
  co_await coRecoverDealerCards();
  activeIndex = isOver ? -1 : state->state.activeHandAddress.seatId;
  handController->RecoverSplitDisplay();
  co_await handController->RecoverSideBetDisplay();

  // One seat back, so that the turn passes to the one that had it.
  if (!isOver) --activeIndex;
  handController->RecoverActivatedHards(!isOver);
  co_await coShowBlackjacks();
  co_await GameSeconds(2 * BET_CHIP_SPLIT_ANIMATE_INTERVAL() + 2 * BET_CHIP_POP_ANIMATE_INTERVAL());
  handController->RecoverDoubleDownDisplay();
  co_await GameSeconds(2 * BET_CHIP_POP_ANIMATE_INTERVAL());
  co_await handController->RecoverHandResult();

  if (isOver) {
    handController->dealer->cardListController->marker->SetShown(true, HAND_MARKER_UPDATE_ANIMATE_INTERVAL());
    uiController->ShowUI(uiController->uiRootSpeed, true);
    if (bonusController->TryRecoverBonusGame()) co_return;
    if (!bonusController->HasOffer() && !co_await AcknowledgeSwingResolutionRequest()) co_return;
    co_await uiController->coHandleEndGameButtons();
    isGameEnded = true;
    bonusController->ShowOffer();
  } else {
    uiController->ShowPlayButtons(true);
    StartTask(coPlayOn());
  }
}

FrameTask BlackjackSubView::coRecoverDealerCards() {
  std::vector<int> numbers;
  for (const Blackjack::Card& card : state->state.dealerHand.cards) numbers.push_back(GetValueFromCard(card));
  if (!state->IsSwingOver()) numbers = {numbers.front(), FACE_DOWN};
  for (const int number : numbers) {
    handController->dealer->DrawCard(number);
    co_await GameSeconds(DEAL_ANIMATE_INTERVAL());
  }
}

}  // namespace Velmora
