#pragma once
#include "game/strip/map/StripTilePool.h"
#include "game/ui/scrolling/Slider.h"

namespace Velmora {

class ViewController;

/// Drags and zooms the strip's map. The street runs from the lower left to the upper right, and the view
/// stays in a band along it.
class StripMovementController : public Slider {
 public:
  static void Describe(ClassTable& table);

  /// Together they tell what is in view.
  Ref<ViewController> parentViewController;
  Ref<SceneObject> mapTransform;
  /// More room on the band's upper side.
  float upperMapConstraintFudgeNumber = 800;
  float zoomMod = 200;
  /// Sizes of the strip's camera, from the nearest to the farthest.
  float minCamOrtho = 640, maxCamOrtho = 1000;

  /// From the middle of the band to its side.
  void RegisterMapWidthConstraint(float width, float pad) { mapConstrainWidth = width + pad; }
  float GetAnchorScale() const { return GetUIAnchor()->LocalScale().x; }
  /// 1 when the camera is nearest.
  float GetModScale() const;
  /// In the map's space. Its margins are wider left and below, for tiles reach up and to the right.
  MapWindow VisibleWindow() const;
  /// The place of the content at which the object, or a point so far from it, is in the screen's middle.
  Vector3 PositionThatCenters(Ref<SceneObject> object, Vector2 offset = {}) const;

  Tween zoomCamInToDot() const { return ZoomTo(minCamOrtho); }
  Tween zoomOutToMax() const { return ZoomTo(maxCamOrtho); }

  void Update() override;

 protected:
  Vector3 ConstrainDestination(Vector3 destination) const override;

 private:
  static Tween ZoomTo(float size);
  void HandleZoom();
  /// By how much the fingers or the wheel want the camera's size to change in this frame.
  float ZoomStep();
  void FitColliderToScreen();

  float mapConstrainWidth = 0;
  float lastPinchDistance = 0;
};

}  // namespace Velmora
