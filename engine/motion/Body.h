#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Lets its object fly on by its speed. It meets nothing on its way.
class Body : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Units a second, in the world.
  Vector3 velocity;
  /// Degrees a second about the world's axes.
  Vector3 angularVelocity;
  /// The part of its speed that it loses in a second, while it is small.
  float drag = 0, angularDrag = 0.05f;
  bool useGravity = true;
  /// Only others move it.
  bool isKinematic = false;

  void Update() override;
};

}  // namespace Velmora
