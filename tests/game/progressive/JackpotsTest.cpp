/*
 * Checks the jackpot controller without a scene: what it shows for a pot, when a bet qualifies,
 * and when a win is told. Tell and SpinAnswer feed it through EventManager as the server's answers
 * would, world.Frame makes its counters run, and processSpinEnd releases what was held back during
 * a spin. Announcements are gathered in the diary, and reading that with Diary also empties it.
 */
#include "engine/value/Format.h"
#include "engine/value/json/ModelTable.h"
#include "game/events/EventManager.h"
#include "game/net/models/games/Jackpots.h"
#include "game/net/models/games/ProgressivePools.h"
#include "game/net/models/games/Slots.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "tests/game/net/operations/OperationsTest.h"

namespace Velmora {
namespace {

class JackpotsTest : public OperationsTest {
 protected:
  Ref<BlackjackProgressiveController> jackpots = BlackjackProgressiveController::GetInstance();

  JackpotsTest() {
    // A win without an id is written as 0, which is how the test of strangers' wins recognises it.
    jackpots->RemoteWin.Subscribe(player, [this](const ProgressiveWinEventModel& win) {
      diary.push_back(Format("{0} won {1}", win.facebookId.value_or(0), win.amountWon));
    });
  }

  static void Tell(std::vector<GameJackpot> pots, bool isDisabled = false) {
    // The first two numbers show in the results below: a counter begins at 0.8 of its pot and
    // stops at 1.05 of it. A pot of 5,000 thus runs from 4,000 to 5,250.
    EventManager::OnJackpotsUpdate(
        std::make_shared<JackpotInfo>(0.8_dec, 1.05_dec, 0.27_dec, isDisabled, std::move(pots)), false);
  }
  static void SpinAnswer(SlotsModels::JackpotSpin spin) {
    EventManager::OnJackpotSpin(std::make_shared<SlotsModels::JackpotSpin>(std::move(spin)));
  }
};

TEST_F(JackpotsTest, ACounterRunsAfterItsPotAndBeginsAnewWhenThatHasFallen) {
  // The rows share one counter, so their order matters. A second adds 540 to 80,000; a slightly
  // larger pot doesn't interrupt the run; 200,000 lifts it to 160,000, and 5,000 brings it down to
  // 4,000. The same pot told again after the counter has passed it, at 5,250, also starts it over.
  // The last row needs more than 32 bits.
  const struct {
    std::int64_t pot;
    float seconds;
    std::int64_t shown;
  } steps[] = {
      {100'000, 0, 80'000}, {100'000, 1, 80'540},
      {100'540, 1, 81'080}, {200'000, 0, 160'000},
      {5'000, 0, 4'000},    {5'000, 1000, 5'250},
      {5'000, 0, 4'000},    {10'000'000'000, 1000, 10'500'000'000},
  };
  for (const auto& [pot, seconds, shown] : steps) {
    Tell({{.gameId = "Progressive", .roomId = "2", .balance = pot}});
    world.Frame(seconds);
    EXPECT_EQ(jackpots->getProgressiveValue("Progressive_2"), shown);
    EXPECT_EQ(jackpots->getProgressiveActualValue("Progressive_2"), pot);
  }
}

TEST_F(JackpotsTest, OnlyAResetTakesBackACounterThatIsStillBelowItsPot) {
  ProgressiveDataModelElement counter;
  counter.setBalance({.balance = 1000}, 0.9_dec, true);
  // A share of 0.8 would give 800, less than the 900 already shown, and an ordinary update doesn't
  // count backwards.
  counter.setBalance({.balance = 1000}, 0.8_dec, true);
  EXPECT_EQ(counter.displayedBalance, 900);
  counter.resetBalance({.balance = 1000}, 0.8_dec);
  EXPECT_EQ(counter.displayedBalance, 800);
}

TEST_F(JackpotsTest, AtAMachineOnlyItsOwnCounterRuns) {
  Tell({{.gameId = "A", .balance = 100'000}, {.gameId = "B", .balance = 100'000}, {.gameId = "C"}});
  // A and B are level at 100,000, and the first of them is named.
  EXPECT_EQ(jackpots->getMaximumProgressiveValue(), "A");
  jackpots->SetupControllerForGame("B", 30, 300);
  world.Frame(1);
  EXPECT_EQ(jackpots->getProgressiveValue("A"), 80'000);
  EXPECT_EQ(jackpots->getCurrentProgressiveValue(), 80'540);
  jackpots->SetupControllerForMenu();
  world.Frame(1);
  // A stood still while B's machine was open, so its first second of running is the one in the
  // menu.
  EXPECT_EQ(jackpots->getProgressiveValue("A"), 80'540);

  // A disabled answer clears what was known: the values fall to 0 and the names to empty.
  Tell({}, true);
  EXPECT_FALSE(jackpots->getGameHasProgressive("A"));
  EXPECT_EQ(jackpots->getProgressiveValue("A"), 0);
  EXPECT_EQ(jackpots->getMaximumProgressiveValue(), "");
}

TEST_F(JackpotsTest, ABetQualifiesFromTheLeastLineBetOn) {
  // With a least line bet of 50, level 3 is the first that reaches it and counts as 1, so level 4
  // counts as 2. A least bet of 0 lets level 0 count as 1. Levels 10 and -1 lie outside the table
  // of bets, and no line bet reaches 2,000,000,000; these give 0, not qualified.
  const struct {
    std::int64_t minLineBet;
    int betLevel, qualifying;
  } cases[] = {{50, 2, 0},  {50, 3, 1},  {50, 4, 2},           {0, 0, 1},
               {50, 10, 0}, {50, -1, 0}, {2'000'000'000, 9, 0}};
  for (const auto& [minLineBet, betLevel, qualifying] : cases) {
    Tell({{.gameId = "A", .minLineBet = minLineBet}});
    jackpots->SetupControllerForGame("A", 30, 300);
    jackpots->setCurrentBetLevel(betLevel, false);
    EXPECT_EQ(jackpots->progressiveQualifyingLevel("A"), qualifying) << minLineBet << " at " << betLevel;
    EXPECT_EQ(jackpots->progressiveIsQualified(), qualifying > 0);
  }
}

TEST_F(JackpotsTest, AStrangersWinAtThisMachineIsAnnouncedOnceWhenTheSpinEnds) {
  // Win 1 is known before the machine is set up, so hearing of it again below is no news.
  Tell({{.gameId = "A", .winEvents = {{1, 100}}}, {.gameId = "B"}});
  jackpots->SetupControllerForGame("A", 30, 300);
  // Each win arrives in an answer of its own while the spin runs; the diary must stay empty until
  // processSpinEnd.
  const auto spin = [this](const char* game, const std::vector<GameJackpotWinEvent>& newestOfEachAnswer) {
    for (const GameJackpotWinEvent& win : newestOfEachAnswer) Tell({{.gameId = game, .winEvents = {win}}});
    EXPECT_EQ(Diary(), "");
    jackpots->processSpinEnd();
    return Diary();
  };
  EXPECT_EQ(spin("A", {{1, 100}}), "");
  EXPECT_EQ(spin("A", {{2, 100}}), "2 won 100");
  EXPECT_EQ(spin("A", {{2, 100}}), "");
  EXPECT_EQ(spin("B", {{3, 100}}), "");
  // Two new wins within one spin give one announcement, that of the first, which has no id. The
  // win of 0 in the next spin is not announced at all, nor is the one of 400 made up for.
  EXPECT_EQ(spin("A", {{{}, 300}, {4, 400}}), "0 won 300");
  EXPECT_EQ(spin("A", {{5, 0}}), "");
}

TEST_F(JackpotsTest, AWinCountsAsToldOnlyAwayFromTheMachines) {
  Tell({{.gameId = "A", .balance = 100}});
  // The empty name stands for being at no machine.
  for (const std::string game : {"A", ""}) {
    const auto win = std::make_shared<ProgressiveWinEventModel>();
    jackpots->SetupControllerForGame(game, 30, 300);
    jackpots->StartTask(jackpots->loadFacebookUserInfoForId(win));
    world.Frame(0.1);
    EXPECT_EQ(win->hasBeenDisplayedToUser, game.empty());
  }
}

TEST_F(JackpotsTest, PoolsAreReadWithTheirKindsTiersAndWinners) {
  auto pools = As<ProgressivesStateData>(Json::Parse(R"({
      "Grand": {"PoolType": "NTier", "ResetBaseValueByBetTiers": {"2": 50.5},
                "LastWinners": [{"FirstName": "Ansa", "WinAmount": 9}, {"FirstName": "Ansa", "WinAmount": 8}]},
      "Minor": {"PoolType": null, "LastWinners": [{"FirstName": "Ansa", "WinAmount": 9}]}})"));
  EXPECT_EQ(pools["Grand"].poolType, ProgressivePoolType::NTier);
  // A null kind reads as FixedReset instead of failing the whole answer.
  EXPECT_EQ(pools["Minor"].poolType, ProgressivePoolType::FixedReset);
  EXPECT_EQ(pools["Grand"].resetBaseValueByBetTiers[2], 50.5_dec);
  // Winners are compared by what they hold, across pools: the two of 9 are equal, the one of 8
  // differs.
  EXPECT_TRUE(pools["Grand"].lastWinners.at(0).ValueEquals(pools["Minor"].lastWinners.at(0)));
  EXPECT_FALSE(pools["Grand"].lastWinners.at(1).ValueEquals(pools["Minor"].lastWinners.at(0)));
}

TEST_F(JackpotsTest, AWinWaitsForTheEndOfItsSpinAndIsCelebratedOnlyByAMeter) {
  Tell({{.gameId = "A"}, {.gameId = "B"}});
  jackpots->SetupControllerForGame("A", 30, 300);
  // The meter is owned here so that it can be destroyed further down, which must end its presenter
  // too.
  Owned<Listener> meter = MakeOwned<Listener>();
  jackpots->winPresenter = {*meter, [this](std::int64_t amount) { diary.push_back(std::to_string(amount)); }};
  jackpots->setSpinStarted();
  SpinAnswer({{{1}, {}, {0, 2}}, {{1000}}});
  EXPECT_TRUE(jackpots->shouldShowSymbolAtIndex(2, 0));
  EXPECT_FALSE(jackpots->shouldShowSymbolAtIndex(2, 2) || jackpots->shouldShowSymbolAtIndex(1, 0));
  SpinAnswer({{}, {{2500}}});
  EXPECT_EQ(Diary(), "");
  EXPECT_TRUE(jackpots->processSpinEnd());
  // The wins of both answers, 1,000 and 2,500, are added up and celebrated once.
  EXPECT_EQ(Diary(), "3500");

  SpinAnswer({{}, {{1}}});
  // Going to another machine drops a win that was still waiting.
  jackpots->SetupControllerForGame("B", 40, 300);
  jackpots->setSpinStarted();
  EXPECT_FALSE(jackpots->processSpinEnd() || jackpots->progressiveWonOnSpin());

  meter.reset();
  SpinAnswer({{}, {{1}}});
  // Without a meter there is nobody to celebrate the win, and the spin's end reports none.
  EXPECT_FALSE(jackpots->processSpinEnd());
}

TEST_F(JackpotsTest, MenusAskForThePotsEveryFiveMinutesWhateverTheDevicesClockSays) {
  Answer({ScriptedHttp::Success(R"({"GameJackpots": [{"GameId": "A", "Balance": 7}]})")});
  // Time is moved on first, and then a few frames let a request go out. The waits of successive
  // calls add up.
  const auto asksAfter = [this](double seconds) {
    world.clock.skippedTime += seconds;
    jackpots->updateProgressiveData();
    Frames(3);
    return !Requests().empty();
  };
  // Nothing is asked before a first update of the jackpots has come; after it, the first request
  // goes out at once.
  EXPECT_FALSE(asksAfter(0));
  Tell({});
  EXPECT_TRUE(asksAfter(0));
  EXPECT_EQ(jackpots->getProgressiveActualValue("A"), 7);
  world.deviceClock = [] { return 0; };
  // 299 seconds are short of five minutes, and with 2 more it is 301. The device's clock stands at
  // 0 meanwhile and makes no difference.
  EXPECT_FALSE(asksAfter(299));
  EXPECT_TRUE(asksAfter(2));
}

}  // namespace
}  // namespace Velmora
