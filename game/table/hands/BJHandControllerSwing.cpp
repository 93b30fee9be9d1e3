// The steps of a swing that go from seat to seat, and how a swing is laid out again.
#include <algorithm>

#include "game/analytics/TrackingIds.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

/// By `BetType`.
constexpr TrackingBlackjack DEAL_EVENTS[] = {TrackingBlackjack::DealNewBet, TrackingBlackjack::DealRebet,
                                             TrackingBlackjack::DealBet2X, TrackingBlackjack::DealBetMax,
                                             TrackingBlackjack::DealAutoBet};

// Splits the deltas in two: ProcessJackPot hands on those that pass, GetPerhandWinning leaves the
// same ones out. A side-bet win is thus not paid a second time as a win of the hand.
bool IsSideBetWin(const Balances::Delta& delta) {
  return delta.amount > 0 &&
         (delta.reason == DeltaReason::SideBet || delta.reason == DeltaReason::ProgressiveJackpot);
}

}  // namespace

// The deltas are filtered once and go to each seat whole, while the payouts are copied and cut
// down to the seat's own. A seat without active side bets gets nothing set.
void BJHandController::ProcessJackPot() {
  std::vector<Balances::Delta> deltas;
  std::ranges::copy_if(table->state->balances.deltas, std::back_inserter(deltas), IsSideBetWin);
  for (const Ref<BlackjackPlayer> seat : players) {
    std::vector<JackpotHandPayout> payouts = table->state->jackpot.payouts;
    std::erase_if(payouts, [&](const auto& payout) { return payout.handAddress.seatId != seat->seatIndex; });
    if (seat->sideBetsActive) seat->SetJackpotPayout(std::move(payouts), deltas);
  }
}

// Stays silent as long as the dealer holds no card.
void BJHandController::PlayDealSound() {
  if (dealer->cardListController->Count() > 0) PlayCardSound();
}

FrameTask BJHandController::coDealOutCards(std::optional<Blackjack::Card> dealerUpCard) {
  // Shares ownership of the answer, as `table->state` may point to another one by the time a wait
  // is over.
  const std::shared_ptr<const GameState> answer = table->state;
  if (!answer->HasSwing()) co_return;
  // Seats 0 and 2 with bets give the order 0, 2, dealer, 0, 2. Round 1 ends before the dealer's
  // turn, which leaves the hole card out.
  for (const int round : {0, 1}) {
    for (int i = 0; i < SEAT_COUNT; ++i) {
      const Seat* seat = answer->SeatAt(i);
      if (!seat) continue;
      if (round == 1) co_await table->collectibleController->coDrawCollectible(i);
      players[i]->DrawCard(GetValueFromCard(seat->hands[0].cards[round]));
      co_await GameSeconds(table->DEAL_ANIMATE_INTERVAL() / 2);
      // Side bets that the first two cards decide are shown before the next seat gets its second
      // card.
      if (round == 1) co_await players[i]->coResolveSideBet(PlayPhase::PostDeal);
    }
    if (round == 1) break;
    // The argument of `value_or` is evaluated in any case, so the answer must hold a dealer card
    // even when another up card is given.
    dealer->DrawCard(GetValueFromCard(dealerUpCard.value_or(answer->state.dealerHand.cards[0])));
    co_await GameSeconds(table->DEAL_ANIMATE_INTERVAL() / 2);
  }
}

void BJHandController::LogDeal() {
  for (const Ref<BlackjackPlayer> seat : SeatsWithBets()) {
    // `lastBetType` is the index here, so DEAL_EVENTS needs an entry for each bet type, in the
    // order of the enum.
    table->LogForSeat(DEAL_EVENTS[int(seat->lastBetType)], seat->seatIndex, false, seat->betAmount);
    if (seat->sideBetAmount > 0)
      table->LogForSeat(seat->SideBetEvent(), seat->seatIndex, false, seat->sideBetAmount);
  }
}

// Goes from the last index down, so from left to right. Each seat's deal must be over first, since
// CheckBlackjack judges by the cards that lie there.
FrameTask BJHandController::coHandlePlayerBlackjack(bool shouldPayOut) {
  for (int i = SEAT_COUNT - 1; i >= 0; --i) {
    co_await players[i]->UntilDealt();
    players[i]->CheckBlackjack();
    if (!players[i]->isBlackjack) continue;
    co_await players[i]->coSetStatusBlackjack(shouldPayOut);
    // A replay only shows the status: it claims nothing and doesn't pause.
    if (table->isRecovering) continue;
    // While insurance is on offer the claim waits for coPayOutChips; claiming here as well would
    // add the win to the meter twice.
    if (!table->state->Allows(GameActions::Insurance)) ClaimBlackjack(i);
    co_await GameSeconds(table->HAND_ANIMATE_INTERVAL());
  }
}

