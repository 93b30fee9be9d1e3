#include "game/strip/map/StripTilePool.h"

#include <ranges>

#include "engine/draw/sprites/Sprite.h"
#include "game/framework/KQLog.h"

namespace Velmora {

bool StripTilePool::ShowTilesIn(const MapWindow& window) {
  if (!tileTemplate) return false;
  int made = 0;
  for (StripTile& tile : tiles | std::views::reverse) {
    if (window.Contains(tile.tilePosition) == tile.isShown) continue;
    if (tile.isShown) {
      HideTile(tile);
    } else {
      made += ShowTile(tile, made == NEW_TILES_A_FRAME);
    }
  }
  return made == NEW_TILES_A_FRAME;
}

bool StripTilePool::ShowTile(StripTile& tile, bool skipCreationThisFrame) const {
  const bool isNew = !tile.sceneObject;
  if (isNew) {
    if (skipCreationThisFrame) return false;
    tile.sceneObject = Copy(tileTemplate, {.parent = tile.parent, .position = tile.tilePosition});
    tile.sceneObject->name = tile.spriteId;
    SelectMapSprite(tile.sceneObject, tile.spriteId);
  }
  tile.sceneObject->SetActive(true);
  tile.isShown = true;
  return isNew;
}

void StripTilePool::HideTile(StripTile& tile) {
  if (tile.sceneObject) tile.sceneObject->SetActive(false);
  tile.isShown = false;
}

void SelectMapSprite(Ref<SceneObject> object, const std::string& sprite) {
  const Ref<Sprite> shown = object->Get<Sprite>();
  if (!shown) return KQLog::LogError("The strip's template for " + object->name + " has no sprite");
  shown->sprite = sprite;
}

}  // namespace Velmora
