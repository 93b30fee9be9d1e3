/*
 * Turns an answer of the server into a read-only state of the table, or refuses it. From copies
 * the answer, pads the seats, runs WhatIsMissing over the result and fills in the balances; the
 * other methods then rely on what it has checked. Whether a swing is in play or over is worked out
 * from the dealer's cards and the allowed moves rather than stored.
 */
#include "game/table/GameState.h"

#include <algorithm>

#include "game/framework/KQLog.h"
#include "game/player/BlackjackGameManager.h"

namespace Velmora {
namespace {

constexpr GameActions KNOWN_MOVES = GameActions::Deal | GameActions::Hit | GameActions::Stand |
                                    GameActions::DoubleDown | GameActions::Split | GameActions::Insurance;
constexpr DeltaReason PAID_ON_THEIR_OWN[] = {DeltaReason::ProgressiveJackpot, DeltaReason::BoldPlayBonus,
                                             DeltaReason::SideBet};

bool IsChipWin(const Balances::Delta& delta) {
  return delta.currencyType == DeltaCurrencyType::Credits && delta.amount > 0;
}

/// Empty when nothing is.
std::string_view WhatIsMissing(const GameState& table) {
  if (!table.commonBlock) return "a common block";
  // From has already padded a shorter list, so another size here means more than three seats.
  if (table.state.seats.size() != SEAT_COUNT) return "three seats at most";
  for (const Seat& seat : table.state.seats) {
    if (seat.hands.empty()) continue;
    if (seat.hands.size() > 2) return "two hands a seat at most";
    // The last hand may have a single card, as after a split, but the first needs two. With one
    // hand, front and back are the same.
    if (seat.hands.front().cards.size() < 2 || seat.hands.back().cards.empty()) return "every hand's cards";
    if (!table.HasSwing()) return "a card of the dealer";
  }
  if (table.HasSwing() && !table.IsSwingOver() && !table.SeatAt(table.state.activeHandAddress.seatId))
    return "a hand whose turn it is";
  return {};
}

}  // namespace

HandPosition HandPositionOf(int seatIndex) {
  constexpr HandPosition PLACES[] = {HandPosition::HR, HandPosition::HC, HandPosition::HL};
  if (seatIndex == -1) return HandPosition::DEALER;
  return seatIndex >= 0 && seatIndex < SEAT_COUNT ? PLACES[seatIndex] : HandPosition::NONE;
}

std::shared_ptr<const GameState> GameState::From(const BlackjackGameState& answer) {
  const auto table = std::make_shared<GameState>(
      GameState{answer.allowedMoves, answer.state, answer.jackpot, answer.commonValue, {}});
  if (table->state.seats.size() < SEAT_COUNT) table->state.seats.resize(SEAT_COUNT);
  if (const std::string_view missing = WhatIsMissing(*table); !missing.empty()) {
    KQLog::LogError("The table's answer can't be played. Expected: " + std::string(missing));
    return nullptr;
  }
  if (answer.commonValue->balances) table->balances = *answer.commonValue->balances;
  return table;
}

// One unknown flag makes this false for all moves, Deal among them, so IsSwingOver is false then,
// too.
bool GameState::Allows(GameActions move) const {
  return Has(KNOWN_MOVES, allowedMoves) && Has(allowedMoves, move);
}

bool GameState::HasDealerBlackjack() const {
  const Blackjack::Hand& hand = state.dealerHand;
  return hand.handResult == HandResult::Blackjack || (hand.cards.size() == 2 && hand.value == 21);
}

int GameState::AllowedActiveSeatCount() {
  const Ref<BlackjackGameManager> games = BlackjackGameManager::GetInstance();
  return 1 + games->IsSeatRightUnlocked() + games->IsSeatLeftUnlocked();
}

// -1, the dealer's turn, gives none just like an empty seat; WhatIsMissing uses this to find a
// turn without a hand.
const Seat* GameState::SeatAt(int seatIndex) const {
  if (seatIndex < 0 || seatIndex >= std::ssize(state.seats)) return nullptr;
  return state.seats[seatIndex].hands.empty() ? nullptr : &state.seats[seatIndex];
}

// Cuts each delta before adding: 7.5 and 7.5 bring 14, not 15. Losses, other currencies and deltas
// without a hand are left out.
std::int64_t GameState::GetGameplayWinning() const {
  Decimal sum;
  for (const Balances::Delta& delta : balances.deltas) {
    if (IsChipWin(delta) && delta.associatedHand && !std::ranges::count(PAID_ON_THEIR_OWN, delta.reason))
      sum += delta.amount.Truncate();
  }
  return sum.ToInt64();
}

bool GameState::IsLadyLuckTriggered() const {
  return std::ranges::any_of(balances.deltas, [](const Balances::Delta& delta) {
    return IsChipWin(delta) && delta.reason == DeltaReason::LadyLuckBonus;
  });
}

}  // namespace Velmora
