/*
 * Brings up the screen at the start and drives the page changes after it. The background, the main
 * view and the first loading screen are made at once; when the start-up event comes, SnapToView
 * hangs the main view in its place, and a task fetches its bundles, builds it and sends its
 * notices. Page changes go through one slot, `currentLoader`: the Start functions fill it,
 * EndLoader passes the word on to it, and AbandonLoader empties it. The menu loader is also kept
 * in a slot of its own for reuse, so both slots may hold the same loader.
 */
#include "game/views/ViewManager.h"

#include <fmt/format.h>

#include "engine/draw/gpu/Gpu.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/CommonConfig.h"
#include "game/journeys/JourneyManager.h"
#include "game/journeys/StripData.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/BackgroundV2.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/loading/MenuTransition.h"
#include "game/views/loading/ViewLoader.h"

namespace Velmora {
namespace {

constexpr std::string_view MAIN_VIEW_TEMPLATE = "Prefabs/Views/MainView";
constexpr std::string_view BACKGROUND_TEMPLATE = "Prefabs/Transitions/Menu/BackgroundV2";
/// The lobby; the one before it belongs to the loading screen of the start.
constexpr int BACKGROUND_AFTER_STARTUP = 1;
// In seconds of RealTime, counted from the start of the building; the time for fetching bundles
// comes before it.
constexpr float VIEW_BUILD_TIMEOUT = 60;

constexpr KQLog::Category Trace{KQLog::LogFilter::VIEW};

}  // namespace

void ViewManager::Describe(ClassTable& table) {
  Manager::Describe(table);
  table.Fields<&ViewManager::backgroundAnchor, &ViewManager::viewAnchor, &ViewManager::transitionAnchor,
               &ViewManager::dialogAnchor, &ViewManager::alertAnchor>();
}

void ViewManager::Awake() {
  Manager::Awake();
  ShowBackground();
}

void ViewManager::Start() {
  Manager::Start();
  // The views must be in the map before start-up completes, because OnStartupComplete looks the
  // main view up there.
  BuildViews();
  EventManager::AppInitComplete.AddOnce(*this, &ViewManager::OnStartupComplete);
  StartMenuLoader(ViewTransitionType::MENU, {.minWaitDelay = CommonConfig::MENU_LOADER_MIN_WAIT_DELAY});
}

void ViewManager::BuildViews() {
  const Ref<SceneObject> parent = The<Scene>().Find("/Viewport/Views");
  const Ref<SceneObject> found = The<TemplateLibrary>().Template(MAIN_VIEW_TEMPLATE);
  Ref<SceneObject> object = Copy(found, {.parent = parent, .position = Vector3()});
  if (!object) {
    KQLog::LogError(fmt::format("Prefab for view[{}] does not exist", MAIN_VIEW_TEMPLATE));
    // A bare one, or the loading screen would stay for ever.
    object = NewObject("MainView", parent);
  }
  views.emplace(CommonConfig::VIEW_MAIN, object->GetOrAdd<MainView>());
  object->GetOrAdd<MainController>();
  // It stays inactive until coPrepareAndDisplayView is through with its bundles.
  object->SetActive(false);
}

Ref<SceneObject> ViewManager::GetViewSceneObjectNamed(std::string_view viewName) const {
  const auto found = views.find(viewName);
  return found == views.end() ? Ref<SceneObject>() : found->second->Object();
}

Ref<MainView> ViewManager::GetMainView() const {
  const Ref<SceneObject> main = GetViewSceneObjectNamed(CommonConfig::VIEW_MAIN);
  return main ? main->Get<MainView>() : Ref<MainView>();
}

Ref<MainController> ViewManager::GetMainController() const {
  const Ref<SceneObject> main = GetViewSceneObjectNamed(CommonConfig::VIEW_MAIN);
  return main ? main->Get<MainController>() : Ref<MainController>();
}

// Prefers the name of the page inside the main view. While no page exists, as in the middle of a
// page change, it falls back to the class name of the current view.
std::string ViewManager::GetTopViewName() const {
  if (!currentView) return "[No Current View]";
  const Ref<MainController> controller = GetMainController();
  if (controller && controller->GetSubview()) return controller->GetSubview()->GetSubviewName();
  return std::string(currentView->Class().name);
}

void ViewManager::OnStartupComplete() {
  SnapToView(CommonConfig::VIEW_MAIN);
  if (background) background->LoadBackGround(BACKGROUND_AFTER_STARTUP);
}

void ViewManager::SnapToView(std::string_view viewName) {
  Trace(fmt::format("View Manager Snapping to View for {}", viewName));
  const auto found = views.find(viewName);
  // An unknown name returns before anything is touched, so the current view stays as it is.
  if (found == views.end()) {
    KQLog::LogError(fmt::format("Unable to snap to non-existent view [{}]", viewName));
    return;
  }
  if (currentView) {
    currentView->OnViewWillDisappear();
    // The old view is put aside, not destroyed: `views` still holds it, and it can be snapped to
    // again.
    currentView->Object()->SetParent(The<Scene>().Find("/Viewport/Views"), Keep::Local);
    currentView->Object()->SetActive(false);
    currentView->isViewActive = false;
  }
  currentView = found->second;
  currentView->Object()->SetParent(viewAnchor, Keep::Local);
  // From here on `currentView` is the new view, though it can't be seen yet. `isViewActive` turns
  // true only when the task has got as far as showing it.
  StartTask(coPrepareAndDisplayView(currentView));
}

FrameTask ViewManager::coPrepareAndDisplayView(Ref<ViewController> view) {
  // Held until this coroutine ends, so it also covers the building and the clean-up of memory at
  // the end.
  const CountedLock opensIt(AssetBundleManager::GetInstance()->pageOpens);
  // The answer is dropped on purpose of the flow below: with bundles missing, the view is still
  // activated, built and shown.
  co_await view->PrepareViewDependencies();
  view->Object()->SetActive(true);
  // The building runs as a task of its own, so that the wait below can end before it does. A view
  // may call itself initialized early and go on building while it is seen.
  const TaskHandle building = StartTask(view->PrepareView());
  const double end = RealTime() + VIEW_BUILD_TIMEOUT;
  // Whatever keeps it: the player sees what there is, and no loading screen for ever.
  co_await Until([=] { return view->IsInitialized() || building.IsOver() || RealTime() >= end; });

  // Reached after a timeout as well, so the player gets the input back even when the view never
  // reported that it was ready.
  GuiWidgetManager::GetInstance()->EnableInput(true);
  EventManager::OnUnlockView();
  view->OnViewWillAppear();
  view->isViewActive = true;
  view->OnViewDidAppear();
  // Seconds become whole milliseconds: 2.5 is logged as 2500.
  Trace(fmt::format("View Load Event: eventId[Load_InitialView] time[{:.0f}]", RealTime() * 1000));
  co_await ViewController::CleanUpMemory();
}

void ViewManager::ShowBackground() {
  if (background) return;
  const Ref<SceneObject> object = Copy(The<TemplateLibrary>().Template(BACKGROUND_TEMPLATE),
                                       {.parent = backgroundAnchor, .position = Vector3()});
  if (!object) return KQLog::LogError(fmt::format("There is no background [{}]", BACKGROUND_TEMPLATE));
  background = object->Get<BackgroundV2>();
}

void ViewManager::SetScreenSleepMode(bool canNotSleep) { The<Gpu>().KeepAwake(canNotSleep); }

Ref<ViewLoader> ViewManager::NewLoader(std::string_view name) {
  return NewObject(name, transitionAnchor)->Add<ViewLoader>();
}

void ViewManager::StartMenuLoader(ViewTransitionType type, TransitionPlan plan) {
  if (type != ViewTransitionType::MENU) {
    AbandonLoader();
    currentLoader = NewLoader("MenuLoader");
    currentLoader->SetViewTransition(type);
  } else {
    // The loader kept for menus is not abandoned when it is the current one; it is simply started
    // again below. Any other loader in the slot has to go first.
    if (currentLoader != defaultMenuLoader) AbandonLoader();
    if (!defaultMenuLoader) {
      defaultMenuLoader = NewLoader("DefaultMenuLoader");
      defaultMenuLoader->SetViewTransition(type);
    }
    currentLoader = defaultMenuLoader;
  }
  // Wraps the caller's callback so that the background is back before the caller begins to load.
  // RemoveMenuScenery may have taken it away; if it is still there, ShowBackground does nothing.
  plan.readyToLoad = [this, ready = std::move(plan.readyToLoad)] {
    ShowBackground();
    ready();
  };
  currentLoader->StartLoader(std::move(plan));
}

FrameTask ViewManager::StartGameLoader(std::string gameName, ViewTransitionType type, TransitionPlan plan) {
  AbandonLoader();
  currentLoader = NewLoader("GameLoader");
  // The loader starts only when its transition is set up. Name and plan are taken by value because
  // the coroutine still needs them after the caller's call has returned.
  co_await currentLoader->coSetViewTransition(type, std::move(gameName));
  currentLoader->StartLoader(std::move(plan));
}

FrameTask ViewManager::StartStripLoader(TransitionPlan plan) {
  AbandonLoader();
  currentLoader = NewLoader("StripLoader");
  const Ref<JourneyManager> journeys = JourneyManager::GetInstance();
  currentLoader->SetViewTransition(ViewTransitionType::STRIP,
                                   journeys->isActive() ? journeys->getActiveJourney() : "");
  // The journey's data is fetched before the loader starts. If it can't be had, that is logged,
  // the earlier `currentJourneyData` stays, and the loader starts all the same.
  if (journeys->isActive()) {
    const auto data = co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<StripData>(
        journeys->currentJourney, "journeydata", {.forceBundleLoad = true});
    if (data) journeys->currentJourneyData = data;
    if (!data) KQLog::LogError("Journey data not found at: " + journeys->currentJourney + "journeydata");
  }
  currentLoader->StartLoader(std::move(plan));
}

void ViewManager::AbandonLoader() {
  // The slot is emptied before Abandon runs, so code called from there finds no current loader,
  // and a second call does nothing.
  if (currentLoader) std::exchange(currentLoader, {})->Abandon();
}

void ViewManager::RemoveMenuScenery() {
  // ShowBackground and StartMenuLoader make these two again once their references read as empty.
  if (background) Destroy(background->Object());
  if (defaultMenuLoader) Destroy(defaultMenuLoader->Object());
}

void ViewManager::OnLoadingProgress(std::string_view status, float progress) {
  Trace(status);
  // The status is logged even without a loading screen; only the bar is skipped then.
  if (!defaultMenuLoader) return;
  if (const auto screen = defaultMenuLoader->GetViewTransition().As<MenuTransition>())
    screen->OnLoadingProgress(progress);
}

void ViewManager::EndLoader() {
  if (currentLoader) currentLoader->EndLoader();
}

}  // namespace Velmora
