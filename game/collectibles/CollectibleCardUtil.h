#pragma once
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/net/models/Collectibles.h"

namespace Velmora {

/// Makes the picture of a collectible, 386 x 508: the room's background with the child "Item" on it. It waits
/// out of sight until the caller, who owns it, puts it somewhere. None when its art can't be had.
struct CollectibleCardUtil {
  static Task<Ref<SceneObject>> coGetCollectibleCard(CollectionItem colItem);
  /// With the set's first item.
  static Task<Ref<SceneObject>> coGetCollectibleCard(std::string gameName, std::string roomName);
};

}  // namespace Velmora
