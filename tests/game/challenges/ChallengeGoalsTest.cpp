/*
 * Compares the wording, icons, progress and help text derived from hand-built Goal and Challenge
 * values with what the player should read. LookOf turns one goal into its look, ProgressOf folds a
 * challenge's goals into one fraction, and GetTutorialHelpString picks a text by index. The tests
 * need no scene and share no state.
 */
#include <gtest/gtest.h>

#include "game/challenges/ChallengeGoals.h"

namespace Velmora {
namespace {

using Help = BlackjackChallengeHelpData;

TEST(ChallengeGoalsTest, AGoalIsShownByItsKind) {
  // A count of 12000 is shortened to 12K while 9999 is written out as 9,999, yet a bet of 2500
  // already becomes 2.5K, so counts and bets are shortened from different sizes on. The last row
  // differs from XP only in its letters: a kind that is not matched exactly falls back to "Win"
  // and to its own name as the icon.
  const struct {
    Goal goal;
    const char *description, *quantity, *icon, *hitNumber;
  } CASES[] = {
      {{.targetImage = "Wins", .targetNum = 12000, .targetImageCount = 2500},
       "Win 12K Hands, Betting 2.5K or Higher",
       "x12K",
       "bj_challengeIcon_win",
       ""},
      {{.targetImage = "HitX", .targetNum = 5, .targetImageCount = 16},
       "Hit On A Hand Equal To 16, 5 Times",
       "x5",
       "bj_challengeIcon_hit",
       "bj_challengeIconHIT_5"},
      {{.targetImage = "PercentageBet", .targetNum = 4, .targetImageCount = 2},
       "Bet 2% of your balance 4 Times",
       "x4",
       "bj_challengeIcon_percentbalance",
       ""},
      {{.targetImage = "XP", .targetNum = 9999},
       "Earn 9,999 Experience",
       "x9,999",
       "bj_challengeIcon_xp",
       ""},
      {{.targetImage = "Blackjacks", .targetNum = 1},
       "Get Dealt 1 Blackjack",
       "x1",
       "bj_challengeIcon_blackjack",
       ""},
      {{.targetImage = "BetChipAmt", .targetNum = 1, .targetImageCount = 50},
       "Bet 50+ Chips Per Hand 1 Time",
       "x1",
       "bj_challengeIcon_chipbalance",
       ""},
      {{.targetImage = "xp", .targetNum = 1}, "Win", "x1", "xp", ""},
  };
  for (const auto& [goal, description, quantity, icon, hitNumber] : CASES) {
    const GoalLook look = LookOf(goal);
    EXPECT_EQ(look.description, description);
    EXPECT_EQ(look.quantity, quantity);
    EXPECT_EQ(look.icon, icon);
    EXPECT_EQ(look.hitNumberIcon, hitNumber);
  }
}

TEST(ChallengeGoalsTest, AllGoalsCountByTheirMeanAndOneOfThemByTheBestInThisGame) {
  Challenge challenge{.goalRelationship = "AND"};
  EXPECT_EQ(ProgressOf(challenge), 0) << "without goals";
  challenge.goals = {{.actionId = "None", .percentComplete = 0.2_dec},
                     {.actionId = "FreeBet", .percentComplete = 0.7_dec}};
  // With AND the result is the mean, (0.2 + 0.7) / 2 = 0.45, although the game named here matches
  // neither goal.
  EXPECT_EQ(ProgressOf(challenge, "SingleDeck"), 0.45_dec);
  challenge.goalRelationship = "OR";
  EXPECT_EQ(ProgressOf(challenge), 0.7_dec);
  EXPECT_EQ(ProgressOf(challenge, "FreeBet"), 0.7_dec);
  // The FreeBet goal is left out in another game, so the best that remains is 0.2 from the goal
  // bound to no game.
  EXPECT_EQ(ProgressOf(challenge, "SingleDeck"), 0.2_dec);
}

TEST(ChallengeGoalsTest, TheHelpFollowsTheGoalsThatThereAre) {
  Challenge challenge{.goalRelationship = "OR",
                      .goals = {{.targetImage = "WinDoubles", .targetNum = 3, .targetImageCount = 5000}}};
  EXPECT_NE(Help::GetTutorialHelpString(challenge, 0).find("this goal"), std::string::npos);
  // Indexes 4 and 5 stand for the first and second goal, so 5 is empty until a second goal is
  // added.
  EXPECT_EQ(Help::GetTutorialHelpString(challenge, 4),
            "Win 3 doubled hands, with first bets\nof at least 5K chips.");
  EXPECT_EQ(Help::GetTutorialHelpString(challenge, 5), "");
  challenge.goals.push_back({.targetImage = "XP", .targetNum = 12000});
  EXPECT_NE(Help::GetTutorialHelpString(challenge, 0).find("ONE of"), std::string::npos);
  EXPECT_NE(Help::GetTutorialHelpString(challenge, 5).find("12K XP"), std::string::npos);
  challenge.completedStars = 3;
  EXPECT_NE(Help::GetTutorialHelpString(challenge, 2).find("all 3 stars"), std::string::npos);
}

}  // namespace
}  // namespace Velmora
