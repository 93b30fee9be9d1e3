// What lies on the felt when the swing is over.
#include "engine/text/RichText.h"
#include "game/table/chips/ChipBox.h"
#include "game/table/chips/Counters.h"
#include "game/table/hands/SeatCounters.h"
#include "game/table/hands/SeatEffects.h"
#include "tests/game/table/BettingTest.h"
#include "testserver/Casino.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora {
namespace {

using Values = std::vector<int>;

// Cards are dealt in the order player, dealer's open card, player, dealer's hidden card, then as
// drawn. onFelt is what the pile holds at the end, stake included, and won is the change of the
// balance. InsurancePays: the insurance costs 12, the whole part of half of 25, and comes back as
// 36, while the bet is lost, so 24 - 25 = -1.
struct PayCase {
  const char *name, *cards, *moves;
  Decimal onFelt, won;
};
/// For a bet of 25.
const PayCase PAYS[] = {
    {"BlackjackToTheHalfChip", "AS 9H KD 7C", "", 62.5_dec, 37.5_dec},
    {"BlackjackAfterDeclinedEvenMoney", "AS AH KD 7C", "InsureDone", 62.5_dec, 37.5_dec},
    {"EvenMoney", "AS AH KD 7C", "InsureButton", 50, 25},
    {"EvenMoneyAgainstABlackjack", "AS AH KD KC", "InsureButton", 50, 25},
    {"InsurancePays", "TS AH 9D KC", "InsureButton", 36, -1},
    {"InsuranceLost", "TS AH KD 7C", "InsureButton Stand", 50, 13},
    {"Push", "TS 9H 9D KC", "Stand", 25, 0},
    {"Double", "5S 9H 6D 8C 9S", "Double", 100, 50},
    {"SecondHandDoubled", "8S 9H 8D 8C 6S KS 3S 9S", "Split Hit Double", 100, 25},
    {"BothHandsWin", "8S 9H 8D 8C TS KS", "Split Stand Stand", 100, 50},
};

class PayTest : public BettingTest, public testing::WithParamInterface<PayCase> {};
INSTANTIATE_TEST_SUITE_P(Seats, PayTest, testing::ValuesIn(PAYS),
                         [](const auto& info) { return info.param.name; });

TEST_P(PayTest, TheChipsOnTheFeltAreWhatTheServerPaid) {
  SitDown();
  // Bet(10) falls short of this minimum, so the seat ends up with the 25 on which the amounts of
  // the cases rest.
  table->minBetLimit = 25;
  Bet(10);
  Play(GetParam().cards, GetParam().moves);
  EXPECT_EQ(ChipsAtRest(), 5000 + GetParam().won);
  EXPECT_EQ(Pile()->Worth(), GetParam().onFelt);
  Picture(std::string("pay_") + GetParam().name);
}

TEST_F(BettingTest, ABlackjackIsPaidAfterTheInsuranceWhileOthersStillPlay) {
  SitDown();
  for (const int seat : {RIGHT, MIDDLE, LEFT}) Bet(100, seat);
  // Cards go round from the right seat to the dealer, twice: T K on the right, A K in the middle,
  // A Q on the left and A 7 for the dealer. That brings 100, then 150 for the blackjack and 100 of
  // even money.
  Deal("TS AS AD AH KD KS QD 7C");
  UntilAsked();
  Tap(SeatAt(LEFT)->counters->insureButton->Find("InsureButton"));
  Tap("InsureDone");
  Until([&] { return CanTap("Stand"); });
  Seconds(1);
  EXPECT_EQ(Pile(MIDDLE)->Worth(), 250);
  EXPECT_EQ(Pile(LEFT)->Worth(), 200) << "even money";
  Moves("Stand");
  EXPECT_EQ(ChipsAtRest(), 5350);
}

TEST_F(BettingTest, EachSeatIsInsuredByItself) {
  SitDown();
  for (const int seat : {RIGHT, MIDDLE, LEFT}) Bet(100, seat);
  Deal("TS AS 9S AH 9D KD 9C KC");
  UntilAsked();
  Tap(SeatAt(LEFT)->counters->insureButton->Find("InsureButton"));
  Seconds(0.6);
  Picture("bet_insurance");
  EXPECT_EQ(Balance(), 4650);
  Tap("InsureDone");
  // The dealer's A K takes 100 from the right seat and pushes with the blackjack in the middle.
  // The left seat comes out even, as its insurance wins the 100 that its bet loses.
  EXPECT_EQ(ChipsAtRest(), 4900);
}

TEST_F(BettingTest, InsuranceThatCannotBePaidIsNeitherTakenNorGivenBack) {
  SitDown(Regular(120));
  Bet(100);
  Deal("TS AH 9D 7C");
  EXPECT_TRUE(OffersChipsAfter([&] { Tap("InsureButton"); }));
  EXPECT_FALSE(SeatAt(MIDDLE)->isInsure);
  EXPECT_TRUE(Shows("SKIP"));
  // Clearing the stake must not return an insurance of 50 that was never taken: 120 - 100 stays
  // 20.
  table->stake = {};
  EXPECT_EQ(Balance(), 20);
}

TEST_F(BettingTest, WhatBothHandsOfASplitWinCanBeRead) {
  SitDown();
  Bet(100);
  Play("8S 9H 8D 8C TS TD KS KC", "Split Stand Stand");
  // Both texts have to exist before box() reads them by index.
  Until([&] { return All("BetWinningsText").size() == 2; });
  Seconds(0.2);
  Picture("pay_split");
  const auto box = [&](int i) { return All("BetWinningsText")[i]->FirstBelow<RichText>()->WorldBounds(); };
  EXPECT_GT(box(0).center.y - box(1).center.y, 0.8f * box(0).size.y);
}

TEST_F(BettingTest, OverAnEmptyCircleThePlaqueTellsWhatTheNextDealBets) {
  const struct {
    const char *cards, *moves, *picture;
  } cases[] = {
      {"5S 9H 6D TC 2S", "Double", "bet_plaque_after_a_double"},
      {"8S 9H 8D TC TS 2D 4D", "Split Stand Double", "bet_plaque_after_a_split"},
  };
  SitDown();
  Bet(100);
  // Both swings are lost to the dealer's 19, which clears the circle. The plaque then has to show
  // the plain bet of 100, neither doubled nor split, and the last deal sends just that.
  for (const auto& [cards, moves, picture] : cases) {
    SCOPED_TRACE(moves);
    Play(cards, moves);
    ChipsAtRest();
    EXPECT_EQ(Pile()->Worth(), 0);
    TapCircle(MIDDLE);
    Seconds(0.5);
    Picture(picture);
    EXPECT_EQ(SeatAt(MIDDLE)->counters->betCounter->Object()->Find<RichText>("Text")->text, "100");
    EXPECT_FALSE(SeatAt(MIDDLE)->counters->betCounterSplit);
  }
  Deal();
  EXPECT_EQ(Staked(), "0 100 0");
}

TEST_F(BettingTest, ThePlaquesTellWhatLiesBelowThem) {
  SitDown();
  Bet(100, RIGHT);
  Bet(100, MIDDLE);
  // The right seat splits its eights into 8 T, which stands with 100, and 8 3, which is doubled to
  // 200. The middle seat is still to play when the plaques are read.
  Deal("8S TS 9H 8D 8H 8C TH 3S 9S");
  Moves("Split Stand Double");
  UntilAsked();
  Seconds(3);
  TapCircle(RIGHT);
  Seconds(0.5);
  Picture("bet_plaques_of_a_split");
  const Ref<SeatCounters> plaques = SeatAt(RIGHT)->counters;
  const auto amountOn = [](auto plaque) { return plaque->Object()->template Find<RichText>("Text")->text; };
  EXPECT_EQ(amountOn(plaques->betCounter), "100");
  EXPECT_EQ(amountOn(plaques->betCounterSplit), "200");
  EXPECT_GT(PointOf(plaques->betCounter->Object()).x, PointOf(plaques->betCounterSplit->Object()).x);
}

TEST_F(BettingTest, ASideBetIsPlacedOnceAndPaidOnce) {
  SitDown(Regular(), "tarnhold");
  Seconds(2);
  Picture("side_empty");
  Tap("SideBetHelp");
  Tap("CloseButton");
  UntilGone("SidebetRulesDialog");
  Bet(100, RIGHT);
  Bet(100, LEFT);
  Bet(100, MIDDLE);
  TapSideBet(LEFT);
  TapSideBet(RIGHT);
  // A second tap on the same side bet adds nothing: 5000 - 300 - 2 * 10 = 4680.
  TapSideBet(RIGHT);
  EXPECT_EQ(Balance(), 4680);
  Seconds(1);
  EXPECT_TRUE(SeatAt(MIDDLE)->effects->IsSideBetHintShown());
  EXPECT_FALSE(SeatAt(RIGHT)->effects->IsSideBetHintShown());
  Picture("side_hint");

  // The pair on the right wins 16 times its stake.
  Deal("9S TS TH 9H 9D 8S 8D 9C TC KC");
  UntilAsked();
  Picture("side_won");
  EXPECT_EQ(All("SideBetLost").size(), 1u) << "the middle seat has none";
  EXPECT_EQ(SeatAt(LEFT)->chipStackSide->Worth(), 0);
  Moves("Split Stand Stand Stand Stand");
  // Both split nines win with 19 against 18, which brings 200, and the other seats push. The right
  // side bet comes back as 160 with its stake in it, a gain of 150, and the left one loses 10.
  EXPECT_EQ(ChipsAtRest(), 5000 + 200 + 150 - 10);
  EXPECT_EQ(SeatAt(RIGHT)->chipStackSide->Worth(), 160);
  Picture("side_end");
}

TEST_F(BettingTest, ASideBetOnTheDealerOutlivesARestartInTheMiddleOfASplit) {
  SitDown(Regular(), "carnivelle");
  Bet(100);
  TapSideBet();
  // The first hand doubles 8 3 into 20, and the second holds 8 K when the game is killed. The
  // dealer then goes from 16 to 26, so the hands win 200 and 100 and the side bet 20.
  Play("8S 6H 8D TC 3S 9S KS KH", "Split Double");
  UntilAsked();
  Restart();
  Enter();
  UntilAsked();
  Seconds(2);
  Picture("side_recovered");
  EXPECT_EQ(Pile()->Chips(false), (Values{100, 100}));
  EXPECT_EQ(Pile()->Chips(true), Values{100});
  EXPECT_EQ(SeatAt(MIDDLE)->chipStackSide->Worth(), 10);
  Moves("Stand");
  EXPECT_EQ(ChipsAtRest(), 5000 + 300 + 20);
  EXPECT_EQ(SeatAt(MIDDLE)->chipStackSide->Worth(), 30);
}

// The piles are those of a side bet of 10, to which each winning hand adds 20: with both winning
// it grows to 30 and then 50. A first hand that wins nothing leaves the stake lying, as the second
// still can; it is cleared only when both have failed.
struct SplitSideBet {
  std::vector<int> winningHands;
  int pileAfterFirstHand, pileAtEnd;
};
struct SideBetAfterEachHandTest : BettingTest, testing::WithParamInterface<SplitSideBet> {};
INSTANTIATE_TEST_SUITE_P(, SideBetAfterEachHandTest,
                         testing::Values(SplitSideBet{{}, 10, 0}, SplitSideBet{{0}, 30, 30},
                                         SplitSideBet{{1}, 10, 30}, SplitSideBet{{0, 1}, 30, 50}));

TEST_P(SideBetAfterEachHandTest, ASplitGivesItTwoChances) {
  using namespace ServerSide;
  // No room of the test server has such a bet. This pays 30 for a hand, with the answer to its stand.
  const auto pay = [](Call& call, const Table&, const Swing& swing, Json& answer) {
    // The count of stands tells which hands are over. With both hands winning, the first stand
    // lists and pays hand 0; the second lists both but pays only hand 1.
    const int stood = int(std::ranges::count(swing.ToKeep().moves, int(Move::Stand)));
    for (const int hand : GetParam().winningHands) {
      if (hand >= stood) continue;
      const Json address = ServerSide::HandAddress(MIDDLE, hand);
      answer.Slot("Jackpot").Slot("Payouts").Add(Json::Object({{"Amount", 30}, {"HandAddress", address}}));
      if (hand == stood - 1) call.Pay(Currency::Credits, 30, "SideBet", address);
    }
    // Set after the payments, so that the answer carries the balances they lead to.
    answer.Slot("Common").Set("Balances", call.Balances());
  };
  server.Rig([&](Casino& casino) { casino.The<TableHooks>().answering.Add(pay); });
  SitDown(Regular(), "carnivelle");
  SeatAt(MIDDLE)->InitializeSideBets(true, PlayPhase::PostHand, false);
  Bet(100);
  TapSideBet();
  // Both hands make 18 against 18, so only the side bet moves the balance.
  Play("8S 9H 8D 9C TS TD", "Split Stand");
  UntilAsked();
  EXPECT_EQ(SeatAt(MIDDLE)->chipStackSide->Worth(), GetParam().pileAfterFirstHand);
  Moves("Stand");
  EXPECT_EQ(ChipsAtRest(), 5000 - 10 + 30 * int(GetParam().winningHands.size()));
  EXPECT_EQ(SeatAt(MIDDLE)->chipStackSide->Worth(), GetParam().pileAtEnd);
}

}  // namespace
}  // namespace Velmora
