#pragma once
#include <vector>

#include "engine/device/AdMediation.h"
#include "game/remoteconfig/QualifyingRules.h"
#include "game/remoteconfig/ViewSettings.h"

namespace Velmora {

/// Where the reward of a video comes from.
NAMED_ENUM(RewardFaucet, DefaultRewardedVideoFaucet, DailyBonusUpgrade, WinCollectible, NoReward,
           NotSpecified);

/// An entry of VideoAdConfig.json: for whom it is, and at which trigger locations how often an ad comes. Each
/// location belongs to one of its view settings, whose "Data" says what the ad is and brings.
class BlackjackAdExperience {
 public:
  /// Throws a JsonError. A view setting that can't be read is logged and left out.
  BlackjackAdExperience(const Json& entry, AdType type);

  const std::string Id;
  const AdType ExperienceAdType;
  bool DoesAdExperienceQualify() const { return rules.IsActive(); }

  /// None for a location that isn't its own; the others below are for its own only.
  ViewSettings* GetViewSettingsByLocation(std::string_view location);
  std::string GetAdPlacementIdForLocation(std::string_view location);
  RewardFaucet GetFaucetForLocation(std::string_view location);
  /// For certain; it counts no visit.
  bool WillVisitingLocationTriggerAdNextTime(std::string_view location);
  void AdSuccessfullyTriggered(const std::string& location);
  void AdOptedOut(const std::string& location);

  /// Takes over the counts of the view settings that have the same ids.
  void SetAdExperienceStateFromOtherExperience(const BlackjackAdExperience& other);
  void ForceAdSettingsToTriggerNextVisit();
  void ForceAdSettingsToReset();

 private:
  void Add(ViewSettings group);

  const QualifyingRules rules;
  std::vector<ViewSettings> viewSettings;
};

}  // namespace Velmora
