/*
 * Checks that an unlock reaches tracking before any subscriber hears of it, and that a game
 * tracking doesn't know leaves one log line yet is still announced. The tracking hook and the
 * subscribers write to the same story, so a single string shows the order between them.
 */
#include <gmock/gmock.h>

#include "game/events/BlackjackEventManager.h"
#include "tests/game/choreography/ChoreographyTest.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct BlackjackEventManagerTest : ChoreographyTest {
  BlackjackEventManagerTest() {
    The<UnlockTracking>().log = [this](TrackedUnlock unlock) {
      story("tracked" + std::to_string(int(unlock)));
    };
    // Only "FreeBet" counts as known here, which sends "Blackjack" down the path that logs.
    The<UnlockTracking>().logGame = [](const std::string& game) { return game == "FreeBet"; };
  }
};

TEST_F(BlackjackEventManagerTest, TellsAnalyticsOfUnlocksBeforeTheTable) {
  BlackjackEventManager::SeatLeftUnlocked.Subscribe(*actor, [this] { story("seat"); });
  BlackjackEventManager::OnSeatLeftUnlocked();
  EXPECT_EQ(story.Told(), "tracked1022 seat");

  BlackjackEventManager::GameUnlocked.Subscribe(*actor, [this](const std::string& game) { story(game); });
  BlackjackEventManager::OnGameUnlocked("FreeBet");
  EXPECT_THAT(log, ElementsAre());
  BlackjackEventManager::OnGameUnlocked("Blackjack");
  EXPECT_EQ(story.Told(), "FreeBet Blackjack");
  EXPECT_THAT(
      log, ElementsAre(HasSubstr("Game Unlocked Event seen for unknown game for BI to Track - Blackjack")));
}

}  // namespace
}  // namespace Velmora
