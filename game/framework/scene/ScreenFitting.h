#pragma once
#include <optional>
#include <string_view>

#include "engine/scene/SceneObject.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

// What keeps pieces of the interface in place on screens of all shapes.

class CameraAnchor;
class ParticleSystem;

NAMED_ENUM(AnchorLocation, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight,
           LowerLeft, LowerCenter, LowerRight);

/// Nine anchors of the screen, which keep clear of the rounded ends of long phones. No template uses it yet.
class Sprite2DCameraNinePointAnchor : public Component {
 public:
  static void Describe(ClassTable& table);

  /// For all of them together: `The<Sprite2DCameraNinePointAnchor::Screen>()`.
  struct Screen {
    float portraitCamerasOffsetY = 0;
    bool isPortrait = false, isPortraitCamera = false;
    /// The page stands in a frame, and only the long ends of a wide screen matter.
    bool isScreenBoxed = false;
  };

  Ref<CameraAnchor> upperLeft, upperCenter, upperRight, middleLeft, middleCenter, middleRight, lowerLeft,
      lowerCenter, lowerRight;

  void UpdateAnchorOffset();
  void UpdateAnchorNativeBound();

  /// The anchor's object, with its offset as this screen needs it. Throws for what is no location.
  Ref<SceneObject> GetAnchorPosition(AnchorLocation location);
  void AnchorSceneObject(Ref<SceneObject> object, AnchorLocation location, Vector3 offset = {});
  /// A copy at the anchor.
  Ref<SceneObject> AnchorTemplate(Ref<SceneObject> source, AnchorLocation location, Vector3 offset = {});
  /// The same with a built-in template.
  Ref<SceneObject> AnchorTemplate(std::string_view path, AnchorLocation location, Vector3 offset = {});
};

/// Shrinks what was laid out for a screen of 16:9 where the screen is narrower. No template uses it yet.
class AutoScale : public Component {
 public:
  static void Describe(ClassTable& table);
  Vector3 offsetToPivot, postOffset;
  bool needScalePosition = true;
  void UpdateScale();
  void Start() override;
};

/// Begins with this size in the world, whatever its parents' scales are. No template uses it yet.
class RetainScale : public Component {
 public:
  static void Describe(ClassTable& table);
  Vector3 scale = Vector3::One();
  void Start() override;
};

/// Makes particles as wide as what its object shows. No template uses it yet.
class ParticleSizeMirrorRectT : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<ParticleSystem> particles;
  void OnEnable() override;
  void Update() override;

 private:
  void CopySize();
  float copiedWidth = -1;
};

/// Puts each object that it is given to its own place, once. No template uses it yet.
class PositionSetter : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<SceneObject> sceneObjectToSet;
  void Update() override;
};

}  // namespace Velmora
