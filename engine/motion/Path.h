#pragma once
#include <span>
#include <vector>

#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// A curve through space, travelled by its own parameter or at even speed.
class Path {
 public:
  static Path Line(std::vector<Vector3> corners);
  static Path Quadratic(Vector3 start, Vector3 control, Vector3 end);
  static Path Cubic(Vector3 start, Vector3 end, Vector3 control1, Vector3 control2);
  /// A smooth curve through all points (Catmull-Rom).
  static Path Smooth(std::vector<Vector3> points);
  /// From the first point to the last: 2 make a line, 3 and 4 a Bezier curve with the middle ones as
  /// controls, more a smooth curve through all.
  static Path Through(std::vector<Vector3> points);

  /// At the curve's own parameter, 0 to 1; runs faster where the points lie farther apart.
  Vector3 At(float t) const;
  /// At a part of the length, 0 to 1.
  Vector3 AtLength(float fraction) const;
  float Length() const { return lengths.back(); }

 private:
  enum class Kind { Line, Quadratic, Cubic, Smooth };
  Path(Kind kind, std::vector<Vector3> points);

  Kind kind;
  std::vector<Vector3> points;
  /// Length from the start to each of the samples that divide the parameter evenly.
  std::vector<float> lengths;
};

}  // namespace Velmora
