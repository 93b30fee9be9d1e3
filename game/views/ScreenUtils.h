#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/value/Color.h"

namespace Velmora {

/// Where things are on the screen, for those who put effects there.
struct ScreenUtils {
  // In pixels.
  static float screenWidth();
  static float screenHeight();
  /// Units of the world for a pixel.
  static float ScreenToWorldFactor();
  static float WorldWidth() { return screenWidth() * ScreenToWorldFactor(); }
  static float WorldHeight() { return screenHeight() * ScreenToWorldFactor(); }
  static Vector3 ScreenCenterPosition();
  static Ref<SceneObject> GetReelsCenter();
  /// Where the main camera has a place that the reels' camera sees.
  static Vector3 SubviewPositionToMainPosition(Vector3 position);
  /// The current page; none while one takes the place of another.
  static Ref<SceneObject> GetSubview();

  /// For the sprites on and below the object.
  static void SetColorRecursively(Ref<SceneObject> object, Color color);
  static void DimObjectRecursively(Ref<SceneObject> object, float value) {
    SetColorRecursively(object, {value, value, value, 1});
  }
  static void DimObjectNonRecursively(Ref<SceneObject> object, float value);

  static Ref<SceneObject> GetSpinButton();
  /// Of a machine's or a wheel's; zero when there is none.
  static Vector3 GetSpinButtonPos();
};

}  // namespace Velmora
