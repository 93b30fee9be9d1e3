/*
 * Moves a camera along chains of curves while it turns to look at targets. The quadratic flight
 * takes its points from marker objects in `Initialize` and evaluates each curve frame by frame;
 * the Catmull-Rom flight reads its spline as each flight begins and leaves the movement to a
 * tween. Both hand the target to a `SmoothLookAt` on the same object, which does the turning in
 * its own update.
 */
#include "game/fx/motion/Flythroughs.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/fx/motion/BezierCurve.h"
#include "game/fx/motion/Followers.h"
#include "game/fx/motion/SplineCurveCatmullRom.h"

namespace Velmora {

namespace {

// Without a `SmoothLookAt` nothing is turned. A null target is passed on too, and makes that
// component hold still.
void TurnToward(Ref<SceneObject> camera, Ref<SceneObject> target) {
  if (const Ref<SmoothLookAt> look = camera->Get<SmoothLookAt>()) look->target = target;
}

}  // namespace

void SplineCurveQuadratic::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SplineCurveQuadratic::nodes, &SplineCurveQuadratic::controlPoints>();
}

std::vector<Path> SplineCurveQuadratic::GetSolverList() const {
  const std::size_t controls = ControlsPerCurve();
  std::vector<Path> curves;
  // A curve needs its full set of control points: with 3 nodes and 2 controls for each curve, 3
  // control points give one curve.
  for (std::size_t i = 0; i + 1 < nodes.size() && (i + 1) * controls <= controlPoints.size(); ++i) {
    std::vector<Vector3> points;
    for (std::size_t k = 0; k < controls + 2; ++k) {
      // With two controls, curve 1 takes node 1, control points 2 and 3, then node 2.
      const Ref<SceneObject> marker = k == 0         ? nodes[i]
                                      : k > controls ? nodes[i + 1]
                                                     : controlPoints[i * controls + k - 1];
      if (!marker) return curves;
      points.push_back(marker->WorldPosition());
    }
    curves.push_back(Path::Through(points));
  }
  return curves;
}

void FlythroughCameraTarget::Describe(ClassTable& table) {
  table.Fields<&FlythroughCameraTarget::TimeWeight, &FlythroughCameraTarget::Target>();
}

void FlythroughPathModel::Describe(ClassTable& table) {
  table.Fields<&FlythroughPathModel::PathObject, &FlythroughPathModel::Duration,
               &FlythroughPathModel::CameraTargets>();
}

void CameraFlythroughCatmullRom::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&CameraFlythroughCatmullRom::PathModels>();
  table.Operation<&CameraFlythroughCatmullRom::coFlyOnce>("InitiateFlythrough");
}

void CameraFlythroughCatmullRom::Initialize(Ref<SplineCurveCatmullRom> path) {
  PathModels.push_back({path->Object()});
}

FrameTask CameraFlythroughCatmullRom::coFly(Callback<> complete) {
  // Loops over a copy, since the list may change while the flight waits for frames.
  for (const FlythroughPathModel& model : std::vector(PathModels)) {
    const auto spline = model.PathObject ? model.PathObject->Get<SplineCurveCatmullRom>() : nullptr;
    if (!spline || spline->GetSplinePointList().size() < 2) continue;
    const Tween flight = MoveWorldAlong(Object(), spline->GetSplinePointList(), model.Duration);
    int allWeights = 0, weights = 0;
    for (const FlythroughCameraTarget& target : model.CameraTargets) allWeights += target.TimeWeight;
    for (const FlythroughCameraTarget& target : model.CameraTargets) {
      TurnToward(Object(), target.Target);
      weights += target.TimeWeight;
      // Weights 1 and 3 over 4 seconds keep the first target until second 1 and the other until
      // the end. Multiplying both sides avoids dividing by a sum of zero.
      while (flight.IsRunning() && flight.Elapsed() * float(allWeights) <= model.Duration * float(weights))
        co_await NextFrame();
    }
    co_await flight;
  }
  complete();
}

void FlythroughModelQuadratic::Describe(ClassTable& table) {
  using This = FlythroughModelQuadratic;
  table.Fields<&This::StartPoint, &This::EndPoint, &This::ControlPoint, &This::LookAtTarget,
               &This::FlySpeed>();
}

void CameraFlythroughQuadratic::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&CameraFlythroughQuadratic::FlythroughPoints>();
  table.Operations<&CameraFlythroughQuadratic::Initialize, &CameraFlythroughQuadratic::InitiateFlythrough>();
}

void CameraFlythroughQuadratic::Initialize(Ref<SplineCurveQuadratic> path) {
  FlythroughPoints.clear();
  // Counting the solved curves leaves out those from the first missing marker on, so the
  // references below can be followed.
  for (std::size_t i = 0, count = path->GetSolverList().size(); i < count; ++i) {
    const Ref<SceneObject> end = path->nodes[i + 1];
    FlythroughPoints.push_back({path->nodes[i]->WorldPosition(), end->WorldPosition(),
                                path->controlPoints[i]->WorldPosition(), end});
  }
}

FrameTask CameraFlythroughQuadratic::coFly() {
  for (const FlythroughModelQuadratic& curve : std::vector(FlythroughPoints)) {
    TurnToward(Object(), curve.LookAtTarget);
    // At 0.014 and 60 frames a second, `t` reaches 1 in 72 steps, about 1.2 seconds; longer frames
    // take larger steps.
    for (float t = 0; t < 1; t += curve.FlySpeed * FRAMES_PER_SECOND * Object()->StepSeconds()) {
      Object()->SetWorldPosition(
          BezierCurve::Bezier2(curve.StartPoint, curve.ControlPoint, curve.EndPoint, t));
      co_await NextFrame();
    }
    // The loop ends before it shows a `t` of 1 or more, so the end is set exactly here.
    Object()->SetWorldPosition(curve.EndPoint);
  }
}

}  // namespace Velmora
