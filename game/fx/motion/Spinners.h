#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

// All speeds are in degrees a second, about the object's own axes.

/// Turns its object with the clock's hands.
class Rotate : public Component {
 public:
  static void Describe(ClassTable& table);

  bool AlwaysRotateEvenWhenPaused = false;
  float rotationSpeedPerSecond = 15;

  void ForceUpdate(float deltaTime) { Object()->TurnOnOwnAxes({0, 0, -rotationSpeedPerSecond * deltaTime}); }

  void Update() override;
};

/// Turns its object while the game runs.
class AutoRotate : public Component {
 public:
  static void Describe(ClassTable& table);

  float RotateSpeedX = 0, RotateSpeedY = 0, RotateSpeedZ = 0;
  bool Enabled = true;

  void Update() override;
};

namespace Fx {

/// Turns its object whatever the game does.
class Rotation : public Component {
 public:
  static void Describe(ClassTable& table);

  float rotationSpeedX = 0, rotationSpeedY = 0, rotationSpeedZ = 0;

  void Update() override;
};

}  // namespace Fx

}  // namespace Velmora
