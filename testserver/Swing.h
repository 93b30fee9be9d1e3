#pragma once
#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value/Decimal.h"

namespace Velmora {

class Json;
class ModelTable;
class Random;

namespace ServerSide {

constexpr int SEATS = 3;  // from the right, as the player sees them
constexpr int MIDDLE_SEAT = 1;

enum Move { Deal = 1, Hit = 2, Stand = 4, DoubleDown = 8, Split = 16, Insurance = 32 };
enum class HandResult { InProgress, InsurancePending, Waiting, Busted, Lose, Push, Win, Blackjack };

/// A playing card.
struct Card {
  int rank = 0, suit = 0;  // from the ace, 1, to the king, 13; hearts, spades, diamonds, clubs
  int Value() const { return rank == 1 ? 11 : rank > 10 ? 10 : rank; }
};

/// The cards of the dealer or of one of a seat's hands, with its bet.
struct Hand {
  std::vector<Card> cards;
  Decimal wager;
  /// Of the wager; the rest is free.
  Decimal paid;
  HandResult result = HandResult::Waiting;
  bool done = false;

  int LowValue() const;   ///< with all aces as 1
  int HighValue() const;  ///< the best value: with an ace as 11 if that is no bust
  bool HasTwoCardsOf21() const { return cards.size() == 2 && HighValue() == 21; }
};

/// A change of the player's chips.
struct Payment {
  enum Reason { GamePlay, SideBet, Jackpot };
  Decimal amount;
  Reason reason;
  int seat, hand;
};

/// What a side bet is on, and what it returns with its stake.
enum class SideBetOn {
  Nothing,
  Pair,        ///< the seat's first two cards have one rank: 16 times, with the deal
  DealerBust,  ///< 3 times, at the end; he draws for it alone, too
  TwentyOne,   ///< of the seat's first hand: 5 times, or the pot with four cards or more; when the seat is
               ///< done
};

/// In what the tables differ.
struct Rules {
  /// Doubling two cards without an ace that make 9 to 11, and splitting any pair but tens, cost nothing.
  bool hasFreeBets = false;
  /// A dealer's 22 is no bust: it pushes all waiting hands.
  bool pushesOn22 = false;
  /// So often the dealer throws away two cards that make 18 to 20, and draws two more.
  int dealerRedraws = 0;
  SideBetOn sideBet = SideBetOn::Nothing;
  void Describe(ModelTable& table);
};

/// A hand's place as the game reads it.
Json HandAddress(int seat, int hand);

/// All 52 cards, two letters each: "AS" is the ace of spades, "TH" the ten of hearts. Those in `first` come
/// first. Throws `std::invalid_argument` for what is no card, or is there twice.
std::string ShuffledDeck(Random& random, std::string_view first = "");

/// One round of blackjack with one deck, from the deal to the last payment.
///
/// The dealer stands on every 17. When he shows an ace he offers insurance for half the bet, which pays 2 to
/// 1, or "even money" for a blackjack; then, as with a ten, he looks at his hidden card. Blackjack pays 3 to
/// 2. Two cards of one value can be split once, aces get one card each. Any two cards can be doubled.
class Swing {
 public:
  /// What decides it all, and so all that is kept of it.
  struct Record {
    Rules rules;
    std::string deck;
    std::vector<Decimal> wagers, sideBets;  // for each seat
    Decimal pot;
    std::vector<int> moves, insuredSeats;
    void Describe(ModelTable& table);
  };

  Swing() = default;  ///< the table while nothing is dealt
  explicit Swing(Record record);

  int AllowedMoves() const;
  /// One of the allowed moves. `insured` goes with the answer to an offered insurance.
  void Play(Move move, std::vector<int> insured = {});

  const Record& ToKeep() const { return record; }
  bool IsOver() const { return phase == Phase::Over; }
  /// What the last move, or the deal, has cost and brought.
  std::span<const Payment> Payments() const { return payments; }
  /// Of the whole swing so far.
  std::span<const Payment> SideBetWins() const { return sideBetWins; }
  /// What the player has paid for his hands, and what the swing has brought him beyond all that it has cost.
  Decimal Wagered() const;
  Decimal Won() const { return won; }

  /// None on a seat without a bet.
  std::span<const Hand> HandsAt(int seat) const { return seats[seat].hands; }
  /// The one whose turn it is; none when no hand can be played.
  const Hand* ActiveHand() const {
    return phase == Phase::Play ? &seats[activeSeat].hands[activeHand] : nullptr;
  }

  /// "State" as the game reads it. The dealer's hidden card isn't in it before he shows it.
  Json State() const;

 private:
  enum class Phase { Insurance, Play, Over };
  struct Seat {
    std::vector<Hand> hands;  // none without a bet
    Decimal insurance;
    bool evenMoney = false, hasWonSideBet = false;
  };

  Card Draw();
  void Pay(int seat, int hand, Decimal amount, Payment::Reason reason = Payment::GamePlay);
  void DealCards();
  void RedrawDealer();
  void WinSideBet(int seat, Decimal amount, Payment::Reason reason = Payment::SideBet);
  void JudgePair(int seat);
  void JudgeTwentyOne(int seat);
  bool IsFree(Move move, const Hand& hand) const;
  void Insure();
  void BeginPlay();
  void GoOn();
  bool HasToDraw() const;
  void Settle();
  HandResult ResultOf(const Hand& hand) const;
  Json WriteSeat(const Seat& seat, int id) const;

  Record record;
  std::size_t drawn = 0;
  std::array<Seat, SEATS> seats;
  Hand dealer;
  std::vector<Hand> discarded;
  Phase phase = Phase::Over;
  int activeSeat = 0, activeHand = 0;
  std::vector<Payment> payments, sideBetWins;
  Decimal won;
};

}  // namespace ServerSide
}  // namespace Velmora
