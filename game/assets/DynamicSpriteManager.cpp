/*
 * Builds a scene object with a Sprite on it from a texture that is at hand or first fetched
 * through AssetBundleManager. The variants for bundles wait for their textures, check whether a
 * parent was lost meanwhile, and then go through the same creation as the direct ones. Lists keep
 * their order and length, with none in the place of whatever failed.
 */
#include "game/assets/DynamicSpriteManager.h"

#include "engine/draw/sprites/Sprite.h"
#include "game/assets/AssetBundleManager.h"

namespace Velmora {

Ref<Sprite> DynamicSpriteManager::CreateSpriteFromTexture(std::shared_ptr<Texture> texture,
                                                          const SpritePlace& place) {
  if (!texture) return {};
  const Rect region = place.region.value_or(Rect{0, 0, float(texture->Width()), float(texture->Height())});
  const Vector2 size(region.width, region.height);
  const Vector2 anchor = place.anchor.value_or(size / 2);

  const Ref<SceneObject> object = NewObject(place.name.empty() ? texture->name : place.name, place.parent);
  object->SetLocalPosition(place.position);
  if (place.parent) object->layer = place.parent->layer;
  const Ref<Sprite> sprite = object->Add<Sprite>();
  // The anchor is handed on as a fraction of the region: in one of 200 by 100 pixels, (50, 100)
  // becomes (0.25, 1), and an unset anchor (0.5, 0.5).
  sprite->collection = CollectionOf(texture, 1, region, {anchor.x / size.x, anchor.y / size.y});
  sprite->sprite = texture->name;
  return sprite;
}

Task<Ref<Sprite>> DynamicSpriteManager::CreateSpriteFromTextureInBundle(std::string bundle,
                                                                        std::string texturePath,
                                                                        SpritePlace place) {
  // Noted before the wait, since a parent destroyed meanwhile reads as none afterwards, and the
  // sprite would then land on its own in the scene.
  const bool hasParent = bool(place.parent);
  const std::shared_ptr<Texture> texture = co_await LoadTextureFromAssetBundle(bundle, texturePath);
  if (hasParent && !place.parent) co_return {};
  co_return CreateSpriteFromTexture(texture, place);
}

std::vector<Ref<Sprite>> DynamicSpriteManager::CreateSpritesFromTextures(
    const std::vector<std::shared_ptr<Texture>>& textures, const std::vector<SpritePlace>& places) {
  std::vector<Ref<Sprite>> sprites;
  for (std::size_t i = 0; i < textures.size(); ++i)
    sprites.push_back(CreateSpriteFromTexture(textures[i], i < places.size() ? places[i] : SpritePlace()));
  return sprites;
}

Task<std::optional<std::vector<Ref<Sprite>>>> DynamicSpriteManager::CreateSpritesFromTexturesInBundle(
    std::string bundle, std::vector<std::string> texturePaths, std::vector<SpritePlace> places) {
  auto textures = (co_await LoadTexturesFromAssetBundle(bundle, texturePaths))
                      .value_or(std::vector<std::shared_ptr<Texture>>());
  for (std::size_t i = 0; i < std::min(textures.size(), places.size()); ++i) {
    // A parent that tests as none but differs from a fresh Ref was set once and has gone. Its
    // texture is emptied, not removed, so that later textures still meet their own places.
    const bool hasLostParent = !places[i].parent && places[i].parent != Ref<SceneObject>();
    if (hasLostParent) textures[i] = nullptr;
  }
  co_return CreateSpritesFromTextures(textures, places);
}

Task<std::shared_ptr<Texture>> DynamicSpriteManager::LoadTextureFromAssetBundle(std::string bundle,
                                                                                std::string texturePath) {
  return AssetBundleManager::GetInstance()->GetAssetFromBundle<Texture>(
      std::move(bundle), std::move(texturePath), {.forceBundleLoad = true});
}

Task<std::optional<std::vector<std::shared_ptr<Texture>>>> DynamicSpriteManager::LoadTexturesFromAssetBundle(
    std::string bundle, std::vector<std::string> texturePaths) {
  std::vector<std::shared_ptr<Texture>> textures;
  // One at a time: each load begins when the one before has ended.
  for (const std::string& path : texturePaths)
    textures.push_back(co_await LoadTextureFromAssetBundle(bundle, path));
  co_return textures;
}

void DynamicSpriteManager::DestroySprite(Ref<Sprite> sprite) {
  // The whole object goes, not just the Sprite on it.
  if (sprite) Destroy(sprite->Object());
}

}  // namespace Velmora
