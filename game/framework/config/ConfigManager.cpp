/*
 * Loads the environment on first use and keeps it in the World, where later calls find it. The
 * shipped file is parsed into a PlayerConfigModel through the Describe methods, its server root
 * passes through SetEndpoint, and LoadDefault then fills what is still empty. A missing or
 * unreadable file leads to production values instead of a failed start.
 */
#include "game/framework/config/ConfigManager.h"

#include <fmt/format.h>

#include "engine/device/DeviceFacts.h"
#include "engine/storage/DataFolder.h"
#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "engine/web/HttpClient.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr std::string_view FILE_NAME = "env.json";
// A bare root: LoadDefault sends it through SetEndpoint, which adds the path of the operations.
constexpr std::string_view PRODUCTION_ROOT = "https://game.solvanta.example";

PlayerConfigModel ReadEnvironment(const DataFolder& folder) {
  // A missing file and an empty one are treated alike.
  const std::string text = folder.Read(FILE_NAME).value_or("");
  if (text.empty()) {
    KQLog::LogWarning(
        "Missing env.json from StreamingAssets folder, defaulting to PROD values, try resetting your "
        "environment if this was unintended.");
    // Not an empty model: the constructor runs LoadDefault.
    return {};
  }
  try {
    PlayerConfigModel model = As<PlayerConfigModel>(Json::Parse(text));
    // The constructor has already done this, but the file may since have overwritten a text with
    // "".
    model.LoadDefault();
    return model;
  } catch (const JsonError& error) {
    KQLog::LogError(fmt::format("{}: {}; defaulting to PROD values", FILE_NAME, error.what()));
    // Nothing of a file that fails halfway is kept.
    return {};
  }
}

}  // namespace

void ServiceSettings::Describe(ModelTable& table) {
  MODEL_FIELDS(table, identityPoolId, recordStreamId, deliveryStreamId, adQualityAppKey, adMediationAppKey,
               attributionAppToken, attributionSecretId, attributionAppSecret, attributionTokens,
               licensingKey, supportPlatformId, supportDomain, crossPromoAppStoreURL, ipEchoAddress);
}

void WebPages::Describe(ModelTable& table) { MODEL_FIELDS(table, fanPage, privacy, terms, deleteAccount); }

void PlayerConfigModel::Describe(ModelTable& table) {
  MODEL_FIELDS(table, enviroment, appName, isProd, hasCheats, liteConfigServerToReplaceString,
               liteConfigServerReplaceString, assetManifestUrlOverride, assetRootUrlOverride, pushAppID,
               pushAPIKey, pushShortlinkDomain, services, pages);
  MODEL_LOCAL(table, endpoint);
  // Goes through the setter, so the file's value is checked and completed before it is stored.
  table.Set("Endpoint", this, &PlayerConfigModel::SetEndpoint);
}

void PlayerConfigModel::SetEndpoint(const std::string& serverRoot) {
  // Keeps the endpoint that is already there, as does a refused root below.
  if (serverRoot.empty()) return;
  if (MayRequest(serverRoot)) {
    // Trailing slashes are cut, so a root ending in "//" still gets a single one before
    // "blackjack". Don't pass a finished endpoint back in: the path would be added twice.
    endpoint = serverRoot.substr(0, serverRoot.find_last_not_of('/') + 1) + "/blackjack/api/";
  } else {
    KQLog::LogError(fmt::format(
        "{}: the endpoint must begin with https://, or with http:// on this machine; found \"{}\"", FILE_NAME,
        serverRoot));
  }
}

void PlayerConfigModel::LoadDefault() {
  if (endpoint.empty()) SetEndpoint(std::string(PRODUCTION_ROOT));
  if (enviroment.empty()) enviroment = "PROD";
  if (appName.empty()) appName = "SOLVANTA";
}

const PlayerConfigModel& ConfigManager::getConfigModel() {
  World& world = World::Get();
  // A model provided beforehand is used as it is, and no file is read.
  if (!world.Has<PlayerConfigModel>()) {
    // Without DataFolders the production values apply, with no warning logged.
    const PlayerConfigModel& model = world.Provide(std::make_unique<PlayerConfigModel>(
        world.Has<DataFolders>() ? ReadEnvironment(The<DataFolders>().shipped) : PlayerConfigModel()));
    KQLog::LogWithFilter(KQLog::LogFilter::NETWORKING, "BASE SERVER URL: " + model.endpoint);
    KQLog::Log("BASE SERVER URL: " + model.endpoint, false);
  }
  return The<PlayerConfigModel>();
}

std::string ConfigManager::GetClientVersion() {
  const DeviceFacts& facts = The<DeviceFacts>();
  // DeviceFacts is taken without a Has check, so it has to be in the World before this is called.
  return fmt::format("{}.{}", facts.applicationVersion, facts.buildNumber);
}

}  // namespace Velmora
