/*
 * Follows the credits a player sees while a stake is out. Bet scripts the fate of each attempt,
 * sends a bet and returns the balances seen on the way; the last two tests hold a stake without
 * it, to check a reset and a change of account.
 */
#include "game/net/Ledger.h"
#include "game/net/SessionPorts.h"
#include "tests/game/net/NetworkTest.h"
#include "tests/support/Balances.h"
#include "tests/support/ScriptedHttp.h"

namespace Velmora {
namespace {

/// The player has 100 chips, bets 30 of them, and is paid 50.
class LedgerTest : public NetworkTest {
 protected:
  LedgerTest() {
    Tell({.credits = 100, .experience = 0, .loyalty = 5});
    The<SessionPorts>().appRefresh = [this] {
      Tell({.credits = chips});  // as the start-up answer does
      return coRefresh();
    };
    http.answer = [this](const HttpRequest& request) {
      const bool isBet = request.url.ends_with("bet");
      // Each bet uses up one fate. "done" acts but answers 500, "not done" answers 500 without
      // acting, "refused" gives 400, and no fate means success. Winning 50 for a stake of 30 adds
      // 20, hence 120.
      const std::string what = isBet && !fate.empty() ? fate.front() : "";
      if (isBet && !fate.empty()) fate.erase(fate.begin());
      if (isBet && what != "refused" && what != "not done") chips += 20;
      if (!what.empty()) return ScriptedHttp::Status(what == "refused" ? 400 : 500);
      return ScriptedHttp::Success(R"({"Credits":)" + chips.Text() + "}");
    };
  }

  /// All the balances that were seen, one after the other.
  std::string Bet(std::vector<std::string> attempts) {
    fate = std::move(attempts);
    Stake stake;
    stake.Add(30);
    ServerCall<Balances> bet = area.Post({"bet"}).With(Handles::Refusals).WithoutAuthentication();
    // Asked before a failed bet is repeated. Credits of 100 mean that the server hasn't acted, and
    // null lets the bet go out again; otherwise this balance serves as its answer.
    bet.AskFirst<Balances>(area.Get({"balances"}).WithoutAuthentication(),
                           [](const auto& now) { return now->credits == 100 ? nullptr : now; });
    bet.Paying(std::move(stake)).Then(&player, [] {}, [] {});
    std::string seen;
    // Ends after a few frames with an empty queue, or at 20 requests if the bet keeps being
    // repeated.
    for (std::string last; http.sent.size() < 20; Frames(1)) {
      const std::string now = The<Ledger>().Credits().Text();
      if (now != last) seen += (seen.empty() ? "" : " ") + now;
      last = now;
      if (network->IsQueueEmpty() && ++restingFrames > 5) break;
    }
    return seen;
  }

  static Task<bool> coRefresh() {
    co_await NextFrame();
    co_return true;
  }
  Decimal chips = 100;
  std::vector<std::string> fate;
  int restingFrames = 0;
};

TEST_F(LedgerTest, AStakeIsOffTheBalanceUntilItsAnswerTellsOne) { EXPECT_EQ(Bet({}), "70 120"); }
TEST_F(LedgerTest, ARefusedStakeComesBack) { EXPECT_EQ(Bet({"refused"}), "70 100"); }

/// The recovery tells a balance that has the bet in it already, or hasn't.
TEST_F(LedgerTest, NoStakeIsCountedTwiceWhileNobodyKnowsWhetherTheServerHasActed) {
  EXPECT_EQ(Bet({"done"}), "70 120");
}
TEST_F(LedgerTest, AStakeThatNeverArrivedStaysOffUntilItIsSentAgain) {
  EXPECT_EQ(Bet({"not done"}), "70 120");
}

TEST_F(LedgerTest, AForgottenRequestGivesItsStakeBack) {
  Stake stake;
  stake.Add(30);
  const ServerCall<Balances> bet = area.Post({"bet"});  // for which the session has no token yet
  ServerCall<Balances>(bet).Paying(std::move(stake)).Send();
  Frames(3);
  EXPECT_EQ(The<Ledger>().Credits(), 70);
  network->Reset();
  Frames(3);
  EXPECT_EQ(The<Ledger>().Credits(), 100);
}

TEST_F(LedgerTest, StakesBelongToTheAccountThatPutThemDown) {
  The<Ledger>().PlayFor("first");
  Stake stake;
  stake.Add(30);
  // The stake still counts against a newly told balance: 90 less 30 is 60.
  Tell({.credits = 90});
  EXPECT_EQ(The<Ledger>().Credits(), 60) << "the server hasn't been asked for them";
  The<Ledger>().PlayFor("first");
  EXPECT_EQ(The<Ledger>().Credits(), 60);
  The<Ledger>().PlayFor("second");
  Tell({.credits = 11});
  EXPECT_EQ(The<Ledger>().Credits(), 11);
  // Releasing the first player's stake must not pay 30 to the second, who keeps 11.
  stake = {};
  EXPECT_EQ(The<Ledger>().Credits(), 11);
}

}  // namespace
}  // namespace Velmora
