/*
 * Plays rounds of the free-bet table against a test server that deals the cards a test names, and
 * checks who pays for a split or a double. The middle seat's main stack is the witness: a free
 * stake lies there as a chip of negative value, while a paid one raises its worth. Debits are read
 * right after a press, totals once the chips are at rest. With one seat taken, the first and third
 * cards are the player's, the second and fourth the dealer's.
 */
#include <gmock/gmock.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/value/Random.h"
#include "engine/value/Text.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/framework/KQLog.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/hands/BJHandController.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

class FreeBetTest : public TableTest {
 public:
  void SitDown(Newcomer player = Regular()) { TableTest::SitDown(player, "corvel", "FreeBet"); }
  /// What a press takes off the shown balance, before the server has its say.
  Decimal Spends(const std::string& button) {
    const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
    const Decimal before = player->CreditsBalance();
    // The server's reply is held back for 0.3 seconds, so the balance read right after the tap
    // holds the table's own debit and nothing else.
    server.Fail({.delaySeconds = 0.3f});
    Tap(button);
    return before - player->CreditsBalance();
  }
  Ref<BetChipStack> Stack() const { return table->handController->players[MIDDLE]->chipStackMain; }
  int Tokens() const {
    const std::vector<int> first = Stack()->Chips(), second = Stack()->Chips(true);
    // A token is told from a paid chip by its sign alone, so both chip lists are searched for
    // values below zero.
    const auto isToken = [](int value) { return value < 0; };
    return int(std::ranges::count_if(first, isToken) + std::ranges::count_if(second, isToken));
  }
  bool IsGold(std::string_view button) { return Find(button)->Find<Sprite>("Base")->sprite == "button_gold"; }
};

TEST_F(FreeBetTest, OnlyHardNineToElevenDoublesAndAllPairsButTensSplitForNothing) {
  // Hard 8 (5 and 3) pays for its double, 9, 10 and 11 do not, 12 pays again, and so does the soft
  // 19 of ace and 8. Aces and nines split free, but king and ten cost the full 50.
  constexpr struct {
    const char *cards, *move;
    bool isFree;
  } CASES[] = {
      {"5S 9H 3D 8C", "Double", false}, {"5S 9H 4D 8C", "Double", true},  {"5S 9H 5D 8C", "Double", true},
      {"5S 9H 6D 8C", "Double", true},  {"5S 9H 7D 8C", "Double", false}, {"AS 9H 8D 8C", "Double", false},
      {"AS 9H AD 8C", "Split", true},   {"9S 9H 9D 8C", "Split", true},   {"KS 9H TD 8C", "Split", false}};
  SitDown();
  Bet(50);
  for (const auto& [cards, move, isFree] : CASES) {
    SCOPED_TRACE(cards);
    Deal(cards);
    Until([&] { return CanTap(move); });
    EXPECT_EQ(IsGold(move), isFree);
    EXPECT_FALSE(IsGold("Hit"));
    EXPECT_EQ(Spends(move), isFree ? 0 : 50);
    // The stake lands some time after the press. A free one shows as a second chip beside the bet,
    // a paid double as a worth above 50, so either ends the wait.
    Until([&] { return Stack()->Chips(true).size() + Stack()->Chips().size() > 1 || Stack()->Worth() > 50; });
    EXPECT_EQ(Tokens(), isFree);
    for (UntilAsked(); !table->isGameEnded; UntilAsked()) Tap("Stand");
    ChipsAtRest();
  }
}

TEST_F(FreeBetTest, APlayerWithoutAChipLeftSplitsAndDoublesOnTheHouse) {
  SitDown(Regular(100));
  std::vector<std::string> lines;
  KQLog::ActivateFilter(KQLog::LogFilter::ANALYTICS);
  UniversalAnalyticsManager::GetInstance()->analytic_debug_verbose = true;
  KQLog::Broadcaster.Subscribe(Listener(), [&](std::string_view, std::string_view line) {
    lines.push_back(Replace(line, "\n", " "));
  });
  Bet(100);
  Deal("8S 9H 8D 8C KS 2S TS");
  UntilAsked();
  Picture("freebet_split");
  Moves("Split Stand");
  UntilAsked();
  Picture("freebet_double");
  Moves("Double");
  // His own 100 come back, the first hand wins 100 with 18 against 17, and the doubled second wins
  // 200 with 20, its free half paid like chips.
  EXPECT_EQ(ChipsAtRest(), 100 + 100 + 200);
  EXPECT_EQ(Stack()->Worth(), 400);
  EXPECT_EQ(Tokens(), 2);
  Picture("freebet_won");
  KQLog::ClearFilters();
  // The space that ends each pattern closes the number, so "v: 0 " cannot match the start of a
  // longer value.
  for (const std::string move : {"id.Split.*st3: HC v: 0 ", "id.DoubleDown.*st3: HC2 v: 0 bet_amt: 100 ",
                                 "id.Winnings.*st3: HC2 v: 300 bet_amt: 100 "})
    EXPECT_THAT(lines, testing::Contains(testing::ContainsRegex(move)).Times(1));
}

