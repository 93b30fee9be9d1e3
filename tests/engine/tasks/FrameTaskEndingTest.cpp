/*
 * Pins down when a frame task ends: stopped by handle or name, replaced, or ended with its host or
 * with the object whose function it is. A task runs on the host whose StartTask got it, which may
 * be another actor than the one whose coroutine it is, and the end of either ends it. Scopes
 * inside the coroutines tell "name-" when their locals are destroyed, so the strings show the
 * exact order of cleanup. A task that is waiting ends inside the call that stops it, while one
 * that is running must first get to a later wait. Waiters on other hosts hear of the end during a
 * frame.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/tasks/CountedLock.h"
#include "engine/tasks/FrameTask.h"
#include "tests/engine/tasks/Stage.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(FrameTasks, EndInsideTheStopCallWithAllThatIsNestedButNotWithWhatTheyStartedOrJoined) {
  struct Mixed : Actor {
    using Actor::Actor;
    LockCount lock;
    FrameTask coLocked() {
      const CountedLock locked(lock);
      // Becomes a task of its own on the host, so stopping coLocked leaves it running; the
      // coroutine awaited on the next line ends with its caller.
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

  // Stopping a task that waits for another leaves the awaited one running.
  join.Stop();
  EXPECT_EQ(story.Told(), "join-");
  EXPECT_TRUE(task.IsRunning());
  task.Stop();
  EXPECT_EQ(story.Told(), "nested-");
  // The lock is a local of the coroutine, so it is released before Stop returns, not in the next
  // frame.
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
    // The callback stays registered, and the flag lets its body run once.
    if (std::exchange(isDone, true)) return;
    task.Stop();
    story("stopped");
  });
  // "stopped" comes before "a:stopped": Stop destroys the task's locals at once, but its waiter
  // goes on after the callback, still within this frame.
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
    // Returns without waiting unless the place matches, so waitsIn picks the function that meets
    // the next real wait. An empty waitsIn matches none of them, and everything runs to its end.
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

// Here a task switches off or destroys its own host while running. It still passes through awaits
// that need no wait, such as coQuick, and up into its callers and joiners. With waitsIn "outer",
// coInner finishes, coOuter tells "outer" and is then cut off at its wait, so the task counts as
// stopped. With "join" the task itself has finished, and the joiner is cut off.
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
      // Runs on two, a host that stays on, so it can still tell how the task ended.
      two->StartTask(two->coTellEndOf("task", task));
      EXPECT_EQ(story.Told(), "other1");
      EXPECT_EQ(Frame(), row.told);
      EXPECT_EQ(Frame(), "");
      // Nothing may be left behind, neither the cut-off tasks nor their waiters.
      EXPECT_EQ(The<Tasks>().Count(), 0u);
    }
  }
}

// Stopping the task is stricter than ending its host: coInner runs on to its next co_await and no
// further, so "quick" is missing although coQuick would not wait.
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
    // The third way stops the joiner too. It is merely waiting, so "join-" comes even before
    // "acted".
    const bool stopsJoined = &way == &ways[2];
    EXPECT_EQ(Frame(), stopsJoined ? "join- acted inner- outer- task:stopped"
                                   : "acted inner- outer- join join- task:stopped");
  }
}

TEST_F(FrameTasks, EndWithTheObjectWhoseFunctionTheyAreWhoeverHostsThem) {
  struct Manager : Actor {
    using Actor::Actor;
    FrameTask coFill(FrameTask fill) {
      // The await gives false when the nested task was ended from outside, so the caller can go on
      // without it.
      const bool finished = co_await std::move(fill);
      story(finished ? "filled" : "dialog is gone");
    }
  };
  const Owned<Manager> manager = MakeOwned<Manager>(story);
  const TaskHandle task = manager->StartTask(manager->coFill(one->coTell("a", 9)));
  const TaskHandle direct = manager->StartTask(one->coTell("b", 9));
  one->SwitchOn(false);
  // Switching one off changes nothing here, because both tasks are hosted by the manager.
  EXPECT_EQ(Frame(), "a1 b1 a2 b2");
  one->Destroy();
  // The nested a ends, but coFill belongs to the manager and hears of it in the next frame. The
  // task started directly from one's coroutine is stopped as a whole.
  EXPECT_EQ(story.Told(), "b- a-");
  EXPECT_TRUE(task.IsRunning());
  EXPECT_TRUE(direct.WasStopped());
  EXPECT_EQ(Frame(), "dialog is gone");

  // Its functions can be called until the frame ends, and then take the steps that need no wait.
  manager->StartTask(manager->coFill(one->coTell("c", 1)));
  EXPECT_EQ(story.Told(), "c1 c- dialog is gone");
  // Started directly instead of nested, the coroutine does not take even its first step: "d1" is
  // not told.
  EXPECT_TRUE(manager->StartTask(one->coTell("d", 1)).WasStopped());
  EXPECT_EQ(story.Told(), "");
}

TEST_F(FrameTasks, AreStoppedByTheNameUnderWhichTheyWereStartedOnThatHostOnly) {
  one->StartTask("blink", one->coTell("a", 9));
  one->StartTask("blink", one->coTell("b", 9));
  one->StartTask("shake", one->coTell("c", 9));
  one->StartTask(one->coTell("d", 9));
  two->StartTask("blink", two->coTell("e", 9));
  story.Told();
  one->StopTask("blink");
  // A name may stand for several tasks, and they end newest first. The "blink" of two is
  // untouched.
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

TEST_F(FrameTasks, MayBeReplacedInAStepOfTheirOwnAlsoTheFirst) {
  struct Replacer : Actor {
    using Actor::Actor;
    TaskHandle own;
    FrameTask coPlay(std::string name, int replacedAt) {
      const Scope scope(story, name + "-");
      for (int step = 1; step < 9; ++step) {
        story(name + std::to_string(step));
        // The b that is started here gets 0, which no step equals, so it does not replace itself.
        // While a is in its first step, the outer ReplaceTask has not returned yet, and it must
        // not put a back into own afterwards.
        if (step == replacedAt) ReplaceTask(own, coPlay("b", 0));
        co_await GameSeconds(1);
      }
    }
  };
  // b1 comes before a-, since a is running and ends when it reaches its wait.
  const std::pair<int, std::string> rows[] = {{1, "a1 b1 a- b2"}, {2, "a1 a2 b1 a- b2"}};
  for (const auto& [replacedAt, told] : rows) {
    const Owned<Replacer> replacer = MakeOwned<Replacer>(story);
    // Drops the "b-" that the previous row's replacer told when it was destroyed.
    story.Told();
    replacer->ReplaceTask(replacer->own, replacer->coPlay("a", replacedAt));
    // As long as the last one waits, frames that are none of its business pass.
    for (int frame = 0; frame < 2 * replacedAt; ++frame) world.Frame(0.5f);
    EXPECT_EQ(story.Told(), told);
  }
}

TEST_F(FrameTasks, ReplaceAlsoWhatTheEndOfTheOldOneHasPutInItsPlace) {
  struct Family : Actor {
    using Actor::Actor;
    TaskHandle own;
    FrameTask coLeaveAnHeir() {
      struct Will {
        Family& family;
        // Runs while the old task is being stopped, so a new task gets into own in the middle of
        // the outer ReplaceTask. That one must end the heir as well, or it would run on beside b.
        ~Will() { family.ReplaceTask(family.own, family.coTell("heir", 9)); }
      } const will{*this};
      while (true) co_await NextFrame();
    }
  };
  const Owned<Family> family = MakeOwned<Family>(story);
  family->ReplaceTask(family->own, family->coLeaveAnHeir());
  family->ReplaceTask(family->own, family->coTell("b", 9));
  EXPECT_EQ(story.Told(), "heir1 heir- b1");
  EXPECT_EQ(Frame(), "b2");
}

TEST_F(FrameTasks, AreNotStartedOnAHostThatIsSwitchedOff) {
  const TaskHandle before = one->StartTask(one->coTell("a", 9));
  one->SwitchOn(false);
  EXPECT_EQ(story.Told(), "a1 a-");
  const TaskHandle task = one->StartTask(one->coTell("b", 1));
  EXPECT_TRUE(task.WasStopped());
  EXPECT_EQ(story.Told(), "");
  // A refused start leaves one log line that names the coroutine.
  EXPECT_THAT(log, ElementsAre(HasSubstr("Actor::coTell")));
  one->SwitchOn(true);
  EXPECT_TRUE(before.WasStopped());
  one->StartTask(one->coTell("c", 1));
  EXPECT_EQ(story.Told(), "c1");
}

TEST_F(FrameTasks, ThatWaitForEachOtherCanBeFoundAndEnded) {
  struct Pair : Actor {
    using Actor::Actor;
    TaskHandle left, right;
    FrameTask coLeft() {
      // Needed because right is still empty during the first step, and awaiting an empty handle
      // does not wait.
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
  // Ends both tasks of the ring, which would otherwise wait for ever, and frees the waiter on one.
  pair->SwitchOn(false);
  EXPECT_EQ(Frame(), "left:stopped a3");
}

TEST_F(FrameTasks, EndBeforeTheMembersOfTheirOwner) {
  struct Keeper : Actor {
    using Actor::Actor;
    // Members of a derived class are destroyed before the base destructor runs, so tasks ended
    // there could still use a dead member. The expected "member-" at the end rules that out.
    std::unique_ptr<Scope> member = std::make_unique<Scope>(story, "member-");
    FrameTask coDeleteMe(std::function<void()> deleteMe) {
      const Scope scope(story, "task-");
      co_await coCall(std::move(deleteMe));
      story("never");
    }
    FrameTask coDeleteMeAtLast(std::function<void()> deleteMe) {
      deleteMe();
      co_return;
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
  // The running task cannot end until coCall returns to it, so its scope outlasts the Keeper. That
  // works because the scope refers to the story itself, not to the Keeper's member.
  EXPECT_EQ(story.Told(), "member- task-");
  EXPECT_TRUE(task.WasStopped());

  keeper = MakeOwned<Keeper>(story);
  // With no wait or await after the deletion, the coroutine reaches its end and counts as
  // finished, not stopped.
  EXPECT_TRUE(two->StartTask(keeper->coDeleteMeAtLast([&] { keeper.reset(); })).HasFinished());
}

struct Service : Actor {
  // Static, because the World builds the Service without arguments and the story must outlive that
  // World.
  static inline Story told;
  const Scope member{told, "member-"};
  Service() : Actor(told) { StartTask(coTell("service", 9)); }
};

// A plain TEST, as the fixture would bring a World of its own that lasts beyond the body. The
// actor lasting is made outside the block, so its task must end with the World, not with its host.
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
