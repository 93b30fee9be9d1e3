/*
 * Fetches the templates of a background and an icon and joins copies of them into one object; the
 * overload for a CollectionItem gets its card from the one that takes names and then swaps the
 * icon's sprite.
 */
#include "game/collectibles/CollectibleCardUtil.h"

#include "engine/draw/sprites/Sprite.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/BlackJackConfig.h"

namespace Velmora {
namespace {

constexpr Vector3 OUT_OF_SIGHT{-10000, 0, 0};

}  // namespace

Task<Ref<SceneObject>> CollectibleCardUtil::coGetCollectibleCard(CollectionItem colItem) {
  const Ref<SceneObject> card =
      co_await coGetCollectibleCard(colItem.display.gameName, colItem.display.roomName);
  // Depends on the name "Item" that the other overload gives to the icon's copy. Without a card
  // there is nothing to change, and null is passed on.
  if (const Ref<Sprite> item = card ? card->Find<Sprite>("Item") : nullptr)
    item->sprite = colItem.display.bundleName;
  co_return card;
}

Task<Ref<SceneObject>> CollectibleCardUtil::coGetCollectibleCard(std::string gameName, std::string roomName) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  // Nothing is made until both are there, so that a task which is stopped leaves nothing behind.
  const Ref<SceneObject> background =
      co_await bundles->GetTemplate(BlackJackConfig::GetBundleForCollectibleBackground(roomName),
                                    "Collectible_" + gameName, {.forceBundleLoad = true});
  const Ref<SceneObject> icon =
      co_await bundles->GetTemplate(BlackJackConfig::GetBundleForCollectibleItem(gameName, roomName),
                                    "CollectibleIcon", {.forceBundleLoad = true});
  // One missing template is enough for null, so a caller never gets a background without its icon.
  if (!background || !icon) co_return nullptr;
  const Ref<SceneObject> card = Copy(background, {.position = OUT_OF_SIGHT});
  Copy(icon, {.parent = card, .position = Vector3(0, 0, -3)})->name = "Item";
  co_return card;
}

}  // namespace Velmora
