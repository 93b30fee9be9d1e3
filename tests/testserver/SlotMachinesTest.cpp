/*
 * Drives the slot machines through their requests, with rigged windows, marks and bonus cards
 * where an outcome must be known. Spin arms the next window and posts the bet; Paid and Free wrap
 * it with bodies that suit the machine. The server keeps batches of free spins, bonus games and
 * pots between requests, so most tests are sequences whose steps can't be swapped. A refusal shows
 * in the status that the last request left behind.
 */
#include "tests/testserver/CasinoTest.h"
#include "testserver/areas/slots/SlotBonuses.h"
#include "testserver/areas/slots/SlotPots.h"
#include "testserver/areas/slots/Slots.h"

namespace Velmora {
namespace {

struct SlotMachinesTest : CasinoTest {
  // A test that needs another player calls Enter again, which registers a new device and moves all
  // later requests to it.
  void SetUp() override { Enter({.level = 30, .chips = 1'000'000}); }

  Json Spin(const std::string& machine, const std::string& rigged, const std::string& body) {
    if (!rigged.empty()) casino.The<ServerSide::RiggedSpins>().next = {rigged};
    return Post(machine + "slots/spin", body);
  }
  Json Paid(const std::string& machine, const std::string& rigged = "") {
    // The first number is the product of the other two, lines and line bet: 40 × 5 = 200 and 30 ×
    // 5 = 150.
    return Spin(machine, rigged,
                machine == "rizazed" ? R"({"CLP": [200, 40, 5]})" : R"({"CLP": [150, 30, 5]})");
  }
  Json Free(const std::string& machine, const std::string& rigged = "") {
    return Spin(machine, rigged, R"({"SO": [2], "CLP": [5], "FSRT": [99, 99]})");
  }
  int FreeSpinsLeft(const std::string& machine) {
    return As<int>(Get(machine + "slots/state")["FreeSpinState"][0]["NumRemainingFreeSpins"]);
  }
};

TEST_F(SlotMachinesTest, ALinePaysFromTheLeftTheBetterOfItsWildsAndItsSymbol) {
  // What the first line, the middle row, pays in line bets, and its mask.
  const struct {
    const char* row;
    int pays, mask;
  } CASES[] = {{"AA123", 2, 3},     {"11234", 0, 0},    {"1W1W2", 20, 15},
               {"WWW12", 40, 7},    {"WWWAA", 500, 31}, {"WWWW1", 150, 15},
               {"WWWWW", 1000, 31}, {"WWXAA", 2, 3},    {"2AAAA", 0, 0}};
  // The mask has a bit for each paying reel, the leftmost lowest: 15 is the first four. In "WWW12"
  // three wilds for 40 beat the four of a kind that pays 20 in "1W1W2"; in "WWWAA" five of a kind
  // for 500 beats them.
  for (const auto& [row, pays, mask] : CASES) {
    std::string window;
    // Each reel shows its symbol between two H's, so "AA123" becomes "HAH HAH H1H H2H H3H ".
    for (int reel = 0; reel < 5; ++reel) window += {'H', row[reel], 'H', ' '};
    const auto wins = As<std::vector<int>>(Paid("rurezozu", window)["PLW"]);
    const bool hasFirstLine = !wins.empty() && wins[0] == 0;
    EXPECT_EQ(hasFirstLine ? wins[1] : 0, pays * 5) << row;
    EXPECT_EQ(hasFirstLine ? wins[2] : 0, mask) << row;
  }
}

TEST_F(SlotMachinesTest, ABatchIsTheServersToCountAndNoPaidSpinComesBetween) {
  Free("rizazed");
  EXPECT_EQ(status, 409);
  Paid("rizazed", "X123 X456 XABC XD12 3456");
  EXPECT_EQ(FreeSpinsLeft("rizazed"), 10);
  const Decimal chips = Chips();
  Paid("rizazed");
  EXPECT_EQ(status, 409);
  EXPECT_EQ(ChipsIn(Free("rizazed", "A123 A456 ABCD 1234 3456")), 3 * 25 * 5);
  // The balance grows by the whole win of 375: the refused paid spin took nothing, and the free
  // one has no stake.
  EXPECT_EQ(Chips(), chips + 375);
  EXPECT_EQ(FreeSpinsLeft("rizazed"), 9);
}

TEST_F(SlotMachinesTest, ThePotGoesToANewcomersFifthQualifyingSpinAndToAStrangerWithTheTwentieth) {
  const auto potIn = [](const Json& answer) {
    for (const Json& pot : answer["Common"]["Jackpots"]["GameJackpots"].Items())
      if (pot["GameId"].Text() == "Rurezozu") return pot;
    return Json();
  };
  const auto qualifying = [&] { return Spin("rurezozu", "Nothing", R"({"CLP": [600, 30, 20]})"); };
  casino.The<ServerSide::RiggedMarks>().next = {"0000-", "-----", "-----", "-----"};
  for (int spin = 1; spin < 5; ++spin) EXPECT_EQ(ChipsIn(qualifying()), -600);
  const Json won = qualifying();
  // The pot's 15,000 has grown by 30, which is one percent of five stakes of 600; the fifth stake
  // is still to be taken off.
  EXPECT_EQ(ChipsIn(won), 15'030 - 600);
  EXPECT_EQ(As<int>(potIn(won)["Balance"]), 15'000);

  for (int spin = 6; spin < 20; ++spin) {
    const Json answer = Paid("rurezozu", "Nothing");
    EXPECT_EQ(answer["Progressive"].Size(), 0);
    EXPECT_EQ(potIn(answer)["WinEvents"].Size(), 4);
  }
  // One percent of 150 is 1.5, and the fifteen spins from the sixth to the twentieth add 22.5 to
  // the new pot.
  EXPECT_EQ(As<Decimal>(potIn(Paid("rurezozu", "Nothing"))["WinEvents"][0]["AmountWon"]), 15022.5_dec);

  casino.The<ServerSide::RiggedMarks>().next = {"11111"};
  const Json withFreeSpins = Spin("rurezozu", "FreeSpins", R"({"CLP": [600, 30, 20]})");
  EXPECT_EQ(withFreeSpins["Progressive"][0]["Active"][0]["OnWin"].Size(), 0);
}

TEST_F(SlotMachinesTest, RefusesBetsThatItDoesNotHaveOrThePlayerCannotPay) {
  Enter({.chips = 1000});
  // In order: a line bet of 7 that isn't offered, a total that isn't 30 × 5, the 40 lines of the
  // other machine, more than the 1,000 chips there are, and no bet.
  for (const char* bet : {"[210, 30, 7]", "[5, 30, 5]", "[200, 40, 5]", "[1500, 30, 50]", "[]"}) {
    Spin("rurezozu", "", std::string(R"({"CLP": )") + bet + "}");
    EXPECT_EQ(status, 400) << bet;
  }
  EXPECT_EQ(Chips(), 1000);
}

TEST_F(SlotMachinesTest, ANewcomersThirdSpinInTheJungleBringsFreeSpinsAndTheirFourthMore) {
  // Free spins from an earlier round are played out first, as a paid spin during a batch is
  // refused with 409.
  for (int spin = 0; spin < 3; ++spin) {
    while (FreeSpinsLeft("rizazed") > 0) Free("rizazed", "Nothing");
    Paid("rizazed");
  }
  const int first = FreeSpinsLeft("rizazed");
  EXPECT_GE(first, 5);
  for (int spin = 0; spin < 4; ++spin) Free("rizazed");
  // Four spins alone would leave four fewer than at first, so a higher count proves that at least
  // five were added.
  EXPECT_GT(FreeSpinsLeft("rizazed"), first);
}

TEST_F(SlotMachinesTest, TheNewsOfTheLastMoveComesAgainForWhoAsksForItsAnswer) {
  Enter({.levelsUp = true});
  casino.The<ServerSide::RiggedSlotBonuses>().cards = {6, 12};
  const auto news = [](const Json& answer) {
    // Level and chips of an answer; without a level-up the level reads as 0.
    return std::pair(As<int>(answer["Common"]["LevelUpEvent"]["Level"]), ChipsIn(answer).ToInt());
  };
  const auto state = [&](HttpHeaders headers = {}) {
    return news(Ask("GET", "rurezozuslots/state", "", std::move(headers)));
  };
  const HttpHeaders asksForAnswer{{"X-Lost-Answer", "true"}};
  for (int spin = 1; spin < 5; ++spin) Paid("rurezozu", "Nothing");
  const Json spin = Paid("rurezozu", "HiLo");
  EXPECT_EQ(news(spin).first, 2);
  EXPECT_EQ(state(asksForAnswer), news(spin));
  EXPECT_EQ(state(), std::pair(0, 0));
  Post("rurezozuslots/hiloadvance", R"({"high": true})");
  // Only the latest move is remembered: the level-up of the spin has given way to the 150 chips of
  // this one.
  EXPECT_EQ(state(asksForAnswer), std::pair(0, 150));
}

TEST_F(SlotMachinesTest, ABonusGameHoldsTheMachineAndTakesOnlyItsOwnMovesInTheirOrder) {
  const auto move = [&](const std::string& route, int door) {
    Post("rurezozuslots/" + route, "{\"high\": true, \"Index\": " + std::to_string(door) + "}");
    return int(status);
  };
  casino.The<ServerSide::RiggedSlotBonuses>().doorsInOrder = true;
  Paid("rurezozu", "MatchTwo");
  Paid("rurezozu");
  EXPECT_EQ(status, 409);
  EXPECT_EQ(move("hiloadvance", 0), 409);
  EXPECT_EQ(move("pickgamepickb", 0), 409);
  // Doors run from 0 to 14. A wrong door gives 400 and a move out of turn 409, and neither uses up
  // the pick that is due.
  EXPECT_EQ(move("pickgamepicka", 15), 400);
  EXPECT_EQ(move("pickgamepicka", 14), 200);
  EXPECT_EQ(move("pickgamepicka", 1), 409);
  // Door 14 is already open from the first pick, so the second must name another.
  EXPECT_EQ(move("pickgamepickb", 14), 400);
  EXPECT_EQ(move("pickgamepickb", 1), 200);
  EXPECT_EQ(move("pickgamepicka", 1), 409);
  Paid("rurezozu");
  EXPECT_EQ(status, 200);
}

}  // namespace
}  // namespace Velmora
