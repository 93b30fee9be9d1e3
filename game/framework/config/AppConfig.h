#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/value/NamedEnum.h"

namespace Velmora {

class ModelTable;

/// The settings of the in-house libraries, today of the platform service alone. The game's own are in
/// game/framework/config/ConfigManager.h, whose class has the same name.
namespace Utils::Config {

NAMED_ENUM(StoreType, Unknown, Apple, GooglePlay, Amazon, Facebook, WebGL);
NAMED_ENUM(BackendEnvironmentType, PROD, STAGE, QA1, QA2, QA3, QA4, DEMO, TRUNK, TRUNK_LIVEOPS, LT, LT_MOCK);
NAMED_ENUM(SocialAuthStrategy, Optional, AlwaysConnected);
/// The names of the ways in which a player can be signed in. The game doesn't use it yet.
struct SocialAuthProvider {
  static constexpr std::string_view Anonymous = "Anonymous", Facebook = "Facebook", Apple = "Apple";
};

/// What describes this product and its build.
struct AppConfig {
  std::optional<std::string> projectName, appName;
  std::string productName, bundleId, resourcesEditorPath, bundlesEditorPath, bundlesRootPath;
  std::string propertiesFilePath;
  float dialogScaleInterval = 0;

  StoreType storeType = StoreType::Unknown;
  std::string storeEditorUrl, storeDeviceUrl, languageEmbed;
  bool IAPEnabled = false, IAPCheatEnabled = false;

  std::string networkEndPoint, signalREndPoint, assetBundlesEndPoint, assetManifestEndPoint, assetManifestsV2;
  std::map<std::string, std::string> networkHeaders;
  bool assetBundlesEnabled = false, remoteNotifEnabled = false;

  BackendEnvironmentType environment = BackendEnvironmentType::PROD;
  std::string defaultSocialAuthProvider;
  SocialAuthStrategy socialAuthStrategy = SocialAuthStrategy::Optional;
  bool hasCheat = false, gachaEnabled = false, showDialogOnError = true, isScreenBoxed = false;

  /// The platform service: log-in, events, notifications.
  bool orvaneEnabled = false, orvaneLoggerEnabled = false;
  std::string orvaneAppKey, orvaneAppSecret, orvaneEnvironment, orvaneLogLevel, orvaneSenderId;

  /// What the application's name has beside the project's; none without a name.
  std::optional<std::string> AppRegion() const;
  const std::string& AppStoreURL() const;
  std::string_view GetStoreName() const;
  void Describe(ModelTable& table);
};

/// Reads the settings when they are first asked for: from "AppConfig.json" beside the program, or else from
/// the built-in one. The local storage may name another file than the first.
class ConfigManager {
 public:
  /// Throws when there are none.
  const AppConfig& Config();
  /// The next to ask reads them again.
  void Clear() { config.reset(); }

 private:
  std::optional<AppConfig> config;
};

}  // namespace Utils::Config
}  // namespace Velmora
