/*
 * Supplies small value types for geometry and the arithmetic on them, mostly usable at compile
 * time. Operators work part by part and return new values, and the compound ones are built on the
 * plain ones. Cross(Right, Up) is Forward, and code that builds rotations from cross products
 * depends on that order. Comparison is exact, without a tolerance.
 */
#pragma once
#include <cmath>

namespace Velmora {

/// A point, a way or a size in the plane.
struct Vector2 {
  float x = 0, y = 0;

  static constexpr Vector2 Zero() { return {}; }
  static constexpr Vector2 One() { return {1, 1}; }
  constexpr Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
  constexpr Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
  constexpr Vector2 operator-() const { return {-x, -y}; }
  constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
  constexpr Vector2 operator*(Vector2 b) const { return {x * b.x, y * b.y}; }
  // The divisor isn't checked, so it is up to the caller to keep it from being 0.
  constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
  constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
  constexpr bool operator==(const Vector2&) const = default;
  float Length() const { return std::sqrt(x * x + y * y); }
};

/// x right, y up, z away from the viewer.
struct Vector3 {
  float x = 0, y = 0, z = 0;

  // Has to be asked for, as a class with constructors of its own gets no empty one by itself.
  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  // Not explicit, so a Vector2 can be passed where a Vector3 is wanted and then lies at z = 0.
  constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

  static constexpr Vector3 Zero() { return {}; }
  static constexpr Vector3 One() { return {1, 1, 1}; }
  static constexpr Vector3 Right() { return {1, 0, 0}; }
  static constexpr Vector3 Up() { return {0, 1, 0}; }
  static constexpr Vector3 Forward() { return {0, 0, 1}; }
  static constexpr Vector3 Back() { return {0, 0, -1}; }
  constexpr Vector3 operator+(Vector3 b) const { return {x + b.x, y + b.y, z + b.z}; }
  constexpr Vector3 operator-(Vector3 b) const { return {x - b.x, y - b.y, z - b.z}; }
  constexpr Vector3 operator-() const { return {-x, -y, -z}; }
  constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
  // Part by part, as for a scale along each axis; Dot and Cross are the other two products.
  constexpr Vector3 operator*(Vector3 b) const { return {x * b.x, y * b.y, z * b.z}; }
  constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
  constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
  constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
  constexpr Vector3& operator*=(float s) { return *this = *this * s; }
  constexpr bool operator==(const Vector3&) const = default;
  constexpr Vector2 XY() const { return {x, y}; }
  float Length() const { return std::sqrt(x * x + y * y + z * z); }
  /// Length 1; zero stays zero.
  Vector3 Normalized() const {
    const float length = Length();
    // A vector this short has no dependable direction. The result is exactly zero, so callers can
    // compare it with Vector3(), as Rotation::Look does.
    return length > 1e-5f ? *this / length : Vector3();
  }
};

constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// Stands square on both. It is zero when they are parallel, and swapping `a` and `b` turns its
// sign, so the order of the arguments matters.
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
// `t` isn't clamped: Lerp(2, 4, 1.5) gives 5.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }

/// Width and height from a lower left corner.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
  // The left and lower edges belong to the rectangle, the right and upper ones don't. From x = 0
  // with width 10, 0 is inside and 10 belongs to the neighbour that starts there. A rectangle
  // without width or height contains nothing.
  constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
  constexpr bool operator==(const Rect&) const = default;
};

/// A box along the axes, by its middle and its whole size.
struct Bounds {
  Vector3 center, size;

  // `low` must not exceed `high` in x, y or z, or the size turns negative. From (0, 0, 0) to (2,
  // 4, 6) the center is (1, 2, 3).
  static Bounds Between(Vector3 low, Vector3 high) { return {(low + high) / 2, high - low}; }
  constexpr Vector3 Min() const { return center - size / 2; }
  constexpr Vector3 Max() const { return center + size / 2; }
  constexpr bool operator==(const Bounds&) const = default;
};

}  // namespace Velmora
