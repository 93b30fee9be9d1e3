/*
 * Moves a simulated clock and checks what the game's time sources make of it: server time,
 * callbacks due at a moment, stopwatches and the device's midnight. Server time is told once and
 * then carried on by real time, so neither a paused game nor a sleeping machine holds it back.
 * Misuse shows up as messages in the log, which several tests count.
 */
#include <gmock/gmock.h>

#include "engine/tasks/FrameTask.h"
#include "game/framework/time/CodeTimer.h"
#include "game/framework/time/MultiStepTimer.h"
#include "game/framework/time/ServerTime.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using ServerTimeTest = TestWorld;

TEST_F(ServerTimeTest, RunsOnWhileTheGameIsPaused) {
  // Until a time has been told, the answer is a default DateTime and a message.
  EXPECT_EQ(The<ServerTime>().GetServerTime(), DateTime());
  EXPECT_EQ(log.size(), 1u);
  const DateTime told(2026, 5, 1, 12, 0, 0, DateTime::Zone::Utc);
  The<ServerTime>().SetServerTime(told);
  world.clock.scale = 0;
  Seconds(5);
  EXPECT_NEAR((The<ServerTime>().GetServerTime() - told).TotalSeconds(), 5, 0.001);
}

TEST_F(ServerTimeTest, AStopwatchGoesOnWithItsLastRunAndCannotBeStartedTwice) {
  CodeTimer timer;
  timer.StartTimer(true);
  Seconds(2);
  timer.StartTimer(true);
  EXPECT_EQ(log.size(), 1u);
  timer.StopTimer();
  Seconds(5);
  timer.StartTimer(false);
  Seconds(1);
  // 2 + 1 seconds: the refused start did not reset the count, the five seconds at rest are left
  // out, and false kept the earlier run.
  EXPECT_NEAR(timer.GetTime(), 3, 0.001);
}

TEST_F(ServerTimeTest, RoundsMillisecondsHalvesToEven) {
  // A tick is 100 ns, so these are 1000.5 and 1001.5 ms; the halves go to the even 1000 and 1002.
  for (const auto& [ticks, milliseconds] : {std::pair(10'005'000, 1000), {10'015'000, 1002}}) {
    The<ServerTime>().SetServerTime(DateTime(1970, 1, 1, 0, 0, 0, DateTime::Zone::Utc) + TimeSpan(ticks));
    EXPECT_EQ(The<ServerTime>().GetTimeStampMilisecond(), milliseconds);
  }
}

TEST_F(ServerTimeTest, TellsWhenATimeIsReachedAtTheNextLook) {
  const DateTime now(2026, 5, 1, 12, 0, 0, DateTime::Zone::Utc);
  The<ServerTime>().SetServerTime(now);
  int told = 0;
  // Already past, yet not called at once: it waits for the next look, between 0.9 and 1.1 seconds.
  // Adding 1 here and 10 below shows which callback ran and that neither ran twice.
  The<ServerTime>().WaitUntil(now - TimeSpan::FromDays(1), [&told] { ++told; });
  The<ServerTime>().WaitUntil(now + TimeSpan::FromSeconds(1.5), [&told] { told += 10; });
  Seconds(0.9);
  EXPECT_EQ(told, 0);
  Seconds(0.2);
  EXPECT_EQ(told, 1);
  Seconds(1);
  EXPECT_EQ(told, 11);
}

TEST_F(ServerTimeTest, TheDayEndsAtTheDevicesMidnight) {
  const DateTime evening(2026, 5, 1, 23, 59, 30, DateTime::Zone::Local);
  // The device clock counts in UTC, so the local evening is converted first.
  world.clock.deviceTicks = evening.ToUtc().Ticks();
  EXPECT_EQ(TimeUntilTomorrow(), TimeSpan::FromSeconds(30));
}

TEST_F(ServerTimeTest, StopwatchesKeepTheirFirstStartUnlessForced) {
  MultiStepTimer timers;
  timers.Start("load");
  Seconds(1);
  timers.Start("load");
  EXPECT_NEAR(timers.GetTimeMilliseconds("load"), 1000, 1);
  timers.Start("load", true);
  // Passing true also removes the stopwatch after reading it, hence the 0 and the message on the
  // next read.
  EXPECT_EQ(timers.GetTimeMilliseconds("load", true), 0);
  EXPECT_EQ(timers.GetTimeMilliseconds("load"), 0);
  EXPECT_THAT(log, testing::ElementsAre("GetTime on a non-existent timer, for key: load"));
}

TEST_F(ServerTimeTest, KeepsUpWithAMachineThatHasSlept) {
  The<ServerTime>().SetServerTime(DateTime(2026, 3, 1, 8));
  // The slept hour moves server time from 8 to 9 but stays out of realStep, so frame-driven code
  // sees no leap.
  world.clock.skippedTime += 3600;
  world.Frame(0.25f);
  EXPECT_EQ(The<ServerTime>().GetServerTime().Hour(), 9);
  EXPECT_EQ(world.clock.realStep, 0.25f);
}

}  // namespace
}  // namespace Velmora
