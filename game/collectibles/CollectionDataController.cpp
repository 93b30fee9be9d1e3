/*
 * Loads the list of all collectibles from a bundled JSON file and joins it by id with what the
 * player owns. FetchData has to succeed before the lookups in CollectionDataUtil find anything.
 * They reach the list through the CachedDataManager, and without a controller there they work on
 * an empty one.
 */
#include "game/collectibles/CollectionDataController.h"

#include "engine/assets/Bundle.h"
#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/published/PublishedFile.h"

namespace Velmora {

Task<bool> CollectionDataController::FetchData() {
  const auto file = co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<TextAsset>(
      "main", INVENTORY_CLIENT_CONFIG, {.forceBundleLoad = true, .persistent = true});
  // A failed load returns before the assignment, so the list stays as it was.
  if (!file) {
    KQLog::LogError(std::string(INVENTORY_CLIENT_CONFIG) + " failed to load!");
    co_return false;
  }
  displayItemModels = As<std::vector<DisplayItem>>(ReadPublished("Inventory_Client_config", file->text));
  co_return true;
}

const std::vector<DisplayItem>& CollectionDataUtil::GetDisplayItems() {
  // Static because a reference to it is returned and has to outlive the call.
  static const std::vector<DisplayItem> NONE;
  const auto inventory = CachedDataManager::GetInstance()->GetController<CollectionDataController>();
  return inventory ? inventory->GetDisplayItems() : NONE;
}

std::vector<CollectionItem> CollectionDataUtil::GetCollectionItems(
    const std::vector<PlayerCollectible>& set) {
  std::vector<CollectionItem> items;
  for (const DisplayItem& record : GetDisplayItems()) {
    for (const PlayerCollectible& owned : set) {
      // Each matching pair gives an item, so an id that stands twice in the set comes out twice.
      if (!record.id.empty() && owned.id == record.id) items.emplace_back(record, owned);
    }
  }
  return items;
}

std::optional<CollectionItem> CollectionDataUtil::GetCollectionItem(const std::string& collectibleId) {
  for (const DisplayItem& record : GetDisplayItems()) {
    if (!record.id.empty() && EqualIgnoringCase(record.id, collectibleId))
      return CollectionItem(record, collectibleId);
  }
  return std::nullopt;
}

}  // namespace Velmora
