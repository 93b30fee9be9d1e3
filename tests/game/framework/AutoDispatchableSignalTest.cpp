/*
 * Exercises a signal that calls its listeners at every dispatch or just once, and that can hold a
 * value for those who join late. The signal is static and shared by the tests, so listeners that
 * one test leaves behind must be gone when the next one dispatches.
 */
#include <gtest/gtest.h>

#include "game/framework/AutoDispatchableSignal.h"
#include "tests/engine/tasks/Stage.h"

namespace Velmora {
namespace {

struct AutoDispatchableSignalTest : testing::Test, Stage {
  static inline const AutoDispatchableSignal<int> started;

  std::string Dispatch(int value) {
    started.Dispatch(value);
    return story.Told();
  }
  std::function<void(int)> Tell(const std::string& name) {
    return [this, name](int value) { story(name + std::to_string(value)); };
  }
};

struct Listener : Actor {
  using Actor::Actor;
  void Hear(int value) { story("hear" + std::to_string(value)); }
};

TEST_F(AutoDispatchableSignalTest, CallsThoseForOneTimeOnceEvenWhenAListenerDispatchesAgain) {
  started.AddOnce(*one, Tell("once"));
  started.AddListener(*one, [this](int value) {
    story("always" + std::to_string(value));
    // Dispatches from within a dispatch, and the check for 1 ends the recursion. The inner call
    // tells always2 and once2 and runs the listener that adds "later"; "later" is not called in
    // that round but by the outer one, which still carries 1, hence later1.
    if (value == 1) started.Dispatch(2);
  });
  started.AddOnce(*one, [this] { started.AddOnce(*one, Tell("later")); });
  EXPECT_EQ(Dispatch(1), "always1 always2 once2 later1");
  EXPECT_EQ(Dispatch(3), "always3");
}

TEST_F(AutoDispatchableSignalTest, ForgetsRemovedListeners) {
  const Owned<Listener> listener = MakeOwned<Listener>(story);
  started.AddListener(*listener, &Listener::Hear);
  started.AddListener(*listener, &Listener::Hear);
  started.AddOnce(*listener, &Listener::Hear);
  // Of the three registrations this call leaves one, so Dispatch(1) is heard once.
  started.RemoveListener(*listener, &Listener::Hear);
  EXPECT_EQ(Dispatch(1), "hear1");
  started.RemoveAllListeners();
  EXPECT_EQ(Dispatch(2), "");
}

TEST_F(AutoDispatchableSignalTest, CallsLateListenersAtOnceWhileItStandsForALastingState) {
  started.StartAutoDispatching(7);
  started.AddListener(*one, Tell("a"));
  // Being told 7 right away uses up the single call of "b", so Dispatch(8) reaches "a" alone.
  started.AddOnce(*one, Tell("b"));
  EXPECT_EQ(story.Told(), "a7 b7");
  EXPECT_EQ(Dispatch(8), "a8");
  started.StopAutoDispatching();
  started.AddListener(*one, Tell("c"));
  EXPECT_EQ(story.Told(), "");
}

}  // namespace
}  // namespace Velmora
