/*
 * Wins the two bonus games of a slot machine, a shootout over cards and a search for a pair behind
 * doors, and plays them to the end or breaks them off with lost answers, restarts and a session
 * that ends. A rigged spin leads from the machine into the game, whose steps are requests to the
 * server, and the way back brings a new machine page. What counts in the end is the balance: a
 * prize must arrive exactly once, however the game was interrupted. Cards and bottles are
 * therefore fixed on the server before the spin.
 */
#include "game/events/EventManager.h"
#include "game/net/NetworkManager.h"
#include "game/net/models/games/Slots.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/bonus/CardController.h"
#include "game/slots/bonus/RurezozuHiloBonusSubView.h"
#include "game/slots/bonus/RurezozuMatchBonusCard.h"
#include "game/slots/reels/SlotReel.h"
#include "tests/game/slots/SlotsTest.h"
#include "tests/support/AnalyticsLines.h"
#include "testserver/Casino.h"
#include "testserver/areas/slots/SlotBonuses.h"

namespace Velmora {
namespace {

/// Neither pays a line, so a player who comes with 5,000 chips has 4,850 in the game, at a stake of 150.
constexpr const char *HI_LO = "123 AXB CXD 1H2 341", *MATCH_TWO = "123 AXB CXD 1P2 341";

struct BonusGamesTest : SlotsTest {
  /// Cards as the server counts them: 1 is the two, 13 the ace. The doors hide their bottles in pairs.
  void Win(const char* window, std::deque<int> cards = {}) {
    Open();
    // The rig has to be in place before the spin that wins the game. It is replaced as a whole, so
    // no cards from an earlier round are left.
    OnServer<ServerSide::RiggedSlotBonuses>() = {.cards = cards, .doorsInOrder = true};
    Spin(window);
  }
  // Places count from 1, unlike the doors, which count from 0.
  void Shoot(int place, std::string target) {
    Tap("Location" + std::to_string(place) + "/" + target + "/Button");
  }
  void OpenDoor(int door) { Tap("Card" + std::to_string(door)); }
  /// 0 for those that lie face down.
  std::vector<int> Cards() {
    std::vector<int> values;
    for (const auto& card : Find<RurezozuHiloBonusSubView>()->cards)
      values.push_back(card->Value().value_or(0));
    return values;
  }
  // The server does receive the request and carries it out; only its answer is lost. The game must
  // then find out what happened without playing the step twice.
  void LoseAnswerTo(const std::string& path) {
    ExpectError(path);
    server.Fail({.path = path, .noAnswer = true});
  }
  // Does not wait for the machine, because an unfinished bonus game opens in its place.
  void ComeBack() {
    Restart();
    EventManager::OnTransitionToGame("Rurezozu", {}, ViewTransitionType::GAME, false);
  }
  // The page held from before the bonus game is no longer the one on the screen, so it is fetched
  // again. Chips are read only after the transition has gone.
  Decimal ChipsAtTheMachine() {
    page = Find<SlotsSubView>();
    UntilGone("BonusTransition");
    return ChipsAtRest();
  }
};

TEST_F(BonusGamesTest, FiveRightShotsWinTheShootoutAndTheMachinePlaysOn) {
  // The shots follow the cards: 6 to 12 is higher, 12 to 1 lower, 1 to 10 higher, 10 to 9 lower
  // and 9 to 13 higher.
  Win(HI_LO, {6, 12, 1, 10, 9, 13});
  Seconds(0.5);
  EXPECT_FALSE(CanTap("SpinButton")) << "The next spin would come before the game that this one has won";
  Sees("TAKE YER SHOT");
  Look("bonus_in");
  Until([&] { return CanTap("Location1/Higher/Button"); });
  Look("hilo_open");
  EXPECT_FALSE(CanTap("Location2/Higher/Button"));
  // The back key must not lead out of the game; the first shot follows as if nothing had been
  // pressed.
  Back();
  Shoot(1, "Higher");
  Look("hilo_shot", 0.15);
  // A second pick while the first shot is still in the air. It must be dropped: after two real
  // shots the server has had two requests, not three.
  Find<RurezozuHiloBonusSubView>()->HiLoPick("low");
  Shoot(2, "Lower");
  EXPECT_EQ(Sent("hiloadvance").size(), 2u);
  Shoot(3, "Higher");
  Shoot(4, "Lower");
  Look("hilo_far", 1);
  Shoot(5, "Higher");
  Sees("YEEHAW! YOU WIN!");
  EXPECT_EQ(Cards(), std::vector({6, 12, 1, 10, 9, 13}));
  EXPECT_EQ(TextOf("Winnings"), "TOTAL | 2,100");
  Find("WinCelebrationWindow");
  Look("hilo_won", 2.5);
  Sees("YOU WIN! 2,100");
  Look("bonus_out");
  EXPECT_EQ(ChipsAtTheMachine(), 6950);
  // The client reports the sum it has shown, which has to agree with the 2,100 that brought 4,850
  // to 6,950.
  EXPECT_EQ(As<int>(Sent("hiloackgameover").at(0)["KnownMoneyWon"]), 2100);
  Spin();
  EXPECT_EQ(ChipsAtRest(), 6800);
}

TEST_F(BonusGamesTest, AWrongShotBurnsTheRestAndATapLeavesOnce) {
  // 6 to 2 is lower, so the first shot misses. Even so 150 is paid, which brings 4,850 back to
  // 5,000.
  Win(HI_LO, {6, 2});
  int returns = 0;
  EventManager::TransitionToGame.Subscribe(Listener(), [&] { ++returns; });
  Shoot(1, "Higher");
  Find("CardLoseEffectFF");
  Look("hilo_fire", 0.9);
  Sees("AWWW SHUCKS!");
  Look("hilo_lost");
  Find("WinCelebrationWindow");
  for (int tap = 0; tap < 3; ++tap) TapAt({300, 300});
  EXPECT_EQ(returns, 1);
  EXPECT_EQ(ChipsAtTheMachine(), 5000);
  // Time enough for a late return to show itself, should the game also leave of its own accord
  // after the taps.
  Seconds(8);
  EXPECT_EQ(returns, 1);
}

TEST_F(BonusGamesTest, TheShootoutGoesOnAfterALostAnswerAndARestart) {
  Win(HI_LO, {6, 12, 1, 10, 11});
  LoseAnswerTo("hiloadvance");
  Shoot(1, "Higher");
  Tap("OKButton");
  // The second place can be played, so the first shot has counted although its answer never came.
  Shoot(2, "Lower");
  Seconds(0.5);
  ComeBack();
  Until([&] { return CanTap("Location3/Higher/Button"); });
  // Two shots have opened three cards, the one dealt at the start included. The other three lie
  // face down and read 0.
  EXPECT_EQ(Cards(), std::vector({6, 12, 1, 0, 0, 0}));
  Shoot(3, "Higher");
  // The fifth card is 11, higher than the 10 before it, so this shot misses after three good ones
  // and the game ends at 600.
  Shoot(4, "Lower");
  Sees("NICE SHOOT'N");
  EXPECT_EQ(ChipsAtTheMachine(), 4850 + 600);
}

TEST_F(BonusGamesTest, KilledInTheLastShotTheMachineAcknowledgesTheEnd) {
  Win(HI_LO, {6, 2});
  Shoot(1, "Higher");
  // The app is closed after the server has settled the shot but before the end has been played
  // out, so the win is still unacknowledged.
  Seconds(0.5);
  Restart();
  Enter();
  EXPECT_EQ(ChipsAtRest(), 5000);
  // The size is asserted first because the next line reads the first entry.
  ASSERT_EQ(Sent("hiloackgameover").size(), 1u);
  EXPECT_EQ(As<int>(Sent("hiloackgameover")[0]["KnownMoneyWon"]), 150);
  EXPECT_FALSE(page->metaData->hiloGameOverState);
}

TEST_F(BonusGamesTest, AShootoutThatTheServerGetsWrongStillEnds) {
  Win(HI_LO, {6, 5, 4, 3, 2, 1});
  // Waits until a pick would be accepted, so that the wrong word is refused for what it is and not
  // for coming too early.
  Until([&] { return CanTap("Location1/Higher/Button"); });
  ExpectError("Unexpected HiLo pick choice");
  Find<RurezozuHiloBonusSubView>()->HiLoPick("middle");
  ExpectError("has no card left");
  // The dealt cards fall from 6 to 1, so "Lower" is right five times, while each answer claims a
  // 99. The game still comes to its end with the full 2,100.
  for (int place = 1; place <= 5; ++place) {
    server.Fail({.path = "hiloadvance", .body = R"({"Common": {}, "ActualValueFlipped": 99})"});
    Shoot(place, "Lower");
    Seconds(0.5);
  }
  EXPECT_EQ(ChipsAtTheMachine(), 6950);
}

TEST_F(BonusGamesTest, DoorsCloseAgainUntilAPairMatches) {
  Win(MATCH_TWO);
  Sees("FETCH YERSELF A PAIR");
  UntilGone("BonusTransition");
  Look("match_open");
  Sees("A PAIR NOW PAYS 1,500");
  // Starts listening before the first door opens, so that a payout reported twice would be
  // noticed.
  const AnalyticsLines analytics(Listener());
  OpenDoor(2);
  Find("Card2/Bottle2");
  EXPECT_FALSE(CanTap("Card2"));
  OpenDoor(8);
  // Each miss lowers the prize: a pair found at once pays 1,500, after one miss 1,050.
  Sees("DANG! NO MATCH A PAIR NOW PAYS 1,050");
  Look("match_missed", 0.3);
  UntilGone("Bottle2");
  Seconds(0.1);
  // After a miss all fifteen doors must be shut and open to a tap again, the two just used among
  // them.
  for (int door = 0; door < 15; ++door) EXPECT_TRUE(CanTap("Card" + std::to_string(door))) << door;
  OpenDoor(8);
  // Doors 8 and 14 hide the same bottle though they are not neighbours.
  OpenDoor(14);
  Find("DoorFrameWinEffect");
  Look("match_pair", 0.8);
  Sees("CORRECTLY IN 2 TRIES");
  Look("match_found");
  Find("WinCelebrationWindow");
  Look("match_won", 2.5);
  EXPECT_EQ(TextOf("TOPNAV_ChipMeter"), "4,850") << "its chips have not come yet";
  Seconds(4);
  EXPECT_EQ(TextOf("TOPNAV_ChipMeter"), "5,900");
  Find("BonusTransition");
  EXPECT_TRUE(Has("WinCelebrationWindow")) << "until the next scene covers it";
  Sees("YOU WIN! 1,050");
  analytics.ExpectOnce({{"BonusPayout", "st3: Rurezozu_PickBonus.*v: 1050"}});
  EXPECT_EQ(ChipsAtTheMachine(), 4850 + 1050);
}

TEST_F(BonusGamesTest, AutoSpinsWaitForTheGameAndGoOnAfterIt) {
  Open();
  OnServer<ServerSide::RiggedSlotBonuses>().doorsInOrder = true;
  Rig({MATCH_TWO});
  TapInPanel("NP-autoSpinButton");
  OpenDoor(0);
  OpenDoor(1);
  Sees("BONUS COMPLETE!");
  EXPECT_EQ(Sent("spin").size(), 1u);
  // The first spin won the game, and two more follow without a tap. The button then stops the
  // series at three: 5,000 less 450, plus 1,500.
  Until([&] { return Sent("spin").size() == 3; });
  Tap("SpinButton");
  EXPECT_EQ(ChipsAtTheMachine(), 5000 - 3 * 150 + 1500);
}

TEST_F(BonusGamesTest, WhoSpinsBeforeHisAutoSpinsGoOnCantLeaveThatSpinNorChangeItsBet) {
  Open();
  OnServer<ServerSide::RiggedSlotBonuses>().doorsInOrder = true;
  // Every round sends two spins, the automatic one that wins the game and the player's own after
  // it. That makes 2, then 4.
  for (const std::size_t spins : {2, 4}) {
    Rig({MATCH_TWO});
    TapInPanel("NP-autoSpinButton");
    OpenDoor(0);
    OpenDoor(1);
    Sees("BONUS COMPLETE!");
    page = Find<SlotsSubView>();
    Tap("SpinButton");
    Until([&] { return page->slotReels.back()->IsSpinning(); });
    // Checked at each frame for as long as the last reel turns, since a gap of a single frame
    // would let a tap through.
    for (; page->slotReels.back()->IsSpinning(); Frames())
      ASSERT_TRUE(page->popsicle->IsLocked() && !CanTap("BackButton") && !CanTap("SpinButton"));
    ChipsAtRest();
    Seconds(5);
    EXPECT_EQ(Sent("spin").size(), spins) << "his own took their place";
  }
}

TEST_F(BonusGamesTest, AnOpenDoorSurvivesALostAnswerAndARestart) {
  Win(MATCH_TWO);
  OpenDoor(0);
  OpenDoor(2);
  Sees("DANG!");
  LoseAnswerTo("pickgamepicka");
  OpenDoor(7);
  Tap("OKButton");
  // After the lost answer the door shows its bottle, and it does so again after the restart: an
  // open first door is part of the stored game.
  Find("Card7/Bottle4");
  ComeBack();
  Find("Card7/Bottle4");
  // Doors 6 and 7 are a pair. One miss came before, hence 1,050 and not 1,500.
  OpenDoor(6);
  Sees("YOU FOUND A MATCH!");
  EXPECT_EQ(ChipsAtTheMachine(), 4850 + 1050);
}

TEST_F(BonusGamesTest, AMatchWhoseAnswerIsLostIsPaidOnce) {
  Win(MATCH_TWO);
  OpenDoor(0);
  LoseAnswerTo("pickgamepickb");
  OpenDoor(1);
  ExpectError("both doors are closed again");
  Tap("OKButton");
  Tap("OKButton");
  Find("HomeView");
  Enter();
  // The server had settled the match although its answer was lost. The 1,500 are there on the next
  // visit, and once only.
  EXPECT_EQ(ChipsAtRest(), 4850 + 1500);
}

TEST_F(BonusGamesTest, ADoorThatIsNotThereIsClosedAndAnUnknownBottleIsPlain) {
  Win(MATCH_TWO);
  Sees("FETCH YERSELF A PAIR");
  // The state below must be changed before the page has built its doors, which is what this
  // asserts.
  ASSERT_FALSE(Has("Card0"));
  auto& game = *The<CurrentMachine>().metaData->pickBonusState;
  // Doors run from 0 to 14, so 15 points past the last one.
  game.firstPickIndex = 15;
  game.firstPick = {"Bottle1"};
  server.Fail({.path = "pickgamepicka", .body = R"({"Common": {}, "Flipped": ["../Doors"]})"});
  OpenDoor(3);
  Find("Card3/Plain");
  Find<RurezozuMatchBonusCard>("Card3")->disableBottles();
  EXPECT_FALSE(Has("Card3/Plain"));
}

TEST_F(BonusGamesTest, ARestartOfTheSessionTakesTheTransitionAwayAndTheGameWaits) {
  Win(MATCH_TWO);
  Find("BonusTransition");
  // A few frames in, the transition is under way and covers the screen, which is when the session
  // is ended.
  Frames(5);
  NetworkManager::FatalFailure();
  Tap("OKButton");
  UntilGone("BonusTransition");
  EXPECT_FALSE(Has("BlockingPanelTransition"));
  Find("HomeView");
  Seconds(3);
  // The match was won but not played, so entering the machine leads straight to its doors.
  EventManager::OnTransitionToGame("Rurezozu", {}, ViewTransitionType::GAME, false);
  OpenDoor(0);
  OpenDoor(1);
  Sees("PERFECT PICKING");
}

/// At the end a shroud lies over the page, and a tap leads back to the machine.
TEST_F(BonusGamesTest, WhoIsLedElsewhereAtTheEndFindsNothingOfTheGameThere) {
  for (const bool sessionEnds : {false, true}) {
    Win(HI_LO, {6, 2});
    Shoot(1, "Higher");
    Find("WinCelebrationWindow");
    if (sessionEnds) {
      NetworkManager::FatalFailure();
      Tap("OKButton");
    } else {
      EventManager::OnTransitionToHome();
      // The same tap would have led back to the machine. Now it must do nothing, and the home page
      // has to remain usable.
      TapAt({300, 300});
    }
    Find("HomeView");
    Seconds(5);
    EXPECT_TRUE(CanTap("NavSlots")) << sessionEnds;
    EXPECT_FALSE(Has("BlockingPanelTransition"));
  }
}

}  // namespace
}  // namespace Velmora
