#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"

namespace Velmora {

class SubViewController;

/// Decides which page the main view shows. Others ask for one through the hub.
class MainController : public Component {
 public:
  static void Describe(ClassTable& table);

  /// The current page; none while one takes the place of another.
  Ref<SubViewController> subView;

  void TransitionToHome();
  bool IsTransitioning() const { return transition.IsRunning(); }

  void Awake() override;

 private:
  FrameTask coTransitionToHome();

  TaskHandle transition;
};

}  // namespace Velmora
