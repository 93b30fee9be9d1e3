#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/text/TextLook.h"
#include "engine/value/Color.h"
#include "engine/value/geometry/Anchor.h"

namespace Velmora {

class ClassTable;
class Sprite;
class SpriteCollection;
class Texture;

// Templates can leave open from where a sprite or a text gets its looks: a placeholder names them, and
// whoever puts the template into the scene has the data assets that know them.

/// An asset that offers a sprite collection to placeholders.
struct SpriteCollectionReference {
  std::shared_ptr<::Velmora::SpriteCollection> SpriteCollection;
  static void Describe(ClassTable& table);
};
/// An asset that offers a text look to placeholders.
struct FontDataReference {
  /// The name by which placeholders ask for it.
  std::string FontName;
  Look FontData = Look::Body;
  static void Describe(ClassTable& table);
};
/// An asset that offers a single picture to placeholders.
struct SpriteFromTextureReference {
  std::shared_ptr<Texture> SpriteTexture;
  static void Describe(ClassTable& table);
};

/// Of several with the same name the first one counts.
struct SpriteDataReferences {
  std::vector<std::shared_ptr<SpriteCollectionReference>> SpriteCollectionRefs;
  std::vector<std::shared_ptr<FontDataReference>> FontDataRefs;
  std::vector<std::shared_ptr<SpriteFromTextureReference>> SpriteTextureRefs;
};

/// A set of them as one data asset. The game doesn't use it yet.
struct PlaceholderGroup {
  std::vector<std::shared_ptr<FontDataReference>> FontDatas;
  std::vector<std::shared_ptr<SpriteCollectionReference>> SpriteCollections;
  std::vector<std::shared_ptr<SpriteFromTextureReference>> SpriteTextures;
  static void Describe(ClassTable& table);
  void Apply(Ref<SceneObject> root) const;
};

/// Fills placeholders with what they stand for.
struct SpriteCollectionRefUtil {
  /// Puts sprites and texts beside the placeholders on the object and below it, also where it is switched
  /// off. Those that the references don't know stay empty.
  static void InitializePlaceholders(const SpriteDataReferences& references, Ref<SceneObject> object);
  /// Replaces the plain sprite placeholders of this one collection.
  static void InitializePlaceholders(const std::shared_ptr<SpriteCollectionReference>& reference,
                                     Ref<SceneObject> object);
  /// A copy whose placeholders are filled before anything in it wakes.
  static Ref<SceneObject> InstantiateWithPlaceholders(Ref<SceneObject> original,
                                                      std::shared_ptr<const SpriteDataReferences> references);
  /// The built-in ones, as far as they can be found.
  static Task<std::shared_ptr<SpriteDataReferences>> LoadLocalPlaceholders();
};

/// Names a sprite and nothing else; the sprite takes its place. No template uses it yet.
class Sprite2DBaseSpritePlaceholder : public Component {
 public:
  static void Describe(ClassTable& table);
  std::string SpriteCollectionName, SpriteName;
};

/// A placeholder that fills itself.
class SpriteDataPlaceholder : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  virtual void Fill(const SpriteDataReferences& references) = 0;
};

/// Stands for a sprite with a colour and a scale.
class Sprite2DSpritePlaceholder : public SpriteDataPlaceholder {
 public:
  static void Describe(ClassTable& table);
  void Fill(const SpriteDataReferences& references) override;

  std::string SpriteCollectionName, SpriteName;
  Color color;
  Vector3 scale = Vector3::One();

 protected:
  virtual void Shape(Ref<Sprite> sprite) {}
};

/// Stretched to `dimensions`; the borders are those of the drawing. No template uses it yet.
class Sprite2DSlicedSpritePlaceholder : public Sprite2DSpritePlaceholder {
 public:
  static void Describe(ClassTable& table);

  bool CreateBoxCollider = false;
  Vector2 dimensions;
  Anchor anchor = Anchor::MiddleCenter;
  bool BorderOnly = false;

 protected:
  void Shape(Ref<Sprite> sprite) override;
};

/// Stands for a sprite that shows a whole picture. No template uses it yet.
class Sprite2DSpriteFromTexturePlaceholder : public SpriteDataPlaceholder {
 public:
  static void Describe(ClassTable& table);
  void Fill(const SpriteDataReferences& references) override;

  std::string SpriteFromTextureName;
  Anchor anchor = Anchor::MiddleCenter;
};

/// Stands for a text. No template uses it yet.
class Sprite2DTextMeshPlaceholder : public SpriteDataPlaceholder {
 public:
  static void Describe(ClassTable& table);
  void Fill(const SpriteDataReferences& references) override;

  std::string FontName, text;
  Anchor anchor = Anchor::MiddleCenter;
  float spacing = 0, lineSpacing = 1;
  Color color;
  Vector3 scale = Vector3::One();
  bool inlineStyling = true;
  int wordWrapWidth = 0;
};

/// Keeps components beside it switched off until somebody calls `Apply`. No template uses it yet.
class PlaceholderSleeper : public Component {
 public:
  static void Describe(ClassTable& table);
  void Awake() override { SetAll(false); }
  /// Takes all that is beside it.
  void Init();
  void Apply() { SetAll(true); }

  std::vector<Ref<Component>> CustomComponents;

 private:
  void SetAll(bool on);
};

/// Puts a copy of another template here when it wakes. No template uses it yet.
class NestedTemplateLoader : public Component {
 public:
  static void Describe(ClassTable& table);
  void Awake() override;

  Ref<SceneObject> TemplateToLoad;
  Vector3 StartPosition;
  std::string ClonedSceneObjectName = "(Clone)";
  bool StartActive = true;
  bool ParentToThisObjectInsteadOfParentOfThisObject = true;
  Ref<SceneObject> InstantiatedObject;
};

}  // namespace Velmora
