#include "game/ads/BlackjackAdExperience.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/value/JsonType.h"
#include "engine/value/Text.h"
#include "game/framework/KQLog.h"
#include "game/remoteconfig/ConfigReading.h"

namespace Velmora {
namespace {

std::string TextIn(const Json& value) { return std::string(value.Is(Json::Kind::Text) ? value.Text() : ""); }

}  // namespace

BlackjackAdExperience::BlackjackAdExperience(const Json& entry, AdType type)
    : Id(As<std::string>(entry["Id"])), ExperienceAdType(type), rules(entry["Conditions"]) {
  if (!entry.Is(Json::Kind::Object)) Unexpected(entry, "an object");
  if (!entry["ViewSettings"].HasValue()) return;
  ReadEach(entry["ViewSettings"], "a view setting of the ad experience " + Id,
           [this](const Json& group) { Add(ViewSettings(group)); });
  if (viewSettings.empty()) throw JsonError(entry.Line(), "0 View settings were parsed.");
}

void BlackjackAdExperience::Add(ViewSettings group) {
  for (const std::string& location : group.GetAssociatedLocations()) {
    if (!GetViewSettingsByLocation(location)) continue;
    throw JsonError(0, fmt::format("ViewSetting associated with location:{} already defined in {} "
                                   "experience, ignoring this ViewSetting.",
                                   location, Id));
  }
  viewSettings.push_back(std::move(group));
}

ViewSettings* BlackjackAdExperience::GetViewSettingsByLocation(std::string_view location) {
  for (ViewSettings& group : viewSettings) {
    if (group.GetLocationConfigFromLocation(location)) return &group;
  }
  return nullptr;
}

std::string BlackjackAdExperience::GetAdPlacementIdForLocation(std::string_view location) {
  return TextIn(GetViewSettingsByLocation(location)->Data["AdPlacementId_android"]);
}

RewardFaucet BlackjackAdExperience::GetFaucetForLocation(std::string_view location) {
  const std::string name = TextIn(GetViewSettingsByLocation(location)->Data["Faucet"]);
  for (const RewardFaucet faucet : AllOf<RewardFaucet>()) {
    if (name == NameOf(faucet) || ParseWhole(name) == int(faucet)) return faucet;
  }
  return RewardFaucet::NoReward;
}

bool BlackjackAdExperience::WillVisitingLocationTriggerAdNextTime(std::string_view location) {
  ViewSettings& group = *GetViewSettingsByLocation(location);
  return group.GetLocationConfigFromLocation(location)->CouldTriggerLocationRightNow(true) &&
         group.CanTriggerSettingsRightNow();
}

void BlackjackAdExperience::AdSuccessfullyTriggered(const std::string& location) {
  KQLog::Log(fmt::format("Ad experience {} successfully triggered for location: {} of ad type:{}!", Id,
                         location, NameOf(ExperienceAdType)));
  GetViewSettingsByLocation(location)->TriggeredViewSuccessfully(location);
  for (ViewSettings& group : viewSettings) group.RelatedViewSeen();
}

void BlackjackAdExperience::AdOptedOut(const std::string& location) {
  KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS,
                       fmt::format("Ad experience {} opted out of ad for location: {}!", Id, location));
  ViewSettings& group = *GetViewSettingsByLocation(location);
  if (EqualIgnoringCase(group.Data["OptOutStillCausesTrigger"].Text(), "true"))
    group.TriggeredViewSuccessfully(location);
}

void BlackjackAdExperience::SetAdExperienceStateFromOtherExperience(const BlackjackAdExperience& other) {
  for (const ViewSettings& theirs : other.viewSettings) {
    const auto mine = std::ranges::find(viewSettings, theirs.SettingsId, &ViewSettings::SettingsId);
    if (!theirs.SettingsId.empty() && mine != viewSettings.end()) mine->SetStateFromOtherSettings(theirs);
  }
}

void BlackjackAdExperience::ForceAdSettingsToTriggerNextVisit() {
  for (ViewSettings& group : viewSettings) group.PrimeViewToTrigger();
}

void BlackjackAdExperience::ForceAdSettingsToReset() {
  for (ViewSettings& group : viewSettings) group.ResetViewSettings();
}

}  // namespace Velmora
