#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"

namespace Velmora {

class ModelTable;

/// What a session begins with: who the player is, what he has and what he may do.
struct StartUpInfo {
  /// Authenticates every later request.
  std::string accessToken;
  /// Absent or 0: this session has no heartbeat.
  std::optional<int> heartbeatIntervalSeconds;
  bool sendDeviceInfo = false;
  std::string accountId, accountSupportCode, sessionId;
  std::string assetManifestUrl, assetRootUrl;
  bool canHaveVideoAd = false;
  int finalLevel = 0;
  /// Free chips are offered to players who fall below the value.
  bool washingtonStateFlowEnabled = false;
  int washingtonStateFlowValue = 0;
  DateTime nextHourlyBonusWheelCollectAt, nextVideoBonusCollectAt;
  std::map<std::string, int> economyVersions;
  Decimal userLTS;  ///< what the player has spent in his life
  std::optional<DateTime> lastPurchaseDate;
  std::string orvaneToken;

  /// Leads the addresses to where the content network keeps its files now.
  void LoadOverrideConfig();
  void Describe(ModelTable& table);
};

}  // namespace Velmora
