/*
 * Checks when the tutorials dim the screen with a shroud, what ends it and which steps count as
 * taught. Tests that need a certain step set it to PENDING, raise its unlocking event and wait
 * until the manager calls it complete. The others start with a player of a chosen level and let
 * time, taps or dialogs do the rest.
 */
#include "engine/storage/KeyValueStore.h"
#include "game/events/BlackjackEventManager.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/AnalyticsLines.h"

namespace Velmora {
namespace {

struct TutorialTest : TableTest {
  static Ref<BlackjackTutorialManager> Tutorials() { return BlackjackTutorialManager::GetInstance(); }
  void TapBeside() { TapAt({100, 640}); }
};

TEST_F(TutorialTest, ANewcomerWhoLingersIsShownHisFirstGameAndItDealsByItself) {
  Start({.levelsUp = true});
  Seconds(2);
  TapBeside();
  // Five seconds have passed since the start but only three since the tap, so a wait that ignored
  // the tap would be further on by now.
  Seconds(3);
  EXPECT_FALSE(Has("TutorialShroud")) << "A tap begins the wait anew";
  Find("BlackjackMenu/TutorialCardEffect");
  Seconds(1);
  Picture("tutorial_card");
  // The finger travels 200 units here, which must leave the shroud standing; the plain tap below
  // takes it away.
  Drag({100, 640}, {100, 440});
  Seconds(1);
  EXPECT_TRUE(Has("TutorialShroud")) << "So long a drag is no tap";
  TapBeside();
  UntilGone("TutorialShroud");
  EXPECT_FALSE(Has("TutorialCardEffect"));

  // King and ten beat the dealer's 17, so the 100 bet for him makes 5100 of 5000.
  server.DealNext("TS 9H KD 8C");
  Enter();
  Sees("we bet 100 for you");
  Until([&] { return CanTap("Stand"); });
  Look("tutorial_first_hand");
  Moves("Stand");
  Until([] { return Tutorials()->IsFirstGameComplete(); });
  EXPECT_EQ(server.Chips(), 5100);
}

TEST_F(TutorialTest, TheHourlyBonusIsPointedOutOnceAConnectionUntilHeHasTakenOne) {
  Start({.level = 2, .hasBonusesDue = true});
  Find("TutorialShroud");
  Seconds(1);
  Picture("tutorial_hourly");
  TapBeside();
  Seconds(10);
  EXPECT_FALSE(Has("TutorialShroud"));
  // The tip was tapped away without taking the bonus, so a new connection shows it again. Once the
  // bonus is taken, the next restart stays quiet.
  Restart();
  Find("TutorialShroud");
  TapBeside();
  Tap("HourlyBonus");
  SettledChips();
  Leave(600);
  Restart();
  Seconds(10);
  EXPECT_FALSE(Has("TutorialShroud"));
}

TEST_F(TutorialTest, WhoHasPlayedIsNotShownWhereHisRoomsAre) {
  Start({.level = 5});
  Tap("BlackjackMenu");
  Find("RoomsView");
  Seconds(8);
  EXPECT_FALSE(Has("TutorialShroud"));
}

TEST_F(TutorialTest, AtEachConnectionWhatIsUnlockedCountsAsTaught) {
  Start({.level = 5});
  std::string complete;
  for (const TutorialStep step : AllOf<TutorialStep>()) {
    if (Tutorials()->IsTutorialComplete(step)) complete += NameOf(step) + " ";
  }
  // Names come in the order in which AllOf yields the steps, each followed by a space. AutoBet is
  // a step as well but is not yet taught at level 5.
  EXPECT_EQ(complete, "SeatRight Collectibles SeatLeft BoldPlay ");
}

TEST_F(TutorialTest, AutoBetIsExplainedAtTheBetButtonWhenTheSwingIsOver) {
  SitDown();
  // Connecting can mark a step as taught by level alone, so it is put back to PENDING before the
  // event. The event comes ahead of the bet, and the tip is looked for only after the round.
  Tutorials()->SetTutorialStepState(TutorialStep::AutoBet, TutorialStepState::PENDING);
  BlackjackEventManager::OnAutoBetUnlocked();
  Bet(100);
  Play("TS 9H KD 8C", "Stand");
  Sees("Hold Rebet for Auto-Bet");
  Seconds(1);
  Picture("tutorial_autobet");
  Tap("Bet");
  UntilGone("Hold Rebet for Auto-Bet");
  Until([] { return Tutorials()->IsTutorialComplete(TutorialStep::AutoBet); });
}

TEST_F(TutorialTest, SeatsThatOpenElsewhereAreShownAtTheNextTable) {
  Start({.level = 3});
  Tutorials()->SetTutorialStepState(TutorialStep::SeatRight, TutorialStepState::PENDING);
  BlackjackEventManager::OnSeatRightUnlocked();
  Enter();
  Tap("LET'S PLAY");
  Until([] { return Tutorials()->IsTutorialComplete(TutorialStep::SeatRight); });
  Bet(100, RIGHT);
}

TEST_F(TutorialTest, TheBoldMeterArrivesInASpotOfLightThatATapEnds) {
  SitDown({.level = 4});
  Bet(100);
  Play("TS 9H KD 8C", "Stand");
  ChipsAtRest();
  EXPECT_FALSE(Has("BoldPlayMeter"));
  BlackjackEventManager::OnBoldPlayUnlocked();
  Find("BoldPlayMeter/TutorialSpinButtonEffect");
  Look("tutorial_bold", 1);
  Tap("BoldPlayMeter");
  Until([] { return Tutorials()->IsTutorialComplete(TutorialStep::BoldPlay); });
  // The first tap just ends the spotlight and completes the step; it takes a second one to open
  // the dialog.
  Seconds(1);
  EXPECT_FALSE(Has("BoldPlayEducationDialog")) << "the level has just explained it";
  Tap("BoldPlayMeter");
  Find("BoldPlayEducationDialog");
}

TEST_F(TutorialTest, AShroudGivesWayToADialogThatComesWithoutATap) {
  Start({.level = 2, .hasBonusesDue = true});
  Find("TutorialShroud");
  Back();
  Sees("QUIT?");
  UntilGone("TutorialShroud");
}

TEST_F(TutorialTest, AShroudUnderADialogIsSkippedWithItsTipAndHoldsUpNobody) {
  Start({.level = 8});
  Back();
  Sees("QUIT?");
  const TaskHandle shroud =
      Listener().StartTask(Tutorials()->coActivateShrouding({.target = Find("ChipIcon"), .tip = "Yours"}));
  // No frame has run since the start of the task, so it must have given up at once instead of
  // waiting for a tap that the dialog would catch.
  EXPECT_TRUE(shroud.HasFinished());
  EXPECT_FALSE(Shows("Yours"));
}

TEST_F(TutorialTest, AStepIsToldWithTheSecondsSinceTheInstallation) {
  Start();
  const AnalyticsLines told(Listener());
  // The date is stored as a file time in text form; one hour back gives the 3600 seconds expected
  // below.
  The<KeyValueStore>().SetText("InstallDate", std::to_string((UtcNow() - TimeSpan::FromHours(1)).FileTime()));
  BlackjackTutorialManager::LogAnalyticsTutorialStep(TutorialStep::SeatLeft);
  told.ExpectOnce({{"TutorialStep", "st2: SeatLeft v: 3600"}});
}

}  // namespace
}  // namespace Velmora
