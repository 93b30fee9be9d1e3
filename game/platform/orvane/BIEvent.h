/*
 * Holds the data of an analysts' event: the base record of the stream, and an event that can
 * address several channels at once. Each Add method fills the fields of one channel through With
 * and returns the same event, so calls can be chained. A sink then asks the Uses method of its
 * channel, which looks at names and not at parameters. Nothing is sent or checked here.
 */
#pragma once
// An event for the analysts, in the form that all of the maker's games share. This game has a sink for such
// events, `OrvaneLogger`; its own analytics are in game/analytics.
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/platform/orvane/BIEventDetails.h"

namespace Velmora {

/// What every record of the stream says.
struct BIEventBaseData {
  // Short codes for the group argument of AddStreamEvent; they are plain text, so the compiler
  // doesn't stop another string.
  static constexpr const char *BOOTSTRAP = "b", *GAME = "g", *GACHAGAME = "ga", *PERIODICBONUS = "pb",
                              *SOCIAL = "s", *COUPON = "c", *PROGRESSIVES = "pg", *BOOSTER = "bs",
                              *COLLECTION = "cl", *EXTRA = "x", *META = "m", *DICEGAME = "dg",
                              *TUTORIAL = "t", *PURCHASE = "p", *REWARDS = "r", *GAMEPROGRESSION = "gp",
                              *QUEST = "q", *SAGA = "j", *GIFTING = "gf", *ALBUM = "al";
  using Flag = std::optional<bool>;
  using Number = std::optional<std::int64_t>;
  using Text = std::optional<std::string>;

  // The optional fields tell "not known" from false, 0 or empty text, which the plain numbers
  // below can't do: those hold 0 until they are set.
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

/// One event for up to four channels; a sink takes the one that it serves:
/// `BIEvent().AddStreamEvent(BIEventBaseData::GAME, "spin").AddOrvaneEvent("Game.Play", parameters)`.
struct BIEvent {
  using Text = std::optional<std::string>;

  Text StreamEventGroup, StreamEventName;
  std::optional<BIEventDetails> StreamDetails;
  Json CustomStreamDetails;
  // Needs both group and name; AddStreamEvent sets the two together. Details alone don't make it a
  // stream event.
  bool UsesStream() const { return StreamEventGroup && StreamEventName; }
  BIEvent& AddStreamEvent(std::string group, std::string name) {
    return With(StreamEventGroup, group).With(StreamEventName, name);
  }
  BIEvent& AddStreamDetails(BIEventDetails details) { return With(StreamDetails, details); }
  BIEvent& AddCustomDetails(Json details) { return With(CustomStreamDetails, details); }

  Text FBEventName, FBCurrency;
  std::optional<float> FBValueToSum;
  float FBPurchase = 0;
  Json FBParameters;
  bool UsesFB() const { return FBEventName.has_value(); }
  BIEvent& AddFBEvent(std::string name, std::optional<float> valueToSum, Json parameters) {
    return With(FBEventName, name).With(FBValueToSum, valueToSum).With(FBParameters, parameters);
  }
  // Shares the name and parameters with AddFBEvent, so of the two the later call wins there. An
  // FBValueToSum set before stays as it was.
  BIEvent& AddFBPurchase(float amount, std::string currency, Json parameters) {
    return With(FBEventName, "FB Purchase")
        .With(FBPurchase, amount)
        .With(FBCurrency, currency)
        .With(FBParameters, parameters);
  }

  Text AppAnalyticsEventName;
  Json AppAnalyticsParameters;
  bool UsesAppAnalytics() const { return AppAnalyticsEventName.has_value(); }
  BIEvent& AddAppAnalyticsEvent(std::string name, Json parameters) {
    return With(AppAnalyticsEventName, name).With(AppAnalyticsParameters, parameters);
  }

  Text OrvaneEventName;
  Json OrvaneParameters;
  bool UsesOrvane() const { return OrvaneEventName.has_value(); }
  BIEvent& AddOrvaneEvent(std::string name, Json parameters) {
    return With(OrvaneEventName, name).With(OrvaneParameters, parameters);
  }

 private:
  // Takes the value as its own copy and moves it into the field. The reference it returns is to
  // this event, so a chain begun on a temporary must be used or copied within the same statement.
  BIEvent& With(auto& field, auto value) {
    field = std::move(value);
    return *this;
  }
};

}  // namespace Velmora
