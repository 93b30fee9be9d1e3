#pragma once
#include "engine/motion/Ease.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// On a doober whose chips whirl up and then go to their meter. It works out the whirl's measures for its
/// template, and raises `DooberFlyComplete` when it ends.
class DooberFlyAnimationScript : public Component {
 public:
  static void Describe(ClassTable& table);

  /// In parts of the screen.
  float TournadoWidth = 0.2f, TournadoHeight = 0.6f;
  float ShrinkFactor = 0.7f;
  // In seconds.
  float EmitTime = 1, TournadoTime = 1.1f, TotalLifeTimeForSingleParticle = 1.39f;

  /// Works out those below, for the place where it stands.
  void InitParams();
  Vector3 startPos, Destination;
  Vector2 tournadoInWorld;
  float xOffsetOnTournadoEnd = 0, flyToDestinationTime = 0.19f;

  /// `EmitTime` becomes long enough for so many, going by those that fly now.
  void SetNumberOfParticles(float number);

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
