#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

class Sprite;
class Texture;

/// Where and how a new sprite stands.
struct SpritePlace {
  std::string name;
  /// None: on its own in the scene.
  Ref<SceneObject> parent;
  Vector3 position;
  /// The part of the texture that it shows, in pixels from the lower left corner; all of it unless set.
  std::optional<Rect> region;
  /// The point that stands at the position, in pixels of the region; its middle unless set.
  std::optional<Vector2> anchor;
};

/// Makes sprites of pictures that come as textures of their own: logos, card backs, stamps. A pixel is a
/// unit.
struct DynamicSpriteManager {
  /// None without a texture.
  static Ref<Sprite> CreateSpriteFromTexture(std::shared_ptr<Texture> texture, const SpritePlace& place = {});
  /// Fetches the bundle when it isn't loaded. None when the texture can't be had or the parent is gone.
  static Task<Ref<Sprite>> CreateSpriteFromTextureInBundle(std::string bundle, std::string texturePath,
                                                           SpritePlace place = {});
  /// One for each texture, at the place of the same number; none for a texture that is none.
  static std::vector<Ref<Sprite>> CreateSpritesFromTextures(
      const std::vector<std::shared_ptr<Texture>>& textures, const std::vector<SpritePlace>& places);
  /// Fetches the bundle when it isn't loaded. Those that can't be had are none, so that the others keep their
  /// numbers.
  static Task<std::optional<std::vector<std::shared_ptr<Texture>>>> LoadTexturesFromAssetBundle(
      std::string bundle, std::vector<std::string> texturePaths);
  static Task<std::shared_ptr<Texture>> LoadTextureFromAssetBundle(std::string bundle,
                                                                   std::string texturePath);
  static Task<std::optional<std::vector<Ref<Sprite>>>> CreateSpritesFromTexturesInBundle(
      std::string bundle, std::vector<std::string> texturePaths, std::vector<SpritePlace> places);
  static void DestroySprite(Ref<Sprite> sprite);
};

}  // namespace Velmora
