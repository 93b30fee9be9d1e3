/*
 * Builds, combines and blends turns in space, held as quaternions. Axes, angles and directions are
 * made into a quaternion, `*` chains turns or applies one to a vector, and Angles() leads back to
 * degrees. Applying a turn and reading its angles count on length 1, which is why Between and
 * Nlerp normalize their results. A quaternion and its negative are the same turn, which the blends
 * use to go the shorter way.
 */
#include "engine/value/geometry/Rotation.h"

#include <algorithm>

namespace Velmora {
namespace {

float Dot(Rotation a, Rotation b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

float Within360(float degrees) {
  const float angle = std::fmod(degrees, 360.0f);
  // Rounding would turn a hair below 0 into 359.99; such a thing is 0.
  if (angle < 0) return angle > -1e-4f ? 0 : angle + 360;
  return angle;
}

/// The turn that puts the axes at these three directions, which stand square on each other.
Rotation FromAxes(Vector3 right, Vector3 up, Vector3 forward) {
  // The trace equals 4w² - 1. Above 0, w is large enough to divide by; otherwise the largest of x,
  // y and z is worked out first. So s stays at about 2 or more, and half turns, where w is 0,
  // cause no division by 0.
  const float trace = right.x + up.y + forward.z;
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
  }
  if (right.x > up.y && right.x > forward.z) {
    const float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
    return {s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
  }
  if (up.y > forward.z) {
    const float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
    return {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
  }
  const float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
  return {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
}

}  // namespace

Rotation Rotation::About(Vector3 axis, float degrees) {
  const Vector3 n = axis.Normalized();
  // A quaternion holds half the angle: 90 degrees about up gives (0, 0.707, 0, 0.707). The axis
  // may have other lengths than 1, but not zero.
  const float half = degrees * RADIANS / 2, s = std::sin(half);
  return {n.x * s, n.y * s, n.z * s, std::cos(half)};
}

Rotation Rotation::FromAngles(Vector3 degrees) {
  return About(Vector3::Up(), degrees.y) * About(Vector3::Right(), degrees.x) *
         About(Vector3::Forward(), degrees.z);
}

Rotation Rotation::Look(Vector3 forward, Vector3 up) {
  const Vector3 ahead = forward.Normalized();
  if (ahead == Vector3()) return {};
  // This is zero when `up` lies along `ahead`. Then the forward axis takes the place of `up`, and
  // if `ahead` lies along that too, the right axis is used as it is.
  Vector3 right = Cross(up, ahead).Normalized();
  if (right == Vector3()) right = Cross(Vector3::Forward(), ahead).Normalized();
  if (right == Vector3()) right = Vector3::Right();
  return FromAxes(right, Cross(ahead, right), ahead);
}

Rotation Rotation::Between(Vector3 from, Vector3 to) {
  const Vector3 a = from.Normalized(), b = to.Normalized();
  const float d = Velmora::Dot(a, b);
  // For opposite directions the cross product and 1 + d both vanish and leave no axis. One square
  // to `a` is taken instead, from the up axis if `a` lies along x.
  if (d < -0.99999f) {
    Vector3 axis = Cross(Vector3::Right(), a);
    if (axis.Length() < 1e-4f) axis = Cross(Vector3::Up(), a);
    return About(axis, 180);
  }
  const Vector3 c = Cross(a, b);
  // Halves the angle without trigonometry: from x to y, c is (0, 0, 1) and d is 0, so (0, 0, 1, 1)
  // is scaled to 90 degrees about z.
  return Rotation{c.x, c.y, c.z, 1 + d}.Normalized();
}

Rotation Rotation::Normalized() const {
  const float length = std::sqrt(x * x + y * y + z * z + w * w);
  if (length < 1e-9f) return {};
  return {x / length, y / length, z / length, w / length};
}

Vector3 Rotation::Angles() const {
  // Rounding can carry the sine just past 1, where asin would give NaN.
  const float sinX = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
  Vector3 angles;
  if (std::abs(sinX) > 0.999999f) {  // straight up or down: y and z turn about one axis, y takes it all
    angles = {std::copysign(90.0f, sinX), 2 * std::atan2(y, w) / RADIANS, 0};
  } else {
    angles = {std::asin(sinX) / RADIANS, std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) / RADIANS,
              std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) / RADIANS};
  }
  return {Within360(angles.x), Within360(angles.y), Within360(angles.z)};
}

Rotation Rotation::operator*(Rotation b) const {
  return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y - x * b.z + y * b.w + z * b.x,
          w * b.z + x * b.y - y * b.x + z * b.w, w * b.w - x * b.x - y * b.y - z * b.z};
}

Vector3 Rotation::operator*(Vector3 v) const {
  const Vector3 u(x, y, z), t = Cross(u, v) * 2;
  return v + t * w + Cross(u, t);
}

// Takes off the nearest multiple of 360, so 270 becomes -90.
float ShortAngle(float degrees) { return std::remainder(degrees, 360.0f); }
Vector3 ShortAngles(Vector3 degrees) {
  return {ShortAngle(degrees.x), ShortAngle(degrees.y), ShortAngle(degrees.z)};
}

Rotation Slerp(Rotation a, Rotation b, float t) {
  float d = Dot(a, b);
  if (d < 0) b = {-b.x, -b.y, -b.z, -b.w}, d = -d;
  // Between close turns the sine below is almost 0, and dividing by it would magnify rounding
  // errors. Over so small an arc the straight blend is nearly the same.
  if (d > 0.9995f) return Nlerp(a, b, t);
  const float angle = std::acos(d), s = std::sin(angle);
  const float fromA = std::sin((1 - t) * angle) / s, fromB = std::sin(t * angle) / s;
  return {a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB,
          a.w * fromA + b.w * fromB};
}

Rotation Nlerp(Rotation a, Rotation b, float t) {
  t = std::clamp(t, 0.0f, 1.0f);
  if (Dot(a, b) < 0) b = {-b.x, -b.y, -b.z, -b.w};
  // The straight line between two quaternions of length 1 runs inside the unit sphere, so the
  // length has to be restored.
  return Rotation{Lerp(a.x, b.x, t), Lerp(a.y, b.y, t), Lerp(a.z, b.z, t), Lerp(a.w, b.w, t)}.Normalized();
}

}  // namespace Velmora
