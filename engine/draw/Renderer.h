#pragma once
#include "engine/draw/Material.h"
#include "engine/draw/gpu/DrawQueue.h"
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Within a camera, each lies on those before it.
NAMED_ENUM(SortingLayer, Background, Default, Effects, Top);

/// What the scene's picture is made of, found in one walk through the scene.
class PicturePart : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

 protected:
  enum class Role : std::uint8_t { Renderer, Group, Camera };
  explicit PicturePart(Role role) : role(role) {}
  /// The sorting group that it is in, by its number in the frame that is being drawn.
  std::uint16_t group = 0;

 private:
  friend class Drawing;
  const Role role;
};

class Camera;

/// Whatever makes its object visible. All of it are plain fields; what changed is noticed when it is drawn.
class Renderer : public PicturePart {
 public:
  static void Describe(ClassTable& table);

  /// Multiplied with what is shown; its alpha fades it.
  Color color;
  /// Only adds light: glows, rays, sparks.
  bool additive = false;
  /// Seen only from the front, which is where a camera looks along the object's z: the two sides of a card.
  bool oneSided = false;
  SortingLayer sortingLayer = SortingLayer::Default;
  /// Within the layer: higher ones lie on top, then the nearer.
  int sortingOrder = 0;
  std::optional<ColorGradient> gradient;
  /// Shared with others; none draws plainly.
  std::shared_ptr<Material> material;
  /// Lie over the material's own values, for this renderer only; `overrides = {}` removes them.
  MaterialValues overrides;

  /// A value of the material as it is drawn here; none when the material has no such name.
  std::optional<Color> MaterialColor(std::string_view name) const;
  std::optional<float> MaterialNumber(std::string_view name) const;
  /// This renderer's own material, copied from the shared one at the first call; for changing it.
  std::shared_ptr<Material> OwnMaterial();

  /// In the object's own space.
  virtual Bounds LocalBounds() = 0;
  /// The upright box of the world that holds it.
  Bounds WorldBounds();

 protected:
  friend class Drawing;
  Renderer() : PicturePart(Role::Renderer) {}
  /// Adds what there is to see; `item` has everything but mesh and picture.
  virtual void AddTo(DrawQueue& queue, DrawItem item) = 0;
  /// Called before each camera draws, when `facesCameras` is set: the place to turn the mesh to it.
  virtual void FaceCamera(Ref<Camera> camera) {}
  bool facesCameras = false;

 private:
  DrawItem Item() const;
  void ApplyMaterial(DrawItem& item) const;
  std::shared_ptr<Material> own;
};

/// The renderers on the object and below it, taken together; none without any.
std::optional<Bounds> WorldBoundsBelow(Ref<SceneObject> object, Inactive inactive = Inactive::Skip);

/// All renderers below it are sorted among others as one thing, at the object's own place.
class SortingGroup : public PicturePart {
 public:
  SortingGroup() : PicturePart(Role::Group) {}
  static void Describe(ClassTable& table);
  SortingLayer sortingLayer = SortingLayer::Default;
  int sortingOrder = 0;
  /// They show only within `clip`, in the object's own space: what slides through a frame.
  bool clips = false;
  Rect clip;

  std::optional<ClipArea> Clip() const;
};

/// For `Describe`: a field that a component has from a plain record among its bases.
template <class Owner, class Base, class Value>
constexpr Value Owner::* FieldOf(Value Base::* member) {
  return member;
}

}  // namespace Velmora
