/*
 * Checks how chips, bets and the balance hang together, first in two plain functions that split an
 * amount into chips and share a balance among seats, then at a running table. The table tests sit
 * a player down, tap or drag chips, deal fixed cards and compare balance, piles and stakes with
 * worked sums. Money on the felt is already off the balance, so the expected figures are the
 * starting sum less open bets, plus whatever was won or returned. Many checks need a wait first,
 * because chips, buttons and messages settle over time.
 */
#include "tests/game/table/BettingTest.h"

#include "engine/draw/Renderer.h"
#include "engine/input/Touches.h"
#include "game/events/EventManager.h"
#include "game/net/SessionPorts.h"
#include "game/player/FetchBalances.h"
#include "game/table/chips/ChipBox.h"
#include "game/table/chips/Counters.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/StretchArrow.h"
#include "game/table/hands/SeatCounters.h"
#include "game/table/hands/SeatEffects.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/views/MainController.h"
#include "game/views/ViewManager.h"
#include "tests/support/Balances.h"
#include "tests/support/SignIn.h"

namespace Velmora {
namespace {

using Values = std::vector<int>;

TEST(Chips, AnAmountIsAsFewChipsAsPossible) {
  const std::pair<Decimal, Values> cases[] = {
      {0, {}},
      {0.5_dec, {HALF_CHIP}},
      {7.5_dec, {5, 1, 1, HALF_CHIP}},
      {7.25_dec, {5, 1, 1}},
      {386, {250, 100, 25, 10, 1}},
      {1'600'000, {1'000'000, 250'000, 250'000, 100'000}},
  };
  for (const auto& [amount, chips] : cases) EXPECT_EQ(ChipsFor(amount), chips) << amount.Text();
  EXPECT_EQ(ChipsFor(999'999).size(), 21);
  // More than a float can count.
  EXPECT_EQ(ChipsFor(20'000'001.5_dec).size(), 22);
}

// A seat's share is the balance divided by the seats, rounded down and capped at the maximum: 250
// over three gives 83. The side bet comes out of that share and is given up when the main bet
// would fall below its minimum. So 29 over two gives 14, and as 14 less 5 is only 9, the seat bets
// 14 alone, while 30 gives 15, which is 10 and 5. A share under the minimum, or no seats at all,
// yields no bet rather than a bet of zero.
TEST(Seats, ABalanceIsSharedWithinTheLimits) {
  constexpr BetLimits PLAIN{10, 100}, WITH_SIDE_BET{10, 100, 5, 5};
  const struct {
    std::int64_t balance;
    int seats;
    BetLimits limits;
    std::optional<SharedBet> each;
  } cases[] = {
      {250, 3, PLAIN, {{83, 0}}},
      {9'000'000'000, 3, PLAIN, {{100, 0}}},
      {30, 3, PLAIN, {{10, 0}}},
      {29, 3, PLAIN, std::nullopt},
      {250, 0, PLAIN, std::nullopt},
      {29, 2, WITH_SIDE_BET, {{14, 0}}},
      {30, 2, WITH_SIDE_BET, {{10, 5}}},
      {100, 2, WITH_SIDE_BET, {{45, 5}}},
      {1000, 2, WITH_SIDE_BET, {{100, 5}}},
  };
  for (const auto& one : cases)
    EXPECT_EQ(ShareBalance(one.balance, one.seats, one.limits), one.each) << one.balance;
}

/// With one room open the limits are 10 and 500, and the chips 10, 50, 100 and 500.
TEST_F(BettingTest, APickedChipGoesOnEveryCircleThatIsTapped) {
  SitDown();
  Seconds(2);
  Picture("bet_empty");
  // No chip has been picked yet, so this tap must leave the balance alone.
  TapCircle(MIDDLE);
  EXPECT_EQ(Balance(), 5000);

  TapAt(TrayPlace(0));
  TapCircle(RIGHT);
  TapAt(TrayPlace(1));
  // The 50 stays picked after each tap. The right seat already holds a 10 and comes to 60, the
  // left gets three fifties and the middle one.
  for (const int seat : {RIGHT, LEFT, LEFT, MIDDLE, LEFT}) TapCircle(seat);
  EXPECT_EQ(Balance(), 5000 - 60 - 50 - 150);
  EXPECT_EQ(Pile(LEFT)->Chips(), (Values{100, 50})) << "two fifties have become a hundred";
  EXPECT_EQ(Pile(RIGHT)->Chips(), (Values{10, 50}));
  Seconds(1.1);
  EXPECT_EQ(Pile(RIGHT)->Chips(), (Values{50, 10})) << "in order after a moment";
  Picture("bet_three_seats");

  Deal();
  UntilAsked();
  // The stakes are listed from right to left: right, middle, left.
  EXPECT_EQ(Staked(), "60 50 150");
}

TEST_F(BettingTest, ADraggedChipSnapsOntoACircleAndIsOnlyBetThere) {
  SitDown();
  Bet(100, LEFT);
  Touches& finger = The<Touches>();
  const auto moveTo = [&](Vector2 point) {
    finger.Move(point);
    Seconds(0.3);
  };
  finger.Press(TrayPlace(2));
  Frames();
  moveTo(PointOf(SeatAt(LEFT)->Object()));
  EXPECT_TRUE(Has("LockedInChip"));
  Picture("bet_snapped");
  // The offset takes the finger off the circles, so the chip comes loose and the arrow shows
  // again.
  moveTo(PointOf(SeatAt(RIGHT)->Object()) + Vector2{-100, 170});
  EXPECT_FALSE(Has("LockedInChip"));
  EXPECT_TRUE(Has("BetArrow"));
  Picture("bet_dragging");
  finger.Release();
  Frames(2);
  EXPECT_FALSE(Has("BetArrow"));
  // Only the 100 from the start is gone; letting go away from a circle bets nothing.
  EXPECT_EQ(Balance(), 4900);

  // It is held for a while, and the other hand touches the phone's edge.
  finger.Press(TrayPlace(2));
  Seconds(0.8);
  // The second touch stays down until after the first is released. The drag has to keep following
  // the first one, or the chip would not land on the left circle and the balance would not reach
  // 4800.
  finger.Press({1274, 420}, 1);
  Frames(2);
  moveTo(PointOf(SeatAt(LEFT)->Object()));
  finger.Release();
  finger.Release(1);
  Frames(2);
  EXPECT_FALSE(Has("LockedInChip")) << "It only shows where a chip in the hand would land";
  EXPECT_EQ(Balance(), 4800);
}

TEST_F(BettingTest, AChipThatIsNotActivatedIsGreyAndCannotBeBet) {
  SitDown();
  const Ref<ChipController> chip = table->chipsController->chipsUI[0];
  TapAt(TrayPlace(0));
  for (const bool activated : {false, true}) {
    chip->SetActivated(activated);
    TapCircle(MIDDLE);
    Bet(10);
    // The second round expects one ten to be gone, not two, although the circle is tapped before
    // Bet(10) there as well.
    EXPECT_EQ(Balance(), activated ? 4990 : 5000);
    EXPECT_EQ(chip->Object()->Get<Renderer>()->color.r, activated ? 1 : 0.3f);
  }
}

TEST_F(BettingTest, ASideBetIsTakenBackByItself) {
  SitDown(Regular(5000, 2), "tarnhold");
  Bet(100);
  TapSideBet();
  // The side bet costs 10, so 5000 less 100 and 10 leaves 4890, and clearing it restores 4900 with
  // the main bet untouched.
  ASSERT_EQ(Balance(), 4890);
  SeatAt(MIDDLE)->ClearSideBet();
  EXPECT_EQ(Balance(), 4900);
  EXPECT_EQ(SeatAt(MIDDLE)->chipStackSide->Worth(), 0);
  EXPECT_EQ(table->handController->GetTotalWager(), 100);
}

TEST_F(BettingTest, OnlyWhatFitsUnderTheMaximumIsTaken) {
  SitDown();
  Bet(100);
  // Only 400 of the 500 fits on top of the first 100. The pile is then changed into a single chip,
  // and the next ten finds no room at all, so the counter says MAX for a moment and 4500 remains.
  Bet(500);
  EXPECT_EQ(Pile()->Chips(), Values{500});
  Bet(10);
  Seconds(0.2);
  Picture("bet_max_alert");
  EXPECT_EQ(TextOf("BetCounter"), "MAX");
  Seconds(1);
  EXPECT_EQ(TextOf("BetCounter"), "500");
  EXPECT_EQ(Balance(), 4500);
}

TEST_F(BettingTest, PlaquesAreBetByWhoHasMoreThanThirtyTwoBitsCanHold) {
  SitDown(Regular(5'000'000'000, 3));
  Bet(10'000);
  for (const int chip : {1000, 1000, 100, 10, 10}) Bet(chip, LEFT);
  Seconds(1.2);
  Picture("bet_plaques");
  Play("AS TS 9H KD KS 8C", "Stand");
  // The middle seat's ace and king earn three to two, 15,000 on 10,000, and the left seat wins its
  // 2,120 with twenty against seventeen. Together that is 17,120 on top of a balance beyond 32
  // bits.
  EXPECT_EQ(ChipsAtRest(), 5'000'017'120);
  EXPECT_EQ(Pile()->Worth(), 25'000);
  Picture("pay_plaques");
}

TEST_F(BettingTest, EveryValueHasItsChipOrPlaque) {
  SitDown();
  const Values values = ChipsFor(1'444'441.5_dec);
  EXPECT_EQ(values.size(), 18);
  // Six chips go in a row, so the 18 fill three rows in the picture.
  for (int place = 0; const int value : values) {
    const Ref<SceneObject> chip = table->chipsController->box->NewChip(value, table->mpf);
    ASSERT_TRUE(chip) << value;
    chip->SetLocalPosition({float(place % 6) * 240 - 600, 330 - float(place / 6) * 210, 0});
    ++place;
  }
  table->themeController->ConfigureTable("");
  Look("chips_and_plaques");
}

TEST_F(BettingTest, AFirstChipIsRaisedToTheMinimumOnlyWhenThePlayerHasThatMuch) {
  SitDown(Regular(40));
  table->minBetLimit = 25;
  // The ten is raised to 25, which leaves 15. The left seat would need 25 as well, so it gets
  // nothing, not even the ten he could pay, and chips are offered instead.
  Bet(10, RIGHT);
  EXPECT_EQ(Pile(RIGHT)->Chips(), Values{25});
  EXPECT_EQ(Balance(), 15);
  EXPECT_TRUE(OffersChipsAfter([&] { Bet(10, LEFT); }));
  EXPECT_EQ(SeatAt(LEFT)->betAmount, 0);
  EXPECT_EQ(Balance(), 15);
}

TEST_F(BettingTest, TheTrayHoldsWhatThePlayerCanAfford) {
  SitDown(Regular(159.5_dec));
  // The 500 is missing because 159.5 does not cover it. After the 100 there are 59.5 left, and
  // after the 50 only 9.5, less than the smallest chip, so the tray is empty until the bets are
  // cleared.
  EXPECT_EQ(Tray(), (Values{10, 50, 100}));
  Bet(100);
  EXPECT_EQ(Tray(), (Values{10, 50}));
  Bet(50);
  EXPECT_EQ(Tray(), Values{});
  Picture("bet_empty_tray");
  EXPECT_TRUE(OffersChipsAfter([&] { TapAt(PointOf(Find("EmptyChipsBase"))); }));
  Tap("UIBet/Clear");
  EXPECT_EQ(Tray(), (Values{10, 50, 100}));
  EXPECT_FALSE(Has("EmptyChipsBase"));
}

TEST_F(BettingTest, BetsThatAreTakenBackOrLeftBehindReturnToTheBalance) {
  SitDown(Regular(), "tarnhold");
  for (const int seat : {RIGHT, MIDDLE, LEFT}) {
    Bet(100, seat);
    TapSideBet(seat);
  }
  // Three seats with 100 and a side bet of 10 each cost 330. Clearing the left one returns both
  // its bets, 110.
  EXPECT_EQ(Balance(), 4670);
  Tap(SeatAt(LEFT)->counters->betCounter->Object()->Find("ClearBetButton"));
  Seconds(0.5);
  EXPECT_EQ(Balance(), 4780);
  EXPECT_EQ(Pile(LEFT)->Worth() + SeatAt(LEFT)->chipStackSide->Worth(), 0);

  // What the server tells meanwhile, after a purchase for one, knows nothing of the bets.
  Tell({.credits = 6000});
  // The 220 still lying on two seats is taken off the 6000 that the server reports. Leaving the
  // table gives it back, and the balance is the full 6000.
  EXPECT_EQ(Balance(), 5780);
  EventManager::OnTransitionToHome();
  Until([&] { return !table; });
  EXPECT_EQ(Balance(), 6000);
}

TEST_F(BettingTest, InsuranceThatTheServerNeverHeardOfComesBackOnce) {
  SitDown();
  Bet(100, RIGHT);
  Bet(100, MIDDLE);
  Deal("TS TH AH 9S 9D 7C");
  UntilAsked();
  Tap(SeatAt(RIGHT)->counters->insureButton->Find("InsureButton"));
  Seconds(1);
  // Insurance for the right seat costs half its bet, so 4800 has become 4750. Fetching the balance
  // in between must not hand those 50 back early.
  Listener().StartTask(coFetchBalances());
  Seconds(1);
  EXPECT_EQ(Balance(), 4750);
  EventManager::OnTransitionToHome();
  Until([&] { return !table; });
  Frames();
  // The 50 has returned a single time; twice would make 4850. The two bets of 100 were dealt and
  // stay off the balance.
  EXPECT_EQ(SettledChips(), 4800);
}

TEST_F(BettingTest, BetsOnTheFeltStayWithTheirAccount) {
  Start(Regular());
  server.Welcome({.chips = 11});
  SignIn(*this);
  Seconds(3);
  Enter();
  Bet(100);
  AskToLogIn("");
  Tap("Disconnect Facebook");
  Until([&] { return !table; });
  // The wait gives a late refund time to show. If the 100 from the felt went to whoever is signed
  // in by then, the sum would be 111.
  Seconds(10);
  EXPECT_EQ(SettledChips(), 11);
}

TEST_F(BettingTest, ARebetThatShrinksToTheBalanceFillsOnlyCirclesThatHadABet) {
  SitDown(Regular(230), "tarnhold");
  for (const int chip : {100, 50}) Bet(chip);
  Play("TS KH 8D KC", "Stand");
  // The lost 150 leaves 80 of the 230, so the rebet can place only 80. It goes to the middle seat,
  // with nothing for the side bets or the seats that were empty before.
  ChipsAtRest();
  Deal("TS 9H KD 8C");
  UntilAsked();
  EXPECT_EQ(Staked("SideBets"), "0 0 0");
  EXPECT_EQ(Staked(), "0 80 0");
}

TEST_F(BettingTest, BetsOnTheFeltAreNotGivenBackTwiceWhenTheSessionIsRenewed) {
  SitDown();
  Bet(100);
  Listener().StartTask(The<SessionPorts>().appRefresh());
  // The first startup belongs to the sign-in, the second to the renewal. A refund by both the
  // renewal and the departure would end at 5100.
  Until([&] { return Sent("startup").size() == 2; });
  Seconds(10);
  EventManager::OnTransitionToHome();
  Until([&] { return !table; });
  EXPECT_EQ(Balance(), 5000);
}

TEST_F(BettingTest, AClosedSeatTakesNoChipAndTellsWhenItOpens) {
  SitDown({.level = 2});
  Bet(100, LEFT);
  Sees("OPENS AT LEVEL");
  Seconds(0.5);
  Picture("bet_locked");
  EXPECT_EQ(Balance(), 5000);
  UntilGone("OPENS AT LEVEL");

  Sees("DRAG A CHIP HERE");
  EXPECT_EQ(All("BetCircleDragToBet").size(), 1) << "an idle player is prompted at the open seat";
  Picture("bet_prompt");
  Bet(100);
  EXPECT_FALSE(Has("BetCircleDragToBet"));
  table->handController->ShowBetCircleUnlockEffect();
  Seconds(0.45);
}

TEST_F(BettingTest, AClosedSeatIsSilentOnlyWhileItsOwnOpeningIsShown) {
  SitDown({.level = 2});
  // The tutorial step is about the right seat, so only that seat keeps quiet; the left one still
  // tells its level.
  BlackjackTutorialManager::GetInstance()->StartTutorial(TutorialStep::SeatRight);
  TapCircle(RIGHT);
  Seconds(0.5);
  EXPECT_FALSE(Shows("OPENS AT LEVEL"));
  TapCircle(LEFT);
  Sees("OPENS AT LEVEL");
}

TEST_F(BettingTest, OnlyTheEmptyMiddleSeatAsksForATapAndOnlyBetweenSwings) {
  SitDown();
  const auto prompts = [this] {
    // All three seats are asked on every call, yet at most the middle one may answer. A repeated
    // call must not add a second prompt beside the first.
    for (const int seat : {RIGHT, MIDDLE, LEFT}) SeatAt(seat)->effects->ShowBetCircleTapToBetEffect();
    return All("BetCircleTapToBet").size();
  };
  EXPECT_EQ(prompts(), 0);
  Bet(100, LEFT);
  Play("TS 9H KD 8C", "Stand");
  ChipsAtRest();
  EXPECT_EQ(prompts(), 1);
  EXPECT_EQ(prompts(), 1);
  Seconds(0.5);
  Picture("bet_tap_prompt");
  TapCircle(MIDDLE);
  UntilGone("BetCircleTapToBet");
}

TEST_F(BettingTest, ASeatsChipsSlideToTheMiddleAndAreGatheredWithItsCards) {
  SitDown();
  Bet(100, LEFT);
  Play("TS 9H KD 8C", "Stand");
  ChipsAtRest();
  const Ref<SceneObject> chip = Pile(LEFT)->Object()->Child(0);
  Pile(LEFT)->PositionChipsToCenter();
  Seconds(0.5);
  EXPECT_LT((chip->WorldPosition() - Pile()->Object()->WorldPosition()).Length(), 100);
  table->StartTask(Pile(LEFT)->coPositionChipsToCenterCircle());
  // Stops just before the interval ends, while the chip still exists and can be measured. Soon
  // after, it is destroyed together with the seat's cards, and the reference held here turns
  // false.
  Seconds(table->END_GAME_CHIP_COLLECT_ANIMATE_INTERVAL() - 0.02);
  EXPECT_NEAR(chip->WorldPosition().x, 0, 5);
  Until([&] { return !chip && SeatAt(LEFT)->AllCards().empty(); });
}

TEST_F(BettingTest, AnArrowsTipStaysAtTheEndOfItsStretchedBody) {
  Start();
  const Ref<SceneObject> arrow = NewObject("Arrow"), tip = NewObject("Tip", arrow);
  const Ref<SceneObject> end = NewObject("End", NewObject("Arrow_Collection", arrow));
  end->SetLocalPosition({1, 0, 10});
  arrow->Add<ScalingArrow>()->scaleValue = 7;
  tip->Add<ArrowTipToBody>()->arrowTipAnchor = end;
  Frames(3);
  // The anchor's z of 10 is stretched sevenfold to 70. The tip is no child of the anchor, so it
  // gets there only by following it.
  EXPECT_EQ(tip->WorldPosition(), Vector3(3, 0, 70));
}

TEST_F(BettingTest, BetMaxSharesAllThatThePlayerHas) {
  SitDown(Regular(1160.5_dec), "tarnhold");
  Bet(100, RIGHT);
  TapSideBet(RIGHT);
  Tap("BetMax");
  Until([&] { return CanTap("UIBet/Deal"); });
  // The bets already placed are taken back first. 1160.5 over three seats is 386 each, 376 and a
  // side bet of 10, which makes 1158 and leaves 2.5.
  EXPECT_EQ(Balance(), 2.5_dec);
  EXPECT_EQ(Pile(LEFT)->Worth(), 376);
  Seconds(0.5);
  Picture("bet_max");
  Deal("TS TH TD 9H 8S 8H 8D 8C");
  Moves("Stand Stand");
  UntilAsked();
  Seconds(1);
  Picture("left_seat_lifted");
  EXPECT_EQ(Staked(), "376 376 376");
  EXPECT_EQ(Staked("SideBets"), "10 10 10");
}

TEST_F(BettingTest, WhoTapsOnTheCloudsBeforeItBetsNothing) {
  SitDown();
  // The point is measured on a first visit and used again after the restart, so the taps can fall
  // there before the table is open for bets.
  const Vector2 betMax = PointOf(Find("BetMax"));
  Restart();
  EventManager::OnTransitionToGame("SingleDeck", {}, ViewTransitionType::GAME, false);
  table = Find<BlackjackSubView>();
  Until([] { return !ViewManager::GetInstance()->GetMainController()->IsTransitioning(); });
  Seconds(0.5);
  Picture("clouds_part");
  for (int i = 0; i < 3; ++i) TapAt(betMax);
  Seconds(2);
  EXPECT_EQ(table->handController->GetTotalWager(), 0);
}

TEST_F(BettingTest, ADealWaitsForBetMaxAndTheBetsPlaquesStayBehind) {
  SitDown(Regular(1497));
  Seconds(1);
  Bet(10);  // a chip wakes the buttons a moment later
  TapAt(PointOf(Find("BetMax")));
  // The chips of BetMax are still on their way, and a deal now would go out without them, so the
  // button has to stay shut until they have landed.
  Seconds(0.35);
  EXPECT_FALSE(CanTap("UIBet/Deal"));
  Until([&] { return CanTap("UIBet/Deal"); });
  EXPECT_TRUE(Has("ClearBetButton"));
  server.DealNext("TS 9S 5H 9H KD 8D 6C 8C");
  TapAt(PointOf(Find("UIBet/Deal")));
  UntilAsked();
  EXPECT_FALSE(Has("ClearBetButton"));
}

TEST_F(BettingTest, ASecondClickAtTheSamePointBetsOnWhatLiesThereNow) {
  SitDown();
  TapAt(TrayPlace(1));
  TapCircle(MIDDLE);
  Play("TS 9H KD 8C", "Stand");
  ChipsAtRest();
  const Vector2 spot = PointOf(SeatAt(RIGHT)->Object());
  TapAt(spot);  // back to the bets, for which the camera moves
  Until([&] { return table->isBetMode; });
  Seconds(1);
  // The spot was measured before the camera moved, so the tap must be judged by the view of this
  // moment. The 5050 is the start plus the 50 won, with nothing staked.
  TapAt(spot);
  Seconds(1);
  EXPECT_EQ(SeatAt(RIGHT)->betAmount, 0);
  EXPECT_EQ(Balance(), 5050);
}

/// On this screen the tray slides in below the finger.
TEST_F(BettingTest, ADoubleTapOnClearPicksNoChip) {
  Resize(1024, 768);
  SitDown();
  Bet(10);
  Play("TS 9H KD 8C", "Stand");
  ChipsAtRest();
  const Vector2 clear = PointOf(Find("ClearBets"));
  for (int taps = 0; taps < 2; ++taps, Seconds(0.1)) TapAt(clear);
  // The ten is still selected from Bet(10), and no other chip may have joined or replaced it.
  for (const Ref<ChipController>& chip : table->chipsController->chipsUI)
    EXPECT_EQ(chip->state == ChipController::BetState::SELECTED, chip->amount == 10) << chip->amount;
}

/// The first half has closed the menu.
TEST_F(BettingTest, ADoubleTapBesideTheMenuBetsNothing) {
  SitDown();
  TapAt(TrayPlace(1));
  for (const double pause : {0.1, 0.2}) {
    Tap("SettingsElement/SettingsButton");
    Until([&] { return CanTap("WalletButton"); });
    for (int taps = 0; taps < 2; ++taps, Seconds(pause)) TapCircle(MIDDLE);
    Seconds(1);
    EXPECT_EQ(SeatAt(MIDDLE)->betAmount, 0) << pause;
  }
  // The 50 has been picked all along, so the zeros above were not for want of a chip; a single tap
  // with the menu closed bets it.
  TapCircle(MIDDLE);
  EXPECT_EQ(SeatAt(MIDDLE)->betAmount, 50);
}

TEST_F(BettingTest, BetMaxWithTooFewChipsLeavesNoBetAndLosesNoChip) {
  SitDown(Regular(25), "tarnhold");
  Bet(10);
  TapSideBet();
  // Three seats at the minimum of 10 need 30, and he has 25 in all. The 10 and the side bet
  // already lying there are returned as well, so the whole 25 is back and can be bet anew.
  EXPECT_TRUE(OffersChipsAfter([&] { Tap("BetMax"); }));
  EXPECT_EQ(Balance(), 25);
  EXPECT_EQ(table->handController->GetTotalWager(), 0);
  Bet(10);
  EXPECT_EQ(Balance(), 15);
}

TEST_F(BettingTest, BetMaxComesBackWithTheTrayAndWaitsForItsChips) {
  SitDown(Regular(60));
  Tap("BetMax");
  Seconds(1);
  EXPECT_FALSE(Has("BetMax"));
  // The 60 on the felt come off this sum, which leaves enough for the tray and its button to
  // return. The second BetMax then fills each seat up to the limit of 500.
  Tell({.credits = 5060});
  Tap("BetMax");
  Tell({.credits = 5100});
  EXPECT_FALSE(CanTap("BetMax")) << "its chips are still landing";
  Seconds(1);
  EXPECT_EQ(Pile()->Worth(), 500);
}

TEST_F(BettingTest, ASideBetThatHeCannotPayOffersChipsWhicheverChipIsPicked) {
  SitDown(Regular(130, 2), "corvel", "Progressive");
  Bet(100);
  EXPECT_TRUE(OffersChipsAfter([&] { TapSideBet(); }));
  TapAt(TrayPlace(0));
  // A ten would be covered by the remaining 30, but the side bet has its own price, so picking a
  // smaller chip does not make it affordable.
  EXPECT_TRUE(OffersChipsAfter([&] { TapSideBet(); }));
  EXPECT_EQ(Balance(), 30);
}

TEST_F(BettingTest, Bet2xStopsAtTheMaximumAndARebetShrinksToTheBalance) {
  constexpr const char* BOTH_LOSE = "TS TH 9H 7D 7S KC";
  SitDown(Regular(1751));
  Bet(100, RIGHT);
  Bet(500, LEFT);
  Play(BOTH_LOSE, "Stand Stand");
  EXPECT_EQ(ChipsAtRest(), 1151);

  server.DealNext(BOTH_LOSE);
  // Doubling gives 200 and, capped at the maximum, 500 instead of 1000. Both seats lose again, so
  // 1151 less 700 leaves 451.
  Tap("Bet2x");
  Sees("SHUFFLE");
  Look("shuffle", 0.2);
  UntilAsked();
  EXPECT_EQ(Staked(), "200 0 500");
  EXPECT_EQ(Pile(RIGHT)->Worth(), 200);
  Moves("Stand Stand");
  EXPECT_EQ(ChipsAtRest(), 451);

  // The last stakes of 700 exceed the 451 he has, so the two seats share it evenly at 225 and one
  // chip is left over. Both win, which makes 1 plus 900.
  Deal("TS TH 9H KD KS 8C");
  UntilAsked();
  EXPECT_EQ(Staked(), "225 0 225");
  Moves("Stand Stand");
  EXPECT_EQ(ChipsAtRest(), 901);
  EXPECT_EQ(Pile(LEFT)->Worth(), 450);
  Picture("bet_won");

  TapCircle(MIDDLE);
  Until([&] { return table->isBetMode; });
  EXPECT_EQ(Pile(LEFT)->Worth(), 0);
  EXPECT_EQ(Balance(), 901) << "bets that have been played are not given back";
}

TEST_F(BettingTest, AChipInTheHandIsNoBetWhenThePlayerLeaves) {
  SitDown();
  Bet(50);
  Touches& touches = The<Touches>();
  touches.Press(TrayPlace(1));
  Frames(3);
  touches.Move(PointOf(SeatAt(MIDDLE)->Object()));
  Seconds(0.5);
  // The finger is never lifted, so leaving itself has to end the drag. Otherwise the 50 held over
  // the circle could be added and the pile would show 100.
  Leave(5);
  touches.Move({10, 10});  // the mouse comes back
  Seconds(1);
  Picture("bet_left_in_hand");
  TapAt({10, 10});
  EXPECT_EQ(Pile()->Worth(), 50);
  Bet(100);
  EXPECT_EQ(Pile()->Worth(), 150);
}

TEST_F(BettingTest, AutoBetGoesOnUntilItsPanelIsTapped) {
  SitDown();
  Bet(50);
  for (int swing = 0; swing < 3; ++swing) server.DealNext("TS 9H KD 8C");
  Play({}, "Stand");
  Until([&] { return CanTap("UIEnd/Bet"); });
  Seconds(0.5);
  // Held down for more than a second, the button starts the automatic bets; from here on hands are
  // dealt without a further tap on it.
  The<Touches>().Press(PointOf(Find("UIEnd/Bet")));
  Seconds(1.2);
  The<Touches>().Release();
  Moves("Stand");
  Until([&] { return Sent("Deal").size() == 3; });
  UntilAsked();
  Picture("bet_auto");
  // The panel is tapped during the third hand, which is still played out. Three wins of 50 make
  // 5150, and the wait afterwards shows that no fourth deal is sent.
  Moves("StopAutoBet Stand");
  EXPECT_EQ(ChipsAtRest(), 5150);
  Seconds(3);
  EXPECT_EQ(Sent("Deal").size(), 3);
  EXPECT_FALSE(CanTap("StopAutoBet"));
}

}  // namespace
}  // namespace Velmora
