#include "game/assets/DynamicSpriteManager.h"

#include "engine/draw/Sprite.h"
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
  sprite->collection = CollectionOf(texture, 1, region, {anchor.x / size.x, anchor.y / size.y});
  sprite->sprite = texture->name;
  return sprite;
}

Task<Ref<Sprite>> DynamicSpriteManager::CreateSpriteFromTextureInBundle(std::string bundle,
                                                                        std::string texturePath,
                                                                        SpritePlace place) {
  const bool hasParent = bool(place.parent);
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::shared_ptr<Texture> texture = co_await bundles->GetAssetFromBundle<Texture>(
      std::move(bundle), std::move(texturePath), {.forceBundleLoad = true});
  if (hasParent && !place.parent) co_return {};
  co_return CreateSpriteFromTexture(texture, place);
}

void DynamicSpriteManager::DestroySprite(Ref<Sprite> sprite) {
  if (sprite) Destroy(sprite->Object());
}

}  // namespace Velmora