TEST_F(FreeBetTest, ADealers22PushesInGoldAndAnyOtherPushIsPlain) {
  SitDown();
  Bet(100);
  Play("5S TH 6D 6C 9S 6H", "Double");
  Sees("Push 22");
  Find("HandMiddle/Cards/HandMarker/FreebetPush");
  Seconds(0.3);
  Picture("freebet_push");
  EXPECT_EQ(ChipsAtRest(), 5000);
  Play("TS TH 9D 9C", "Stand");
  Find("HandMiddle/Cards/HandMarker/Push");
  EXPECT_FALSE(Shows("Push 22"));
  EXPECT_EQ(ChipsAtRest(), 5000);
}

TEST_F(FreeBetTest, TheAnswerToInsuranceCountsLikeAnyOther) {
  SitDown();
  Bet(100);
  Play("TS AH 9D KC", "Insure");
  EXPECT_EQ(ChipsAtRest(), 5000);
  // The insurance of 50 is lost to the dealer's 18, while the free double makes 21 and wins 200 on
  // 100 staked.
  Play("5S AH 6D 7C TD", "Insure Double");
  EXPECT_EQ(ChipsAtRest(), 5000 - 50 + 200);
}

TEST_F(FreeBetTest, TokensAndPaidChipsAreLaidOutAgainAfterAKill) {
  SitDown();
  Bet(100, MIDDLE);
  Bet(10, LEFT);
  // A free split; its first hand doubles for nothing, its second for chips.
  Play("8S TD 9H 8D 9D 8C 3S 9S 4S 7S", "Split Double Double");
  UntilAsked();
  Restart();
  Enter();
  UntilAsked();
  EXPECT_EQ(CardsOnTable(), "8 3 9 / 8 4 7, T 9, 9 ?");
  EXPECT_EQ(Tokens(), 2);
  // The bet and the second hand's paid double make 200; the tokens for the split and the first
  // double add no worth.
  EXPECT_EQ(Stack()->Worth(), 200);
  Moves("Stand");
  EXPECT_EQ(ChipsAtRest(), 5000 + 200 + 200 + 10);
  EXPECT_EQ(Stack()->Worth(), 600);
}

TEST_F(FreeBetTest, TableAndServerAgreeOnEveryDebitOfRandomSwings) {
  SitDown(Regular(100'000));
  for (const int seat : {RIGHT, MIDDLE, LEFT}) Bet(50, seat);
  Random chance(3);
  for (int swing = 0; swing < 15 && !HasFailure(); ++swing) {
    Deal();
    for (UntilAsked(); !table->isGameEnded; UntilAsked()) {
      const char* move = CanTap("InsureDone")                      ? "InsureDone"
                         : CanTap("Split")                         ? "Split"
                         : CanTap("Double") && chance.Chance(0.8f) ? "Double"
                                                                   : "Stand";
      // Holding the old state keeps its address in use, so a different pointer can only mean a new
      // state.
      const std::shared_ptr<const GameState> asked = table->state;
      Decimal unexplained = Spends(move);
      Until([&] { return table->state != asked; });
      // Spends gives a debit as a positive amount, the server sends it as a negative delta: a paid
      // split of 50 leaves 50 - 50 = 0. Credits are cut to 0, so that winnings in the same answer
      // do not hide a difference.
      for (const Balances::Delta& delta : table->state->balances.deltas)
        unexplained += std::min(delta.amount, Decimal(0));
      EXPECT_EQ(unexplained, 0) << move << " with " << CardsOnTable();
    }
    ChipsAtRest();
  }
}

TEST_F(FreeBetTest, ItsLobbyCardLeadsToTheTableAndHelpTellsWhatIsFree) {
  Start(Regular());
  WalkIn("FreeBet", "corvel");
  Tap("UIHelp/Help");
  for (const std::string page : {"FREE DOUBLES", "FREE SPLITS", "ON THE HOUSE", "DEALER 22 PUSHES"}) {
    Find("FreeBetRulesDialog");
    Seconds(1);
    EXPECT_THAT(TextOf("FreeBetRulesDialog"), testing::HasSubstr(page));
    Picture("freebet_rules_" + Replace(page, " ", "_"));
    if (Has("RightButton")) Tap("RightButton");
  }
  EXPECT_FALSE(Has("RightButton"));
}

}  // namespace
}  // namespace Velmora
