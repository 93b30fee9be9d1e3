/*
 * Turns the base record of an analysts' event into JSON text, leaving out fields that hold
 * nothing.
 */
#include "game/platform/orvane/BIEvent.h"

#include "engine/value/json/ModelTable.h"

namespace Velmora {

void BIEventBaseData::Describe(ModelTable& table) {
  MODEL_FIELDS(table, IncompleteData, ServerTimeMS, PlayerID, KQAID, SupportCode, SessionID, Environment,
               RealTime, AppBuild, AppVersion, GamePlatform, BalanceChips, BalanceLoyalty, BalancePremium,
               ProgressionLevel, ProgressionPoints, ExperiencePoints, VIPTier, VIPValue, ABTestGroups,
               LoyaltyLocked, Monetizer, ConnectedServices, ConnectedServiceIds, EventGroup, EventName,
               EventDetails, DeviceLocationCountryFromIPMatch, SocialNetwork, Tiers, ClubId);
}

std::string BIEventBaseData::ToJson() const {
  // The qualifier is needed: inside the class a plain ToJson would find this member, which hides
  // the free function.
  const Json all = Velmora::ToJson(*this);
  Json present = Json::Object();
  for (const auto [name, value] : all.Members()) {
    // An unset optional such as PlayerID is dropped here.
    if (value.HasValue()) present.Set(name, value);
  }
  return present.Write();
}

}  // namespace Velmora
