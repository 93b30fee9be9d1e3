/*
 * Plays the loading screen of the menus through its states, without a view manager around it.
 * Start hands it three callbacks that write their names into one string, so a single comparison
 * shows which were told, how often and in what order. The tests then end, restart, overtake or
 * switch off the transition at chosen moments, and look at its state, its scale and its loading
 * bar.
 */
#include <gmock/gmock.h>

#include "engine/scene/TemplateLibrary.h"
#include "game/ShippedContent.h"
#include "game/net/NetworkManager.h"
#include "game/ui/ProgressBarController.h"
#include "game/views/loading/LoadingBar.h"
#include "game/views/loading/MenuTransition.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

/// The loading screen of the menus on a loader of its own, and what it told in its order.
class ViewTransitionTest : public TestWorld {
 protected:
  using State = ViewTransition::State;

  Ref<MenuTransition> transition;
  std::string told;

  ViewTransitionTest() {
    OpenShippedContent();
    NewTransition();
  }
  // Gives the test a fresh transition below a "Loader" object of its own, whose fate after an end
  // can then be watched.
  void NewTransition() {
    // Nothing is there to destroy on the first call, nor after an end with a restart, which takes
    // the loader along.
    if (transition) Destroy(transition->Object()->Parent());
    const Ref<SceneObject> found =
        The<TemplateLibrary>().Template("Bundles/main/UIRefresh/System/MenuTransition/MenuTransition");
    transition = Copy(found, {.parent = NewObject("Loader")})->Get<MenuTransition>();
    told.clear();
  }
  // The text is captured by value, as the callback outlives the call. Names are joined by commas:
  // "ready", then "ready, waiting".
  Callback<> Tell(const std::string& what) {
    return [this, what] { told += (told.empty() ? "" : ", ") + what; };
  }
  void Start(const std::string& who = "", float minStartDelay = 0, float minWaitDelay = 0) {
    transition->StartTransition({.readyToLoad = Tell(who + "ready"),
                                 .waitingForLoad = Tell(who + "waiting"),
                                 .completion = Tell(who + "complete"),
                                 .minStartDelay = minStartDelay,
                                 .minWaitDelay = minWaitDelay});
  }
  float Progress() {
    return transition->Object()->Find<ProgressBarController>("LoadingBar")->PercentProgress();
  }
};

TEST_F(ViewTransitionTest, InWhateverStateItEndsEachIsToldOnceAndInOrder) {
  // With both delays at 0.5 seconds the moment decides the state: 0.3 lies in the first delay, 0.8
  // in the second, and 2 is past both. A negative time stands for a transition that was never
  // started. An ordinary end skips a "waiting" that hasn't been told and still tells "complete"; a
  // restart tells nothing more.
  const struct {
    State state;
    double seconds;
    std::string told, toldOnRestart;
  } cases[] = {
      {State::IDLE, -1, "", ""},
      {State::PREPARINGTOLOAD, 0, "ready, complete", ""},
      {State::READYTOLOAD, 0.3, "ready, complete", "ready"},
      {State::LOADING, 0.8, "ready, waiting, complete", "ready"},
      {State::WAITINGFORLOAD, 2, "ready, waiting, complete", "ready, waiting"},
  };
  for (const bool isRestarting : {false, true}) {
    for (const auto& test : cases) {
      SCOPED_TRACE(std::string(NameOf(test.state)) + (isRestarting ? " and a restart" : ""));
      NewTransition();
      const Ref<SceneObject> loader = transition->Object()->Parent();
      if (test.seconds >= 0) Start("", 0.5f, 0.5f);
      Seconds(test.seconds);
      ASSERT_EQ(transition->GetState(), test.state);
      transition->EndTransition(isRestarting);
      Frames();
      // The second end must change nothing. After a restart the transition may be gone by now,
      // hence the question.
      if (transition) transition->EndTransition(isRestarting);
      Seconds(3);
      EXPECT_EQ(told, isRestarting ? test.toldOnRestart : test.told);
      // An ordinary end keeps the loader for its next use, idle again; a restart destroys it.
      EXPECT_EQ(bool(loader), !isRestarting);
      if (loader) EXPECT_EQ(transition->GetState(), State::IDLE);
      Destroy(loader);
      Frames();
      // The event is static and outlives the transition, so a subscription left on it would reach
      // an object that is gone.
      EXPECT_FALSE(NetworkManager::OnNetworkPaused.HasSubscribers());
    }
  }
}

