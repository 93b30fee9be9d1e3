#include "game/ads/BlackjackAdExperience.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/value/json/JsonType.h"
#include "game/framework/KQLog.h"

namespace Velmora {

BlackjackAdExperience::BlackjackAdExperience(const Json& entry, AdType type) try
    : Id(As<std::string>(entry["Id"])), ExperienceAdType(type), rules(entry["Conditions"]) {
  viewSettings.Read(entry, "Blackjack Ad Experience: " + Id, "0 View settings were parsed.",
                    [this](ViewSettings group) { Add(std::move(group)); });
} catch (const JsonError& error) {
  KQLog::LogError(
      fmt::format("Blackjack Ad Experience {}: Error parsing config. Skipping experience because {}",
                  entry["Id"].Text(), error.what()));
  throw;
}

void BlackjackAdExperience::Add(ViewSettings group) {
  if (const auto taken = viewSettings.FindTakenLocation(group)) {
    throw JsonError(0, fmt::format("ViewSetting associated with location:{} already defined in {} "
                                   "experience, ignoring this ViewSetting.",
                                   *taken, Id));
  }
  const bool isIdTaken = viewSettings.GetViewSettingsById(group.SettingsId);
  viewSettings.Add(std::move(group));
  // It serves its locations all the same, but takes over no counts.
  if (isIdTaken) throw JsonError(0, "its SettingsId is that of an earlier one.");
}

bool BlackjackAdExperience::IsExperienceConfiguredForLocation(std::string_view location) {
  return viewSettings.GetViewSettingsByLocation(location);
}

const Json& BlackjackAdExperience::DataAt(std::string_view location, std::string_view key) {
  static const Json NONE{};
  const ViewSettings* const group = viewSettings.GetViewSettingsByLocation(location);
  return group ? group->Data[key] : NONE;
}

std::string BlackjackAdExperience::GetAdPlacementIdForLocation(std::string_view location) {
  return std::string(DataAt(location, "AdPlacementId_android").TextOnly());
}

RewardFaucet BlackjackAdExperience::GetFaucetForLocation(std::string_view location) {
  const std::string name(DataAt(location, "Faucet").TextOnly());
  for (const RewardFaucet faucet : AllOf<RewardFaucet>()) {
    if (name == NameOf(faucet) || ParseWhole(name) == int(faucet)) return faucet;
  }
  return RewardFaucet::NoReward;
}

bool BlackjackAdExperience::CanTriggerAd(std::string_view location) {
  return viewSettings.GetViewSettingsByLocation(location)->CanTriggerView();
}

bool BlackjackAdExperience::DoesVisitingLocationTriggerAd(const std::string& location) {
  return viewSettings.GetViewSettingsByLocation(location)->TryToTriggerLocation(location);
}

void BlackjackAdExperience::AdSuccessfullyTriggered(const std::string& location) {
  KQLog::Log(fmt::format("Ad experience {} successfully triggered for location: {} of ad type:{}!", Id,
                         location, NameOf(ExperienceAdType)));
  viewSettings.GetViewSettingsByLocation(location)->TriggeredViewSuccessfully(location);
  for (ViewSettings& group : viewSettings) group.RelatedViewSeen();
}

void BlackjackAdExperience::AdOptedOut(const std::string& location) {
  KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS,
                       fmt::format("Ad experience {} opted out of ad for location: {}!", Id, location));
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
