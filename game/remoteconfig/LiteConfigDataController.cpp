#include "game/remoteconfig/LiteConfigDataController.h"

#include <fmt/format.h>

#include "engine/assets/Bundle.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/web/HttpClient.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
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
  The<KeyValueStore>().SetText(AssetLoadInfo::CONTENT_ROOT_KEY, cdnRootUrl + "liteconfig/content/");
  The<KeyValueStore>().Save();
}

std::shared_ptr<LiteConfigDataController> LiteConfigDataController::Get() {
  return CachedDataManager::GetInstance()->GetController<LiteConfigDataController>();
}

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
  co_return isVersionKnown&& missingAreas.empty();
}

/// Answers whether it is known.
Task<bool> LiteConfigDataController::coCheckVersion() {
  const HttpAnswer file = co_await Download(cdnRootUrl + "liteconfig/version.txt");
  const std::optional<int> version = file ? ParseWhole(file.body) : std::nullopt;
  if (!version) KQLog::LogError("Startup call to fetch Version number for lite config failed.");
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
  this->*area.content = Json::Object();
  if (!file) {
    KQLog::LogError(fmt::format("Error downloading config data at {} for {}", address, area.name));
    co_return;
  }
  Trace(fmt::format("Successfully fetched configuration for {}", area.name));
  missingAreas.erase(area.name);
  if (Json read = Json::ParseOrNone(file.body); read.Is(Json::Kind::Object))
    this->*area.content = std::move(read);
}

FrameTask LiteConfigDataController::coFetchRooms(std::string game) {
  const std::shared_ptr<MenuData> menu = co_await GetMenuDataForMenu(game + "RoomMenu");
  for (const MenuData::Card& card : menu->Cards()) {
    const Json& data = card->data;
    const std::optional<int> position = card->WholeNumber("RoomPosition");
    if (data["GameId"].Text() != game || !data["RoomId"].HasValue()) continue;
    if (!position || !data["RoomPosition"].Is(Json::Kind::Text)) continue;
    The<RoomInformation>().SetRoomId(game, data["RoomId"].Text(), *position);
  }
}

Task<std::shared_ptr<MenuData>> LiteConfigDataController::GetMenuDataForMenu(std::string menu) {
  if (cachedMenuData.contains(menu)) co_return cachedMenuData[menu];
  const std::string address = AddressOf(menu);
  const HttpAnswer file = co_await Download(address);
  if (const auto fetched = file ? MenuData::CreateFromJSON(file.body) : nullptr) {
    co_return cachedMenuData.try_emplace(menu, fetched).first->second;
  }

  KQLog::LogError(
      fmt::format("Error downloading menu data at {} for menu {}, using default.", address, menu));
  const std::string text = The<Resources>().Text(fmt::format("configs/menus/{}Config", menu)).value_or("{}");
  KQLog::Log(fmt::format("Using local Config for {} for menu {}.", address, menu));
  co_return std::make_shared<MenuData>(Json::ParseOrNone(text));
}

std::string LiteConfigDataController::AddressOf(std::string_view name) const {
  return fmt::format("{}liteconfig/{}/{}Config.json", cdnRootUrl, versionNumber, EscapeUrl(name));
}

}  // namespace Velmora
