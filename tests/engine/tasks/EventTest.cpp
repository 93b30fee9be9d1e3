/*
 * Checks which handlers an event calls, in what order, and when it stops calling them, then does
 * the same for single callbacks. The handlers write words into one shared story, and Raise returns
 * them as a string such as "a7 b c7". Telling empties the story, so an expectation sees what
 * happened since the last telling. The actors one and two serve as owners whose end cuts their
 * handlers off.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/tasks/Callback.h"
#include "engine/tasks/Event.h"
#include "tests/engine/tasks/Stage.h"

namespace Velmora {
namespace {

struct Events : testing::Test, Stage {
  Event<std::string> dealt;
  std::string Raise(std::string card = "") {
    dealt.Raise(card);
    return story.Told();
  }
};

TEST_F(Events, CallTheirHandlersInTheOrderOfSubscription) {
  EXPECT_FALSE(dealt.HasSubscribers());
  EXPECT_EQ(Raise(), "");
  // Handlers may take the argument by reference, by value or not at all. Owner two subscribes
  // before and after one, so grouping by owner would change the result.
  dealt.Subscribe(*two, [this](const std::string& card) { story("a" + card); });
  dealt.Subscribe(*one, [this] { story("b"); });
  dealt.Subscribe(*two, [this](std::string card) { story("c" + card); });
  EXPECT_TRUE(dealt.HasSubscribers());
  EXPECT_EQ(Raise("7"), "a7 b c7");
  dealt.Clear();
  EXPECT_FALSE(dealt.HasSubscribers());
  EXPECT_EQ(Raise(), "");
}

TEST_F(Events, KeepToTheListAsItWasWhenTheRaiseBegan) {
  Subscription first, last;
  first = dealt.Subscribe(*one, [&] {
    story("first");
    // The closure uses its captures after this line, so an ended handler must stay alive while it
    // runs.
    first.End();
    last.End();
    dealt.Subscribe(*one, [this] { story("new"); });
  });
  dealt.Subscribe(*one, [this] { story("middle"); });
  last = dealt.Subscribe(*one, [this] { story("last"); });
  // Within the raise, ended handlers are still called and the new one is not; the next raise shows
  // the changes.
  EXPECT_EQ(Raise(), "first middle last");
  EXPECT_EQ(Raise(), "middle new");

  dealt.Subscribe(*one, [this] {
    dealt.Clear();
    story("cleared");
  });
  dealt.Subscribe(*one, [this] { story("end"); });
  EXPECT_EQ(Raise(), "middle new cleared end");
  EXPECT_EQ(Raise(), "");
}

TEST_F(Events, RunARaiseFromInsideAHandlerToItsEndFirst) {
  dealt.Subscribe(*one, [this](const std::string& card) {
    story("a" + card);
    // The nested raise reaches both handlers before the outer one gets to b: a1, a2 b2, b1. The
    // condition stops the nesting.
    if (card == "1") dealt.Raise("2");
  });
  dealt.Subscribe(*one, [this](const std::string& card) { story("b" + card); });
  EXPECT_EQ(Raise("1"), "a1 a2 b2 b1");
}

TEST_F(Events, ForgetWhoHasEndedEvenInTheMiddleOfARaise) {
  dealt.Subscribe(*one, [this] {
    story("one");
    // Unlike an ended subscription, a destroyed owner silences its handler within the raise under
    // way.
    two->Destroy();
  });
  dealt.Subscribe(*two, [this] { story("two"); });
  one->SwitchOn(false);
  EXPECT_EQ(Raise(), "one");
  one->Destroy();
  EXPECT_FALSE(dealt.HasSubscribers());
  dealt.Subscribe(*one, [this] { story("late"); });
  EXPECT_EQ(Raise(), "");
}

TEST_F(Events, LogAHandlerThatThrowsAndCallTheOthers) {
  dealt.Subscribe(*one, [] { throw std::runtime_error("torn card"); });
  dealt.Subscribe(*one, [this] { story("others"); });
  EXPECT_EQ(Raise(), "others");
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("torn card")));
}

TEST_F(Events, KnowMemberFunctionsByTheirObjectAndName) {
  struct Listener : Actor {
    using Actor::Actor;
    void OnDealt(const std::string& card) { story("dealt" + card); }
    void OnOther() { story("other"); }
  };
  const Owned<Listener> listener = MakeOwned<Listener>(story), stranger = MakeOwned<Listener>(story);
  dealt.Subscribe(*listener, &Listener::OnDealt);
  dealt.Subscribe(*listener, &Listener::OnOther);
  dealt.Subscribe(*listener, &Listener::OnDealt);
  dealt.Unsubscribe(*stranger, &Listener::OnDealt);
  EXPECT_EQ(Raise("7"), "dealt7 other dealt7");
  // Of two equal subscriptions the later one goes, which leaves "dealt7 other", not "other
  // dealt7".
  dealt.Unsubscribe(*listener, &Listener::OnDealt);
  EXPECT_EQ(Raise("7"), "dealt7 other");
  dealt.Unsubscribe(*listener, &Listener::OnDealt);
  dealt.Unsubscribe(*listener, &Listener::OnDealt);
  EXPECT_EQ(Raise("7"), "other");
}

TEST_F(Events, ReachAScopedHandlerNeverAfterItsScope) {
  auto scope = std::make_unique<int>(7);
  dealt.Subscribe(*one, [&] { scope.reset(); });
  {
    const ScopedSubscription scoped = dealt.Subscribe(*one, [&] { story(std::to_string(*scope)); });
  }
  EXPECT_EQ(Raise(), "");

  std::optional<ScopedSubscription> scoped;
  // Subscribed first, so that it ends the scoped handler before its turn. A plain Subscription
  // ended here would still be called.
  dealt.Subscribe(*one, [&] { scoped.reset(); });
  scoped.emplace(dealt.Subscribe(*one, [this] { story("never"); }));
  EXPECT_EQ(Raise(), "");
}

TEST_F(Events, SurviveTheirOwnEndInTheMiddleOfARaise) {
  auto shortLived = std::make_unique<Event<>>();
  // Destroys the event during its own Raise, which must therefore keep the handlers alive itself
  // and not touch the event's members afterwards.
  shortLived->Subscribe(*one, [&] { shortLived.reset(); });
  shortLived->Subscribe(*one, [this] { story("still called"); });
  shortLived->Raise();
  EXPECT_EQ(story.Told(), "still called");
}

TEST_F(Events, DontKeepWhatHasEnded) {
  const auto held = std::make_shared<int>();
  for (int i = 0; i < 1000; ++i) dealt.Subscribe(*one, [held] {}).End();
  // The count includes the closures still stored. No raise comes in between, so ending must
  // release them by itself.
  EXPECT_LT(held.use_count(), 10);
}

TEST_F(Events, LetACallbackPutAnotherInItsPlace) {
  std::string heard;
  Callback<> callback = [&, text = std::string(99, 'a')] {
    // Replaces the closure that is running. Its text is read on the next line, so the old closure
    // must last until the call returns.
    callback = [] {};
    heard = text;
  };
  callback();
  EXPECT_EQ(heard, std::string(99, 'a'));
}

TEST_F(Events, SkipCallbacksWhoseOwnerIsGone) {
  const Callback<int> owned(*one, [this](int number) { story(std::to_string(number)); });
  const Callback<int> free([this](int) { story("free"); });
  const Callback<int> none;
  for (const auto& callback : {owned, free, none}) callback(7);
  EXPECT_EQ(story.Told(), "7 free");
  one->Destroy();
  EXPECT_TRUE(owned.IsOwnerGone());
  EXPECT_FALSE(free.IsOwnerGone());
  for (const auto& callback : {owned, free, none}) callback(7);
  EXPECT_EQ(story.Told(), "free");
}

}  // namespace
}  // namespace Velmora
