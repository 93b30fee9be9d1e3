/*
 * Feeds JSON answers to a model and checks, as one line of text, which events their common block
 * sets off and in what order. The fixture subscribes one actor to the hub's events, and a handler
 * turns its arguments into an entry such as UserLevel(12) in a shared story. Announce parses an
 * answer, lets the model tell its news and takes the story's text, so that a test compares one
 * string. The subscriptions are made in the constructor and so stand before a test body runs.
 */
#include "engine/value/json/ModelTable.h"
#include "game/events/BlackjackEventManager.h"
#include "game/net/models/Challenges.h"
#include "game/net/models/Collectibles.h"
#include "game/net/models/Levels.h"
#include "game/net/models/Loyalty.h"
#include "game/net/models/TimedBonuses.h"
#include "game/net/models/games/Jackpots.h"
#include "tests/engine/tasks/Stage.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

/// Writes down what the answers' common blocks tell.
struct CommonTest : TestWorld {
  Story story;
  // Declared after the story it is built on, so it is destroyed first.
  Owned<Actor> listener = MakeOwned<Actor>(story);

  // The event's argument types are deduced from the event, so tell must accept exactly what that
  // event sends and return text that can be joined to a string.
  template <class... Arguments, class Tell>
  void Listen(const WorldEvent<Arguments...>& event, const char* name, Tell tell) {
    event.Subscribe(*listener, [this, name, tell](const Arguments&... arguments) {
      story(std::string(name) + "(" + tell(arguments...) + ")");
    });
  }
  // For events that carry one model: an entry tells merely whether the pointer was set, so the
  // model's content needs no printing.
  template <class Model>
  void Listen(const WorldEvent<std::shared_ptr<const Model>>& event, const char* name) {
    Listen(event, name, [](const auto& model) { return std::string(model ? "new" : "none"); });
  }

  CommonTest() {
    using Hub = BlackjackEventManager;
    using std::to_string;
    Listen(Hub::CollectibleStatsUpdate, "Collectibles");
    Listen(Hub::LevelInfoUpdate, "LevelInfo");
    Listen(Hub::BalancesUpdate, "Balances",
           [](const auto& balances) { return balances ? balances->credits.Text() : "none"; });
    Listen(Hub::UnlocksUpdate, "Unlocks");
    Listen(Hub::UnlockedGames, "UnlockedGames", [](const auto& games) { return games.at(0); });
    // The pointer is read without a null check, so this event must not be sent when an answer has
    // no DBProgress block.
    Listen(Hub::DailyBonusProgressUpdate, "DailyBonus",
           [](const auto& progress) { return progress->progressComplete ? "complete" : "under way"; });
    Listen(Hub::UpdatedUserLevel, "UserLevel", [](int level) { return to_string(level); });
    Listen(Hub::LevelUpStart, "LevelUp", [](int level, Decimal chips, Decimal loyalty, bool byCollectibles) {
      return to_string(level) + "," + chips.Text() + "," + loyalty.Text() + (byCollectibles ? ",cards" : "");
    });
    Listen(Hub::RefreshServerProducts, "Products", [] { return ""; });
    Listen(Hub::DoubleXPBonusChipsAwarded, "DoubleXPChips", [](int chips) { return to_string(chips); });
    Listen(Hub::DoubleXPBuffUntil, "DoubleXPUntil", [](const DateTime& end) { return end.Iso(); });
    // Unlike the handler for the daily bonus, this one must cope with null: Loyalty is told as
    // "none" when the answer has no accumulator.
    Listen(Hub::LoyaltyAccumulator, "Loyalty", [](const auto& loyalty, bool isAvailable) {
      return (loyalty ? to_string(loyalty->loyaltyAwarded) : "none") + (isAvailable ? ",available" : "");
    });
    Listen(Hub::LoyaltyTimerUpdate, "LoyaltyTimer", [](const DateTime& next, bool isAvailable) {
      return next.Text("HH:mm") + (isAvailable ? ",available" : "");
    });
    Listen(Hub::LadyLuckBonus, "LadyLuck", [](const Decimal& chips) { return chips.Text(); });
    Listen(Hub::ChallengeCompleted, "Completed", [](const auto& completed, const auto& next) {
      return to_string(completed->challengeId) + "," + to_string(next->challengeId);
    });
    Listen(Hub::ChallengeProgress, "Challenge",
           [](const auto& challenge) { return to_string(challenge->challengeId); });
    Listen(Hub::JackpotsUpdate, "Jackpots", [](const auto& jackpots, bool shouldClearWinEvents) {
      return jackpots->gameJackpots.at(0).gameId + (shouldClearWinEvents ? ",clear" : "");
    });
  }

  // Told hands over what was recorded since it was last asked. The loop below relies on this, as
  // it calls Announce for case after case on one fixture.
  std::string Announce(const char* answer) {
    As<LoyaltyTimerModel>(Json::Parse(answer)).Announce();
    return story.Told();
  }
};

