#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/net/models/Challenges.h"
#include "game/net/models/Common.h"

namespace Velmora {

struct DailyBonus;
struct Unlockables;

/// A promotion that the player takes part in.
struct Promo {
  std::string enabled;
  std::optional<TimeSpan> duration;
  std::string group, id;
  void Describe(ModelTable& table);
};

/// Where the texts are that the player has to accept.
struct TermsOfService {
  std::string termsOfServiceUrl, privacyPolicyUrl;
  void Describe(ModelTable& table);
};

/// Where the content network is.
struct Assets {
  struct Bundle {
    int currentVersion = 0;
    std::string route, bundle;
    void Describe(ModelTable& table);
  };
  std::string rootCdnUrl;
  void Describe(ModelTable& table);
};

/// Under which identities the server knows the player.
struct AuthenticationsActive {
  bool isAppleAuthed = false, isAnonymous = false;
  std::string facebookAuthMode;  ///< "FullyAuthed" or "NotFBAuthed"

  /// "FBAU", "Apple" or "Anon".
  std::string GetSingleAuthMode() const;
  void Describe(ModelTable& table);
};

/// What a session begins with: who the player is, what he has and what he may do.
struct StartUpInfo : ModelWithCommon {
  /// Authenticates every later request.
  std::string accessToken;
  /// Absent or 0: this session has no heartbeat.
  std::optional<int> heartbeatIntervalSeconds;
  bool sendDeviceInfo = false;
  std::string accountId, accountSupportCode, sessionId;
  std::string assetManifestUrl, assetRootUrl;
  bool canHaveVideoAd = false;
  std::shared_ptr<LevelInfo> levelInfo;
  int finalLevel = 0;
  std::shared_ptr<Unlockables> unlockables;
  std::vector<StripUnlockStatus> stripsUnlocked;
  std::shared_ptr<JackpotInfo> jackpots;
  /// Free chips are offered to players who fall below the value.
  bool washingtonStateFlowEnabled = false;
  int washingtonStateFlowValue = 0;
  std::shared_ptr<DailyBonus> dailyBonus;
  DateTime nextHourlyBonusWheelCollectAt, nextVideoBonusCollectAt;
  std::vector<Promo> promos;
  std::map<std::string, int> economyVersions;
  /// None: accepted before.
  std::optional<TermsOfService> pendingTermsOfService;
  Decimal userLTS;  ///< what the player has spent in his life
  std::optional<DateTime> lastPurchaseDate;
  std::string orvaneToken, afToken, playerAuthMode;
  AuthenticationsActive authenticationsActive;

  int InventoryVersion() const;
  bool IsStripUnlocked() const;
  /// Leads the addresses to where the content network keeps its files now.
  void LoadOverrideConfig();
  void Announce() const;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
