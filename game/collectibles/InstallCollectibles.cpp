/*
 * Registers the three classes of the collectibles in the class list and adds a maker for the
 * inventory's controller, which builds a new one at each call and ignores the start-up data.
 */
#include "engine/scene/ClassList.h"
#include "engine/world/World.h"
#include "game/collectibles/CardDeckManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/CollectionDataController.h"
#include "game/collectibles/GameCardUpdater.h"

namespace Velmora {

void InstallCollectibles(ClassList& classes) {
  classes.Add<CardDeckManager>();
  classes.Add<CollectibleManager>();
  classes.Add<GameCardUpdater>();
  The<CachedDataControllers>().make.emplace_back(
      [](const StartUpInfo&) { return MakeOwned<CollectionDataController>(); });
}

}  // namespace Velmora
