#include "game/views/ViewManager.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/CommonConfig.h"
#include "game/framework/KQLog.h"
#include "game/framework/StartUpPorts.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/BackgroundV2.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/MenuTransition.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewLoader.h"

namespace Velmora {
namespace {

/// The lobby; the one before it belongs to the loading screen of the start.
constexpr int BACKGROUND_AFTER_STARTUP = 1;
constexpr float VIEW_BUILD_TIMEOUT = 60;

void Trace(std::string_view message, KQLog::Place place = KQLog::Place::current()) {
  KQLog::LogWithFilter(KQLog::LogFilter::VIEW, message, true, place);
}

}  // namespace

void ViewManager::Describe(ClassTable& table) {
  Manager::Describe(table);
  table.Fields<&ViewManager::backgroundAnchor, &ViewManager::viewAnchor, &ViewManager::transitionAnchor,
               &ViewManager::dialogAnchor, &ViewManager::alertAnchor>();
}

void ViewManager::Awake() {
  Manager::Awake();
  ShowBackground();
  The<StartUpPorts>().onLoadingProgress = [views = Ref<ViewManager>(this)](std::string_view, float progress) {
    if (!views || !views->defaultMenuLoader) return;
    const auto screen = views->defaultMenuLoader->GetViewTransition().As<MenuTransition>();
    if (screen) screen->OnLoadingProgress(progress);
  };
}

void ViewManager::Start() {
  Manager::Start();
  BuildViews();
  EventManager::AppInitComplete.AddOnce(*this, &ViewManager::OnStartupComplete);
  StartMenuLoader(ViewTransitionType::MENU, {.minWaitDelay = CommonConfig::MENU_LOADER_MIN_WAIT_DELAY});
}

// ---- Views

void ViewManager::BuildViews() {
  for (const std::string_view name : CommonConfig::INITIAL_VIEWS) {
    const std::string path = fmt::format("Prefabs/Views/{}View", name);
    const Ref<SceneObject> found = The<TemplateLibrary>().Template(path);
    const Ref<SceneObject> object =
        Copy(found, {.parent = The<Scene>().Find("/Viewport/Views"), .position = Vector3()});
    const Ref<ViewController> view = object ? object->Get<ViewController>() : Ref<ViewController>();
    if (!view) {
      KQLog::LogError(fmt::format("Prefab for view[{}] does not exist", path));
      continue;
    }
    object->SetActive(false);
    views.emplace(name, view);
  }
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

std::string ViewManager::GetTopViewName() const {
  if (!currentView) return "[No Current View]";
  const Ref<MainController> controller = GetMainController();
  if (controller && controller->subView) return controller->subView->GetSubviewName();
  return std::string(currentView->Class().name);
}

void ViewManager::OnStartupComplete() {
  SnapToView(CommonConfig::VIEW_MAIN);
  if (background) background->LoadBackGround(BACKGROUND_AFTER_STARTUP);
}

void ViewManager::SnapToView(std::string_view viewName) {
  Trace(fmt::format("View Manager Snapping to View for {}", viewName));
  const auto found = views.find(viewName);
  if (found == views.end()) {
    KQLog::LogError(fmt::format("Unable to snap to non-existent view [{}]", viewName));
    return;
  }
  if (currentView) {
    currentView->OnViewWillDisappear();
    currentView->Object()->SetParent(The<Scene>().Find("/Viewport/Views"), Keep::Local);
    currentView->Object()->SetActive(false);
    currentView->isViewActive = false;
  }
  currentView = found->second;
  currentView->Object()->SetParent(viewAnchor, Keep::Local);
  StartTask(coPrepareAndDisplayView(currentView));
}

FrameTask ViewManager::coPrepareAndDisplayView(Ref<ViewController> view) {
  co_await view->PrepareViewDependencies();
  view->Object()->SetActive(true);
  const TaskHandle building = StartTask(view->PrepareView());
  const double end = World::Get().clock.realTime + VIEW_BUILD_TIMEOUT;
  // Whatever keeps it: the player sees what there is, and no loading screen for ever.
  co_await Until(
      [=] { return view->IsInitialized() || building.IsOver() || World::Get().clock.realTime >= end; });

  GuiWidgetManager::GetInstance()->EnableInput(true);
  EventManager::OnUnlockView();
  view->OnViewWillAppear();
  view->isViewActive = true;
  view->OnViewDidAppear();
  Trace(fmt::format("View Load Event: eventId[Load_InitialView] time[{:.0f}]",
                    World::Get().clock.realTime * 1000));
  co_await ViewController::CleanUpMemory();
}

void ViewManager::ShowBackground() {
  if (background) return;
  const Ref<SceneObject> found = The<TemplateLibrary>().Template("Prefabs/Transitions/Menu/BackgroundV2");
  const Ref<SceneObject> object = Copy(found, {.parent = backgroundAnchor, .position = Vector3()});
  if (object) background = object->Get<BackgroundV2>();
}

// ---- Page changes

Ref<ViewLoader> ViewManager::NewLoader(std::string_view name, ViewTransitionType type) {
  const Ref<ViewLoader> loader = NewObject(name, transitionAnchor)->Add<ViewLoader>();
  loader->SetViewTransition(type);
  return loader;
}

void ViewManager::StartMenuLoader(ViewTransitionType type, TransitionPlan plan) {
  if (!defaultMenuLoader) defaultMenuLoader = NewLoader("DefaultMenuLoader", ViewTransitionType::MENU);
  const bool isDefault = type == ViewTransitionType::MENU;
  defaultMenuLoader->Object()->SetActive(isDefault);
  currentLoader = isDefault ? defaultMenuLoader : NewLoader("MenuLoader", type);
  plan.readyToLoad = [this, ready = std::move(plan.readyToLoad)] {
    ShowBackground();
    ready();
  };
  currentLoader->StartLoader(std::move(plan));
}

void ViewManager::EndLoader() {
  if (currentLoader) currentLoader->EndLoader();
}

}  // namespace Velmora
