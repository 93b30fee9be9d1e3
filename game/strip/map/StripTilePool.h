#pragma once
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Velmora {

/// One tile of the map, in view or not.
struct StripTile {
  /// In its parent, the object of its layer.
  Vector3 tilePosition;
  std::string spriteId;
  Ref<SceneObject> parent;
  /// None until it first comes into view.
  Ref<SceneObject> sceneObject;
  bool isShown = false;
};

/// The part of the map that is on the screen or about to be; what lies on its edge is outside.
struct MapWindow {
  float MIN_X = 0, MIN_Y = 0, MAX_X = 0, MAX_Y = 0;

  bool Contains(Vector3 p) const { return MIN_X < p.x && p.x < MAX_X && MIN_Y < p.y && p.y < MAX_Y; }
};

/// The thousands of tiles of a map, of which only those cost anything that have been in view.
class StripTilePool {
 public:
  static constexpr int NEW_TILES_A_FRAME = 20;

  Ref<SceneObject> tileTemplate;
  std::vector<StripTile> tiles;
  /// How many its owner expects in view. It is no limit.
  int poolSize = 200;

  /// Once a frame: shows those in the window and hides the others. Answers whether some may have to wait for
  /// a later frame.
  bool ShowTilesIn(const MapWindow& window);

  /// Answers whether it has made the tile's object.
  bool ShowTile(StripTile& tile, bool skipCreationThisFrame) const;
  static void HideTile(StripTile& tile);
};

/// For the templates of tiles and dots, which have their sprite on the top object.
void SelectMapSprite(Ref<SceneObject> object, const std::string& sprite);

}  // namespace Velmora
