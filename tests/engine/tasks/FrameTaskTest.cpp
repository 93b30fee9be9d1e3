#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/tasks/CountedLock.h"
#include "engine/tasks/FrameTask.h"
#include "tests/engine/tasks/Stage.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct FrameTasks : testing::Test, Stage {};

TEST_F(FrameTasks, TakeTheirFirstStepInsideTheStartCallAndTheSecondInTheNextFrame) {
  struct Starter : Actor {
    using Actor::Actor;
    FrameTask coStartAnother() {
      co_await NextFrame();
      story("start");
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
  stopped.Stop();
  EXPECT_EQ(Frame(0.1f), "a b c d");
}

TEST_F(FrameTasks, WaitOnTheClockTheyName) {
  struct Row {
    TimeWait wait;
    float scale;
    int frames;
  };
  constexpr int NEVER = 100;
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
    if (next) task = waiter->StartTask(waiter->coWait(std::exchange(next, nullptr)->wait));
  });
  for (const Row& row : rows) {
    world.clock.scale = row.scale;
    next = &row;
    Frame();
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
  nester->StartTask(nester->coOuter(true));
  EXPECT_EQ(story.Told(), "");
  EXPECT_EQ(Frame(), "inner- inner:finished middle- rest outer-");
}

TEST_F(FrameTasks, AreAwaitedByAnyNumberOfOthersWhoGoOnRightAfterTheirEnd) {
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
  EXPECT_EQ(Frame(), "a- young:finished old b3");
  one->StartTask(one->coTellEndOf("ended", late->awaited));
  EXPECT_EQ(story.Told(), "ended:finished");
}

TEST_F(FrameTasks, EndInsideTheStopCallWithAllThatIsNestedButNotWithWhatTheyStartedOrJoined) {
  struct Mixed : Actor {
    using Actor::Actor;
    LockCount lock;
    FrameTask coLocked() {
      const CountedLock locked(lock);
      StartTask(coTell("started", 3));
      co_await coTell("nested", 3);
    }
    FrameTask coJoin(TaskHandle joined) {
      const Scope scope(story, "join-");
      co_await joined;
      story("joined");
    }
  };
  const Owned<Mixed> mixed = MakeOwned<Mixed>(story);
  const TaskHandle task = mixed->StartTask(mixed->coLocked());
  const TaskHandle join = mixed->StartTask(mixed->coJoin(task));
  two->StartTask(two->coTellEndOf("task", task));
  EXPECT_EQ(story.Told(), "started1 nested1");
  EXPECT_TRUE(mixed->lock.IsLocked());

  join.Stop();
  EXPECT_EQ(story.Told(), "join-");
  EXPECT_TRUE(task.IsRunning());
  task.Stop();
  EXPECT_EQ(story.Told(), "nested-");
  EXPECT_FALSE(mixed->lock.IsLocked());
  EXPECT_TRUE(task.WasStopped());
  task.Stop();
  EXPECT_EQ(Frame(), "started2 task:stopped");
}

TEST_F(FrameTasks, TellTheirWaitersInTheFrameInWhichTheyAreStopped) {
  const TaskHandle task = one->StartTask(one->coTell("a", 9));
  two->StartTask(two->coTellEndOf("a", task));
  story.Told();
  bool isDone = false;
  world.At(Phase::LateUpdate, [&] {
    if (std::exchange(isDone, true)) return;
    task.Stop();
    story("stopped");
  });
  EXPECT_EQ(Frame(), "a2 a- stopped a:stopped");
}

struct SelfStopper : Actor {
  using Actor::Actor;
  std::function<void()> act;
  std::string waitsIn;
  FrameTask coQuick() {
    story("quick");
    co_return;
  }
  FrameTask coWaitIf(std::string place) {
    if (place != waitsIn) co_return;
    co_await NextFrame();
    story("never");
  }
  FrameTask coInner() {
    const Scope scope(story, "inner-");
    co_await NextFrame();
    act();
    story("acted");
    co_await coQuick();
    co_await coWaitIf("inner");
  }
  FrameTask coOuter() {
    const Scope scope(story, "outer-");
    co_await coInner();
    story("outer");
    co_await coWaitIf("outer");
  }
  FrameTask coJoin(TaskHandle task) {
    const Scope scope(story, "join-");
    co_await task;
    story("join");
    co_await coWaitIf("join");
  }
  TaskHandle Play() {
    const TaskHandle task = StartTask("self", coOuter());
    StartTask(coJoin(task));
    return task;
  }
};

TEST_F(FrameTasks, RunOnToTheirNextRealWaitWhenTheyEndTheirOwnHostUpThroughAllThatWait) {
  struct Row {
    std::string waitsIn, told;
  };
  // Those that merely wait end at once; the waiters of another host hear of it in this frame.
  const Row rows[] = {
      {"inner", "other- acted quick inner- outer- join- task:stopped"},
      {"outer", "other- acted quick inner- outer outer- join- task:stopped"},
      {"join", "other- acted quick inner- outer outer- join join- task:finished"},
      {"", "other- acted quick inner- outer outer- join join- task:finished"},
  };
  for (const Row& row : rows) {
    for (const bool isDestroyed : {false, true}) {
      const Owned<SelfStopper> actor = MakeOwned<SelfStopper>(story);
      actor->waitsIn = row.waitsIn;
      actor->act = [&] { isDestroyed ? actor->Destroy() : actor->SwitchOn(false); };
      const TaskHandle task = actor->Play();
      const TaskHandle other = actor->StartTask(actor->coTell("other", 3));
      two->StartTask(two->coTellEndOf("task", task));
      EXPECT_EQ(story.Told(), "other1");
      EXPECT_EQ(Frame(), row.told);
      EXPECT_EQ(Frame(), "");
      EXPECT_EQ(The<Tasks>().Count(), 0u);
    }
  }
}

TEST_F(FrameTasks, GoOnOnlyWithTheRunningFunctionAfterTheyStopThemselves) {
  const Owned<SelfStopper> actor = MakeOwned<SelfStopper>(story);
  TaskHandle task;
  const std::function<void()> ways[] = {
      [&] { task.Stop(); },
      [&] { actor->StopTask("self"); },
      [&] { actor->StopAllTasks(); },
  };
  for (const auto& way : ways) {
    actor->act = way;
    task = actor->Play();
    two->StartTask(two->coTellEndOf("task", task));
    const bool stopsJoined = &way == &ways[2];
    EXPECT_EQ(Frame(), stopsJoined ? "join- acted inner- outer- task:stopped"
                                   : "acted inner- outer- join join- task:stopped");
  }
}

TEST_F(FrameTasks, EndWithTheObjectWhoseFunctionTheyAreWhoeverHostsThem) {
  struct Manager : Actor {
    using Actor::Actor;
    FrameTask coFill(FrameTask fill) {
      const bool finished = co_await std::move(fill);
      story(finished ? "filled" : "dialog is gone");
    }
  };
  const Owned<Manager> manager = MakeOwned<Manager>(story);
  const TaskHandle task = manager->StartTask(manager->coFill(one->coTell("a", 9)));
  const TaskHandle direct = manager->StartTask(one->coTell("b", 9));
  one->SwitchOn(false);
  EXPECT_EQ(Frame(), "a1 b1 a2 b2");
  one->Destroy();
  EXPECT_EQ(story.Told(), "b- a-");
  EXPECT_TRUE(task.IsRunning());
  EXPECT_TRUE(direct.WasStopped());
  EXPECT_EQ(Frame(), "dialog is gone");

  // Its functions can be called until the frame ends, and then take the steps that need no wait.
  manager->StartTask(manager->coFill(one->coTell("c", 1)));
  EXPECT_EQ(story.Told(), "c1 c- dialog is gone");
  EXPECT_TRUE(manager->StartTask(one->coTell("d", 1)).WasStopped());
  EXPECT_EQ(story.Told(), "");
}

TEST_F(FrameTasks, AreValuesThatCanBeKeptAndPlayedLater) {
  std::vector<FrameTask> steps;
  steps.push_back(one->coTell("a", 1));
  steps.push_back(two->coTell("gone", 1));
  steps.push_back({});
  steps.push_back(one->coTell("b", 1));
  two->Destroy();
  EXPECT_FALSE(steps[1]);
  struct Player : Actor {
    using Actor::Actor;
    FrameTask coPlay(std::vector<FrameTask> steps) {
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
  EXPECT_THAT(log, IsEmpty());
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
  EXPECT_EQ(Frame(), "none 7");
  EXPECT_EQ(three.Value(), 3);
  EXPECT_TRUE(failed.HasFailed());
  EXPECT_THROW(failed.Value(), std::runtime_error);
  EXPECT_TRUE(sum.HasFailed());
}

TEST_F(FrameTasks, AreStoppedByTheNameUnderWhichTheyWereStartedOnThatHostOnly) {
  one->StartTask("blink", one->coTell("a", 9));
  one->StartTask("blink", one->coTell("b", 9));
  one->StartTask("shake", one->coTell("c", 9));
  one->StartTask(one->coTell("d", 9));
  two->StartTask("blink", two->coTell("e", 9));
  story.Told();
  one->StopTask("blink");
  EXPECT_EQ(story.Told(), "b- a-");
  EXPECT_EQ(Frame(), "c2 d2 e2");
  one->StopAllTasks();
  EXPECT_EQ(story.Told(), "d- c-");
}

TEST_F(FrameTasks, ReplaceWhatAHandleStandsFor) {
  TaskHandle showing;
  one->ReplaceTask(showing, one->coTell("a", 9));
  one->ReplaceTask(showing, one->coTell("b", 9));
  EXPECT_EQ(story.Told(), "a1 a- b1");
  EXPECT_EQ(Frame(), "b2");
}

TEST_F(FrameTasks, AreNotStartedOnAHostThatIsSwitchedOff) {
  const TaskHandle before = one->StartTask(one->coTell("a", 9));
  one->SwitchOn(false);
  EXPECT_EQ(story.Told(), "a1 a-");
  const TaskHandle task = one->StartTask(one->coTell("b", 1));
  EXPECT_TRUE(task.WasStopped());
  EXPECT_EQ(story.Told(), "");
  EXPECT_THAT(log, ElementsAre(HasSubstr("Actor::coTell")));
  one->SwitchOn(true);
  EXPECT_TRUE(before.WasStopped());
  one->StartTask(one->coTell("c", 1));
  EXPECT_EQ(story.Told(), "c1");
}

TEST_F(FrameTasks, TakeNoFurtherStepButLetAWaitRunOut) {
  struct Fader : Actor {
    using Actor::Actor;
    FrameTask coFade() {
      const Scope scope(story, "fade-");
      story("fade");
      co_await coTell("nested", 2);
      story("never");
    }
  };
  const Owned<Fader> fader = MakeOwned<Fader>(story);
  const TaskHandle fade = fader->StartTask(fader->coFade());
  two->StartTask(two->coTellEndOf("fade", fade));
  fade.StopAtNextStep();
  EXPECT_EQ(Frame(), "fade nested1 nested2");
  EXPECT_EQ(Frame(), "nested- fade- fade:stopped");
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
  EXPECT_EQ(Frame(0.05f), "fixed fixed fixed draw");
  EXPECT_EQ(Frame(0.005f), "draw");
  EXPECT_EQ(Frame(0.015f), "fixed draw");
  fixed.Stop();

  waiter->StartTask(waiter->coUntil());
  EXPECT_EQ(Frame(), "draw");
  waiter->isReady = true;
  EXPECT_EQ(Frame(), "ready draw");
  waiter->StartTask(waiter->coUntil());
  EXPECT_EQ(story.Told(), "ready");

  waiter->StartTask(After(GameSeconds(0.1f), [this] { story("later"); }));
  EXPECT_EQ(Frame(0.05f), "draw");
  EXPECT_EQ(Frame(0.05f), "later draw");

  waiter->StartTask(waiter->coAll({}));
  EXPECT_EQ(story.Told(), "all");
  const TaskHandle stopped = one->StartTask(one->coTell("a", 9));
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
  task.Stop();
  EXPECT_TRUE(task.WasStopped());
}

TEST_F(FrameTasks, ThatWaitForEachOtherCanBeFoundAndEnded) {
  struct Pair : Actor {
    using Actor::Actor;
    TaskHandle left, right;
    FrameTask coLeft() {
      co_await NextFrame();
      co_await right;
    }
    FrameTask coRight() { co_await left; }
  };
  const Owned<Pair> pair = MakeOwned<Pair>(story);
  pair->left = pair->StartTask("left", pair->coLeft());
  pair->right = pair->StartTask(pair->coRight());
  one->StartTask(one->coTellEndOf("left", pair->left));
  two->StartTask(two->coTell("a", 9));
  Frame();
  EXPECT_THAT(The<Tasks>().Describe(),
              testing::MatchesRegex("\"left\" Pair::coLeft \\(.*:[0-9]+\\) waits for Pair::coRight .*\n"
                                    "Pair::coRight .* waits for Pair::coLeft .*\n"
                                    "Actor::coTellEndOf .*\n"
                                    "Actor::coTell .* waits for the next frame\n"));
  pair->SwitchOn(false);
  EXPECT_EQ(Frame(), "left:stopped a3");
}

TEST_F(FrameTasks, EndBeforeTheMembersOfTheirOwner) {
  struct Keeper : Actor {
    using Actor::Actor;
    std::unique_ptr<Scope> member = std::make_unique<Scope>(story, "member-");
    FrameTask coDeleteMe(std::function<void()> deleteMe) {
      const Scope scope(story, "task-");
      co_await coCall(std::move(deleteMe));
      story("never");
    }
    static FrameTask coCall(std::function<void()> work) {
      work();
      co_return;
    }
  };
  Owned<Keeper> keeper = MakeOwned<Keeper>(story);
  two->StartTask(keeper->coTell("elsewhere", 9));
  keeper->StartTask(two->coTell("here", 9));
  story.Told();
  keeper.reset();
  EXPECT_EQ(story.Told(), "here- elsewhere- member-");

  keeper = MakeOwned<Keeper>(story);
  const TaskHandle task = two->StartTask(keeper->coDeleteMe([&] { keeper.reset(); }));
  EXPECT_EQ(story.Told(), "member- task-");
  EXPECT_TRUE(task.WasStopped());
}

struct Service : Actor {
  static inline Story told;
  const Scope member{told, "member-"};
  Service() : Actor(told) { StartTask(coTell("service", 9)); }
};

TEST(FrameTasksWorld, EndWhileEverythingElseIsStillThere) {
  const Owned<Actor> lasting = MakeOwned<Actor>(Service::told);
  {
    World world;
    world.The<Service>();
    lasting->StartTask(lasting->coTell("a", 9));
    EXPECT_EQ(Service::told.Told(), "service1 a1");
  }
  EXPECT_EQ(Service::told.Told(), "a- service- member-");
}

}  // namespace
}  // namespace Velmora
