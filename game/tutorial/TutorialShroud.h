#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Dims the screen but for a circle. It fades in, stays until the player taps anywhere, fades out and ends.
class TutorialShroud : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  /// Just before the target, and on the parent's layer. The circle is 100 units across at scale 1.
  static Ref<TutorialShroud> Around(Ref<SceneObject> target, float scale, Ref<SceneObject> parent);

  /// As a tap does.
  void DeactivateShroud() { shroudActive = false; }

  void OnEnable() override { StartTask(coShroud()); }
  void Update() override;

 private:
  FrameTask coShroud();
  FrameTask AlphaShroudTween(float alpha);

  bool shroudActive = true;
  std::optional<Vector2> touchDownPosition;
};

}  // namespace Velmora
