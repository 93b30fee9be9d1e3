/*
 * Converts between places in the world and pixels on the screen, for orthographic and perspective
 * cameras. Extent gives the visible width and height, and the other conversions build on it.
 * ToWorld undoes ToScreen, except for points next to a perspective camera.
 */
#include "engine/draw/View.h"

#include <numbers>

namespace Velmora {

Vector2 View::Extent() const {
  // Half the angle in radians is fieldOfView * pi / 360: 60 degrees give 2 * tan(30°), about
  // 1.155.
  const float up = orthographic ? height : 2 * std::tan(fieldOfView * std::numbers::pi_v<float> / 360);
  return {up * (screen.y > 0 ? screen.x / screen.y : 1), up};
}

Vector3 View::ToScreen(Vector3 world) const {
  const Vector3 seen = world - place.origin;
  const float distance = Dot(seen, place.forward);
  // A point beside a perspective camera has no place on the screen; keep it far outside.
  const float shrink = orthographic ? 1 : std::copysign(std::max(std::abs(distance), 1e-4f), distance);
  const Vector2 extent = Extent();
  return {(0.5f + Dot(seen, place.right) / shrink / extent.x) * screen.x,
          (0.5f + Dot(seen, place.up) / shrink / extent.y) * screen.y, distance};
}

Vector3 View::Ahead(Vector2 point, float distance) const {
  const Vector2 extent = Extent() * (orthographic ? 1 : distance);
  return {(point.x / screen.x - 0.5f) * extent.x, (point.y / screen.y - 0.5f) * extent.y, distance};
}

Vector3 View::ToWorld(Vector3 point) const { return place.Point(Ahead(point.XY(), point.z)); }

Ray View::RayThrough(Vector2 point) const {
  if (orthographic) return {ToWorld({point, nearest}), place.forward};
  return {place.origin, place.Direction(Ahead(point, 1)).Normalized()};
}

void View::Matrix(float (&matrix)[16]) const {
  const Vector2 extent = Extent();
  const Vector3 x = place.right * (2 / extent.x), y = place.up * (2 / extent.y), z = place.forward;
  const float range = farthest - nearest;
  // Depth runs from -1 at the nearest to 1 at the farthest; only the cutting off uses it.
  const float deep = orthographic ? 2 / range : (farthest + nearest) / range;
  // In perspective the third row yields -nearest at the nearest distance, and the division by that
  // distance makes it -1.
  const float shift = orthographic ? -(farthest + nearest) / range : -2 * farthest * nearest / range;
  const Vector3 o = place.origin;
  const float rows[4][4] = {
      {x.x, x.y, x.z, -Dot(x, o)},
      {y.x, y.y, y.z, -Dot(y, o)},
      {z.x * deep, z.y * deep, z.z * deep, -Dot(z, o) * deep + shift},
      {z.x, z.y, z.z, -Dot(z, o)},
  };
  // OpenGL reads matrices column by column.
  for (int column = 0; column < 4; ++column) {
    for (int row = 0; row < 4; ++row) matrix[column * 4 + row] = rows[row][column];
  }
  // The last row holds the distance that the driver divides by; an orthographic view needs a
  // constant 1 there instead.
  if (orthographic) matrix[3] = matrix[7] = matrix[11] = 0, matrix[15] = 1;
}

}  // namespace Velmora
