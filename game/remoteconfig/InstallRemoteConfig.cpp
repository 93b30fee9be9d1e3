/*
 * Registers the room take-over class and a maker for the configuration controller, which is built
 * only once the start-up information brings its root address.
 */
#include "engine/scene/ClassList.h"
#include "engine/world/World.h"
#include "game/net/models/StartUpInfo.h"
#include "game/remoteconfig/LiteConfigDataController.h"
#include "game/remoteconfig/RoomTakeOverController.h"

namespace Velmora {

void InstallRemoteConfig(ClassList& classes) {
  classes.Add<RoomTakeOverController>();
  The<CachedDataControllers>().make.emplace_back(
      [](const StartUpInfo& start) { return MakeOwned<LiteConfigDataController>(start.assetRootUrl); });
}

}  // namespace Velmora
