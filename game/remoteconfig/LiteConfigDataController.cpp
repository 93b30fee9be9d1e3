/*
 * Fetches the remote configuration: a version number, four areas kept as JSON members, and menus
 * kept in a cache. FetchData asks for the version first, because it is part of the address of
 * areas and menus; a higher one empties the cache and marks the areas as missing. The missing
 * areas are then fetched side by side, after them the menu of games and the room menu of each game
 * in it. An area or menu whose download fails is tried again when it is next asked for.
 */
#include "game/remoteconfig/LiteConfigDataController.h"

#include <fmt/format.h>

#include "engine/assets/Bundle.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/web/HttpClient.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/framework/published/PublishedFile.h"
#include "game/player/RoomInformation.h"
#include "game/remoteconfig/MenuData.h"

namespace Velmora {
namespace {

/// Four requests follow each other in a fetch, and the last must still find time for its fallback.
constexpr float REQUEST_SECONDS = CachedDataManager::FETCH_SECONDS / 5;

Answer<HttpAnswer> Download(std::string url) {
  return The<HttpClient>().Fetch({.url = std::move(url), .timeLimitSeconds = REQUEST_SECONDS});
}

constexpr KQLog::Category Trace{KQLog::LogFilter::CONFIGURATION};

}  // namespace

LiteConfigDataController::LiteConfigDataController(std::string contentRoot)
    : cdnRootUrl(std::move(contentRoot)) {
  const PlayerConfigModel& settings = ConfigManager::getConfigModel();
  if (!settings.liteConfigServerToReplaceString.empty()) {
    cdnRootUrl =
        Replace(cdnRootUrl, settings.liteConfigServerToReplaceString, settings.liteConfigServerReplaceString);
  }
  // AssetLoadInfo::Url reads this key. Paths are appended directly, so the root address must end
  // with a slash.
  The<KeyValueStore>().SetText(AssetLoadInfo::CONTENT_ROOT_KEY, cdnRootUrl + "liteconfig/content/");
  The<KeyValueStore>().Save();
}

std::shared_ptr<LiteConfigDataController> LiteConfigDataController::Get() {
  return CachedDataManager::GetInstance()->GetController<LiteConfigDataController>();
}

// The name serves both as the file's name in the address and as the key in missingAreas.
const LiteConfigDataController::Area LiteConfigDataController::AREAS[] = {
    {"Debug", &LiteConfigDataController::debugConfig},
    {"VideoAd", &LiteConfigDataController::videoAdConfig},
    {"RoomTakeOver", &LiteConfigDataController::roomTakeOverConfig},
    {"EventBlockers", &LiteConfigDataController::eventBlockersConfig},
};

Task<bool> LiteConfigDataController::FetchData() {
  const bool isVersionKnown = co_await coCheckVersion();
  std::vector<TaskHandle> areas;
  for (const Area& area : AREAS) {
    // With an unchanged version only the areas that failed before are fetched again.
    if (missingAreas.contains(area.name)) areas.push_back(StartTask(coFetchArea(area)));
  }
  co_await WhenAll(areas);

  const std::shared_ptr<MenuData> games = co_await GetMenuDataForMenu("BlackjackMenu");
  std::vector<TaskHandle> rooms;
  for (const MenuData::Card& card : games->Cards()) {
    const Json& game = card->data["GameId"];
    if (game.HasValue()) rooms.push_back(StartTask(coFetchRooms(std::string(game.Text()))));
  }
  co_await WhenAll(rooms);
  // Menus do not count here, since GetMenuDataForMenu has packaged ones to fall back on.
  co_return missingAreas.empty() && isVersionKnown;
}

/// Answers whether it is known.
Task<bool> LiteConfigDataController::coCheckVersion() {
  const HttpAnswer file = co_await Download(cdnRootUrl + "liteconfig/version.txt");
  const std::optional<int> version = file ? ParseWhole(file.body) : std::nullopt;
  if (!version) KQLog::LogError("Startup call to fetch Version number for lite config failed.");
  // With 12 known, a file that says 12 or 11 changes nothing and still answers true; 13 goes on
  // below. Without a readable file the old number stays in use for the addresses.
  if (!version || *version <= versionNumber) co_return version.has_value();
  Trace(fmt::format("LiteConfigDataController sees a new version # for LiteConfig: {}", *version));
  cachedMenuData.clear();
  versionNumber = *version;
  for (const Area& area : AREAS) missingAreas.insert(area.name);
  co_return true;
}

FrameTask LiteConfigDataController::coFetchArea(Area area) {
  const std::string address = AddressOf(area.name);
  const HttpAnswer file = co_await Download(address);
  // Emptied before the result is looked at, so a failed download leaves the area empty rather than
  // with content of an older version.
  this->*area.content = {};
  if (!file) {
    KQLog::LogError(fmt::format("Error downloading config data at {} for {}", address, area.name));
    co_return;
  }
  Trace(fmt::format("Successfully fetched configuration for {}", area.name));
  // The area counts as fetched once its file has come, whatever ReadPublished makes of the
  // content.
  missingAreas.erase(area.name);
  this->*area.content = ReadPublished(area.name + std::string("Config"), file.body);
}

FrameTask LiteConfigDataController::coFetchRooms(std::string game) {
  const std::shared_ptr<MenuData> menu = co_await GetMenuDataForMenu(game + "RoomMenu");
  for (const MenuData::Card& card : menu->Cards()) {
    const std::optional<int> position = card->WholeNumber("RoomPosition");
    const std::string_view room = card->data["RoomId"].Text();
    // Cards of another game, without a room or without a whole-numbered position are passed over.
    if (card->data["GameId"].Text() != game || room.empty() || !position) continue;
    The<RoomInformation>().SetRoomId(game, room, *position);
  }
}

Task<std::shared_ptr<MenuData>> LiteConfigDataController::GetMenuDataForMenu(std::string menu) {
  if (cachedMenuData.contains(menu)) co_return cachedMenuData[menu];
  const std::string address = AddressOf(menu), name = menu + "Config";
  const HttpAnswer file = co_await Download(address);
  const Json published = file ? ReadPublished(name, file.body) : Json();
  auto data = std::make_shared<MenuData>(published);
  // The packaged menu is read only when the download gave no cards. It replaces a published menu
  // without cards only if it has some itself; otherwise the empty published one stands.
  if (data->Cards().empty()) {
    const std::string text = The<Resources>().Text("configs/menus/" + name).value_or("{}");
    const auto packaged = std::make_shared<MenuData>(ReadPublished(name, text));
    // Some menus rightly name no card.
    if (!published.HasValue() || !packaged->Cards().empty()) {
      KQLog::LogErrorOnce(
          file ? fmt::format("{} has no card to show, using default.", name)
               : fmt::format("Error downloading menu data at {} for menu {}, using default.", address, menu));
      data = packaged;
    }
  }
  // Not cached after a failed download, so the next call tries the network again.
  if (!file) co_return data;
  // Two callers may have waited for the same menu; try_emplace keeps the first result, and both
  // get that one object.
  co_return cachedMenuData.try_emplace(menu, data).first->second;
}

// Version 12 and "Debug" give "liteconfig/12/DebugConfig.json" behind the root.
std::string LiteConfigDataController::AddressOf(std::string_view name) const {
  return fmt::format("{}liteconfig/{}/{}Config.json", cdnRootUrl, versionNumber, EscapeUrl(name));
}

}  // namespace Velmora