FrameTask BJHandController::coPayOutChips() {
  for (int i = SEAT_COUNT - 1; i >= 0; --i) {
    if (!players[i]->isBlackjack) continue;
    // The chips move while the meter is being raised. Once the swing is over the two amounts
    // differ: the stack still gets its win, the claim adds 0.
    StartTask(players[i]->PayoutBlackjackChips(GetPerhandWinning(i, true)));
    ClaimBlackjack(i);
    if (!table->isRecovering) co_await GameSeconds(table->HAND_ANIMATE_INTERVAL());
    co_await table->collectibleController->coResolveCollectible(i);
  }
}

// With a bet of 100 and a payout of 250, a running swing gives 250 for both uses. After the last
// answer the stack gets -100 + 250 = 150 and the other use 0.
Decimal BJHandController::GetPerhandWinning(int seatIndex, bool forChipStack) const {
  const bool isOver = table->state->IsSwingOver();
  if (isOver && !forChipStack) return 0;
  Decimal paid = isOver ? -players[seatIndex]->betAmount : 0;
  for (const Balances::Delta& delta : table->state->balances.deltas) {
    const bool isForSeat = delta.associatedHand && delta.associatedHand->seatId == seatIndex;
    if (isForSeat && delta.currencyType == DeltaCurrencyType::Credits && delta.amount > 0 &&
        !IsSideBetWin(delta)) {
      paid += delta.amount;
    }
  }
  // A lost bet of 100 without any payout would otherwise come out as -100.
  return std::max(paid, Decimal());
}

// A payout of 12.5 adds 13 to the meter.
void BJHandController::ClaimBlackjack(int seatIndex) {
  // Its half chip may complete one that the player has; the meter never goes beyond the balance.
  const Decimal won = GetPerhandWinning(seatIndex, false).Round(0, Rounding::Up);
  ViewManager::GetInstance()->GetMainView()->AddChip(won.ToInt64());
}

void BJHandController::ShowInsureButton() {
  for (const Ref<BlackjackPlayer> seat : players) seat->ShowInsureButton();
}

void BJHandController::HideInsureButtons() {
  for (const Ref<BlackjackPlayer> seat : players) seat->HideInsureButton();
}

// Appends one entry per seat, with or without a bet, so that the position in the list tells the
// seat. The list is not emptied first.
void BJHandController::AddInsureStatusToList(std::vector<bool>& list) const {
  for (const Ref<BlackjackPlayer> seat : players) list.push_back(seat->isInsure);
}

void BJHandController::LogInsurance() const {
  for (const Ref<BlackjackPlayer> seat : players) {
    if (seat->isInsure) {
      // Insurance costs half the bet, in whole chips: a bet of 25 is logged as 12.
      table->LogForSeat(TrackingBlackjack::Insurance, seat->seatIndex, false, seat->betAmount / 2);
    } else if (seat->betAmount > 0) {
      table->LogForSeat(TrackingBlackjack::NoInsurance, seat->seatIndex, false, {});
    }
  }
}

bool BJHandController::HandleInsureDone(bool isDealerBJ) {
  // Asked before the loop, so that nothing ResolveInsurance changes can affect the answer.
  const bool isLost = !isDealerBJ && IsInsure();
  for (const Ref<BlackjackPlayer> seat : players) {
    if (!seat->isInsure) continue;
    table->LogForSeat(TrackingBlackjack::InsurancePayout, seat->seatIndex, false,
                      isDealerBJ ? seat->betAmount : 0);
    if (!isDealerBJ) seat->ResolveInsurance();
  }
  return isLost;
}

// Searches upwards from the seat after the active one. From 0, with no bet on seat 1, the turn
// goes to seat 2. As -1 stands both for "not begun" and "finished", another call after the end
// starts again at seat 0.
FrameTask BJHandController::coProceed() {
  co_await NextFrame();
  for (int i = table->activeIndex + 1; i < SEAT_COUNT; ++i) {
    if (players[i]->betAmount == 0 || players[i]->isBlackjack) continue;
    table->activeIndex = i;
    co_await players[i]->coSetStatusActive();
    co_return;
  }
  table->activeIndex = -1;
}

