/*
 * Plays hands with chosen cards through CasinoTest and reads the challenge news in the answers.
 * Each test enters a player, lets Play deal, and compares goals, stars and chips. A finished
 * challenge and the progress of the current one stand in different parts of an answer; Completed
 * reads the former and is empty while nothing was finished.
 */
#include "tests/testserver/CasinoTest.h"

namespace Velmora {
namespace {

// WIN gives the player TS and KD, 20, against 9H and 8C, 17.
constexpr const char *TABLE = "singledeckblackjack/1/", *WIN = "TS 9H KD 8C";

struct StripAreaTest : CasinoTest {
  void EnterWith(std::vector<int> stars) { Enter({.level = 30, .stars = stars, .playsChallenges = true}); }
  Json Win() { return Play(TABLE, WIN, "Stand").back(); }
  Json Activate(int id) {
    return Post("challenges/activechallenge/Blackjack", fmt::format(R"({{"NewChallengeId": {}}})", id));
  }
  // Rounds each share down and joins them in the order of the goals, so a third reads 33% and two
  // goals read like 10%100%.
  static std::string Percents(const Json& challenge) {
    std::string percents;
    for (const Json& goal : challenge["CurrentGoals"].Items())
      percents += std::to_string((As<Decimal>(goal["PercentComplete"]) * 100).Floor().ToInt()) + "%";
    return percents;
  }
  static Json Completed(const Json& answer) {
    return answer["Common"]["ChallengeCompletedEvent"]["ChallengeProgress"];
  }
};

TEST_F(StripAreaTest, TheLevelThatUnlocksTheStripCompletesItsOpening) {
  Enter({.level = 7, .playsChallenges = true, .levelsUp = true});
  EXPECT_EQ(Get("challenges/strip/Blackjack")["Challenges"].Items().size(), 1u);
  Json answer;
  // Each pass first checks the acknowledgement of the pass before, which leaves the 33rd to the
  // lines below. At 100 points a swing, 32 give 3,200 and 33 give 3,300.
  for (int swing = 0; swing < 33; ++swing) {  // 3,250 points
    EXPECT_FALSE(Completed(answer).HasValue() || Completed(Win()).HasValue());
    answer = Acknowledge(TABLE);
  }
  EXPECT_EQ(Completed(answer)["Zone"].Text(), "0");
  EXPECT_EQ(As<int>(answer["Common"]["ChallengeProgress"]["ChallengeId"]), 1);
  EXPECT_EQ(ChipsIn(answer, "Challenge"), 0);
}

TEST_F(StripAreaTest, EachKindOfGoalCountsWhatItsTextSays) {
  const struct {
    int id;
    const char *cards, *moves, *percents;
  } CASES[] = {
      {1, WIN, "Stand", "20%"},
      {1, "TS 9H 7D TC", "Stand", "0%"},
      {2, WIN, "Stand", "8%"},
      {3, "TS 9H 7D TC", "Stand", "12%"},
      {4, WIN, "Stand", "6%0%"},
      {4, "AS 9H KD 8C", "", "10%100%"},
      {5, "TS 9H 2D 8C 7S", "Hit Stand", "50%"},
      {5, "TS 9H 3D 8C 7S", "Hit Stand", "0%"},
      {6, "6S 9H 5D 8C 9S", "DoubleDown", "100%0%"},
      {6, "9S 9H 9D 8C TS TD", "Split Stand Stand", "0%100%"},
      {7, WIN, "Stand", "33%0%"},
      {8, WIN, "Stand", "0%"},
      {10, WIN, "Stand", "50%20%"},
  };
  for (const auto& [id, cards, moves, percents] : CASES) {
    // One star for each earlier challenge makes this one current: id 4 needs three ones, id 1 an
    // empty list.
    EnterWith(std::vector(id - 1, 1));
    const Json answer = Play(TABLE, cards, moves).back();
    const Json told =
        Completed(answer).HasValue() ? Completed(answer) : answer["Common"]["ChallengeProgress"];
    EXPECT_EQ(As<int>(told["ChallengeId"]), id);
    EXPECT_EQ(Percents(told), percents) << id << ": " << cards;
  }
}

TEST_F(StripAreaTest, ASilverStarAsksAndPaysTwiceAsMuchAndOthersKeepTheirProgress) {
  EnterWith({1});
  // This win counts for challenge 2, whose 8% must still be there after challenge 1 has been
  // played again.
  Win();
  Activate(1);
  // One win is 20% of the first star, so five would do there; the second star takes ten.
  for (int i = 0; i < 9; ++i) EXPECT_FALSE(Completed(Win()).HasValue());
  const Json answer = Win();
  EXPECT_EQ(As<int>(Completed(answer)["CompletedStars"]), 2);
  EXPECT_EQ(As<int>(Completed(answer)["ChipAward"]), 400);
  EXPECT_EQ(ChipsIn(answer, "Challenge"), 400);
  EXPECT_EQ(Percents(answer["Common"]["ChallengeProgress"]), "8%");
  Activate(3);
  EXPECT_EQ(status, 400) << "not reached yet";
}

}  // namespace
}  // namespace Velmora
