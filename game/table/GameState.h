#pragma once
#include <cstdint>
#include <memory>
#include <optional>

#include "game/framework/storage/PersistentLocalPrefsManager.h"
#include "game/net/models/Balances.h"
#include "game/net/models/games/BlackjackTables.h"

namespace Velmora {

/// Seats are counted from the right, as the player sees them: 0 is HR, 1 HC, 2 HL.
constexpr int SEAT_COUNT = 3, RIGHT_SEAT = 0, MIDDLE_SEAT = 1, LEFT_SEAT = 2;
NAMED_ENUM(HandPosition, HL, HC, HR, DEALER, NONE);
/// While no seat has the turn (-1) it is the dealer's.
HandPosition HandPositionOf(int seatIndex);

/// When the player wants to be offered insurance; otherwise it is declined for him.
NAMED_ENUM(InsuranceOption, Always, BlackjackOnly, Never);
inline const std::string_view INSURANCE_OPTION_KEY = PersistentLocalPrefsManager::Keep("InsuranceOption", 0);

/// An answer of the server at any of the four tables, checked so that the table can trust it: there are
/// `SEAT_COUNT` seats, of which the empty ones have no hands; no seat has more than two hands, and its first
/// has two cards at least; the dealer has a card when a seat has; the seat whose turn it is has a hand.
struct GameState {
  /// None, and logged, when the answer doesn't keep these promises.
  static std::shared_ptr<const GameState> From(const BlackjackGameState& answer);

  GameActions allowedMoves = GameActions::None;
  BlackjackState state;
  JackpotState jackpot;
  /// Never none: bold play, even money, bonus games, collectibles.
  std::shared_ptr<const Common> commonBlock;
  /// Without deltas when the answer had none.
  Balances balances;

  /// A move that this version doesn't know forbids all.
  bool Allows(GameActions move) const;
  /// There are cards on the table, of a swing in play or of one that is over.
  bool HasSwing() const { return !state.dealerHand.cards.empty(); }
  bool IsSwingOver() const { return Allows(GameActions::Deal); }
  /// Whatever his result is called: it is a push when a seat has one, too.
  bool HasDealerBlackjack() const;
  /// None for an empty seat.
  const Seat* SeatAt(int seatIndex) const;

  /// 1 to 3, by what the player has unlocked by now.
  static int AllowedActiveSeatCount();

  /// What the hands have brought, in whole chips; side bets, jackpots and bold play are paid on their own.
  std::int64_t GetGameplayWinning() const;
  bool IsLadyLuckTriggered() const;
};

}  // namespace Velmora
