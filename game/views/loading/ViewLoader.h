#pragma once
#include "game/views/loading/ViewTransition.h"

namespace Velmora {

/// Takes one page change from its begin to its end, behind a transition that hangs on it. Without any, the
/// pages change at once.
class ViewLoader : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Attaches one of those that are built in.
  void SetViewTransition(ViewTransitionType type, const std::string& gameName = {});
  /// The same, or that of a bonus game, "Prefabs/Transitions/BonusTransition" in its bundle, which is loaded
  /// already.
  FrameTask coSetViewTransition(ViewTransitionType type, std::string gameName);
  Ref<ViewTransition> GetViewTransition() const { return viewTransition; }

  void StartLoader(TransitionPlan plan);
  /// The new page is ready.
  void EndLoader();
  /// Nobody is told anything any more, and it goes; unless it has ended already.
  void Abandon();

 private:
  void Attach(Ref<SceneObject> source, ViewTransitionType type, const std::string& gameName);

  Ref<ViewTransition> viewTransition;
  /// Of a change without a transition.
  Callback<> completionCallback;
  bool hasStarted = false;
};

}  // namespace Velmora
