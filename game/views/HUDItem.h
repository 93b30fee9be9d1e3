#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"

namespace Velmora {

/// A small thing at the screen's edge that slides in and out.
class HUDItem : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Where it comes from, stands, and goes to, in its parent's space.
  Vector3 showingPosition, visiblePosition, hidingPosition;

  virtual void Show();
  /// The task ends when it is out of sight; at once when it was.
  virtual TaskHandle Hide();
  /// Whether it was last asked to show.
  bool isShown() const { return shown; }

 private:
  FrameTask coHide();

  bool shown = false;
};

}  // namespace Velmora
