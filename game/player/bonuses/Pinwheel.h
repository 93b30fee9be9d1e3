#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Callback.h"
#include "engine/value/Color.h"

namespace Velmora {

/// A burst of light that grows from nothing to its size and turns; a spring draws its speed to a target.
class Pinwheel : public Component {
 public:
  static void Describe(ClassTable& table);

  /// In degrees a second.
  float speed = 5, targetSpeed = 5, minSpeed = 5, maxSpeed = 80;
  /// How fast the speed changes, and what holds that back.
  float velocity = 0, drag = 100, springK = 1;

  /// Calls back once, when the speed is as near to the target as it can get.
  void Spin(float target, float startVelocity, float newDrag, Callback<> speedReached = {});
  void Stop() { targetSpeed = speed = velocity = 0; }

  void Awake() override;
  void Start() override;
  void Update() override;

 protected:
  virtual void Build();

 private:
  float Entry() const { return entry; }
  void SetEntry(float part);

  Vector3 entryTargetScale;
  /// From 0 to 1.
  float entry = 0;
  Callback<> speedReachedCallback;
};

/// The same, put together of single rays.
class LegacyPinwheel : public Pinwheel {
 public:
  static void Describe(ClassTable& table);

  /// Of each ray, from its tip to the middle.
  Color starburstStartColor{133 / 255.f, 184 / 255.f, 194 / 255.f, 1},
      starburstEndColor = starburstStartColor;
  Vector2 starBurstSize{1.5f, 1.2f};
  int numStarbursts = 8;

 protected:
  void Build() override;
};

}  // namespace Velmora
