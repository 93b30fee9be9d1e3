/*
 * Plays whole swings through the table's buttons against the test server and compares chips, cards
 * and requests at the end. Fixed cards and moves cover the outcomes of one seat; further tests
 * cover three seats, the way from the lobby and back, and the lines told to the analysts. One test
 * presses buttons at random and holds the table's hand values against the server's after each
 * swing.
 */
#include <gmock/gmock.h>

#include "engine/value/Random.h"
#include "engine/value/Text.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/table/hands/CardList.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/AnalyticsLines.h"

namespace Velmora {
namespace {

/// One swing of 50 chips on the middle seat.
struct SwingCase {
  // Cards come in the order player, dealer, player, dealer, then as drawn; the second hand of a
  // split gets its card only when the first is done. SplitWithABustAndADouble: 8 6 K loses 50 and
  // 8 3 9 wins with 100 staked, so 50 are won.
  const char *name, *cards, *moves, *cardsAtTheEnd;
  Decimal won;
};
// A hand without a Stand ends by itself, as on 21, after a double or after split aces. A split A K
// is paid 50 and not 75 like a blackjack, which the lost A 5 cancels to 0.
const SwingCase SWINGS[] = {
    {"Win", "TS 9H KD 8C", "Stand", "T K, 9 8", 50},
    {"Lose", "TS 9H 7D KC", "Stand", "T 7, 9 K", -50},
    {"Push", "TS 9H 9D KC", "Stand", "T 9, 9 K", 0},
    {"Bust", "TS 9H 6D 7C 9S", "Hit", "T 6 9, 9 7", -50},
    {"TwentyOneStandsByItself", "5S 9H 6D 9C 2S 8S", "Hit Hit", "5 6 2 8, 9 9", 50},
    {"DealerBusts", "TS 6H 3D 4C 5S QS", "Stand", "T 3, 6 4 5 Q", 50},
    {"Blackjack", "AS 9H KD 7C", "", "A K, 9 7", 75},
    {"DealerBlackjack", "TS KH 9D AC", "", "T 9, K A", -50},
    {"BothBlackjack", "AS KH QD AC", "", "A Q, K A", 0},
    {"DoubleWins", "5S 9H 6D 8C 9S", "Double", "5 6 9, 9 8", 100},
    {"InsurancePays", "TS AH 9D KC", "InsureButton", "T 9, A K", 0},
    {"InsuranceLost", "TS AH KD 7C", "InsureButton Stand", "T K, A 7", 25},
    {"InsuranceDeclined", "TS AH 9D KC", "InsureDone", "T 9, A K", -50},
    {"EvenMoneyAgainstABlackjack", "AS AH KD KC", "InsureButton", "A K, A K", 50},
    {"EvenMoneyAgainstNone", "AS AH KD 7C", "InsureButton", "A K, A 7", 50},
    {"EvenMoneyDeclined", "AS AH KD 7C", "InsureDone", "A K, A 7", 75},
    {"SplitWithABustAndADouble", "8S 9H 8D 8C 6S KS 3S 9S", "Split Hit Double", "8 6 K / 8 3 9, 9 8", 50},
    {"SplitAcesGetOneCardEach", "AS 9H AD 9C KS 5S", "Split", "A K / A 5, 9 9", 0},
};

class SwingTest : public TableTest, public testing::WithParamInterface<SwingCase> {};
INSTANTIATE_TEST_SUITE_P(Table, SwingTest, testing::ValuesIn(SWINGS),
                         [](const auto& info) { return info.param.name; });

TEST_P(SwingTest, EndsWithTheServersCardsAndChips) {
  SitDown();
  Bet(50);
  Play(GetParam().cards, GetParam().moves);
  EXPECT_EQ(ChipsAtRest(), 5000 + GetParam().won);
  EXPECT_EQ(CardsOnTable(), GetParam().cardsAtTheEnd);
  EXPECT_EQ(Sent("AcknowledgeSwingResolution").size(), 1);
}

TEST_F(TableTest, ANewcomerTapsHisWayFromTheLobbyToASwingAndBack) {
  Start({.levelsUp = true});
  server.DealNext("TS 9H KD 8C");
  WalkIn("BlackjackMenu", "corvel");
  Moves("Stand");  // His first bet is placed for him.
  Until([&] { return table->isGameEnded; });
  EXPECT_EQ(ChipsAtRest(), 5100);
  Tap("BackButton");
  Find("tarnhold");
}

TEST_F(TableTest, ThreeSeatsArePlayedFromTheRight) {
  SitDown();
  Seconds(1);
  Bet(100, RIGHT);
  Bet(50, MIDDLE);
  Bet(10, MIDDLE);
  Bet(500, LEFT);
  // T T on the right wins 100, 8 3 6 in the middle pushes with the dealer's 17, and A Q on the
  // left is paid 750 without a move.
  Deal("TS 8H AS 9C TD 3D QH 8C 6C");
  UntilAsked();
  Picture("table_pair");
  EXPECT_EQ(table->activeIndex, RIGHT);
  EXPECT_TRUE(CanTap("Split"));
  Moves("Stand");
  UntilAsked();
  Picture("table_play");
  EXPECT_FALSE(CanTap("Split"));
  Moves("Hit Stand");
  EXPECT_EQ(ChipsAtRest(), 5000 + 100 + 0 + 750);
  EXPECT_EQ(Sent("Deal").back()["Wagers"].Write(), "[100,60,500]");
  Picture("table_end");
}

TEST_F(TableTest, WhateverIsDealtAndPressedTheTableAgreesWithTheServer) {
  SitDown(Regular(50000, 2), "tarnhold");
  for (const int seat : {RIGHT, MIDDLE, LEFT}) Bet(10, seat);
  TapSideBet();
  const char* const BUTTONS[] = {"InsureButton", "InsureDone", "Hit", "Stand", "Double"};
  Random chance(7);
  for (int swing = 0; swing < 30 && !HasFailure(); ++swing) {
    Deal();
    // UntilAsked runs before each look at isGameEnded, so it has to return at the end of a swing
    // too. A button that can't be tapped now just costs a round.
    for (UntilAsked(); !table->isGameEnded; UntilAsked()) {
      const char* button = CanTap("Split") ? "Split" : BUTTONS[chance.Whole(int(std::size(BUTTONS)))];
      if (CanTap(button)) Tap(button);
    }
    ChipsAtRest();
    for (const int seat : {RIGHT, MIDDLE, LEFT}) {
      // Cards(true) is the split hand, which has the id 1 in the server's state.
      for (const PlayerHand& hand : table->state->SeatAt(seat)->hands)
        EXPECT_EQ(table->handController->players[seat]->Cards(hand.id == 1)->value.high, hand.value);
    }
    EXPECT_EQ(table->handController->dealer->Cards(false)->value.high, table->state->state.dealerHand.value);
  }
}

TEST_F(TableTest, TheAnalystsHearOfEachMoveWithItsHand) {
  SitDown();
  const AnalyticsLines told(Listener());
  Bet(50);
  Play("8S 9H 8D 8C AS KS 3S 9S", "Split Hit Stand Double");
  ChipsAtRest();
  // Each line shows the hand before its move: the hit finds 8 and an ace counted as 11, the double
  // finds 8 and 3 in the second hand, HC2, with the bet already at 100.
  told.ExpectOnce({{"Split", "st3: HC v: 50 bet_amt: 50 DH: 9 1: 8 2: 8"},
                   {"Hit", "st3: HC v: 9 bet_amt: 50 DH: 9 1: 8 2: 11"},
                   {"DoubleDown", "st3: HC2 v: 100 bet_amt: 100 DH: 9 1: 8 2: 3"}});
}

}  // namespace
}  // namespace Velmora
