/*
 * Checks Swing without a server, by adding up its signed payments and comparing them with what the
 * cards say. The first test plays thousands of random rounds from a fixed seed, where Outcome
 * works out the result independently of the payments. The second gives the dealer chosen cards to
 * see when he must draw for a side bet. After the deal and after each move the payments have to be
 * collected, as Payments tells only those of the latest step.
 */
#include <gtest/gtest.h>
#include <set>

#include "engine/value/Random.h"
#include "engine/value/json/Json.h"
#include "engine/value/json/ModelTable.h"
#include "testserver/Swing.h"

namespace Velmora::ServerSide {
namespace {

Decimal Sum(const Swing& swing) {
  Decimal sum;
  for (const Payment& payment : swing.Payments()) sum += payment.amount;
  return sum;
}

/// What the player has won or lost, from the cards alone.
Decimal Outcome(const Json& state, const Swing::Record& record) {
  const bool dealerHasBlackjack = state["DealerHand"]["HandResult"].Text() == "7";
  Decimal sum;
  for (int i = 0; i < SEATS; ++i) {
    const Json& hands = state["Seats"][i]["Hands"];
    const bool isInsured = std::ranges::count(record.insuredSeats, i);
    // A split hand may also reach 21 with two cards, but that is no blackjack, hence the single
    // hand.
    const bool isNatural =
        hands.Size() == 1 && hands[0]["Cards"].Size() == 2 && hands[0]["Value"].Text() == "21";
    for (const Json& hand : hands.Items()) {
      // Results 0 to 2 should not be left on a finished hand; their 99 would throw the sum far off
      // and fail the test.
      constexpr Decimal SHARES[] = {99, 99, 99, -1, -1, 0, 1, 1.5_dec};  // by result
      // An insured blackjack wins exactly its bet whatever the dealer holds, so the insurance is
      // not counted again below.
      const bool isEvenMoney = isInsured && isNatural;
      sum += As<Decimal>(hand["Wager"]) * (isEvenMoney ? 1 : SHARES[As<int>(hand["HandResult"])]);
    }
    // Insurance costs half the bet, rounded down, and pays two to one: a bet of 25 puts up 12,
    // which brings 24 or loses 12.
    if (isInsured && !isNatural) sum += (record.wagers[i] / 2).Floor() * (dealerHasBlackjack ? 2 : -1);
    if (record.sideBets[i] == 0) continue;
    // After a split the first two cards begin the two hands.
    const Json& second = hands.Size() > 1 ? hands[1]["Cards"][0] : hands[0]["Cards"][1];
    const bool isPair = hands[0]["Cards"][0]["Rank"].Text() == second["Rank"].Text();
    sum += record.sideBets[i] * (isPair ? 15 : -1);
  }
  return sum;
}

TEST(SwingTest, NoChipIsMadeOrLostWhateverIsPlayed) {
  Random random(5);
  int splits = 0, insured = 0;
  for (int round = 0; round < 5'000; ++round) {
    Swing::Record bets{.rules = {.sideBet = SideBetOn::Pair}, .deck = ShuffledDeck(random)};
    for (int i = 0; i < SEATS; ++i) {
      // The seat whose turn it is always bets, so no round is without a wager, and a side bet
      // needs a wager on its seat.
      bets.wagers.push_back(i == round % SEATS || random.Chance(0.5f) ? random.Whole(10, 101) : 0);
      bets.sideBets.push_back(bets.wagers[i] > 0 && random.Chance(0.5f) ? 5 : 0);
    }
    Swing swing(bets);
    Decimal sum = Sum(swing);
    while (!swing.IsOver()) {
      ASSERT_EQ(swing.State()["DealerHand"]["Cards"].Size(), 1u) << "the hidden card is shown too early";
      // Moves are single bits, so random bits are drawn until one lies in the mask of allowed
      // moves.
      int move = 0;
      while (!(move & swing.AllowedMoves())) move = 1 << random.Whole(6);
      std::vector<int> seats;
      // Only insurance names seats, and the list may stay empty.
      for (int i = 0; move == Insurance && i < SEATS; ++i) {
        if (bets.wagers[i] > 0 && random.Chance(0.5f)) seats.push_back(i);
      }
      swing.Play(Move(move), seats);
      sum += Sum(swing);
      // Rebuilding the swing from its record after each move must give the same state, down to the
      // written text.
      ASSERT_EQ(Swing(swing.ToKeep()).State().Write(), swing.State().Write()) << "it is kept otherwise";
    }
    const Json state = swing.State();
    ASSERT_EQ(sum, swing.Won());
    ASSERT_EQ(sum, Outcome(state, swing.ToKeep())) << ToJson(swing.ToKeep()).Write() << state.Write();

    std::set<std::string> cards;
    std::size_t count = 0;
    const auto take = [&](const Json& hand) {
      for (const Json& card : hand["Cards"].Items()) cards.insert(card.Write());
      count += hand["Cards"].Size();
    };
    take(state["DealerHand"]);
    for (const Json& seat : state["Seats"].Items()) {
      for (const Json& hand : seat["Hands"].Items()) take(hand);
      splits += seat["Hands"].Size() == 2;
    }
    // The set drops repeated cards while the count keeps them, so the two differ as soon as a card
    // appears twice.
    ASSERT_EQ(cards.size(), count) << "a card came twice";
    insured += int(swing.ToKeep().insuredSeats.size());
  }
  // Makes sure that the random play did reach splits and insurance often enough to test them.
  EXPECT_GT(splits, 100);
  EXPECT_GT(insured, 100);
}

TEST(SwingTest, ABetThatTheDealerBustsIsPlayedWhateverBecomesOfTheHand) {
  Random random(1);
  // A bust, and a blackjack; the dealer has 16 and draws a ten.
  for (const auto& [cards, moves] : {std::pair{"TS 9H 6D 7C KS TD", 1}, std::pair{"TS 9H AD 7C TD", 0}}) {
    for (const int bet : {0, 10}) {
      Swing swing({.rules = {.sideBet = SideBetOn::DealerBust},
                   .deck = ShuffledDeck(random, cards),
                   .wagers = {0, 100, 0},
                   .sideBets = {0, bet, 0}});
      for (int i = 0; i < moves; ++i) swing.Play(Hit);
      ASSERT_TRUE(swing.IsOver());
      // The dealer draws his third card only for the side bet, since the player's hand is already
      // decided.
      EXPECT_EQ(swing.State()["DealerHand"]["Cards"].Size(), bet ? 3u : 2u);
      EXPECT_EQ(swing.SideBetWins().size(), bet ? 1u : 0u);
    }
  }
}

}  // namespace
}  // namespace Velmora::ServerSide
