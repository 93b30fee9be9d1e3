#pragma once
#include "engine/draw/Renderer.h"
#include "engine/draw/View.h"
#include "engine/scene/Layers.h"
#include "engine/value/geometry/Anchor.h"

namespace Velmora {

/// Draws the layers of its mask on the screen, over the cameras with a smaller depth. All of it are plain
/// fields; points are converted with the values of this moment.
class Camera : public PicturePart {
 public:
  Camera();
  static void Describe(ClassTable& table);

  bool orthographic = true;
  /// Orthographic: half of what it sees from bottom to top, in units. On a screen narrower than 4:3 it sees
  /// as much from side to side as there, and more from bottom to top.
  float size = 768;
  /// Perspective: the angle from bottom to top, in degrees.
  float fieldOfView = 60;
  float nearest = 0.3f, farthest = 40000;
  float depth = 0;
  /// The layers that it draws.
  LayerMask cullingMask = ~0u;
  /// Without it, it draws over what is there.
  bool clears = false;
  Color background = Color::Black();
  /// Draws only within `clip`: in its own units, from the lower left corner of what it sees.
  bool clips = false;
  Rect clip;

  View Look() const;
  bool Sees(int layer) const { return cullingMask >> layer & 1; }
  /// Width and height of what it sees, in units, with its place in the middle; perspective: at distance 1.
  Rect ScreenExtents() const;
  // Points on the screen are in pixels from the lower left corner, those of the view go from 0 to 1; z is the
  // distance from the camera.
  Vector3 WorldToScreen(Vector3 world) const { return Look().ToScreen(world); }
  Vector3 ScreenToWorld(Vector3 point) const { return Look().ToWorld(point); }
  Vector3 WorldToViewport(Vector3 world) const;
  Vector3 ViewportToWorld(Vector3 point) const;
  Ray ScreenRay(Vector2 point) const { return Look().RayThrough(point); }
};

/// Of the active cameras that draw this layer, the one that draws last; none when nobody does.
Ref<Camera> CameraOfLayer(int layer);

/// Keeps its object at a point of the screen, at its own depth.
class CameraAnchor : public Component {
 public:
  static void Describe(ClassTable& table);

  /// None takes the camera that draws the object's layer.
  Ref<Camera> camera;
  Anchor anchor = Anchor::MiddleCenter;
  /// In pixels of the screen.
  Vector2 offset;
  /// Measures from the part of the screen that no hole or round corner hides.
  bool insideSafeArea = false;
  /// Measures from the 4:3 part in the middle, for which every layout has room.
  bool nativeBounds = false;

  /// At once; otherwise it happens before the frame is drawn, and when it is switched on.
  void Place();
  void OnEnable() override;
  void LateUpdate() override;
};

}  // namespace Velmora
