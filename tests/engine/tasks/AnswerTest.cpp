/*
 * Tests how results reach waiting tasks and how other threads hand work to the main thread. A task
 * awaits an Answer, which is settled when its callback is called, fails, or is dropped by its last
 * holder; a task that had to wait goes on in a later Frame. Work from other threads goes through
 * the MainThreadQueue and also runs within a frame. What tasks say is collected in the story, what
 * they throw in the log. The last test covers counted locks, which may outlive their counter.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <optional>
#include <thread>

#include "engine/tasks/Answer.h"
#include "engine/tasks/CountedLock.h"
#include "engine/tasks/MainThreadQueue.h"
#include "tests/engine/tasks/Stage.h"

namespace Velmora {
namespace {

using Text = std::optional<std::string>;
using Callee = std::function<void(std::string)>;

struct Answers : testing::Test, Stage {
  struct Asker : Actor {
    using Actor::Actor;
    FrameTask coAsk(std::function<void(Callee)> ask) {
      Answer<Text> answer;
      // The callback is handed over as a temporary. Unless ask keeps a copy, none is left when it
      // returns and the answer counts as dropped.
      ask(answer.Callback());
      const Text text = co_await answer;
      story(text ? *text : "none");
    }
  };
  Owned<Asker> asker = MakeOwned<Asker>(story);
};

TEST_F(Answers, ComeAsSoonAsTheCallbackIsCalledOrDroppedByAll) {
  std::vector<Callee> kept;
  const std::function<void(Callee)> ways[] = {
      [](Callee callee) { callee("atOnce"); },
      [](Callee callee) {},
      [&](Callee callee) { kept.push_back(callee); },
      [&](Callee callee) { kept.insert(kept.end(), {callee, callee}); },
  };
  for (const auto& way : ways) asker->StartTask(asker->coAsk(way));
  // The first two ways settle their answers before the task awaits them, so it runs through
  // without a frame. The other two are still waiting.
  EXPECT_EQ(story.Told(), "atOnce none");
  kept[0]("later");
  // A second call changes nothing; the first value stands.
  kept[0]("again");
  // Elements 1 and 2 are copies of one callback. The other copy still holds the answer open, so
  // nothing is told yet.
  kept[1] = nullptr;
  EXPECT_EQ(story.Told(), "");
  EXPECT_EQ(Frame(), "later");
  kept.clear();
  EXPECT_EQ(Frame(), "none");
}

TEST_F(Answers, AreHeardByAllWhoAwaitThemAndCanBeErrors) {
  struct Listener : Actor {
    using Actor::Actor;
    FrameTask coListen(Answer<> answer) {
      const bool hasCome = co_await answer;
      story(hasCome ? "called" : "dropped");
    }
  };
  const Owned<Listener> listener = MakeOwned<Listener>(story);
  Answer<> called, failed, never;
  const auto call = called.Callback();
  const auto fail = failed.Callback();
  // No callback was ever taken from the last one, so it is dropped from the start and tells its
  // story at once.
  for (const auto& answer : {called, called, failed, never}) listener->StartTask(listener->coListen(answer));
  EXPECT_EQ(story.Told(), "dropped");
  call();
  fail.Fail(std::make_exception_ptr(std::runtime_error("no line")));
  EXPECT_EQ(Frame(), "called called");
  // The error is thrown inside the waiting task, which ends there and tells nothing; it shows up
  // only in the log.
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("no line")));
}

TEST_F(Answers, AreTheSameInAllTheirCopies) {
  struct Listener : Actor {
    using Actor::Actor;
    FrameTask coListen(Answer<> answer) {
      co_await answer;
      story("heard");
    }
  };
  const Owned<Listener> listener = MakeOwned<Listener>(story);
  Answer<> asked;
  // Copied before there is a callback. The copy must still wait for the one taken from the
  // original and not pass for dropped.
  const Answer<> copiedBefore = asked;
  const auto call = asked.Callback();
  listener->StartTask(listener->coListen(copiedBefore));
  EXPECT_EQ(story.Told(), "");
  call();
  EXPECT_EQ(Frame(), "heard");
}

TEST_F(Answers, MayComeFromOtherThreads) {
  std::vector<std::thread> threads;
  asker->StartTask(asker->coAsk([&](Callee callee) {
    // The wrapped callback is moved into the thread, so the thread is the one to call it, or below
    // to drop it unused.
    threads.emplace_back([callee = FromAnyThread(std::move(callee))] { callee("called"); });
  }));
  asker->StartTask(asker->coAsk(
      [&](Callee callee) { threads.emplace_back([callee = FromAnyThread(std::move(callee))] {}); }));
  for (std::thread& thread : threads) thread.join();
  // Both threads have ended, yet the tasks don't go on until the main thread runs a frame.
  EXPECT_EQ(story.Told(), "");
  EXPECT_EQ(Frame(), "called none");
}

TEST_F(Answers, TheMainThreadRunsWhatOthersPostInOrderAndWithItWhatThatPosts) {
  const MainThreadQueue queue = The<MainThreadQueue>();
  std::thread([queue, this] {
    queue.Post([queue, this] {
      story("a");
      // Posted while the queue is being worked off, so it lines up behind "c" but still runs in
      // the same frame: "a c d".
      queue.Post([this] { story("d"); });
    });
    // An exception is logged and doesn't keep the posts behind it from running.
    queue.Post([] { throw std::runtime_error("wrong thread"); });
    queue.Post([this] { story("c"); });
  }).join();
  EXPECT_EQ(story.Told(), "");
  EXPECT_EQ(Frame(), "a c d");
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("wrong thread")));
  EXPECT_EQ(Frame(), "");
}

TEST(MainThreadQueues, LoseNothingUnderALoadAndDropWhatComesTooLate) {
  constexpr int THREADS = 4, POSTS = 5000;
  std::vector<int> counts(THREADS);
  std::optional<MainThreadQueue> late;
  std::atomic<bool> isRunning = true;
  {
    World world;
    const MainThreadQueue queue = world.The<MainThreadQueue>();
    // This copy of the queue outlives the world, to post to it afterwards.
    late = queue;
    std::vector<std::thread> threads;
    std::atomic<int> ready = 0;
    for (int thread = 0; thread < THREADS; ++thread) {
      threads.emplace_back([&, thread, queue] {
        for (int post = 0; post < POSTS; ++post) {
          // Counts only if it is this post's turn. Should post 7 be lost or overtaken, the count
          // would stick at 7, so 5000 proves that all came in order. The posts run on the main
          // thread alone, so the counts need no lock.
          queue.Post([&, thread, post] { counts[thread] += counts[thread] == post; });
        }
        ++ready;
      });
    }
    while (ready < THREADS) world.Frame(0);
    // The last posts may have come in after the loop's final frame, so one more is needed.
    world.Frame(0);
    for (std::thread& thread : threads) thread.join();
    EXPECT_THAT(counts, testing::Each(POSTS));
  }
  late->Post([&] { isRunning = false; });
  EXPECT_TRUE(isRunning);
}

TEST(CountedLocks, AreFreeWhenTheLastOneLetsGo) {
  auto count = std::make_unique<LockCount>();
  CountedLock one(*count);
  {
    const CountedLock other(*count);
    one.Release();
    EXPECT_TRUE(count->IsLocked());
  }
  EXPECT_FALSE(count->IsLocked());
  one = CountedLock(*count);
  EXPECT_TRUE(count->IsLocked());
  // The counter goes before the lock does, and the release after it must not touch the counter any
  // more.
  count.reset();
  one.Release();
}

}  // namespace
}  // namespace Velmora
