/*
 * Follows static events from their On... call to the subscribers and checks what surrounds that
 * call: a flag that is set first, a null argument that keeps it silent, a quit that comes last.
 * Subscriptions are tied to the page, which is made anew for each test and writes what it hears to
 * the story.
 */
#include <gmock/gmock.h>

#include "game/events/EventManager.h"
#include "tests/engine/tasks/Stage.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

struct EventManagerTest : TestWorld {
  struct Page : Actor {
    using Actor::Actor;
    void HandleMenu(const std::string& name, bool) { story(name); }
  };
  Story story;
  Owned<Page> page = MakeOwned<Page>(story);
};

TEST_F(EventManagerTest, RemovesOneOfTwoEqualSubscriptions) {
  EventManager::TransitionToMenu.Subscribe(*page, &Page::HandleMenu);
  EventManager::TransitionToMenu.Subscribe(*page, &Page::HandleMenu);
  EventManager::OnTransitionToMenu("Games", false);
  EXPECT_EQ(story.Told(), "Games Games");
  EventManager::TransitionToMenu.Unsubscribe(*page, &Page::HandleMenu);
  EventManager::OnTransitionToMenu("Slots", true);
  EXPECT_EQ(story.Told(), "Slots");
}

TEST_F(EventManagerTest, MarksTheStripStateAsNeededBeforeAnybodyHearsOfACompletedChallenge) {
  EventManager::ChallengeCompleted.Subscribe(
      *page, [this] { story(The<StripStateNotice>().isNeeded ? "needed" : "held"); });
  EXPECT_FALSE(The<StripStateNotice>().isNeeded);
  EventManager::OnChallengeCompleted(nullptr, nullptr);
  EXPECT_EQ(story.Told(), "needed");
}

TEST_F(EventManagerTest, TellsOfChallengeProgressOnlyWhenThereIsSome) {
  // An int stands behind this pointer, as the test needs no more than something non-null to
  // compare. It must not be dereferenced as a Challenge.
  const auto progress = std::static_pointer_cast<Challenge>(std::shared_ptr<void>(std::make_shared<int>()));
  EventManager::ChallengeProgress.Subscribe(
      *page, [&](const std::shared_ptr<Challenge>& told) { story(told == progress ? "progress" : "none"); });
  EventManager::OnChallengeProgress(nullptr);
  EventManager::OnChallengeProgress(progress);
  EXPECT_EQ(story.Told(), "progress");
}

TEST_F(EventManagerTest, QuitsAfterEverybodyHasHeardOfIt) {
  EventManager::ApplicationQuit.Subscribe(*page, [this] {
    story(world.Quits() ? "late" : "bye");
    // A subscriber that throws must not keep the application from quitting: Quits() is still false
    // in here, hence "bye", and true once OnApplicationQuit returns.
    throw std::runtime_error("can't save");
  });
  EventManager::OnApplicationQuit();
  EXPECT_EQ(story.Told(), "bye");
  EXPECT_TRUE(world.Quits());
}

}  // namespace
}  // namespace Velmora