TEST_F(ViewTransitionTest, APageThatIsReadyBeforeTheLoadingScreenShowsIsThereAtOnce) {
  for (const char* loading : {"the first", "another"}) {
    Start("", 0.5f);
    Seconds(0.3);
    // At 0.3 seconds the start delay of 0.5 is still running. The page must be told at once: the
    // check comes 0.4 seconds after the start, before the delay would have ended.
    transition->EndTransition();
    Seconds(0.1);
    // Reading and emptying in one step lets the second round, on the same transition, begin with
    // nothing told.
    EXPECT_EQ(std::exchange(told, {}), "ready, complete") << loading;
    EXPECT_EQ(transition->Object()->LocalScale().x, 0);
  }
}

TEST_F(ViewTransitionTest, TheNextPageTakesOverTheOneThatCoversTheScreen) {
  Start("first ", 0, 0.5f);
  // The first page is ready but still in its waiting delay, so its "waiting" hasn't been told and
  // never will be.
  Seconds(0.2);
  // The screen is covered already, so the second page is ready and waiting before Start returns.
  Start("second ");
  EXPECT_EQ(told, "first ready, second ready, second waiting");
  Seconds(2);
  transition->EndTransition();
  Seconds(0.2);
  EXPECT_EQ(transition->GetState(), State::ENDING);

  // One that is leaving already begins anew: its page was never seen.
  told.clear();
  // What was told has just been emptied, so a belated "second complete" would show up in the last
  // comparison.
  Start("third ");
  Seconds(2);
  transition->EndTransition();
  Seconds(2);
  EXPECT_EQ(told, "third ready, third waiting, third complete");
}

TEST_F(ViewTransitionTest, SwitchedOffItForgetsItsPageAndIsOutOfSight) {
  Start();
  Seconds(2);
  EXPECT_EQ(transition->Object()->LocalScale().x, 1);
  // Switching it off drops the callbacks for good: after it is on again, EndTransition tells no
  // "complete".
  transition->Object()->SetActive(false);
  transition->Object()->SetActive(true);
  transition->EndTransition();
  Seconds(2);
  EXPECT_EQ(told, "ready, waiting");
  EXPECT_EQ(transition->Object()->LocalScale().x, 0);
}

TEST_F(ViewTransitionTest, ThePagesChangeAlsoWhileTheGameIsPaused) {
  Start();
  // Game time stands still from here, while Seconds goes on; a transition that counted game time
  // would never get to "waiting".
  world.clock.scale = 0;
  Seconds(2);
  transition->EndTransition();
  Seconds(2);
  EXPECT_EQ(told, "ready, waiting, complete");
}

TEST_F(ViewTransitionTest, TheLoadingBarNeverGoesBackAndStartsEmptyInTheNextLoading) {
  // The second round shows that the bar, full at the end of the first, is empty again at the next
  // start.
  for (int loading = 0; loading < 2; ++loading) {
    Start();
    Frames();
    float before = Progress();
    EXPECT_EQ(before, 0);
    // 30 after 50 and 5 after 99 are steps back, which the bar must ignore. Larger steps forward
    // are spread out: at less than 0.05 a frame, going from 0.1 to 0.5 takes more than eight
    // frames.
    for (const float reported : {10, 50, 30, 70, 99, 5}) {
      transition->OnLoadingProgress(reported);
      for (int i = 0; i < 40; ++i) {
        Frames();
        EXPECT_GE(Progress(), before);
        EXPECT_LT(Progress() - before, 0.05) << "It jumped";
        before = Progress();
      }
    }
    Seconds(2);
    // The highest report counts, not the last one, which was 5.
    EXPECT_FLOAT_EQ(Progress(), 0.99f);
    transition->EndTransition();
    // The bar fills up within a few frames of the end, while the screen is still there to show it.
    Frames(5);
    EXPECT_EQ(Progress(), 1);
    Seconds(2);
  }
}

TEST_F(ViewTransitionTest, TheLoadingTextRestsWithTheNetwork) {
  const Ref<SceneObject> text = transition->Object()->Find("LoadingText/Text");
  // The transition was never started: the text follows the network even while idle, and within the
  // call itself, as no frame passes.
  NetworkManager::PauseNetwork();
  EXPECT_FALSE(text->IsActive());
  NetworkManager::RestoreNetwork();
  EXPECT_TRUE(text->IsActive());
}

}  // namespace
}  // namespace Velmora
