#pragma once
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "game/net/models/Common.h"

namespace Velmora {

/// What a hand makes; "natural" is without a joker.
NAMED_ENUM(HandWinType, None, NaturalRoyalFlush, RoyalFlush, NaturalStraightFlush, StraightFlush,
           NaturalFourOfAKind, FourOfAKind, NaturalFullHouse, FullHouse, NaturalFlush, Flush, NaturalStraight,
           Straight, NaturalThreeOfAKind, ThreeOfAKind, NaturalTwoPair, TwoPair, NaturalJacksOrBetter,
           JacksOrBetter, NaturalPair, Pair);

/// Blackjack has cards and hands of its own.
namespace VideoPoker {

NAMED_ENUM(Rank, Unknown = 0, Two = 2, Three, Four, Five, Six, Seven, Eight, Nine, Ten, Jack, Queen, King,
           Ace, Joker);
NAMED_ENUM(Suit, Hearts, Spades, Diamonds, Clubs);

/// A playing card as the server writes it.
struct Card {
  /// "Ah" is the ace of hearts, "AH" the same where it is part of what the hand makes. Throws
  /// `std::out_of_range` for what is no card.
  explicit Card(std::string_view compactString);

  Rank rank;
  Suit suit;
  bool participatesInWinningHand;
};

/// Five cards, and what they win.
struct Hand {
  Hand() = default;
  /// The texts of its cards in a row: "AhAd7s7cRS".
  explicit Hand(std::string_view compactString);

  std::vector<Card> cards;
  HandWinType winType = HandWinType::None;
  std::optional<Decimal> winAmount;
};

}  // namespace VideoPoker

/// What the player can bet, and what he bets now.
struct VPMeta {
  struct Wager {
    Decimal cumulativeWager, perHandWager;
    int numberOfHandsBeingPlayed = 0;
    void Describe(ModelTable& table);
  };

  /// The denominations on offer.
  std::vector<int> chips;
  Wager currentWager;
  void Describe(ModelTable& table);
};

/// The hands of one game.
struct GamePlayState {
  VideoPoker::Hand initialHand;
  /// After the draw, one for each hand that is played.
  std::vector<VideoPoker::Hand> drawnHands;
};

/// A deal with all that is known of it.
struct SwingState {
  std::shared_ptr<Common> common;
  VPMeta vpMeta;
  /// None when no hand is in play.
  std::optional<GamePlayState> state;
};

/// The same as the server sends it, with the wins beside the hands.
struct WireFormatGamePlayState {
  VideoPoker::Hand initialHand;
  HandWinType initialHandWinType = HandWinType::None;
  std::vector<VideoPoker::Hand> drawnHands;
  std::vector<HandWinType> drawnHandsWinTypes;
  void Describe(ModelTable& table);
};

/// The same as the server tells it, with the drawn hands' wins among the changes of the balances.
struct WireFormatSwingState : ModelWithCommon {
  VPMeta vpMeta;
  std::optional<WireFormatGamePlayState> state;

  SwingState ToSwingState() const;
  void Describe(ModelTable& table);
};

/// What one kind of win pays, by the number of coins.
struct PayTableEntry {
  HandWinType handWinType = HandWinType::None;
  std::vector<Decimal> payouts;
  void Describe(ModelTable& table);
};

/// One row of the paytable.
struct WinPayInfo {
  HandWinType winType = HandWinType::None;
  /// The higher the better; 0 is the worst win.
  int valueOrder = 0;
  std::vector<int> pays;
};

/// What each kind of hand pays.
struct Paytable {
  /// The game's own.
  static Paytable JacksOrBetter();

  std::vector<WinPayInfo> winPays;
};
/// The server's table begins with the best win, the game's own with the worst.
Paytable ToPaytable(const std::vector<PayTableEntry>& rows);

}  // namespace Velmora
