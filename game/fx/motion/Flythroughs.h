#pragma once
#include "engine/motion/Path.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class SplineCurveCatmullRom;

/// A chain of curves that a template lays out: from node to node, each pulled by one control point.
class SplineCurveQuadratic : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<Ref<SceneObject>> nodes, controlPoints;

  /// In the world. It ends where a marker is missing.
  std::vector<Path> GetSolverList() const;

 protected:
  virtual std::size_t ControlsPerCurve() const { return 1; }
};

/// The same with two control points for each curve.
class SplineCurveCubic : public SplineCurveQuadratic {
 public:
  static void Describe(ClassTable& table) { SplineCurveQuadratic::Describe(table); }

 protected:
  std::size_t ControlsPerCurve() const override { return 2; }
};

/// What the camera looks at during a part of a flight.
struct FlythroughCameraTarget {
  static void Describe(ClassTable& table);
  /// Its share of the flight's time, beside the others'.
  int TimeWeight = 1;
  Ref<SceneObject> Target;
};

/// One flight along a path of markers.
struct FlythroughPathModel {
  static void Describe(ClassTable& table);
  /// Has a `SplineCurveCatmullRom`.
  Ref<SceneObject> PathObject;
  float Duration = 3;
  std::vector<FlythroughCameraTarget> CameraTargets{{}};
};

/// Flies its object along paths, while the `SmoothLookAt` beside it turns to one target after the other.
class CameraFlythroughCatmullRom : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<FlythroughPathModel> PathModels;

  void Initialize(Ref<SplineCurveCatmullRom> path);
  void InitiateFlythrough(Callback<> flythroughComplete = {}) {
    StartTask(coFly(std::move(flythroughComplete)));
  }

 private:
  FrameTask coFlyOnce() { return coFly({}); }
  FrameTask coFly(Callback<> complete);
};

/// One flight along a quadratic curve.
struct FlythroughModelQuadratic {
  static void Describe(ClassTable& table);
  Vector3 StartPoint, EndPoint, ControlPoint;
  Ref<SceneObject> LookAtTarget;
  /// The part of the curve that is flown in a sixtieth of a second.
  float FlySpeed = 0.014f;
};

/// The same from node to node, looking at the next.
class CameraFlythroughQuadratic : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<FlythroughModelQuadratic> FlythroughPoints;

  void Initialize(Ref<SplineCurveQuadratic> path);
  void InitiateFlythrough() { StartTask(coFly()); }

 private:
  FrameTask coFly();
};

}  // namespace Velmora
