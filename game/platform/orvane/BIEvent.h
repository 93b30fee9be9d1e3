#pragma once
// An event for the analysts, in the form that all of the maker's games share. This game has a sink for such
// events, `OrvaneLogger`; its own analytics are in game/analytics.
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/value/Json.h"

namespace Velmora {

class ModelTable;

/// Those of some three hundred details that concern one event: `details.Set("GameName", "SingleDeck")`.
class BIEventDetails {
 public:
  static constexpr int LOBBYNAME_GAMES = 0, LOBBYNAME_REWARDS = 1, LOBBYNAME_WALLET = 2, LOBBYNAME_SAGA = -1,
                       LOBBYNAME_GACHA = 2, LOBBYNAME_COLLECTION = 2;
  static constexpr const char* FREE_SPIN = "FreeSpin";

  /// Throws `std::invalid_argument` for a name that the analysts don't know.
  BIEventDetails& Set(std::string_view name, Json value);
  /// What the other has replaces what this has.
  BIEventDetails& Merge(const BIEventDetails& other);
  void AddBoosterPair(const std::string& boosterId, const std::string& amount);
  const Json& Fields() const { return fields; }

 private:
  Json fields = Json::Object();
};

/// What every record of the stream says.
struct BIEventBaseData {
  static constexpr const char *BOOTSTRAP = "b", *GAME = "g", *GACHAGAME = "ga", *PERIODICBONUS = "pb",
                              *SOCIAL = "s", *COUPON = "c", *PROGRESSIVES = "pg", *BOOSTER = "bs",
                              *COLLECTION = "cl", *EXTRA = "x", *META = "m", *DICEGAME = "dg",
                              *TUTORIAL = "t", *PURCHASE = "p", *REWARDS = "r", *GAMEPROGRESSION = "gp",
                              *QUEST = "q", *SAGA = "j", *GIFTING = "gf", *ALBUM = "al";
  using Flag = std::optional<bool>;
  using Number = std::optional<std::int64_t>;
  using Text = std::optional<std::string>;

  Flag IncompleteData;
  std::int64_t ServerTimeMS = 0;
  Number PlayerID;
  Text KQAID, SupportCode, SessionID, Environment;
  std::int64_t RealTime = 0;
  int AppBuild = 0;
  Text AppVersion, GamePlatform;
  Number BalanceChips, BalanceLoyalty;
  std::int64_t BalancePremium = 0;
  Number ProgressionLevel, ProgressionPoints, ExperiencePoints, VIPTier;
  std::int64_t VIPValue = 0;
  Json ABTestGroups;
  Flag LoyaltyLocked, Monetizer;
  std::optional<std::vector<std::string>> ConnectedServices, ConnectedServiceIds;
  Text EventGroup, EventName;
  Json EventDetails;
  Text DeviceLocationCountryFromIPMatch;
  std::optional<std::map<std::string, int>> SocialNetwork;
  std::optional<std::map<std::string, std::string>> Tiers;
  Text ClubId;

  /// Without what is absent.
  std::string ToJson() const;
  void Describe(ModelTable& table);
};

/// One event for up to four channels; a sink takes the one that it serves.
struct BIEvent {
  struct Stream {
    std::string group, name;
    BIEventDetails details;
    Json customDetails;
  };
  struct Facebook {
    std::string name = "FB Purchase";
    std::optional<float> valueToSum;
    float purchase = 0;
    std::string currency;
    Json parameters;
  };
  struct Named {
    std::string name;
    Json parameters;
  };

  std::optional<Stream> stream;
  std::optional<Facebook> facebook;
  std::optional<Named> appAnalytics, orvane;
};

}  // namespace Velmora
