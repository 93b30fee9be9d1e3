// What a seat shows while it is played.
#include <algorithm>

#include "game/table/BlackjackSubView.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/SeatCounters.h"

namespace Velmora {

// It looks at the first list only, as the question comes before any split.
bool BlackjackPlayer::IsEvenMoney() const {
  return table->shouldShowEvenMoney && cardListController->value.high == 21;
}

void BlackjackPlayer::ShowInsureButton() {
  if (betAmount > 0) counters->ShowInsureButton(IsEvenMoney());
}

void BlackjackPlayer::HideInsureButton() { counters->HideInsureButton(); }

// Even money costs nothing; insurance costs half the bet, rounded down, so 12 for a bet of 25.
// Without the credits for it the seat stays uninsured and its button remains. A second press is
// ignored and costs nothing.
void BlackjackPlayer::Insure() {
  if (isInsure) return;
  PlayTableSound("button_press");
  if (!IsEvenMoney()) {
    const std::int64_t price = betAmount / 2;
    if (!table->HasSufficientCredits(price)) return;
    chipStackMain->CreateInsuranceChipStack(price);
  }
  isInsure = true;
  HideInsureButton();
  table->uiController->setInsureDoneToDone();
  table->uiController->FlyOutInsureText();

  // Seats without a bet count as having answered. With bets of 100, 0 and 50, the table hears that
  // insurance is done when both betting seats have taken it. `isInsure` must be set before this
  // check, or the last seat would hold itself up.
  const auto hasAnswered = [](Ref<BlackjackPlayer> seat) { return seat->betAmount == 0 || seat->isInsure; };
  if (std::ranges::all_of(table->handController->players, hasAnswered)) table->InsureDone();
}

void BlackjackPlayer::ResolveInsurance() {
  isInsure = false;
  chipStackMain->ResolveInsuranceChipStack();
}

// `betAmount` stays single and the flag carries the doubling: a bet of 100 shows 200 in chips, and
// GetTotalBetAmount gives 200.
void BlackjackPlayer::DoubleDownHand(bool split) {
  (split ? isDoubleSplit : isDouble) = true;
  ShowDoubledBet(split);
  counters->Refresh();
}

void BlackjackPlayer::ShowDoubledBet(bool split) {
  chipStackMain->RecreateChipStackAtAmount(2 * betAmount, split);
}

std::int64_t BlackjackPlayer::GetTotalBetAmount(bool split) const {
  return IsDoubled(split) ? 2 * betAmount : betAmount;
}

// `isSplit` must be set before the cards part, as the count of a split ace depends on it. The
// second list takes card 1 before the first list drops it; the other way round, that card would be
// gone.
FrameTask BlackjackPlayer::coSplit() {
  if (cardListController->Count() < 2) co_return;
  if (VoiceManager::GetInstance()->GetMode() == VoiceManager::VoiceMode::Casual) co_await coPlaySplitSound();
  isSplit = true;
  counters->ShowBriefly();
  ShowSplitBet();
  StartTask(cardListControllerSplit->coAcquireCardOnSplit(cardListController->cardList[1]));
  StartTask(cardListController->coGiveOutCardOnSplit());
  co_await coDealToSplitHand(false);
}

FrameTask BlackjackPlayer::coPlaySplitSound() { co_await coSay(VoiceLine::PlayerSplit); }

void BlackjackPlayer::ShowSplitBet() { chipStackMain->CreateSplitBet(betAmount); }

/// The two hands are on their way round each other; the one that arrives below gets its second card.
FrameTask BlackjackPlayer::coDealToSplitHand(bool split) {
  // The two waits match the two legs of the cards' way, and the layers are sorted anew between
  // them. coHit deals to the hand in play, so coStand switches hands before it calls this.
  co_await GameSeconds(table->HAND_ANIMATE_INTERVAL());
  ResortLayersForAllCards();
  co_await GameSeconds(table->HAND_ANIMATE_INTERVAL());
  if (const auto card = table->GetJustHitCard(split ? 1 : 0)) co_await coHit(GetValueFromCard(*card));
}

// The recovery of the split state comes first, as it tells whether the chips must be swapped too.
void BlackjackPlayer::RecoverSplitDisplay() {
  if (!isSplit) return;
  ProcessSplitStateOnRecovery();
  AnimateCardsToInactivePosition();
  counters->ShowBriefly();
  ShowSplitBet();
  if (hasSwappedDuringSplit) chipStackMain->SwapChipsDuringSplit(true);
}

// A hand that has not ended waits for the next move. Bust goes by the low value, with aces at
// their least. A split hand that ends without a bust goes on without the pause.
FrameTask BlackjackPlayer::coHandlePostHitActions(Ref<CardList> listToHit) {
  if (!listToHit->isEnded) co_return;
  const bool isBust = listToHit->value.low > 21;
  if (isBust) {
    listToHit->SetBust();
    chipStackMain->PlayChipLoseAnimation(IsCurrentHandTheSplitHand());
    if (!IsCurrentHandTheSplitHand()) co_await table->collectibleController->coResolveCollectible(seatIndex);
  }
  if (isBust || !isSplit) co_await GameSeconds(table->END_GAME_PAUSE_ANIMATE_INTERVAL());
  co_await coStand();
}

// The first hand of a split does not end the turn but hands over to the second. Its side bet is
// resolved before `hasSwappedDuringSplit` is set, since that flag makes coResolveSideBet count the
// second hand as played. The second hand's card may end it at once and lead back here; the flag
// then leads to coEndTurn.
FrameTask BlackjackPlayer::coStand() {
  if (!isSplit || hasSwappedDuringSplit) {
    co_await coEndTurn();
    co_return;
  }
  co_await coResolveSideBet(PlayPhase::PostHand);
  hasSwappedDuringSplit = true;
  chipStackMain->SwapChipsDuringSplit(false);
  counters->Refresh();
  StartTask(cardListController->SplitSwapToTop());
  StartTask(cardListControllerSplit->SplitSwapToBottom());
  co_await coDealToSplitHand(true);
}

FrameTask BlackjackPlayer::coEndTurn() {
  isCurrentActive = false;
  isEnded = true;
  // A side bet that is matched after the swing is not touched yet; coHandleEndGameValue resolves
  // it.
  co_await coResolveSideBet(PlayPhase::PostHand | PlayPhase::PostSeat);
  AnimateCardsToInactivePosition();
}

}  // namespace Velmora
