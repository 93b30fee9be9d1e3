/*
 * Checks when a pause of the table ends: what becomes of actions put off while it lasts, and which
 * of several requests to end it counts.
 */
#include "game/events/BlackjackEventManager.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

using PauseTest = TableTest;

TEST_F(PauseTest, OnlyTheLastDelayedActionRunsOnceAMomentAfterThePause) {
  SitDown();
  std::string ran;
  const auto action = [&](char name) {
    return [&ran, name] { return After(GameSeconds(0), [&ran, name] { ran += name; }); };
  };
  BlackjackEventManager::OnBoldPlayDischargeStart();
  table->DelayGameAction(action('a'));
  ExpectError("Previously delayed game action being overwritten");
  table->DelayGameAction(action('b'));
  Seconds(2);
  EXPECT_TRUE(table->IsGamePaused());

  BlackjackEventManager::OnBoldPlayDischargeEnd();
  EventManager::OnTutorialComplete();
  Seconds(0.4);
  EXPECT_TRUE(!table->IsGamePaused() && ran.empty());
  Seconds(2);
  EXPECT_EQ(ran, "b");
}

TEST_F(PauseTest, ADelayedEndGivesWayOnlyToADelayThatHasNotPassedYet) {
  SitDown();
  // Each is asked for a second after a delay of five.
  const std::pair<float, double> SECONDS_LEFT[] = {{2, 2}, {0.5f, 4}, {0, 4}};
  // One of the five seconds has passed, so four are left. A delay of 2 is longer than that one
  // second and takes over; 0.5 and 0 would already be over, so the old end stands.
  for (const auto& [delay, left] : SECONDS_LEFT) {
    table->PauseGame();
    table->UnpauseGame(5);
    Seconds(1);
    table->UnpauseGame(delay);
    Seconds(left - 0.1);
    EXPECT_TRUE(table->IsGamePaused()) << delay;
    Seconds(0.2);
    EXPECT_FALSE(table->IsGamePaused()) << delay;
  }
  table->UnpauseGame(1);
  // An end asked for before the pause began must not cut it short.
  table->PauseGame();
  Seconds(2);
  EXPECT_TRUE(table->IsGamePaused());
}

}  // namespace
}  // namespace Velmora
