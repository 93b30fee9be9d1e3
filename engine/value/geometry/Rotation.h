#pragma once
#include <numbers>

#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// Of one degree.
constexpr float RADIANS = std::numbers::pi_v<float> / 180;

/// A turn in space. Made from angles in degrees about x, y and z: z is applied first, then x, then y.
struct Rotation {
  float x = 0, y = 0, z = 0, w = 1;

  static Rotation FromAngles(Vector3 degrees);
  static Rotation About(Vector3 axis, float degrees);
  /// Turns forward (0,0,1) to `forward`, with (0,1,0) as near to `up` as can be.
  static Rotation Look(Vector3 forward, Vector3 up = Vector3::Up());
  static Rotation Between(Vector3 from, Vector3 to);

  /// The angles in degrees, each from 0 up to 360.
  Vector3 Angles() const;
  Rotation Inverse() const { return {-x, -y, -z, w}; }
  Rotation Normalized() const;
  /// The turn `b` first, then this one.
  Rotation operator*(Rotation b) const;
  Vector3 operator*(Vector3 v) const;
  bool operator==(const Rotation&) const = default;
};

/// The same angle as a number from -180 to 180: the short way round.
float ShortAngle(float degrees);
Vector3 ShortAngles(Vector3 degrees);

/// The turn a part `t` of the way from `a` to `b`, at even speed.
Rotation Slerp(Rotation a, Rotation b, float t);
/// The same at nearly even speed, cheaper; `t` is held between 0 and 1.
Rotation Nlerp(Rotation a, Rotation b, float t);

}  // namespace Velmora
