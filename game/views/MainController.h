#pragma once
#include <any>

#include "game/events/ViewTransitionType.h"
#include "game/views/TieredController.h"

namespace Velmora {

class MainView;
struct TransitionPlan;

/// Decides which page the main view shows. Others ask for one through the hub (`OnTransitionToMenu`,
/// `OnTransitionToGame` ...); the last one asked for is the one that comes.
///
/// A page is a template with a `SubViewController` on its top object:
///
///     menu        "main"                   prefabs/subviews/{name}View
///     game        GetBundleForGame         prefabs/subviews/{name}SubView
///     bonus game  GetBundleForBonusGame    prefabs/subviews/{name}SubView
///     strip       BUNDLE_STRIP             STRIP_SUBVIEW_PATH
///
/// One that can't be loaded leads back to the page before it.
class MainController : public TieredController {
 public:
  static void Describe(ClassTable& table) { TieredController::Describe(table); }

  /// From when a page is asked for until it is shown.
  bool IsTransitioning() const { return destination.has_value(); }
  bool IsSubViewCurrentlyLoaded(std::string_view menuViewName) const;
  static bool HasMenu(std::string_view name);

  void Awake() override;

 private:
  struct PageChange {
    SubViewStackData page;
    ViewTransitionType transition = ViewTransitionType::MENU;
    bool clearsStack = false;
    /// A machine that comes with its state needn't ask the server for it.
    bool hasState = false;
  };

  void TransitionToHome();
  void TransitionToMenu(const std::string& menuViewName, bool clearSubViewStack);
  void TransitionToGame(std::string gameName, ViewTransitionType transition);
  void TransitionToBonusGame(const std::string& gameName, const std::any& state,
                             ViewTransitionType transition);
  void TransitionToStrip();
  void TransitionToPrevious();
  /// To the top of the history, or home when it is empty.
  void Return(bool throughClouds);
  void OnSessionRestart();

  void Begin(PageChange change);
  FrameTask coChangePage(PageChange change);
  FrameTask coClosePage();
  FrameTask coStartLoader(PageChange change, TransitionPlan plan);
  Task<std::optional<SubViewStackData>> coGetViewData(PageChange change);
  Ref<MainView> View() const;

  /// Of the change under way.
  std::optional<SubViewStackData> destination;
  TaskHandle changing;
  /// Of the page that exists; whichever change comes to destroy it waits for this.
  std::optional<TaskHandle> closing;
};

}  // namespace Velmora
