/*
 * Describes how frame tasks run: when they step, what they can wait for, and how results and
 * exceptions reach those who await them. StartTask runs a coroutine up to its first real wait, and
 * World::Frame then takes waiting tasks further. The coroutines write into the fixture's story,
 * whose words show the order of steps within a frame. A nested coroutine is awaited by value and
 * hands control straight back to its caller, while a handle can be awaited by several tasks at
 * once.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/tasks/FrameTask.h"
#include "tests/engine/tasks/Stage.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(FrameTasks, TakeTheirFirstStepInsideTheStartCallAndTheSecondInTheNextFrame) {
  struct Starter : Actor {
    using Actor::Actor;
    FrameTask coStartAnother() {
      co_await NextFrame();
      story("start");
      // b takes its first step inside this call, hence "b1" before "started", and its second in
      // the next frame, although b was started while tasks were being stepped.
      StartTask(coTell("b", 2));
      story("started");
    }
  };
  const Owned<Starter> starter = MakeOwned<Starter>(story);
  const TaskHandle first = one->StartTask(one->coTell("a", 2));
  EXPECT_EQ(story.Told(), "a1");
  starter->StartTask(starter->coStartAnother());
  EXPECT_EQ(Frame(), "a2 start b1 started");
  EXPECT_TRUE(first.IsRunning());
  // A count of 2 takes three steps: after "a2" there is one more wait before the loop ends and the
  // scope tells "a-".
  EXPECT_EQ(Frame(), "a- b2");
  EXPECT_TRUE(first.HasFinished());
}

TEST_F(FrameTasks, GoOnInTheOrderOfTheirStartWhateverTheyWaitedFor) {
  struct Waiter : Actor {
    using Actor::Actor;
    FrameTask coWait(std::string name, TimeWait wait) {
      co_await wait;
      story(name);
    }
    FrameTask coWaitFor(std::string name, TaskHandle task) {
      co_await task;
      story(name);
    }
  };
  const Owned<Waiter> waiter = MakeOwned<Waiter>(story);
  const TaskHandle stopped = waiter->StartTask(waiter->coWait("never", GameSeconds(9)));
  waiter->StartTask(waiter->coWait("a", RealSeconds(0.1f)));
  waiter->StartTask(waiter->coWaitFor("b", stopped));
  waiter->StartTask(waiter->coWait("c", GameSeconds(0.1f)));
  waiter->StartTask(waiter->coWait("d", NextFrame()));
  // The waiter b is not resumed here but takes its own turn in the frame, between a and c.
  stopped.Stop();
  EXPECT_EQ(Frame(0.1f), "a b c d");
}

TEST_F(FrameTasks, WaitOnTheClockTheyName) {
  struct Row {
    TimeWait wait;
    float scale;
    int frames;
  };
  // Bounds the loop for a clock that stands still; the other rows need far fewer frames.
  constexpr int NEVER = 100;
  // At 60 frames a second, 0.3 s takes 18 frames, or 9 when game time runs at double speed. Real
  // time ignores the scale. 0.301 s is just over 18 frames and so takes 19. Zero, negative and NaN
  // waits behave like NextFrame, even at scale 0.
  const Row rows[] = {
      {NextFrame(), 1, 1},           {NextFrame(), 0, 1},          {GameSeconds(0), 1, 1},
      {GameSeconds(0), 0, 1},        {GameSeconds(-3), 1, 1},      {GameSeconds(NAN), 1, 1},
      {GameSeconds(0.001f), 1, 1},   {GameSeconds(0.3f), 1, 18},   {GameSeconds(0.3f), 2, 9},
      {GameSeconds(0.3f), 0, NEVER}, {RealSeconds(0), 1, 1},       {RealSeconds(0.3f), 1, 18},
      {RealSeconds(0.3f), 0, 18},    {RealSeconds(0.301f), 0, 19},
  };
  struct Waiter : Actor {
    using Actor::Actor;
    FrameTask coWait(TimeWait wait) { co_await wait; }
  };
  const Owned<Waiter> waiter = MakeOwned<Waiter>(story);
  // Begun in the middle of a frame, as most are.
  const Row* next = nullptr;
  TaskHandle task;
  world.At(Phase::Update, [&] {
    // The callback runs in each frame, and the exchange makes it start one task per row.
    if (next) task = waiter->StartTask(waiter->coWait(std::exchange(next, nullptr)->wait));
  });
  for (const Row& row : rows) {
    world.clock.scale = row.scale;
    next = &row;
    Frame();
    // The frame in which the wait began does not count, so even the shortest wait is still running
    // here.
    EXPECT_TRUE(task.IsRunning());
    int frames = 0;
    while (task.IsRunning() && frames < NEVER) Frame(), ++frames;
    EXPECT_EQ(frames, row.frames) << "row " << &row - rows;
    task.Stop();
  }
}

struct Nester : Actor {
  using Actor::Actor;
  FrameTask coInner(bool waits) {
    const Scope scope(story, "inner-");
    if (waits) co_await NextFrame();
  }
  FrameTask coMiddle(bool waits) {
    const Scope scope(story, "middle-");
    // Gives true when the nested coroutine ran to its end. Its locals are gone by then, so
    // "inner-" comes before "inner:finished".
    const bool finished = co_await coInner(waits);
    story(finished ? "inner:finished" : "inner:stopped");
  }
  FrameTask coOuter(bool waits) {
    const Scope scope(story, "outer-");
    co_await coMiddle(waits);
    story("rest");
  }
};

TEST_F(FrameTasks, GoOnInTheSameFrameWhenANestedTaskEndsAllTheWayUp) {
  const Owned<Nester> nester = MakeOwned<Nester>(story);
  nester->StartTask(nester->coOuter(false));
  EXPECT_EQ(story.Told(), "inner- inner:finished middle- rest outer-");
  // With a real wait at the bottom, all three levels still unwind within one frame, in the same
  // order as without it.
  nester->StartTask(nester->coOuter(true));
  EXPECT_EQ(story.Told(), "");
  EXPECT_EQ(Frame(), "inner- inner:finished middle- rest outer-");
}

TEST_F(FrameTasks, AreAwaitedByAnyNumberOfOthersWhoGoOnRightAfterTheirEnd) {
  // Awaiting an empty handle returns false at once, and as the handle was not stopped either, it
  // tells "failed".
  const TaskHandle before = one->StartTask(one->coTellEndOf("none", {}));
  EXPECT_EQ(story.Told(), "none:failed");
  // The waiter below is older than what it waits for.
  struct Late : Actor {
    using Actor::Actor;
    TaskHandle awaited;
    FrameTask coWaitLater() {
      co_await NextFrame();
      co_await awaited;
      story("old");
    }
  };
  const Owned<Late> late = MakeOwned<Late>(story);
  late->StartTask(late->coWaitLater());
  late->awaited = one->StartTask(one->coTell("a", 2));
  one->StartTask(one->coTellEndOf("young", late->awaited));
  one->StartTask(one->coTell("b", 3));
  EXPECT_EQ(story.Told(), "a1 b1");
  EXPECT_EQ(Frame(), "a2 b2");
  // Both waiters go on right after a, before b gets its turn. young comes first because it began
  // to wait first, although old was started earlier.
  EXPECT_EQ(Frame(), "a- young:finished old b3");
  one->StartTask(one->coTellEndOf("ended", late->awaited));
  EXPECT_EQ(story.Told(), "ended:finished");
}

TEST_F(FrameTasks, AreValuesThatCanBeKeptAndPlayedLater) {
  std::vector<FrameTask> steps;
  steps.push_back(one->coTell("a", 1));
  steps.push_back(two->coTell("gone", 1));
  steps.push_back({});
  steps.push_back(one->coTell("b", 1));
  two->Destroy();
  // A task that is kept but not yet started becomes empty when the object whose function it is
  // gets destroyed.
  EXPECT_FALSE(steps[1]);
  struct Player : Actor {
    using Actor::Actor;
    FrameTask coPlay(std::vector<FrameTask> steps) {
      // The vector is a parameter by value and so lives as long as the coroutine. Empty steps are
      // passed over without a wait, which is why "b1" follows "a-" in the same frame.
      for (FrameTask& step : steps) co_await std::move(step);
      story("played");
    }
  };
  const Owned<Player> player = MakeOwned<Player>(story);
  player->StartTask(player->coPlay(std::move(steps)));
  EXPECT_EQ(Frame(), "a1 a- b1");
  EXPECT_EQ(Frame(), "b- played");
  EXPECT_TRUE(one->StartTask(FrameTask()).WasStopped());
}

struct Thrower : Actor {
  using Actor::Actor;
  FrameTask coFail() {
    co_await NextFrame();
    throw std::runtime_error("no cards");
  }
  FrameTask coCatch() {
    try {
      co_await coFail();
    } catch (const std::runtime_error& error) {
      story(error.what());
    }
    co_await NextFrame();
    co_await coFail();
    story("never");
  }
  Task<std::optional<int>> coCount(int count) {
    co_await NextFrame();
    if (count < 0) throw std::runtime_error("negative");
    co_return count;
  }
  FrameTask coAdd(TaskResult<std::optional<int>> one, TaskResult<std::optional<int>> other) {
    const std::optional<int> first = co_await one;
    // A stopped task gives an empty optional here, while a failed one throws at this line.
    const std::optional<int> second = co_await other;
    story(first && second ? std::to_string(*first + *second) : "none");
  }
};

TEST_F(FrameTasks, ThrowAtTheWaitingLineAndAreLoggedAtTheTop) {
  const Owned<Thrower> thrower = MakeOwned<Thrower>(story);
  const TaskHandle task = thrower->StartTask(thrower->coCatch());
  two->StartTask(two->coTellEndOf("task", task));
  two->StartTask(two->coTell("a", 9));
  story.Told();
  EXPECT_EQ(Frame(), "no cards a2");
  EXPECT_EQ(Frame(), "a3");
  // The first exception was caught inside the coroutine, so nothing is logged. The second coFail
  // has begun but throws in the next frame.
  EXPECT_THAT(log, IsEmpty());
  // Awaiting a plain handle turns the failure into false; the exception is not passed on to the
  // waiter.
  EXPECT_EQ(Frame(), "task:failed a4");
  EXPECT_THAT(log, ElementsAre(testing::MatchesRegex(
                       "Thrower::coCatch \\(FrameTaskTest.cpp:[0-9]+\\) broke off: no cards")));
}

TEST_F(FrameTasks, HandTheirAnswerToAllWhoAwaitIt) {
  const Owned<Thrower> thrower = MakeOwned<Thrower>(story);
  const auto three = thrower->StartTask(thrower->coCount(3));
  const auto four = thrower->StartTask(thrower->coCount(4));
  const auto stopped = thrower->StartTask(thrower->coCount(5));
  const auto failed = thrower->StartTask(thrower->coCount(-1));
  EXPECT_EQ(three.Value(), std::nullopt);
  thrower->StartTask(thrower->coAdd(three, four));
  thrower->StartTask(thrower->coAdd(three, stopped));
  const TaskHandle sum = thrower->StartTask(thrower->coAdd(three, failed));
  stopped.Stop();
  // When three ends, both sums go on: the first now waits for four, while the second finds stopped
  // already over and tells "none". Then four ends, and 3 + 4 gives "7".
  EXPECT_EQ(Frame(), "none 7");
  EXPECT_EQ(three.Value(), 3);
  EXPECT_TRUE(failed.HasFailed());
  EXPECT_THROW(failed.Value(), std::runtime_error);
  EXPECT_TRUE(sum.HasFailed());
}

TEST_F(FrameTasks, WaitForMomentsConditionsAndGroups) {
  struct Waiter : Actor {
    using Actor::Actor;
    bool isReady = false;
    FrameTask coEndOfFrame() {
      co_await EndOfFrame();
      story("end");
      co_await EndOfFrame();
      story("next end");
    }
    FrameTask coFixed() {
      while (true) {
        co_await FixedStep();
        story("fixed");
      }
    }
    FrameTask coUntil() {
      co_await Until([this] { return isReady; });
      story("ready");
    }
    FrameTask coAll(std::vector<TaskHandle> tasks) {
      co_await WhenAll(std::move(tasks));
      story("all");
    }
  };
  const Owned<Waiter> waiter = MakeOwned<Waiter>(story);
  world.At(Phase::Draw, [this] { story("draw"); });
  waiter->StartTask(waiter->coEndOfFrame());
  EXPECT_EQ(Frame(), "draw end");
  EXPECT_EQ(Frame(), "draw next end");

  const TaskHandle fixed = waiter->StartTask(waiter->coFixed());
  // The length of the frame decides how many fixed steps it holds: 0.05 s brings three here, all
  // before the draw.
  EXPECT_EQ(Frame(0.05f), "fixed fixed fixed draw");
  EXPECT_EQ(Frame(0.005f), "draw");
  EXPECT_EQ(Frame(0.015f), "fixed draw");
  // The coroutine loops for ever and would add "fixed" to the strings below.
  fixed.Stop();

  waiter->StartTask(waiter->coUntil());
  EXPECT_EQ(Frame(), "draw");
  waiter->isReady = true;
  EXPECT_EQ(Frame(), "ready draw");
  waiter->StartTask(waiter->coUntil());
  // The condition already holds, so Until does not wait and the task ends inside StartTask.
  EXPECT_EQ(story.Told(), "ready");

  waiter->StartTask(After(GameSeconds(0.1f), [this] { story("later"); }));
  EXPECT_EQ(Frame(0.05f), "draw");
  EXPECT_EQ(Frame(0.05f), "later draw");

  waiter->StartTask(waiter->coAll({}));
  EXPECT_EQ(story.Told(), "all");
  const TaskHandle stopped = one->StartTask(one->coTell("a", 9));
  // The empty handle counts as over, and so does a stopped task. b ends in the next frame, so the
  // group is held up by a alone until it is stopped.
  waiter->StartTask(waiter->coAll({{}, one->StartTask(one->coTell("b", 1)), stopped}));
  story.Told();
  EXPECT_EQ(Frame(), "a2 b- draw");
  stopped.Stop();
  EXPECT_EQ(Frame(), "a- all draw");
}

TEST_F(FrameTasks, NeverGrowTheStackHoweverOftenTheyGoOn) {
  struct Runner : Actor {
    using Actor::Actor;
    int rounds = 0;
    FrameTask coNothing() { co_return; }
    FrameTask coSink(int depth) {
      if (depth > 0) co_await coSink(depth - 1);
      ++rounds;
    }
    FrameTask coLoop() {
      for (int i = 0; i < 300'000; ++i) {
        co_await coNothing();
        ++rounds;
      }
      // Goes 100'001 calls deep, each of which adds one round. Together with the loop's 300'000
      // that makes 400'001, all inside StartTask since nothing waits. If each level were resumed
      // by an ordinary nested call, the stack would overflow.
      co_await coSink(100'000);
      co_await NextFrame();
      co_await coSinkAndWait(100'000);
    }
    FrameTask coSinkAndWait(int depth) {
      if (depth > 0) co_await coSinkAndWait(depth - 1);
      if (depth == 0) co_await NextFrame();
    }
  };
  const Owned<Runner> runner = MakeOwned<Runner>(story);
  const TaskHandle task = runner->StartTask(runner->coLoop());
  EXPECT_EQ(runner->rounds, 400'001);
  Frame();
  // Here the chain is suspended at full depth, so tearing it down must not recurse either.
  task.Stop();
  EXPECT_TRUE(task.WasStopped());
}

}  // namespace
}  // namespace Velmora
