/*
 * Plays tasks and a timer frame by frame and checks in which frame each of them ends. Covered are
 * a wait for an event, a signal whose listeners each start a task, an object that goes when its
 * task is done, and a timer with ticks.
 */
#include <gtest/gtest.h>

#include "game/framework/CoroutineSignal.h"
#include "game/framework/UntilRaised.h"
#include "game/framework/scene/SelfDestructingRunnerBehaviour.h"
#include "game/framework/time/SimpleTimer.h"
#include "tests/engine/tasks/Stage.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

struct FrameTaskToolsTest : TestWorld {
  static inline const WorldEvent<int> rolled;
  Story story;
  Owned<Actor> actor = MakeOwned<Actor>(story);
};

TEST_F(FrameTaskToolsTest, UntilRaisedListensOnlyWhileItPlaysAndOnlyToWhatMeetsTheCondition) {
  // Making the task doesn't subscribe yet. The 6 raised before StartTask is therefore missed, and
  // the wait needs another one.
  FrameTask wait = UntilRaised(rolled, [](int value) { return value == 6; });
  rolled.Raise(6);
  EXPECT_FALSE(rolled.HasSubscribers());
  const TaskHandle waiting = actor->StartTask(std::move(wait));
  rolled.Raise(5);
  Frames();
  EXPECT_TRUE(waiting.IsRunning());
  rolled.Raise(6);
  Frames();
  EXPECT_TRUE(waiting.HasFinished());
  EXPECT_FALSE(rolled.HasSubscribers());
}

TEST_F(FrameTaskToolsTest, ASignalStartsATaskForEachListenerAndLetsTheCallerWaitForAll) {
  CoroutineSignal<std::string> leaving;
  EXPECT_TRUE(leaving.Dispatch("page").empty());
  Subscription first = leaving.AddListener(
      *actor, [this](const std::string& page) { return actor->StartTask(actor->coTell(page + "a", 1)); });
  leaving.AddListener(
      *actor, [this](const std::string& page) { return actor->StartTask(actor->coTell(page + "b", 3)); });
  // The tasks last one and three frames, so after two frames the longer one still holds up
  // WhenAll.
  const TaskHandle all = actor->StartTask(WhenAll(leaving.Dispatch("page")));
  EXPECT_EQ(story.Told(), "pagea1 pageb1");
  Frames(2);
  EXPECT_TRUE(all.IsRunning());
  Frames();
  EXPECT_TRUE(all.HasFinished());
  // Ending the first subscription leaves one listener. The second is still there although its
  // returned Subscription was dropped, so dropping it doesn't unsubscribe.
  first.End();
  EXPECT_EQ(leaving.Dispatch("page").size(), 1u);
}

TEST_F(FrameTaskToolsTest, ARunnersObjectGoesWithItsTask) {
  const Ref<SceneObject> object = NewObject("Download");
  object->Add<SelfDestructingRunnerBehaviour>()->Run(actor->coTell("load", 2));
  Frames();
  EXPECT_TRUE(object);
  Frames();
  EXPECT_EQ(story.Told(), "load1 load2 load-");
  EXPECT_FALSE(object);
}

TEST_F(FrameTaskToolsTest, ATimerRunsOutAfterTheFrameThatUsesUpItsTime) {
  // The timer runs down although the clock's scale is 0, so it doesn't count in scaled time.
  world.clock.scale = 0;
  const Ref<SimpleTimer> timer =
      SimpleTimer::CreateSimpleTimer("Offer", TimeSpan::FromSeconds(0.5), [this] { story("over"); }, 0.4f);
  timer->RegisterForTick([this](TimeSpan left) { story(left.Text()); });
  world.Frame(0.2f);
  timer->StartTimer();
  // The frame before StartTimer costs nothing. Frame 2 completes the 0.4 s between ticks and tells
  // 0.1 s left; frame 3 brings the rest to -0.1 s without a word; frame 4 tells "over" and ticks
  // with that same rest; frame 5 is silent.
  for (int frame = 1; frame <= 5; ++frame) {
    story(std::to_string(frame));
    world.Frame(0.2f);
  }
  EXPECT_EQ(story.Told(), "1 2 00:00:00.1000000 3 4 over -00:00:00.1000000 5");
  timer->StartTimer();
  EXPECT_FALSE(timer->running) << "There is no time left";

  timer->timeRemaining = {};
  // Sets up by hand the moment between using up the time and telling of it. StartTimer must not
  // stop the timer there, or the end would go untold.
  timer->running = true;
  timer->StartTimer();
  EXPECT_TRUE(timer->running) << "It has still to tell that the time has run out";
  timer->StopTimer();
  // SetTimer starts the timer by itself when it is given time, and leaves it stopped when given
  // none.
  timer->SetTimer({});
  EXPECT_FALSE(timer->running);
  timer->SetTimer(TimeSpan::FromSeconds(1));
  EXPECT_TRUE(timer->running);
}

}  // namespace
}  // namespace Velmora