// Relies on the order of HandResult: values below Busted are undecided and skipped, those from
// there up to Push lose, those above it win. Split hands count one by one. A single push rules out
// both sweeps, and so does a win beside a loss.
bool BJHandController::HandleSweepSoundPlay() {
  if (SeatsWithBets().size() < 2) return true;
  bool hasAllWon = true, hasAllLost = true;
  for (const Seat& seat : table->state->state.seats) {
    for (const PlayerHand& hand : seat.hands) {
      if (hand.handResult < HandResult::Busted) continue;
      hasAllWon &= hand.handResult > HandResult::Push;
      hasAllLost &= hand.handResult < HandResult::Push;
    }
  }
  if (!hasAllWon && !hasAllLost) return true;
  if (!table->isRecovering) hasAllWon ? table->PlayPlayerSweepSound() : table->PlayDealerSweepSound();
  // Also the answer in a replay, where just the sound is left out.
  return false;
}

FrameTask BJHandController::coHandleEndGameValue(bool playIndividualVoiceOvers) {
  // A copy, since the waits between the seats may outlast the current state.
  const BlackjackState answer = table->state->state;
  for (const Ref<BlackjackPlayer> seat : SeatsWithBets()) {
    co_await seat->coHandleEndGameValue(answer.seats[seat->seatIndex], playIndividualVoiceOvers,
                                        answer.dealerHand.value);
    if (!table->isRecovering) co_await GameSeconds(table->END_GAME_PAUSE_ANIMATE_INTERVAL());
  }
}

FrameTask BJHandController::RecoverPlayersState() {
  const std::shared_ptr<const GameState> answer = table->state;
  for (const Ref<BlackjackPlayer> player : players) {
    const Seat* seat = answer->SeatAt(player->seatIndex);
    if (!seat) continue;
    player->betAmount = seat->wager.ToInt64();
    if (player->sideBetsActive) player->sideBetAmount = seat->sideBet.ToInt64();
    co_await player->coAutoRebet(false);
    // The split hand comes first: its cards set `isSplit` before the main hand is drawn.
    for (int hand = int(seat->hands.size()) - 1; hand >= 0; --hand) {
      for (const Blackjack::Card& card : seat->hands[hand].cards) {
        player->DrawCard(GetValueFromCard(card), hand == 1);
        co_await NextFrame();
      }
      if (seat->hands[hand].handResult == HandResult::Busted) player->Cards(hand == 1)->SetBust();
    }
  }
}

void BJHandController::RecoverSplitDisplay() {
  for (const Ref<BlackjackPlayer> seat : SeatsWithBets()) seat->RecoverSplitDisplay();
}

FrameTask BJHandController::RecoverSideBetDisplay() {
  for (const Ref<BlackjackPlayer> seat : SeatsWithBets()) {
    // With seat 1 active, seat 0 has played and shows its later side bets too; seats 1 and 2 show
    // those of the deal. No active seat means that all have played, unless insurance is still on
    // offer, hence the second check below.
    const bool hasPlayed = table->activeIndex < 0 || seat->seatIndex < table->activeIndex;
    co_await seat->coResolveSideBet(PlayPhase::PostDeal);
    if (hasPlayed && !table->state->Allows(GameActions::Insurance)) {
      co_await seat->coResolveSideBet(PlayPhase::PostHand | PlayPhase::PostSeat);
    }
  }
}

// Must follow the drawing of the cards, because DrawCard resets `hasBeenActivated`. Once the flag
// is set, coSetStatusActive won't lift the hand again. In the middle of a swing this covers the
// seats up to and including the active one.
void BJHandController::RecoverActivatedHards(bool inMiddle) {
  if (!inMiddle) dealer->hasBeenActivated = true;
  for (const Ref<BlackjackPlayer> seat : SeatsWithBets()) {
    if (inMiddle && seat->seatIndex > table->activeIndex) continue;
    seat->hasBeenActivated = true;
    seat->RecoverHardTexts();
  }
}

void BJHandController::RecoverDoubleDownDisplay() {
  for (const Ref<BlackjackPlayer> player : SeatsWithBets()) {
    const std::vector<PlayerHand>& hands = table->state->state.seats[player->seatIndex].hands;
    for (std::size_t i = 0; i < hands.size(); ++i) {
      // A doubled hand is known by its wager alone: 100 on a bet of 50.
      const bool isDoubled = hands[i].wager == 2 * player->betAmount;
      if (isDoubled && hands[i].handResult != HandResult::Busted) player->DoubleDownHand(i == 1);
    }
  }
}

FrameTask BJHandController::RecoverHandResult() { co_await coHandleEndGameValue(false); }

}  // namespace Velmora
