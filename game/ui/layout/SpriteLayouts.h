#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class Renderer;
class Sprite;

/// Keeps the sorting orders on and below its object counted up from its depth, children over their parents.
/// No template uses it yet.
class Sprite2DChildFirstSortOrder : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  static void SetTransformChildrenSort(int order, Ref<SceneObject> object);

  void Update() override;
};

/// Keeps each sorting order on and below its object at that object's own depth; not those that come later.
/// No template uses it yet.
class Sprite2DPerspectiveSortOrderAlt : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void Sort();

  void Start() override;
  void Update() override { Sort(); }

 private:
  std::vector<Ref<Renderer>> sorted;
};

/// Only a mark on its object. No template uses it yet.
class Sprite2DPerspectiveSortOrder : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
};

/// Only a mark, of which there is one.
class Sprite2DPerspectiveSortManager : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Made below `parent` when there is none yet.
  static Ref<Sprite2DPerspectiveSortManager> GetInstance(Ref<SceneObject> parent = {});
};

/// Lays copies of a sprite edge to edge, to the right and upward. No template uses it yet.
class Sprite2DRepeatingSprite : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<Sprite> sprite;
  /// -1: as many as the screen takes. Each row has one copy more than `columns`.
  int rows = 1, columns = 1;

  void Start() override;
};

/// Measures a sprite for layouts. No template uses it yet.
class Sprite2DSpriteInfo : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// The size of its object's sprite with all scales, but unturned; zero without one.
  Vector3 getBounds() const;
};

/// For a sprite whose template gives its size in pixels of its sheet. No template uses it yet.
class Sprite2DTexelAutoScale : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void Awake() override;
};

/// Gives all parts of a button one size. No template uses it yet.
class ButtonSizer : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<Ref<Sprite>> buttonParts;

  void SetButtonSize(float width, float height);
};

/// Its object ends when it is switched off. No template uses it yet.
class DestroyOnDisable : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void OnDisable() override { Destroy(Object()); }
};

/// Lets the `CameraAnchor` beside it measure with one of the scene's cameras. No template uses it yet.
class AutoAnchor : public Component {
 public:
  static void Describe(ClassTable& table);

  NAMED_MEMBER_ENUM(CameraChoice, Main, SubView);
  CameraChoice cameraChoice = CameraChoice::Main;

  void Awake() override;
};

/// Moves the `CameraAnchor` beside it in from holes and round corners, once; not one at half height.
/// No template uses it yet.
class Sprite2DAnchorSafeAreaAdjustment : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void Start() override;
};

}  // namespace Velmora
