#pragma once
#include "engine/motion/Ease.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Raises `DooberFlyComplete` when its doober ends.
class DooberFlyAnimationScript : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void OnDestroy() override;
};

/// Marks a template as one of flying loyalty points.
class LoyaltyChipsFly : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
};

/// Flies its object along a path that is laid out around the target.
class GenericDooberContainer : public Component {
 public:
  static void Describe(ClassTable& table);

  /// A template with a `SplineCurveCatmullRom`, whose first control point the doober's own place replaces.
  Ref<SceneObject> DooberCatMullRomPath;
  Ref<SceneObject> EndPathTarget;
  Ease PathEasing = Ease::Linear;
  float FlightTime = 1, DelayStart = 0;

  void StartDoober(Callback<> finished = {}, Callback<> started = {}) {
    StartTask(coDooberReward(std::move(finished), std::move(started)));
  }
  virtual FrameTask coDooberReward(Callback<> finished, Callback<> started);

 private:
  std::vector<Vector3> PathPoints() const;
};

}  // namespace Velmora
