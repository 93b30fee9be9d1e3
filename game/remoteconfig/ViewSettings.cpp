/*
 * Decides when a view is due and keeps the counts behind that decision. A visit goes through
 * TryToTriggerLocation, which counts triggers of the location configs and then checks the
 * cool-down; the limits per session and per interval are a separate question, CanTriggerView,
 * which the caller has to ask as well. Once the view is shown, TriggeredViewSuccessfully must
 * follow: it starts the cool-down, follows the change patterns and counts the view. Session counts
 * live in memory, while the interval's state goes to the KeyValueStore under SettingsId and is
 * read back by the constructor.
 */
#include "game/remoteconfig/ViewSettings.h"

#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/value/json/JsonType.h"
#include "game/framework/KQLog.h"
#include "game/remoteconfig/FrequencyRecords.h"

namespace Velmora {

using namespace FrequencyRecords;

ViewSettings::ViewSettings(const Json& json)
    : SettingsId(As<std::string>(json["SettingsId"])),
      Data(json["Data"]),
      viewsPerSession(As<std::optional<int>>(json["ViewsPerSession"])),
      triggersNeeded(std::max(1, As<int>(json["TriggersNeeded"]))),
      minutesSinceRelatedView(std::max(0, As<int>(json["MinutesSinceRelatedView"]))),
      triggersNeededChangePattern(As<std::vector<int>>(json["TriggersNeededChangePattern"])),
      minutesSinceRelatedViewChangePattern(
          As<std::vector<int>>(json["MinutesSinceRelatedViewChangePattern"])),
      resetAllConfigsOnAnyRelatedSeen(As<bool>(json["ResetAllConfigsOnAnyRelatedSeen"])),
      dontResetAllConfigsOnSuccessfulTrigger(As<bool>(json["DontResetAllConfigsOnSuccessfulTrigger"])) {
  for (const Json& entry : json["LocationConfigs"].Items()) locationConfigs.emplace_back(entry);
  // An interval needs both its number of views and its length. If either is absent, interval stays
  // empty and sets no limit.
  if (!json["ViewsPerInterval"].HasValue() || !json["IntervalInHours"].HasValue()) return;
  interval = Interval{As<int>(json["ViewsPerInterval"]), As<float>(json["IntervalInHours"]),
                      As<std::vector<float>>(json["IntervalChangePattern"])};
  // The id is part of the storage keys, so settings without one start with a fresh interval, and
  // CountInInterval stores nothing for them.
  if (!SettingsId.empty()) RestoreInterval();
}

bool ViewSettings::CanTriggerView() const {
  if (viewsPerSession.value_or(NO_LIMIT) != NO_LIMIT && shownCount >= *viewsPerSession) return false;
  // Without an interval the seconds left are 0, so the left side is already true and the empty
  // optional is not dereferenced.
  return GetIntervalSecondsLeft() == 0 || interval->shownCount < interval->viewsPerInterval;
}

bool ViewSettings::TryToTriggerLocation(const std::string& location) {
  TriggerLocationConfig* const config = GetLocationConfigFromLocation(location);
  if (!config) {
    KQLog::LogError(
        "If we got here, there's a big problem with the system, because a location got associated with a "
        "wrong trigger config!");
    return false;
  }
  // The trigger is counted before the cool-down is checked, and it stays counted when that check
  // fails. With triggersNeeded at 3, the third trigger brings the remainder to 0; if the cool-down
  // still runs then, a later visit can succeed without a further trigger.
  if (config->TryAndTriggerLocation(location)) ++locationTriggersSeen;
  if (GetTriggersRemainingToShow() > 0) {
    Trace(
        fmt::format("We haven't triggered the ViewSettings enough to trigger the view to show, need {} more "
                    "LocationConfigs to trigger in this Settings group!",
                    GetTriggersRemainingToShow()));
    return false;
  }
  if (GetCurrentSecondsLeftInCooldown() == 0) return true;
  Trace("TryToTriggerLocation failed due to MinutesSinceRelatedView amount has not passed since last view.");
  return false;
}

void ViewSettings::TriggeredViewSuccessfully(const std::string& location) {
  locationTriggersSeen = 0;
  lastTimeAnyRelatedSeen = Now();
  if (TriggerLocationConfig* const config = GetLocationConfigFromLocation(location))
    config->TriggerLocationSuccessfully();
  if (!dontResetAllConfigsOnSuccessfulTrigger) {
    for (TriggerLocationConfig& config : locationConfigs) config.ResetConfigForNextTrigger();
  }
  // shownCount does not include this view yet, so a count of 0 is passed for the first one. The
  // increment has to stay below both calls.
  FollowPattern(triggersNeeded, triggersNeededChangePattern, shownCount);
  FollowPattern(minutesSinceRelatedView, minutesSinceRelatedViewChangePattern, shownCount);
  // A pattern may hold values out of range, so the constructor's lower bounds are applied again.
  triggersNeeded = std::max(1, triggersNeeded);
  minutesSinceRelatedView = std::max(0, minutesSinceRelatedView);
  if (viewsPerSession) ++shownCount;
  if (interval) CountInInterval();
}

void ViewSettings::RelatedViewSeen() {
  lastTimeAnyRelatedSeen = Now();
  if (!resetAllConfigsOnAnyRelatedSeen) return;
  Trace(
      fmt::format("ResetAllConfigsOnAnyRelatedSeen by SettingsId:{} is triggering all of its location "
                  "configs successfully, resetting it visit/timer values to the next Shown value.",
                  SettingsId));
  for (TriggerLocationConfig& config : locationConfigs) config.ResetConfigForNextTrigger();
}

void ViewSettings::ResetViewSettings() {
  shownCount = locationTriggersSeen = 0;
  lastTimeAnyRelatedSeen = {};
  // intervalsSeenCount keeps its value, so the next interval goes on in the change pattern instead
  // of starting it over.
  if (interval) interval->shownCount = 0, interval->resetTime = {};
  for (TriggerLocationConfig& config : locationConfigs) config.ResetTriggerLocationConfig();
}

void ViewSettings::PrimeViewToTrigger() {
  locationTriggersSeen = triggersNeeded;
  for (TriggerLocationConfig& config : locationConfigs) config.PrimeLocationToTrigger();
}

// The interval is not taken over from the other object, only the session counts, the cool-down and
// the state of the location configs.
void ViewSettings::SetStateFromOtherSettings(const ViewSettings& other) {
  shownCount = other.shownCount;
  locationTriggersSeen = other.locationTriggersSeen;
  lastTimeAnyRelatedSeen = other.lastTimeAnyRelatedSeen;
  // Configs are paired by ConfigId and not by position, so the two lists may differ in order and
  // length. A config without an id, or without a twin, keeps its own state.
  for (TriggerLocationConfig& config : locationConfigs) {
    const auto twin =
        std::ranges::find(other.locationConfigs, config.ConfigId, &TriggerLocationConfig::ConfigId);
    if (!config.ConfigId.empty() && twin != other.locationConfigs.end())
      config.SetStateFromOtherTriggerLocationConfigState(*twin);
  }
}

void ViewSettings::RestoreInterval() {
  const KeyValueStore& store = The<KeyValueStore>();
  // The end comes first because GetIntervalSecondsLeft reads it. The stored count belongs to that
  // interval and is taken only while it still runs.
  interval->resetTime = StoredTime(KeyOf("NextIntervalTime", SettingsId)).value_or(DateTime());
  if (GetIntervalSecondsLeft() > 0)
    interval->shownCount = store.GetInteger(KeyOf("IntervalShownCount", SettingsId));
  interval->intervalsSeenCount = std::max(0, store.GetInteger(KeyOf("IntervalsSeen", SettingsId)));
  // Uses the index that CountInInterval passed when it opened the latest interval, capped at the
  // pattern's last entry. With 5 entries, 3 intervals seen give index 2 and 7 seen give 4; none
  // seen gives -1.
  FollowPattern(interval->hours, interval->changePattern,
                std::min(interval->intervalsSeenCount, int(interval->changePattern.size())) - 1);
}

void ViewSettings::CountInInterval() {
  // An interval opens with the first view after the previous one has ended, not at fixed times:
  // with hours at 24, a view at noon opens one that lasts until noon the next day.
  if (GetIntervalSecondsLeft() == 0) {
    // This may change the hours, so it has to run before the new end is computed from them.
    FollowPattern(interval->hours, interval->changePattern, interval->intervalsSeenCount++);
    interval->resetTime = Now() + TimeSpan::FromHours(interval->hours);
    interval->shownCount = 0;
  }
  ++interval->shownCount;
  if (SettingsId.empty()) return;
  The<KeyValueStore>().SetInteger(KeyOf("IntervalsSeen", SettingsId), interval->intervalsSeenCount);
  The<KeyValueStore>().SetInteger(KeyOf("IntervalShownCount", SettingsId), interval->shownCount);
  StoreTime(KeyOf("NextIntervalTime", SettingsId), interval->resetTime);
}

bool ViewSettings::CanTriggerSettingsRightNow() const {
  // One missing trigger is allowed because the next visit can supply it: TryToTriggerLocation
  // counts before it compares.
  return CanTriggerView() && GetTriggersRemainingToShow() <= 1 && GetCurrentSecondsLeftInCooldown() == 0;
}

TriggerLocationConfig* ViewSettings::GetLocationConfigFromLocation(std::string_view location) {
  for (TriggerLocationConfig& config : locationConfigs) {
    if (config.Holds(location)) return &config;
  }
  return nullptr;
}

std::vector<std::string> ViewSettings::GetAssociatedLocations() const {
  std::vector<std::string> all;
  for (const TriggerLocationConfig& config : locationConfigs)
    all.insert(all.end(), config.Locations.begin(), config.Locations.end());
  return all;
}

double ViewSettings::GetCurrentSecondsLeftInCooldown() const {
  return SecondsUntil(lastTimeAnyRelatedSeen + TimeSpan::FromMinutes(minutesSinceRelatedView));
}

double ViewSettings::GetIntervalSecondsLeft() const {
  return interval ? SecondsUntil(interval->resetTime) : 0;
}

int ViewSettings::ViewCountRemaining() const {
  // An interval takes precedence over the session limit, and one that has ended counts as unused.
  // Without either limit the answer is 0, although CanTriggerView then lets views through.
  if (interval) return interval->viewsPerInterval - (GetIntervalSecondsLeft() > 0 ? interval->shownCount : 0);
  if (!viewsPerSession) return 0;
  return *viewsPerSession == NO_LIMIT ? NO_LIMIT : *viewsPerSession - shownCount;
}

}  // namespace Velmora
