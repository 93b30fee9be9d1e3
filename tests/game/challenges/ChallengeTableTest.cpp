/*
 * Plays blackjack hands with fixed cards and checks that the challenge meter, the dialogs, the
 * chips and the experience agree with the server. A test usually sits down with a list of stars,
 * which decides the current challenge, bets 100, deals, and then waits for the meter or a dialog.
 * Several tests disturb that path with a restart, a late answer or a dialog that is already open,
 * to show that an award still counts once.
 */
#include "game/challenges/ChallengeAccumulator.h"
#include "game/events/EventManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/views/ViewManager.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/AnalyticsLines.h"
#include "tests/support/Balances.h"
#include "testserver/Player.h"

namespace Velmora {
namespace {

// Cards go to player and dealer in turn, so the player holds ten and king for 20 against 9 and 8
// for 17, and wins by standing.
constexpr const char* WIN = "TS 9H KD 8C";

struct ChallengeTableTest : TableTest {
  // Each entry holds the stars of one challenge in order, so {1, 1, 1} makes the fourth challenge
  // the current one.
  void SitDownWith(std::vector<int> stars) {
    SitDown({.level = 30, .stars = std::move(stars), .playsChallenges = true});
    Bet(100);
  }
  /// The meter's stars in percent: "100 50 0".
  std::string Meter() {
    std::string fills;
    for (const StarController& star : Find<ChallengeAccumulator>()->Stars())
      fills += (fills.empty() ? "" : " ") + std::to_string((star.CurrentProgress * 100).ToInt());
    return fills;
  }
  // Compares the balance the client keeps with the server's own, which shows an award added twice
  // or not at all.
  void ExpectExperienceOfServer() {
    server.WithPlayer([](ServerSide::Player& player) {
      EXPECT_EQ(PlayerProgressManager::GetInstance()->ExperienceBalance(), player.experience);
    });
  }
};

TEST_F(ChallengeTableTest, TheMeterFillsAndTheAwardsArePaidOnceHoweverOftenHeCollects) {
  SitDownWith({});
  // Listens from before the first hand, so that ExpectOnce sees a line that was sent twice.
  const AnalyticsLines told(Listener());
  Play(WIN, "Stand");
  // One win of the five needed is 20 percent, so four wins give 80 and the fifth completes the
  // star.
  Until([&] { return Meter() == "20 0 0"; });
  for (int wins = 1; wins < 4; ++wins) Play(WIN, "Stand");
  Until([&] { return Meter() == "80 0 0"; });
  Picture("meter_filling");
  EXPECT_EQ(ChipsAtRest(), 5400);

  Play(WIN, "Stand");
  Sees("CHALLENGE COMPLETE");
  Seconds(0.7);
  Picture("complete");
  Tap("Collect");
  // Going back while the award is still being collected must not pay it a second time.
  Back();
  Seconds(0.5);
  Picture("collecting");
  Sees("NEW CHALLENGE");
  Sees("Earn 1,200 Experience");
  Seconds(0.6);
  Picture("new_challenge");
  Tap("StripChallengeDialogV2/CloseButton");
  // Five wins of 100 on top of 5000 make 5500, and the award of 200 makes 5700.
  EXPECT_EQ(ChipsAtRest(), 5700);
  ExpectExperienceOfServer();
  EXPECT_EQ(Meter(), "0 0 0");
  told.ExpectOnce({{"ChallengeComplete", "st2: 1 st3: 1"},
                   {"ChallengeChipAward", "st3: 1 v: 200"},
                   {"ChallengeLoyaltyAward", "st3: 1 v: 25"},
                   {"ChallengeStart", "st2: singledeck_corvel st3: 2"},
                   {"ChallengeClose", "st3: 1"},
                   {"ChallengeView", "st3: 2"}});
}

/// As its help says: "on a hand, or for a split or double down".
TEST_F(ChallengeTableTest, FiftyChipsThatAreDoubledAreABetOfAHundred) {
  SitDown({.level = 30, .stars = {1, 1}, .playsChallenges = true});
  Bet(50);
  // 6 and 5 make 11, and the king drawn on the double makes 21 against 17. The stake has then
  // grown to 50 + 50 = 100, which is what the challenge counts.
  Play("6S 9H 5D 8C KS", "Double");
  Until([&] { return Meter() == "12 0 0"; });
}

TEST_F(ChallengeTableTest, ExperienceThatALaterAnswerHasBroughtIsNotAddedAgainWhenHeCollects) {
  SitDownWith({1, 1, 1});
  Deal("AS 9H KD 8C");
  Sees("CHALLENGE COMPLETE");
  // Such as the loyalty timer's, which goes on behind the dialog.
  server.WithPlayer([](ServerSide::Player& player) { Tell({.experience = player.experience}); });
  Tap("Collect");
  Tap("ZoneUnlockedDialog/CloseButton");
  Sees("NEW CHALLENGE");
  Back();
  EXPECT_EQ(ChipsAtRest(), 5350);
  ExpectExperienceOfServer();
}

TEST_F(ChallengeTableTest, AChallengeThatIsOpenWhenItsStarComesDoesNotComeBack) {
  SitDownWith({1, 1, 1});
  Deal("AS 9H KD 8C");
  // Opens the challenge while its star is on the way, so that the dialog and the announcement
  // meet.
  Tap("challengeAccumulator");
  Sees("LANTERN ROW #4");
  Tap("Collect");
  UntilGone("CHALLENGE COMPLETE");
  EXPECT_FALSE(Has("StripChallengeDialogV2"));
}

TEST_F(ChallengeTableTest, AStarWhoseAnswerWasLostInARestartIsShownAndNotCountedTwice) {
  SitDownWith({1, 1, 1});
  // The server books the hand, but its answer is held back for longer than the client lives.
  server.Fail({.path = "Deal", .delaySeconds = 60});
  Deal("AS 9H KD 8C");
  // Restarting before the server has paid would test a hand that never counted, not a lost answer.
  Until([&] { return server.Chips() == 5350; });
  Restart();
  // Game and room are set before the transition, which leads straight back to the table without
  // the menu.
  BlackjackGameManager::GetInstance()->gameID = "SingleDeck";
  BlackjackGameManager::GetInstance()->SetCurrentRoomByName("corvel", "SingleDeck");
  EventManager::OnTransitionToGame("SingleDeck", {}, ViewTransitionType::GAME, false);
  // The restart has replaced the scene, so the table has to be looked up again.
  table = Find<BlackjackSubView>();
  Sees("CHALLENGE COMPLETE");
  Look("complete_or", 3);
  Back();
  Tap("ZoneUnlockedDialog/CloseButton");
  Sees("NEW CHALLENGE");
  Back();
  EXPECT_EQ(ChipsAtRest(), 5350);
  ExpectExperienceOfServer();
}

TEST_F(ChallengeTableTest, AtLevelEightTheMeterArrivesAndThePlayerIsTakenToTheStrip) {
  SitDown({.level = 7, .playsChallenges = true, .levelsUp = true});
  // Brings the player close enough to level 8 that the one hand below reaches it.
  ComeNearLevel(8);
  EXPECT_FALSE(Has("challengeAccumulator"));
  int transitions = 0;
  // Counts the event itself, so the test need not wait for the strip to load.
  EventManager::TransitionToStrip.Subscribe(Listener(), [&] { ++transitions; });
  Bet(100);
  Deal(WIN);
  Tap("Stand");
  Tap("COLLECT");
  Until([&] { return CanTap("PreStripTransitionDialog/OKButton"); });
  Seconds(1.5);
  Picture("strip_unlocked");
  EXPECT_TRUE(Has("challengeAccumulator"));
  EXPECT_EQ(Sent("AcknowledgeSwingResolution").size(), 1u) << "or it would come again, with its level";
  Tap("PreStripTransitionDialog/OKButton");
  Until([&] { return transitions == 1; });
  EXPECT_EQ(PlayerProgressManager::GetInstance()->currentChallengeId, 1);
  EXPECT_FALSE(Shows("CHALLENGE COMPLETE"));
}

TEST_F(ChallengeTableTest, TheLastStarOfAllFillsTheMeter) {
  std::vector stars(12, 3);
  stars[3] = 2;  // three blackjacks more
  SitDownWith(stars);
  // An ace and a king end the hand at once, so no action is named.
  for (int dealt = 0; dealt < 3; ++dealt) Play("AS 9H KD 8C", "");
  Until([&] { return Meter() == "100 100 100"; });
  Tap("Collect");
  Tap("NoMoreChallengesDialog/OKButton");
  ChipsAtRest();
  Picture("meter_all_stars");
  EXPECT_EQ(Meter(), "100 100 100");
  EXPECT_FALSE(Has("ChallengeUnavailable"));
}

TEST_F(ChallengeTableTest, TheMeterLeadsToTheStrip) {
  SitDownWith({1});
  Play(WIN, "Stand");
  ChipsAtRest();
  int transitions = 0;
  EventManager::TransitionToStrip.Subscribe(Listener(), [&] { ++transitions; });
  Tap("challengeAccumulator");
  Sees("LANTERN ROW #2");
  EXPECT_FALSE(Has("NP-leftButton"));
  // The delay keeps the download dialog up long enough to be found and pictured.
  server.Fail({.path = "assetbundles/_games/strip.bundle", .delaySeconds = 2});
  Tap("stripQuestButton");
  Find("DownloadStripDialog");
  Look("download_strip", 1);
  UntilGone("DownloadStripDialog");
  EXPECT_EQ(transitions, 1);
}

TEST_F(ChallengeTableTest, TheMeterIsGreyWhereTheGameDoesNotCountAndLeadsToOneThatDoes) {
  // Seven challenges with a star make the eighth current, and its goal does not count at this
  // table.
  SitDownWith({1, 1, 1, 1, 1, 1, 1});
  Play(WIN, "Stand");
  ChipsAtRest();
  EXPECT_TRUE(Has("ChallengeUnavailable"));
  EXPECT_EQ(Meter(), "0 0 0");
  Picture("meter_grey");

  Tap("challengeAccumulator");
  Sees("SINGLE DECK doesn't count");
  Look("meter_wrong_game");
  server.Fail({.path = "assetbundles/_games/freebet.bundle", .delaySeconds = 2});
  Tap("Logo_FreeBet");
  Find("LoadGameDialog");
  // The reference turns null when the old table is destroyed. Without this wait, Find could return
  // the table that is about to go.
  Until([&] { return !table; });
  table = Find<BlackjackSubView>();
  EXPECT_EQ(table->GetSubviewName(), "freebet_corvel");
  Bet(100);
  Play(WIN, "Stand");
  ChipsAtRest();
  EXPECT_FALSE(Has("ChallengeUnavailable"));
}

TEST_F(ChallengeTableTest, WhoHasNotBeenShownTheStripIsNudgedToItsMeterOnceBetweenSwings) {
  Start({.level = 30});
  // The step is set between Start and Enter, so that it is already pending when the table opens.
  BlackjackTutorialManager::GetInstance()->SetTutorialStepState(TutorialStep::Strip,
                                                                TutorialStepState::PENDING);
  Enter();
  Bet(100);
  Deal(WIN);
  // The same six seconds are waited during a hand and again after the visit to the meter. Only the
  // end of the hand in between brings the nudge.
  Seconds(6);
  EXPECT_FALSE(Has("TutorialShroud"));
  Tap("Stand");
  Find("TutorialShroud");
  Seconds(1);
  Picture("meter_nudge");
  Tap("challengeAccumulator");
  Sees("LANTERN ROW #1");
  Back();
  Seconds(6);
  EXPECT_FALSE(Has("TutorialShroud"));
}

}  // namespace
}  // namespace Velmora
