#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/tasks/TaskHandle.h"
#include "game/framework/Manager.h"
#include "game/views/loading/ViewTransition.h"

namespace Velmora {

class BackgroundV2;
class MainController;
class MainView;
class ViewController;
class ViewLoader;

/// The root of the screen: the background, the main view, and the loading transitions before it. From the
/// first frame until start-up is over it shows the loading screen.
class ViewManager : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<ViewManager> GetInstance() { return Manager::GetInstance<ViewManager>(); }

  /// Where things hang, from the farthest to the nearest. Set in the first scene.
  Ref<SceneObject> backgroundAnchor, viewAnchor, transitionAnchor, dialogAnchor, alertAnchor;
  /// The last one that was loaded; empty before the first.
  std::string CurrentGame;

  Ref<MainView> GetMainView() const;
  Ref<MainController> GetMainController() const;
  Ref<SceneObject> GetViewSceneObjectNamed(std::string_view viewName) const;
  /// None before the first view is shown.
  Ref<ViewController> GetCurrentViewController() const { return currentView; }
  /// The page that the player sees, for logs and analytics.
  std::string GetTopViewName() const;

  /// Puts a view in the place of the current one, as soon as it has built itself.
  void SnapToView(std::string_view viewName);

  /// Of the start, from 0 to 100. The loading screen's bar rolls on to it; the status is for the log.
  void OnLoadingProgress(std::string_view status, float progress);
  /// These begin a page change, in the place of one that is under way. `EndLoader` tells when the new page is
  /// ready.
  void StartMenuLoader(ViewTransitionType type, TransitionPlan plan);
  FrameTask StartGameLoader(std::string gameName, ViewTransitionType type, TransitionPlan plan);
  FrameTask StartStripLoader(TransitionPlan plan);
  void EndLoader();
  /// The change under way is not going to end.
  void AbandonLoader();
  /// The menus' background and loading screen go, until the next menu comes.
  void RemoveMenuScenery();

  void Awake() override;
  void Start() override;

  /// While somebody looks on without touching anything.
  static void SetScreenSleepMode(bool canNotSleep);

 private:
  void BuildViews();
  void OnStartupComplete();
  FrameTask coPrepareAndDisplayView(Ref<ViewController> view);
  void ShowBackground();
  Ref<ViewLoader> NewLoader(std::string_view name);

  std::map<std::string, Ref<ViewController>, std::less<>> views;
  Ref<ViewController> currentView;
  Ref<BackgroundV2> background;
  /// Stays for all menu changes; the start is the first of them.
  Ref<ViewLoader> defaultMenuLoader;
  /// Of the change under way, or of the last one.
  Ref<ViewLoader> currentLoader;
};

}  // namespace Velmora
