#pragma once
#include "engine/draw/Renderer.h"

namespace Velmora {

/// A picture of a sprite collection: plain, stretched with fixed borders, tiled or clipped (see
/// `SpriteLayout` for those fields).
class Sprite : public Renderer, public SpriteLayout {
 public:
  static void Describe(ClassTable& table);

  std::shared_ptr<SpriteCollection> collection;
  /// Its name in the collection. One that isn't there is logged, and the last picture stays.
  std::string sprite;

  /// The drawing that shows now; nullptr without any. Valid until the sprite is changed.
  const SpriteShape* Shape();
  /// Width and height in units, with the sprite's own scale but without the object's.
  Vector2 Size();
  Bounds LocalBounds() override;

 protected:
  void AddTo(DrawQueue& queue, DrawItem item) override;

 private:
  void Choose();

  const SpriteShape* shape = nullptr;
  std::shared_ptr<SpriteCollection> chosenFrom;
  std::string chosen;
  Mesh mesh;
  const SpriteShape* builtShape = nullptr;
  /// The size of the material's picture, when it has one.
  Vector2 builtPicture;
  SpriteLayout builtLayout;
};

/// A collection of one sprite, named like the texture, that shows it or a region of it (in pixels from its
/// lower left corner).
std::shared_ptr<SpriteCollection> CollectionOf(std::shared_ptr<Texture> texture, float pixelsPerUnit = 1,
                                               std::optional<Rect> region = {},
                                               Vector2 anchor = {0.5f, 0.5f});

}  // namespace Velmora
