#pragma once
#include <array>

#include "engine/motion/Ease.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Points of Bezier curves at `t`, from 0 at the first point to 1 at the last; those between only pull.
struct BezierCurve {
  template <class Point, std::size_t count>
  static Point At(std::array<Point, count> points, float t) {
    for (std::size_t left = count - 1; left > 0; --left) {
      for (std::size_t i = 0; i < left; ++i) points[i] = points[i] * (1 - t) + points[i + 1] * t;
    }
    return points[0];
  }

  static Vector3 Bezier2(Vector3 start, Vector3 control, Vector3 end, float t) {
    return At(std::array{start, control, end}, t);
  }
  static Vector3 Bezier3(Vector3 s, Vector3 st, Vector3 et, Vector3 e, float t) {
    return At(std::array{s, st, et, e}, t);
  }
  // Named by the number of their points.
  static Vector3 Bezier5(const std::array<Vector3, 5>& points, float t) { return At(points, t); }
  static Vector3 Bezier6(const std::array<Vector3, 6>& points, float t) { return At(points, t); }
  static Vector3 Bezier8(const std::array<Vector3, 8>& points, float t) { return At(points, t); }

  /// From where it stands, at even speed but for the easing; the points are of the world.
  static FrameTask BezierAnimation(Ref<SceneObject> target, float duration, Vector3 endPos, Vector3 control1,
                                   Vector3 control2, Ease easing = Ease::Linear);
};

}  // namespace Velmora
