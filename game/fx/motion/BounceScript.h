#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Lifts its object out for a moment, and lets it swell once.
class BounceScript : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Within half a second of the last one it only takes its own size again.
  void Bounce(int newLayer, float scale, Vector3 offset, float shownTime);

  void OnDisable() override;

 private:
  FrameTask coBounce(int newLayer, float scale, Vector3 offset, float shownTime);

  Vector3 originalScale;
  int originalLayer = 0;
  std::optional<double> lastTime;
  /// Bounces that are under way, and how far they have moved it together.
  int running = 0;
  Vector3 lifted;
};

}  // namespace Velmora
