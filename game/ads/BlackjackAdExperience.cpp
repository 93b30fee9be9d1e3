/*
 * Answers for one configured ad whether a location may show it, with which placement and which
 * reward, and keeps its view state up to date. Each question goes to the view settings of the
 * location, either for a value of their Data or for their trigger state. A visit asks CanTriggerAd
 * before DoesVisitingLocationTriggerAd; AdSuccessfullyTriggered or AdOptedOut then reports how it
 * went on.
 */
#include "game/ads/BlackjackAdExperience.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/value/json/JsonType.h"
#include "game/framework/KQLog.h"

namespace Velmora {

BlackjackAdExperience::BlackjackAdExperience(const Json& entry, AdType type)
    : Id(As<std::string>(entry["Id"])),
      ExperienceAdType(type),
      viewSettings(entry["ViewSettings"]),
      rules(entry["Conditions"]) {}

bool BlackjackAdExperience::IsExperienceConfiguredForLocation(std::string_view location) {
  return viewSettings.GetViewSettingsByLocation(location);
}

const Json& BlackjackAdExperience::DataAt(std::string_view location, std::string_view key) {
  // A reference is returned, so the empty value has to outlive the call.
  static const Json NONE{};
  const ViewSettings* const group = viewSettings.GetViewSettingsByLocation(location);
  return group ? group->Data[key] : NONE;
}

std::string BlackjackAdExperience::GetAdPlacementIdForLocation(std::string_view location) {
  return std::string(DataAt(location, "AdPlacementId_android").TextOnly());
}

RewardFaucet BlackjackAdExperience::GetFaucetForLocation(std::string_view location) {
  return As(DataAt(location, "Faucet"), RewardFaucet::NoReward);
}

bool BlackjackAdExperience::CanTriggerAd(std::string_view location) {
  // The location must be one that IsExperienceConfiguredForLocation accepts, as its group is used
  // without a check.
  return viewSettings.GetViewSettingsByLocation(location)->CanTriggerView();
}

bool BlackjackAdExperience::DoesVisitingLocationTriggerAd(const std::string& location) {
  return viewSettings.GetViewSettingsByLocation(location)->TryToTriggerLocation(location);
}

void BlackjackAdExperience::AdSuccessfullyTriggered(const std::string& location) {
  KQLog::Log(fmt::format("Ad experience {} successfully triggered for location: {} of ad type:{}!", Id,
                         location, NameOf(ExperienceAdType)));
  viewSettings.GetViewSettingsByLocation(location)->TriggeredViewSuccessfully(location);
  // Goes to all groups, the location's own included, after that one has noted its view.
  for (ViewSettings& group : viewSettings) group.RelatedViewSeen();
}

void BlackjackAdExperience::AdOptedOut(const std::string& location) {
  KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS,
                       fmt::format("Ad experience {} opted out of ad for location: {}!", Id, location));
  // With this set, in upper or lower case, a refusal is noted like a shown ad, but RelatedViewSeen
  // is not called.
  if (EqualIgnoringCase(DataAt(location, "OptOutStillCausesTrigger").Text(), "true"))
    viewSettings.GetViewSettingsByLocation(location)->TriggeredViewSuccessfully(location);
}

void BlackjackAdExperience::ForceAdSettingsToTriggerNextVisit() {
  for (ViewSettings& group : viewSettings) group.PrimeViewToTrigger();
}

void BlackjackAdExperience::ForceAdSettingsToReset() {
  for (ViewSettings& group : viewSettings) group.ResetViewSettings();
}

}  // namespace Velmora
