#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Velmora {

class ModelTable;

/// By what the services outside the game know it. None of this stands in the source: a service without its
/// entries is off.
struct ServiceSettings {
  /// Region and pool from which analytics gets its credentials: "us-west-2:..."
  std::string identityPoolId;
  std::string recordStreamId, deliveryStreamId;
  std::string adQualityAppKey, adMediationAppKey;
  std::string supportPlatformId, supportDomain;
  /// Answers the caller's own address as plain text.
  std::string ipEchoAddress;

  // Without effect: kept for services that only a phone has
  std::string attributionAppToken;
  std::int64_t attributionSecretId = 0;
  std::vector<std::int64_t> attributionAppSecret;
  /// By the names of the events: "FirstDeal", "LevelUp25".
  std::map<std::string, std::string> attributionTokens;
  std::string licensingKey;
  std::string crossPromoAppStoreURL;

  void Describe(ModelTable& table);
};

/// The maker's pages that the game links to.
struct WebPages {
  std::string fanPage = "https://www.solvanta.example/fans";
  std::string privacy = "https://www.solvanta.example/privacy";
  std::string terms = "https://www.solvanta.example/terms";
  std::string deleteAccount = "https://www.solvanta.example/delete-account";

  void Describe(ModelTable& table);
};

/// The environment that this build plays in, from the file "env.json" which is shipped beside the program.
/// What the file leaves out is as in production.
struct PlayerConfigModel {
  /// Where the game server's operations begin: its root, which the file names, with "/blackjack/api/" behind.
  std::string endpoint;
  std::string enviroment;
  bool isProd = true;
  /// In the address of the content network the first is replaced by the second, unless it is empty.
  std::string liteConfigServerToReplaceString, liteConfigServerReplaceString;
  ServiceSettings services;
  WebPages pages;

  // Without effect today
  std::string appName;
  bool hasCheats = false;
  std::string assetManifestUrlOverride, assetRootUrlOverride;
  std::string pushAppID, pushAPIKey, pushShortlinkDomain;

  PlayerConfigModel() { LoadDefault(); }
  /// In place of what is empty.
  void LoadDefault();
  void SetEndpoint(const std::string& serverRoot);
  void Describe(ModelTable& table);
};

/// What this run of the game was configured with from outside. What is built in stands in CommonConfig and
/// BlackJackConfig.
struct ConfigManager {
  /// Read at the first call, and the same from then on. A test may provide its own to the World.
  static const PlayerConfigModel& getConfigModel();
  static const std::string& GetBaseUrl() { return getConfigModel().endpoint; }
  /// Version and build number: "1.0.0.1".
  static std::string GetClientVersion();
  static bool CheatsAllowed() { return getConfigModel().hasCheats && !getConfigModel().isProd; }
};

}  // namespace Velmora
