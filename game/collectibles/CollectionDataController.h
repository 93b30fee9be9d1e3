#pragma once
#include <optional>
#include <vector>

#include "game/framework/storage/CachedDataManager.h"
#include "game/net/models/Collectibles.h"

namespace Velmora {

/// The inventory of all collectibles. The server only sends their ids; what is shown of them stands here.
class CollectionDataController : public ICachedDataController {
 public:
  static constexpr const char* INVENTORY_CLIENT_CONFIG = "configs/collections/Inventory_Client_config.json";

  Task<bool> FetchData() override;
  /// Empty when it could not be read.
  const std::vector<DisplayItem>& GetDisplayItems() const { return displayItemModels; }

 private:
  std::vector<DisplayItem> displayItemModels;
};

/// Joins the inventory, which the start has loaded, with what the player has.
struct CollectionDataUtil {
  static const std::vector<DisplayItem>& GetDisplayItems();
  /// In the inventory's order, without what it doesn't know. Letter case counts.
  static std::vector<CollectionItem> GetCollectionItems(const std::vector<PlayerCollectible>& set);
  /// As if the player had none of it. Letter case doesn't count.
  static std::optional<CollectionItem> GetCollectionItem(const std::string& collectibleId);
};

}  // namespace Velmora
