/*
 * Drives the game's first scene through start-up, restarts, missing bundles, other loaders and the
 * back key without a server. The fixture loads the scene and then hands control to the test, which
 * dispatches AppInitComplete when it wants start-up to be over. Time passes only through Seconds
 * and Frames, so a check right after a call sees what that call did by itself. Results are read
 * from the anchors of the view manager, from the state of the loading screen and from the log of
 * the test world.
 */
#include <gmock/gmock.h>

#include "engine/assets/BundleCache.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/input/Touches.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/sound/SoundSource.h"
#include "game/ShippedContent.h"
#include "game/assets/AssetBundleManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/ProgressBarController.h"
#include "game/views/HUDItem.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"
#include "game/views/loading/ViewLoader.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::HasSubstr;

// Takes the place of the real Gpu and remembers the last KeepAwake, so that a test can read back
// what the view manager asked for.
struct SleepyScreen : Gpu {
  bool isKeptAwake = false;
  void KeepAwake(bool awake) override { isKeptAwake = awake; }
};

/// The game's first scene without a server: tests say themselves when start-up is over.
class ViewManagerTest : public TestWorld {
 protected:
  TemporaryFolder folder;
  Ref<ViewManager> views;

  // The order matters: cache and screen are in the world before the content is opened, and the
  // screen has its size before the scene is loaded.
  ViewManagerTest() {
    world.Provide(std::make_unique<BundleCache>(folder / "cache"));
    world.Provide<Gpu>(std::make_unique<SleepyScreen>()).Resize(1280, 720);
    OpenShippedContent();
    // The managers of the test world go first, with a frame for them to leave, because the scene
    // comes with a root named "Managers" of its own.
    Destroy(managers);
    Frames();
    world.The<Scene>().Load(world.The<TemplateLibrary>().Template("scenes/first"));
    // Removed before the next Frames(), so the first frame of the loaded scene already runs
    // without it.
    Destroy(world.The<Scene>().Root("RootContext"));
    views = ViewManager::GetInstance();
    Frames();
  }

  // Looked up anew at each call and used unchecked: the loader must still be below the transition
  // anchor, also after it has finished.
  Ref<ViewTransition> LoadingScreen() {
    return views->transitionAnchor->Find<ViewLoader>("DefaultMenuLoader")->GetViewTransition();
  }
  std::string Background() { return views->backgroundAnchor->FirstBelow<Sprite>()->sprite; }
  // Counts the direct children of two anchors, but sprites at any depth below the background. The
  // tests expect 3 once the lobby stands alone; a loader or view left behind makes it more.
  std::size_t ObjectsOnScreen() {
    return views->transitionAnchor->ChildCount() + views->viewAnchor->ChildCount() +
           views->backgroundAnchor->AllBelow<Sprite>().size();
  }
};

