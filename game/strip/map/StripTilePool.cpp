#include "game/strip/map/StripTilePool.h"

#include "engine/draw/sprites/Sprite.h"
#include "game/framework/KQLog.h"

namespace Velmora {

bool StripTilePool::ShowTilesIn(const MapWindow& window) {
  if (!tileTemplate) return false;
  int missing = 0;
  for (StripTile& tile : tiles) {
    const bool isInside = window.Contains(tile.tilePosition);
    if (isInside == tile.isShown) continue;
    if (tile.sceneObject) {
      tile.sceneObject->SetActive(isInside);
    } else if (++missing <= NEW_TILES_A_FRAME) {
      MakeObject(tile);
    } else {
      continue;
    }
    tile.isShown = isInside;
  }
  return missing > NEW_TILES_A_FRAME;
}

void StripTilePool::MakeObject(StripTile& tile) const {
  tile.sceneObject = Copy(tileTemplate, {.parent = tile.parent, .position = tile.tilePosition});
  tile.sceneObject->name = tile.spriteId;
  tile.sceneObject->SetActive(true);
  SelectMapSprite(tile.sceneObject, tile.spriteId);
}

void SelectMapSprite(Ref<SceneObject> object, const std::string& sprite) {
  const Ref<Sprite> shown = object->Get<Sprite>();
  if (!shown) return KQLog::LogError("The strip's template for " + object->name + " has no sprite");
  shown->sprite = sprite;
}

}  // namespace Velmora
