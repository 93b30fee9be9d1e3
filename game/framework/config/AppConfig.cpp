/*
 * Finds the product's settings, reads them into an AppConfig and keeps that for later calls.
 * ConfigManager::Config tries the shipped data folder first, where the local storage may name
 * another file, and then the text built into the resources. Both texts go through ReadSettings,
 * which starts from the defaults and lays each readable setting over them. The small AppConfig
 * methods derive the region, store address and store name from what was read.
 */
#include "game/framework/config/AppConfig.h"

#include <stdexcept>

#include "engine/assets/Bundle.h"
#include "engine/device/DeviceFacts.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "engine/world/Log.h"
#include "engine/world/World.h"

namespace Velmora::Utils::Config {
namespace {

constexpr std::string_view FILE_NAME = "AppConfig.json";
constexpr std::string_view OTHER_FILE_KEY = "APP_CONFIG_PATH_OVERRIDE";

/// A setting that can't be read is logged and keeps its default.
AppConfig ReadSettings(std::string_view text) {
  AppConfig config;
  // Text that isn't JSON at all throws from here, outside the loop's try, and is left to the
  // caller.
  const Json settings = Json::Parse(text);
  for (const auto [key, value] : settings.Members()) {
    try {
      // Each setting is wrapped in an object of its own, so an error in one can't stop the others:
      // if "hasCheat" can't be read, it stays false and "appName" is still taken.
      ReadJson(Json::Object({{key, value}}), config);
    } catch (const JsonError& error) {
      LogError("[ConfigManager] " + std::string(error.what()));
    }
  }
  return config;
}

std::string TextOf(const DataFolder& folder, const std::string& name) {
  const std::optional<std::string> text = folder.Read(name);
  if (!text) {
    LogLine(
        "[ConfigManager] Missing AppConfig.json from StreamingAssets folder. Defaulting to PROD values via "
        "Resources folder. Try resetting your environment if this was unintended.");
  }
  // A missing file and an empty one look the same to the caller.
  return text.value_or("");
}

std::optional<AppConfig> ReadShipped() {
  // A World without data folders goes straight on to the built-in settings.
  if (!World::Get().Has<DataFolders>()) return {};
  const DataFolder& folder = The<DataFolders>().shipped;
  KeyValueStore& store = The<KeyValueStore>();
  std::string name = store.GetText(OTHER_FILE_KEY, FILE_NAME);
  try {
    std::string text = TextOf(folder, name);
    // The other file is missing or empty: forget it and try the usual name at once, in the same
    // call.
    if (text.empty() && store.Has(OTHER_FILE_KEY)) {
      store.Delete(OTHER_FILE_KEY);
      name = FILE_NAME;
      text = TextOf(folder, name);
    }
    if (!text.empty()) {
      LogLine("[ConfigManager] Loading configuration from StreamingAssets/" + name);
      return ReadSettings(text);
    }
    LogLine("[ConfigManager] No AppConfig in StreamingAssets");
  } catch (const JsonError& error) {
    LogError("[ConfigManager] Exception loading configuration from StreamingAssets: " +
             std::string(error.what()));
    // Forgets the other file here too, so that the next reading starts with the usual name. This
    // time the built-in settings take over.
    store.Delete(OTHER_FILE_KEY);
  }
  return {};
}

}  // namespace

std::optional<std::string> AppConfig::AppRegion() const {
  // Without a project name there is nothing to take out, and the whole name is returned. Otherwise
  // "HubStage" in the project "Hub" gives "Stage".
  if (!appName || !projectName || projectName->empty()) return appName;
  return Replace(*appName, *projectName, "");
}

const std::string& AppConfig::AppStoreURL() const {
  // The reference points into this AppConfig and must not outlive it.
  return The<DeviceFacts>().RunsInEditor() ? storeEditorUrl : storeDeviceUrl;
}

std::string_view AppConfig::GetStoreName() const {
  if (storeType == StoreType::GooglePlay) return "gp";
  if (storeType == StoreType::Amazon) return "amz";
  // Stands for the remaining store types too, Unknown among them.
  return "android";
}

void AppConfig::Describe(ModelTable& table) {
  MODEL_FIELDS(table, projectName, appName, productName, bundleId, resourcesEditorPath, bundlesEditorPath,
               bundlesRootPath, propertiesFilePath, dialogScaleInterval, storeType, storeEditorUrl,
               storeDeviceUrl, languageEmbed, IAPEnabled, IAPCheatEnabled, networkEndPoint, signalREndPoint,
               assetBundlesEndPoint, assetManifestEndPoint, assetManifestsV2, networkHeaders,
               assetBundlesEnabled, remoteNotifEnabled, environment, defaultSocialAuthProvider,
               socialAuthStrategy, hasCheat, gachaEnabled, showDialogOnError, isScreenBoxed, orvaneEnabled,
               orvaneLoggerEnabled, orvaneAppKey, orvaneAppSecret, orvaneEnvironment, orvaneLogLevel,
               orvaneSenderId);
}

const AppConfig& ConfigManager::Config() {
  // Read once and then kept. The returned reference holds until Clear is called.
  if (!config) config = ReadShipped();
  if (!config) {
    const std::optional<std::string> builtIn = The<Resources>().Text("AppConfig");
    // `config` is still empty when this throws, so the next call searches again from the start.
    if (!builtIn) throw std::runtime_error("AppConfig.json not found.");
    LogLine("ConfigManager: Loading configuration from Resources/AppConfig.json");
    config = ReadSettings(*builtIn);
  }
  return *config;
}

}  // namespace Velmora::Utils::Config
