#pragma once
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/value/Color.h"
#include "engine/value/geometry/Ray.h"

namespace Velmora {

/// What a camera sees, and how the world gets onto the screen and back. Screen points are in pixels from the
/// lower left corner, with the distance along the camera's view as z.
struct View {
  /// Axes of length 1.
  Placement place;
  bool orthographic = true;
  /// Orthographic: how much it sees from bottom to top, in units.
  float height = 1536;
  /// Perspective: the angle from bottom to top, in degrees.
  float fieldOfView = 60;
  /// Nearer and farther things are cut off.
  float nearest = 0.3f, farthest = 40000;
  /// The whole screen, in pixels.
  Vector2 screen{2048, 1536};
  /// The part it draws on, in pixels; none is the whole screen.
  std::optional<Rect> clip;
  std::optional<Color> background;
  /// Cameras with a smaller one draw first.
  float depth = 0;
  /// Bit 1 << layer.
  std::uint32_t layers = ~0u;

  Vector3 ToScreen(Vector3 world) const;
  Vector3 ToWorld(Vector3 screenPoint) const;
  Ray RayThrough(Vector2 screenPoint) const;
  /// Width and height of what it sees, in units; for a perspective camera at distance 1.
  Vector2 Extent() const;
  void Matrix(float (&matrix)[16]) const;

 private:
  /// The point in the camera's own space.
  Vector3 Ahead(Vector2 screenPoint, float distance) const;
};

}  // namespace Velmora
