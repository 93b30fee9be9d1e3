#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Lets the player look around in the large picture of its object: one finger moves it, two fingers or the
/// wheel zoom it. The children "BlockerTop", "BlockerBottom", "BlockerLeft" and "BlockerRight" mark its
/// edges, which never come further in than where they begin. No template uses it yet.
class PinchZoom : public Component {
 public:
  static void Describe(ClassTable& table);

  float zoomFloor = 1, zoomCeiling = 3;
  /// How fast it zooms.
  float zoomMod = 1;

  /// Back to the beginning, within a second.
  void ResetAll();
  void PauseControls(bool pause) { paused = pause; }

  void Start() override;
  void Update() override;

 private:
  void HandleWheel();
  void HandlePinch();
  void HandlePan();
  /// What is at this point of the world stays there.
  void ZoomBy(float change, Vector2 point);
  void Pan(Vector2 way);
  Vector2 ToWorld(Vector2 screenPoint) const;

  Ref<SceneObject> Top, Bottom, Left, Right;
  float topBorder = 0, bottomBorder = 0, leftBorder = 0, rightBorder = 0;
  Vector3 StartingPos, originalScale = Vector3::One();
  float zoom = 1;
  /// In pixels; none while fewer than two fingers touch.
  std::optional<float> lastPinchDistance;
  /// Of the first finger.
  std::optional<Vector2> lastTouchPos;
  int panningFinger = 0;
  bool paused = false;
};

}  // namespace Velmora
