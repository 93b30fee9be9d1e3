/*
 * Plays video poker through the server's operations and checks the chips, cards and statuses that
 * come back. A test enters the casino first; in play, the deal takes the stake and leaves a hand
 * open, and the draw pays for it. One more test compares the server's paytable with the game's
 * own.
 */
#include "engine/value/json/ModelTable.h"
#include "game/videopoker/VPPaytableEvaluator.h"
#include "tests/testserver/CasinoTest.h"

namespace Velmora {
namespace {

using VideoPokerAreaTest = CasinoTest;

TEST_F(VideoPokerAreaTest, AHandPaysWhatItMakes) {
  Enter({.level = 30});
  const struct {
    const char* cards;
    int pay;
  } cases[] = {
      {"AS KS QS JS TS", 4000}, {"AH 2H 3H 4H 5H", 250}, {"9C KC QC JC TC", 250}, {"7S 7H 2D 7D 7C", 125},
      {"3S 3H 3D 9S 9H", 45},   {"2D 5D 9D JD KD", 30},  {"AS KH QS JS TS", 20},  {"AS 2H 3D 4C 5S", 20},
      {"QS KH AD 2C 3S", 0},    {"4S 4H 4D 9S KH", 16},  {"2S 2H 3D 3S KH", 10},  {"JS JH 3D 4S KH", 5},
      {"TS TH 3D AS KH", 0},
  };
  // The draw names no discards, so the five rigged cards are also the final hand. The pay includes
  // the stake: a pair of jacks only brings the 5 chips back.
  for (const auto& [cards, pay] : cases) {
    casino.The<ServerSide::RiggedDeals>().Add(cards);
    EXPECT_EQ(ChipsIn(Post("videopoker/Deal?wager=5&betLine=5&handcount=1")), -5);
    EXPECT_EQ(ChipsIn(Post("videopoker/Draw?discards="), "VideoPokerGamePlay"), pay) << cards;
  }
}

TEST_F(VideoPokerAreaTest, NoHandDrawsACardThatWasDealt) {
  Enter();
  const std::string dealt(
      Post("videopoker/Deal?wager=1&betLine=1&handcount=50")["State"]["InitialHand"].Text());
  const Json answer = Post("videopoker/Draw?discards=0&discards=3&discards=4");
  ASSERT_EQ(answer["State"]["DrawnHands"].Size(), 50u);
  for (const Json& hand : answer["State"]["DrawnHands"].Items()) {
    // A card is two letters, so the kept places 1 and 2 are the letters 2 to 5.
    EXPECT_EQ(hand.Text().substr(2, 4), dealt.substr(2, 4));
    for (const int place : {0, 3, 4}) EXPECT_EQ(dealt.find(hand.Text().substr(2 * place, 2)), dealt.npos);
  }
}

TEST_F(VideoPokerAreaTest, RefusesWhatIsNoBetOrNotInTurn) {
  Enter({.chips = 100});
  // The steps share one account, so their order matters. 25 hands at 5 chips would cost 125 of the
  // 100; 10 hands cost 50 and stay open, which rules out the next deal.
  const std::pair<const char*, int> steps[] = {
      {"Draw?discards=", 409},
      {"Deal?wager=7&betLine=1&handcount=1", 400},
      {"Deal?wager=6&betLine=6&handcount=1", 400},
      {"Deal?wager=5&betLine=0&handcount=1", 400},
      {"Deal?wager=5&betLine=1&handcount=2", 400},
      {"Deal?wager=5&betLine=1&handcount=25", 409},
      {"Deal?wager=5&betLine=1&handcount=10", 200},
      {"Deal?wager=5&betLine=1&handcount=1", 409},
      {"Draw?discards=5", 400},
  };
  for (const auto& [path, expected] : steps) {
    Post(std::string("videopoker/") + path);
    EXPECT_EQ(status, expected) << path;
  }
  EXPECT_EQ(Chips(), 50);
}

TEST_F(VideoPokerAreaTest, PaysWhatTheGamesOwnTableShows) {
  Enter();
  const Paytable servers = ToPaytable(As<std::vector<PayTableEntry>>(Get("videopoker/PayTable")));
  const Paytable games = VPPaytableEvaluator::GetJacksOrBetterPaytable();
  // Stops here if the sizes differ, since the loop indexes both lists.
  ASSERT_EQ(servers.winPays.size(), games.winPays.size());
  for (std::size_t i = 0; i < games.winPays.size(); ++i) {
    EXPECT_EQ(servers.winPays[i].winType, games.winPays[i].winType);
    EXPECT_EQ(servers.winPays[i].pays, games.winPays[i].pays);
  }
}

}  // namespace
}  // namespace Velmora
