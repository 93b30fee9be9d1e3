#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class Renderer;

/// Pulls a value of its object to a target as a damped spring does, and ends exactly on it.
class SpringTo : public Component {
 public:
  static void Describe(ClassTable& table);

  Vector3 targetValue, toggleOnValue, toggleOffValue;
  /// When it starts.
  bool initOnAwake = false, springOnAwake = false;
  Vector3 initValue;
  float springK = 60, drag = 8;
  /// Seconds; -1: no limit.
  float maxSpringTime = 10;
  /// It rests when its speed has changed by less than this in so many frames together.
  float minVelocityThreshold = 0.0005f;
  int velocityFrames = 10;

  /// Each takes the place of the one under way, whose callback then doesn't come.
  void Spring(Vector3 target, Callback<> done = {}, Vector3 startVelocity = {});
  void ToggleOn(Callback<> done = {}, Vector3 startVelocity = {}) {
    Spring(toggleOnValue, std::move(done), startVelocity);
  }
  /// Goes on at the speed that it has, unless another is given.
  void ToggleOff(Callback<> done = {}, std::optional<Vector3> startVelocity = {}) {
    Spring(toggleOffValue, std::move(done), startVelocity.value_or(velocity));
  }
  bool IsSpringing() const { return springing.IsRunning(); }

  void Start() override;

 protected:
  virtual Vector3 GetCurrentValue() const = 0;
  virtual void SetCurrentValue(Vector3 value) = 0;
  virtual bool ShouldStopSpring() const { return false; }
  virtual void OnSpringStart() {}
  virtual void OnSpringStop() {}

 private:
  FrameTask coSpring(Callback<> done);

  Vector3 velocity;
  TaskHandle springing;
};

/// Springs its object to a place.
class SpringToPosition : public SpringTo {
 public:
  static void Describe(ClassTable& table) { SpringTo::Describe(table); }

 protected:
  Vector3 GetCurrentValue() const override { return Object()->LocalPosition(); }
  void SetCurrentValue(Vector3 value) override { Object()->SetLocalPosition(value); }
};

/// Springs its object to a turn.
class SpringToRotation : public SpringTo {
 public:
  static void Describe(ClassTable& table) { SpringTo::Describe(table); }

 protected:
  Vector3 GetCurrentValue() const override { return Object()->LocalAngles(); }
  void SetCurrentValue(Vector3 value) override { Object()->SetLocalAngles(value); }
};

/// On its way to nothing it doesn't swing beyond.
class SpringToScale : public SpringTo {
 public:
  static void Describe(ClassTable& table) { SpringTo::Describe(table); }

 protected:
  Vector3 GetCurrentValue() const override { return Object()->LocalScale(); }
  void SetCurrentValue(Vector3 value) override { Object()->SetLocalScale(value); }
  bool ShouldStopSpring() const override;
};

/// The values' x is the alpha.
class SpringToAlpha : public SpringTo {
 public:
  static void Describe(ClassTable& table);

  Ref<Renderer> sprite;

 protected:
  Vector3 GetCurrentValue() const override { return {alpha, 0}; }
  void SetCurrentValue(Vector3 value) override;

 private:
  float alpha = 0;
};

}  // namespace Velmora
