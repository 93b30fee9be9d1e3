#include "game/platform/orvane/BIEvent.h"

#include <fmt/format.h>

#include "engine/value/ModelTable.h"

namespace Velmora {
namespace {

/// Each between two blanks.
constexpr std::string_view DETAILS =
 " ";

}  // namespace

BIEventDetails& BIEventDetails::Set(std::string_view name, Json value) {
  if (DETAILS.find(fmt::format(" {} ", name)) == DETAILS.npos) {
    throw std::invalid_argument(fmt::format("An event has no detail {}", name));
  }
  fields.Set(name, std::move(value));
  return *this;
}

BIEventDetails& BIEventDetails::Merge(const BIEventDetails& other) {
  for (const auto [name, value] : other.fields.Members()) {
    if (value.HasValue()) fields.Set(name, value);
  }
  return *this;
}

void BIEventDetails::AddBoosterPair(const std::string& boosterId, const std::string& amount) {
  fields.Slot("BoosterAwarded").Add(Json::Object({{"BoosterId", boosterId}, {"Amount", amount}}));
}

void BIEventBaseData::Describe(ModelTable& table) {
  MODEL_FIELDS(table, IncompleteData, ServerTimeMS, PlayerID, KQAID, SupportCode, SessionID, Environment, RealTime, AppBuild,
               AppVersion, GamePlatform, BalanceChips, BalanceLoyalty, BalancePremium, ProgressionLevel, ProgressionPoints,
               ExperiencePoints, VIPTier, VIPValue, ABTestGroups, LoyaltyLocked, Monetizer, ConnectedServices, ConnectedServiceIds,
               EventGroup, EventName, EventDetails, DeviceLocationCountryFromIPMatch, SocialNetwork, Tiers, ClubId);
}

std::string BIEventBaseData::ToJson() const {
  const Json all = Velmora::ToJson(*this);
  Json present = Json::Object();
  for (const auto [name, value] : all.Members()) {
    if (value.HasValue()) present.Set(name, value);
  }
  return present.Write();
}

}  // namespace Velmora
