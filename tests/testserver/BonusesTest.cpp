/*
 * Plays the server's bonuses through bare requests, on a clock that the test moves. Rigged winning
 * hands serve as the unit of progress, for the quest as for experience. Expected gains are
 * differences between two answers, so the order of the requests matters.
 */
#include "tests/testserver/CasinoTest.h"

namespace Velmora {
namespace {

constexpr const char* TABLE = "singledeckblackjack/1/";

struct ServerBonusesTest : CasinoTest {
  // The player's 20 beats the dealer's 17; the last answer is the one to Stand.
  Json Win() { return Play(TABLE, "TS 9H KD 8C", "Stand").back(); }
  /// The answer that tells the swing's experience.
  Json WinToTheEnd() { return Win(), Acknowledge(TABLE); }
  static int Experience(const Json& answer) { return As<int>(answer["Common"]["Balances"]["Experience"]); }
};

TEST_F(ServerBonusesTest, NothingIsPaidBeforeItsTimeOrWithoutAPick) {
  Enter();
  for (const char* path :
       {"hourlybonuswheel/spin", "dailybonus/collect", "dailybonus/finalresult", "dailybonus/upgrade"}) {
    Post(path);
    EXPECT_EQ(status, 400) << path;
  }
  Post("hourlybonuswheel/claim");
  EXPECT_EQ(Chips(), 5000);
}

TEST_F(ServerBonusesTest, TheQuestDoublesExperienceUntilATenthLevelTurnsTheRestIntoChips) {
  ServerSide::Newcomer climber{.level = 19, .hasBonusesDue = true};
  climber.levelsUp = true;
  Enter(climber);
  // Twelve wins each move the goal by one; the thirteenth completes it, and the progress
  // disappears from the answer.
  for (int swings = 1; swings <= 12; ++swings)
    EXPECT_EQ(As<int>(Win()["Common"]["DBProgress"]["GoalProgress"]), swings);
  EXPECT_FALSE(Win()["Common"]["DBProgress"].HasValue());
  Acknowledge(TABLE);
  Post("dailybonus/collect");
  const Json paid = Post("dailybonus/finalresult");
  EXPECT_EQ(As<int>(paid["Day"]), 2);
  EXPECT_EQ(ChipsIn(Post("dailybonus/upgrade")), 0);

  now = now + TimeSpan::FromSeconds(150);
  const Json doubled = WinToTheEnd();
  EXPECT_EQ(Experience(doubled) - Experience(paid), 200);
  EXPECT_TRUE(doubled["Common"]["XPBonusUntil"].HasValue());
  Json converted;
  // The limit of 50 wins keeps the test from hanging if no level-up comes.
  for (int i = 0; i < 50 && !converted["Common"]["LevelUpEvent"].HasValue(); ++i) converted = WinToTheEnd();
  EXPECT_EQ(ChipsIn(converted, "DoubleXpConversionBonus"), 800);
  EXPECT_FALSE(converted["Common"]["XPBonusUntil"].HasValue());
  // Once converted, a win is back to 100 experience, half of the 200 before.
  EXPECT_EQ(Experience(WinToTheEnd()) - Experience(converted), 100);
}

}  // namespace
}  // namespace Velmora
