#pragma once
#include <string>
#include <vector>

#include "game/net/models/Common.h"
#include "game/net/models/games/Jackpots.h"

namespace Velmora {

/// What the player may do now, all of it together. With Deal the last swing is over.
NAMED_FLAGS(GameActions, None = 0, Deal = 1, Hit = 2, Stand = 4, DoubleDown = 8, Split = 16, Insurance = 32);
NAMED_ENUM(HandResult, Unknown = -1, InProgress, InsurancePending, Waiting, Busted, Lose, Push, Win,
           Blackjack);

/// Video poker has cards and hands of its own.
namespace Blackjack {

NAMED_ENUM(Rank, Unknown, Ace, Two, Three, Four, Five, Six, Seven, Eight, Nine, Ten, Jack, Queen, King);
NAMED_ENUM(Suit, Hearts, Spades, Diamonds, Clubs, Unknown);

/// A playing card as the server deals it.
struct Card {
  Rank rank = Rank::Unknown;
  Suit suit = Suit::Hearts;
  int value = 0;

  bool operator==(const Card&) const = default;
  void Describe(ModelTable& table);
};

/// The dealer's, or what all hands have in common.
struct Hand {
  std::vector<Card> cards;
  /// As the server counts: an ace as 11 and as 1, what holds, and all there are.
  int highValue = 0, lowValue = 0, value = 0;
  std::vector<int> values;
  HandResult handResult = HandResult::InProgress;
  int splits = 0;
  int seatId = 0;

  bool operator==(const Hand&) const = default;
  void Describe(ModelTable& table);
};

}  // namespace Blackjack

/// One of a seat's hands, with its bet.
struct PlayerHand : Blackjack::Hand {
  /// Its number within the seat; a split adds hands.
  int id = 0;
  Decimal wager;
  /// The card for the player's collection that has been dealt with the hand, or empty.
  std::string collectibleId;

  bool HasCollectible() const { return !collectibleId.empty(); }
  bool operator==(const PlayerHand&) const = default;
  void Describe(ModelTable& table);
};

/// One of the player's places at the table, with its bets and hands.
struct Seat {
  int id = 0;
  int activeHandId = 0;
  std::vector<PlayerHand> hands;
  Decimal wager, sideBet;

  bool operator==(const Seat&) const = default;
  void Describe(ModelTable& table);
};

/// All that lies on a table. When it differs from what lay there before, the server has acted.
struct BlackjackState {
  /// The hand whose turn it is.
  HandAddress activeHandAddress;
  Blackjack::Hand dealerHand;
  std::vector<Seat> seats;
  /// Those that the DrelmJack table's dealer has thrown away before the one that stands, the first one first.
  std::vector<Blackjack::Hand> discardedDealerHands;

  bool operator==(const BlackjackState&) const = default;
  void Describe(ModelTable& table);
};

/// The answer to every move at a table.
struct BlackjackGameState : ModelWithCommon {
  BlackjackState state;
  JackpotState jackpot;
  GameActions allowedMoves = GameActions::None;
  void Describe(ModelTable& table);
};

/// Each kind of table answers with a type of its own.
struct SingleDeckGameState : BlackjackGameState {};
struct FreeBetGameState : BlackjackGameState {};
struct ProgressiveGameState : BlackjackGameState {};
struct DrelmJackGameState : BlackjackGameState {};

/// Both lists have an entry for every seat, in the seats' order.
struct DealRequest {
  std::vector<Decimal> wagers, sideBets;
  void Describe(ModelTable& table);
};

/// For every seat whether the player takes the insurance.
struct InsuranceRequest {
  std::vector<bool> insuranceAccepted;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