TEST_F(ViewManagerTest, TheLoadingScreenStaysUntilTheStartIsOverThenTheLobbyIsThere) {
  EXPECT_EQ(views->GetTopViewName(), "[No Current View]");
  views->OnLoadingProgress("Almost There", 99);
  // Neither time nor a progress of 99 ends the loading; only AppInitComplete, dispatched below,
  // does.
  Seconds(15);
  EXPECT_EQ(LoadingScreen()->GetState(), ViewTransition::State::WAITINGFORLOAD);
  EXPECT_FLOAT_EQ(LoadingScreen()->Object()->Find<ProgressBarController>("LoadingBar")->PercentProgress(),
                  0.99f);
  EXPECT_EQ(Background(), "backdrop");
  EXPECT_FALSE(views->GetMainView()->isViewActive);

  EventManager::AppInitComplete.Dispatch();
  EventManager::AppInitComplete.Dispatch();  // a reconnection, which changes nothing
  Seconds(2);
  EXPECT_TRUE(views->GetMainView()->isViewActive);
  EXPECT_EQ(views->GetCurrentViewController(), views->GetMainView());
  EXPECT_EQ(LoadingScreen()->GetState(), ViewTransition::State::IDLE);
  // A finished loading screen isn't destroyed but scaled to nothing, which is why LoadingScreen()
  // still finds it here.
  EXPECT_EQ(LoadingScreen()->Object()->LocalScale().x, 0);
  EXPECT_EQ(Background(), "lounge");
  EXPECT_EQ(ObjectsOnScreen(), 3u);
  EXPECT_TRUE(GuiWidgetManager::GetInstance()->IsInputEnabled());
  Seconds(2);
  DialogManager::GetInstance()->DismissAllDialogs();  // the invitation to sign in pauses the game
  // The game stood still under the dialog, so the music gets its seconds to become audible only
  // after the dismissal.
  Seconds(6);
  const auto sounds = The<Scene>().Root("Managers")->AllBelow<SoundSource>();
  // Looping, playing and louder than 0.1 together tell music from a short effect and from a source
  // that is still silent.
  EXPECT_TRUE(std::any_of(sounds.begin(), sounds.end(), [](const auto& each) {
    return each->loop && each->IsPlaying() && each->volume > 0.1f;
  })) << "The lobby has its music";
  // An empty log passes as well; a line of any other kind fails.
  EXPECT_THAT(log, testing::Each(testing::AnyOf(HasSubstr("has no address"), HasSubstr("has not come"),
                                                HasSubstr("add bundle to load queue"))))
      << "Only bundles of the network are missing";
}

TEST_F(ViewManagerTest, ARestartOfTheSessionEndsOnTheMainView) {
  EventManager::AppInitComplete.Dispatch();
  // Ten frames are too few for the loading screen to leave, so the first round below falls into
  // its departure and the second finds the lobby at rest.
  Frames(10);
  // While the start's own loading screen still leaves, and once more afterwards.
  for (int i = 0; i < 2; ++i) {
    EventManager::OnTransitionToHome();
    Seconds(3);
    // A restart that crosses another transition must not leave the input locked or the controller
    // waiting for an end that was overtaken.
    EXPECT_TRUE(GuiWidgetManager::GetInstance()->IsInputEnabled());
    EXPECT_FALSE(views->GetMainController()->IsTransitioning());
    EXPECT_EQ(ObjectsOnScreen(), 3u);
  }
}

TEST_F(ViewManagerTest, GoingHomeBeforeTheMainViewIsThereChangesNothing) {
  // AppInitComplete hasn't been dispatched, so there is no main view to return to: the call must
  // neither end the loading screen nor log anything.
  EventManager::OnTransitionToHome();
  Seconds(1);
  EXPECT_EQ(LoadingScreen()->GetState(), ViewTransition::State::WAITINGFORLOAD);
  EXPECT_THAT(log, testing::IsEmpty());
}

TEST_F(ViewManagerTest, TheBackKeyClosesTheDialogOverTheLobby) {
  EventManager::AppInitComplete.Dispatch();
  Seconds(3);
  const Ref<Dialog> dialog = DialogManager::GetInstance()->ShowDialog({.title = "TITLE", .message = "Text"});
  Seconds(1);
  The<Touches>().ReleaseKey(Key::Back);
  Seconds(1);
  // A Ref turns false when its object is destroyed, so this asks for the dialog to be gone and not
  // just hidden.
  EXPECT_FALSE(dialog);
}

TEST_F(ViewManagerTest, ABundleThatNeverComesDelaysTheMainViewByAMinute) {
  AssetBundleManager::GetInstance()->UpdateAssetManifestFromCdn({.rootUrl = "https://cdn.test/"});
  EventManager::AppInitComplete.Dispatch();
  // 59 seconds and then 61 enclose the minute from both sides: a shorter wait fails the first
  // check, a longer one the second.
  Seconds(59);
  EXPECT_FALSE(views->GetMainView()->isViewActive);
  Seconds(2);
  EXPECT_TRUE(views->GetMainView()->isViewActive);
  EXPECT_THAT(log, testing::Each(HasSubstr("has not come")));
}

