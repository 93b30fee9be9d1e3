#pragma once
#include "engine/device/AdMediation.h"
#include "game/framework/published/PublishedWords.h"
#include "game/remoteconfig/QualifyingRules.h"
#include "game/remoteconfig/ViewSettingsList.h"

namespace Velmora {

/// An entry of VideoAdConfig.json: for whom it is, and at which trigger locations how often an ad comes. Each
/// location belongs to one of its view settings, whose "Data" says what the ad is and brings.
class BlackjackAdExperience {
 public:
  BlackjackAdExperience(const Json& entry, AdType type);

  const std::string Id;
  const AdType ExperienceAdType;
  ViewSettingsList viewSettings;

  bool DoesAdExperienceQualify() const { return rules.IsActive(); }
  bool IsExperienceConfiguredForLocation(std::string_view location);
  // Empty, and `NoReward`, where it says nothing that can be used.
  std::string GetAdPlacementIdForLocation(std::string_view location);
  RewardFaucet GetFaucetForLocation(std::string_view location);

  // These are for its own locations only.
  bool CanTriggerAd(std::string_view location);
  /// One visit.
  bool DoesVisitingLocationTriggerAd(const std::string& location);
  void AdSuccessfullyTriggered(const std::string& location);
  void AdOptedOut(const std::string& location);

  void ForceAdSettingsToTriggerNextVisit();
  void ForceAdSettingsToReset();

 private:
  const Json& DataAt(std::string_view location, std::string_view key);

  const QualifyingRules rules;
};

}  // namespace Velmora
