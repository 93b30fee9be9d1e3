#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/remoteconfig/TriggerLocationConfig.h"

namespace Velmora {

/// How often a popup or an ad is shown: after so many triggers of its locations, not too soon after a related
/// one, so often in a session and so often in an interval of hours, which outlasts the session.
///
///     if (settings.CanTriggerView() && settings.TryToTriggerLocation(location)) {
///       ... show it ...
///       settings.TriggeredViewSuccessfully(location);
class ViewSettings {
 public:
  explicit ViewSettings(const Json& json);

  std::string SettingsId;
  /// For its owner.
  Json Data;

  /// Whether the limits allow one more view.
  bool CanTriggerView() const;
  /// One visit; answers whether the view is due.
  bool TryToTriggerLocation(const std::string& location);
  void TriggeredViewSuccessfully(const std::string& location);
  /// Another view of the same owner has been seen.
  void RelatedViewSeen();
  /// What is stored stays.
  void ResetViewSettings();
  /// The next visit shows it, if limits and cool-down allow.
  void PrimeViewToTrigger();
  void SetStateFromOtherSettings(const ViewSettings& other);

  /// Whether the next visit could show it.
  bool CanTriggerSettingsRightNow() const;
  /// None for a location that isn't its own.
  TriggerLocationConfig* GetLocationConfigFromLocation(std::string_view location);
  std::vector<std::string> GetAssociatedLocations() const;
  double GetCurrentSecondsLeftInCooldown() const;
  double GetIntervalSecondsLeft() const;
  int GetTriggersRemainingToShow() const { return triggersNeeded - locationTriggersSeen; }
  int ViewCountRemaining() const;

 private:
  struct Interval {
    int viewsPerInterval;
    float hours;
    std::vector<float> changePattern;
    int shownCount = 0, intervalsSeenCount = 0;
    DateTime resetTime;
  };

  void RestoreInterval();
  void CountInInterval();

  std::vector<TriggerLocationConfig> locationConfigs;
  std::optional<int> viewsPerSession;
  std::optional<Interval> interval;
  int triggersNeeded, minutesSinceRelatedView;
  std::vector<int> triggersNeededChangePattern, minutesSinceRelatedViewChangePattern;
  bool resetAllConfigsOnAnyRelatedSeen, dontResetAllConfigsOnSuccessfulTrigger;

  int shownCount = 0, locationTriggersSeen = 0;
  DateTime lastTimeAnyRelatedSeen;
};

}  // namespace Velmora