TEST_F(ViewManagerTest, OtherTransitionsHaveALoaderOfTheirOwnThatLeavesNothingBehind) {
  EventManager::AppInitComplete.Dispatch();
  Seconds(3);
  std::string told;
  // With NONE the first two callbacks come before StartMenuLoader returns, as no frame passes
  // before the check.
  views->StartMenuLoader(ViewTransitionType::NONE, {.readyToLoad = [&] { told += "ready "; },
                                                    .waitingForLoad = [&] { told += "waiting "; },
                                                    .completion = [&] { told += "complete"; }});
  EXPECT_EQ(told, "ready waiting ");
  views->EndLoader();
  // The second call finds nothing left to end, so "complete" must not be told twice.
  views->EndLoader();
  EXPECT_EQ(told, "ready waiting complete");
  // Gives the loader's object a frame to disappear before what is on the screen is counted.
  Frames();
  EXPECT_EQ(ObjectsOnScreen(), 3u);
}

TEST_F(ViewManagerTest, ABonusGameWithoutANameComesWithoutATransition) {
  bool isReady = false;
  // Leaves out what the start itself has logged, since the check below wants exactly one line.
  log.clear();
  views->StartTask(
      views->StartGameLoader("", ViewTransitionType::BONUSGAME_IN, {.readyToLoad = [&] { isReady = true; }}));
  EXPECT_TRUE(isReady);
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("without providing gameName")));
  log.clear();
}

TEST_F(ViewManagerTest, APageOwnsWhatItPutsOnTheScreen) {
  const Ref<SubViewController> page = NewObject("Page")->Add<SubViewController>();
  const Ref<HUDItem> item = NewObject("Item")->Add<HUDItem>();
  // The item waits at 900 and is seen at 700, so its position tells whether the move has finished.
  item->showingPosition = item->hidingPosition = {0, 900};
  item->visiblePosition = {0, 700};
  // Begins switched off: the page has to switch it on when it appears.
  item->Object()->SetActive(false);
  page->AddSubViewHUDItem(item);
  page->viewObjects = {NewObject("Spawned"), item->Object()};
  // A copy, because the list can't be read from the page once that is destroyed.
  const auto objects = page->viewObjects;

  page->OnViewDidAppear();
  Seconds(0.3);
  EXPECT_EQ(item->Object()->LocalPosition(), item->visiblePosition);
  // Called back while it leaves, it stays.
  item->Hide();
  // Three frames are much less than the 0.3 seconds given to a whole move, so Show() catches the
  // item on its way out.
  Frames(3);
  item->Show();
  Seconds(0.3);
  EXPECT_TRUE(item->Object()->IsActive());
  page->StartTask(page->PlayClosingAnimation());
  Seconds(0.3);
  EXPECT_FALSE(item->Object()->IsActive() || item->isShown());

  page->DestroyView();
  // The page takes along both the object it merely lists and the one that is also its HUD item,
  // without a frame in between.
  EXPECT_FALSE(page || objects[0] || objects[1]);
}

TEST_F(ViewManagerTest, TheScreenSleepsUnlessItIsKeptAwake) {
  // The cast holds because the fixture has provided a SleepyScreen as the Gpu.
  const auto& screen = static_cast<SleepyScreen&>(The<Gpu>());
  for (const bool canNotSleep : {true, false}) {
    // The screen must be in the opposite state first, or the call would prove nothing: false
    // before true, then true before false.
    EXPECT_NE(screen.isKeptAwake, canNotSleep);
    views->SetScreenSleepMode(canNotSleep);
    EXPECT_EQ(screen.isKeptAwake, canNotSleep);
  }
}

}  // namespace
}  // namespace Velmora