// The blocks stand in the answer in nearly the reverse of the expected order. The three level-up
// deltas in credits add up to 500 + 0.1 + 0.2 = 500.3, whether currency and reason come as numbers
// or names, and the delta in currency 3 gives the 5. AllNodesCompleteEvent adds "cards", and 14:30
// at +02:00 is told as 12:30. Since a challenge was completed, Completed(7,8) replaces the plain
// Challenge entry.
TEST_F(CommonTest, TellsEverybodyInOneOrderWhateverTheOrderOfTheAnswer) {
  EXPECT_EQ(Announce(R"({"Amount": 25, "common": {
    "Jackpots": {"GameJackpots": [{"GameId": "Progressive", "Balance": 1000000.01}]},
    "ChallengeProgress": {"ChallengeId": 8},
    "ChallengeCompletedEvent": {"ChallengeProgress": {"ChallengeId": 7}},
    "NextLoyaltyTimerCollect": "2026-01-01T14:30:00+02:00", "IsLoyaltyCapBalanceAvailable": true,
    "LoyaltyAccumulator": {"LoyaltyAwarded": 3}, "IsLoyaltyAvailable": true,
    "XPBonusUntil": "2026-01-01T13:00:00Z",
    "LevelUpEvent": {"Level": 12},
    "DBProgress": {"GoalProgress": 3, "prizePotentialReached": true},
    "Unlocks": {"Games": ["Rizazed"]},
    "AllNodesCompleteEvent": {"NobodyReadsThis": []},
    "CollectibleEvent": {"Stats": []},
    "Balances": {"Credits": 81250.50, "Deltas": [
      {"Amount": 500, "CurrencyType": 1, "Reason": 12}, {"Amount": 0.1, "CurrencyType": 1, "Reason": 12},
      {"Amount": 0.2, "CurrencyType": "Credits", "Reason": "LevelUp"},
      {"Amount": 5, "CurrencyType": 3, "Reason": 12}, {"Amount": 9, "CurrencyType": 2, "Reason": 5},
      {"Amount": 2000, "CurrencyType": 1, "Reason": 19}, {"Amount": 1, "CurrencyType": 9, "Reason": 99}]}
    }})"),
            "Collectibles(new) LevelInfo(new) Balances(81250.50) Unlocks(new) UnlockedGames(Rizazed) "
            "DailyBonus(complete) UserLevel(12) LevelUp(12,500.3,5,cards) Products() "
            "DoubleXPUntil(2026-01-01T13:00:00Z) Loyalty(3,available) LoyaltyTimer(12:30,available) "
            "LadyLuck(2000) Completed(7,8) Jackpots(Progressive)");
  // The delta with currency 9 and reason 99 and the unread key inside AllNodesCompleteEvent leave
  // no trace in the log.
  EXPECT_TRUE(log.empty());
}

TEST_F(CommonTest, TellsOnlyWhatThereIs) {
  const std::string begin = "Collectibles(none) Balances(-1)", end = " Loyalty(none) LoyaltyTimer(00:00)";
  const struct {
    const char* block;
    std::string told;
  } cases[] = {
      {R"({"Balances": {}, "Unlocks": null, "LevelUpEvent": null, "Jackpots": null})", begin + end},
      {R"({"Balances": {"Deltas": [{"CurrencyType": 2, "Reason": 11}]}, "XPBonusUntil": "2026-01-01"})",
       begin + " DoubleXPChips(0)" + end},
      {R"({"Balances": {"Deltas": [{"CurrencyType": 1, "Reason": 11, "Amount": 99.9}]}})",
       begin + " DoubleXPChips(99)" + end},
      {R"({"Balances": {"Deltas": [{"CurrencyType": 1, "Reason": 19, "Amount": 0}]}})", begin + end},
      {R"({"Balances": {}, "XPBonusUntil": "soon"})", begin + end},
      {R"({"Balances": {}, "ChallengeProgress": {"ChallengeId": 8}, "ChallengeCompletedEvent": {}})",
       begin + end + " Challenge(8)"},
      {R"({"Balances": {}, "ChallengeCompletedEvent": {"ChallengeProgress": {"ChallengeId": 7}}})",
       begin + end},
  };
  for (const auto& [block, told] : cases)
    EXPECT_EQ(Announce((R"({"Common": )" + std::string(block) + "}").c_str()), told) << block;
  // A block under another key is not taken for the common one, so not even the entries in begin
  // and end are told.
  EXPECT_EQ(Announce(R"({"Amount": 1, "CommonValue": {"Balances": {}}})"), "");
  EXPECT_TRUE(log.empty());
}

// The level-up is told with 0 chips and 0 loyalty, as there are no deltas to add up. One entry
// goes to the log, whereas the empty Balances blocks above leave none.
TEST_F(CommonTest, ALevelUpWithoutBalancesIsToldAllTheSame) {
  EXPECT_EQ(Announce(R"({"Common": {"LevelUpEvent": {"Level": 2}}})"),
            "Collectibles(none) LevelInfo(new) Balances(none) UserLevel(2) LevelUp(2,0,0) Products() "
            "Loyalty(none) LoyaltyTimer(00:00)");
  EXPECT_EQ(log.size(), 1);
}

}  // namespace
}  // namespace Velmora
