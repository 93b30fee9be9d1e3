#pragma once
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/value/json/Json.h"
#include "game/framework/storage/CachedDataManager.h"

namespace Velmora {

class MenuData;

/// The remote configuration: small files on the content network that change menus, popups, ads and rooms
/// without a new build. Its areas are read when `EventManager::ConfigurationUpdate` is raised. What doesn't
/// come is logged, and fetched again the next time; until then an area is empty, and a menu is the one that
/// the game was shipped with.
class LiteConfigDataController : public ICachedDataController {
 public:
  explicit LiteConfigDataController(std::string contentRoot);
  /// None before the first log-in.
  static std::shared_ptr<LiteConfigDataController> Get();

  /// The areas that a newer version has, or that are missing; then the rooms of each table game, for
  /// `RoomInformation`.
  Task<bool> FetchData() override;
  bool IsFetchedAgain() const override { return true; }

  /// All who ask share one that came from the network. Empty when there is no such menu.
  Task<std::shared_ptr<MenuData>> GetMenuDataForMenu(std::string menu);

  const Json& GetDebugConfig() const { return debugConfig; }
  const Json& GetVideoAdConfig() const { return videoAdConfig; }
  const Json& GetRoomTakeOverConfig() const { return roomTakeOverConfig; }
  const Json& GetEventBlockersConfig() const { return eventBlockersConfig; }

 private:
  struct Area {
    const char* name;
    Json LiteConfigDataController::* content;
  };
  static const Area AREAS[];

  Task<bool> coCheckVersion();
  FrameTask coFetchArea(Area area);
  FrameTask coFetchRooms(std::string game);
  std::string AddressOf(std::string_view name) const;

  std::string cdnRootUrl;
  int versionNumber = -1;
  std::set<std::string> missingAreas;
  std::map<std::string, std::shared_ptr<MenuData>> cachedMenuData;
  Json debugConfig, videoAdConfig, roomTakeOverConfig, eventBlockersConfig;
};

}  // namespace Velmora
