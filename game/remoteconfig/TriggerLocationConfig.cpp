/*
 * Decides which visit to a set of locations triggers, by a number of visits, a cool-down, a
 * probability and a limit. `TryAndTriggerLocation` counts and answers; the caller then reports the
 * showing to `TriggerLocationSuccessfully`, which moves the rules along their patterns and begins
 * the next round. `rules` are the ones in force, and `baseRules` those that a reset brings back.
 */
#include "game/remoteconfig/TriggerLocationConfig.h"

#include <fmt/format.h>

#include "engine/value/Random.h"
#include "engine/value/json/JsonType.h"
#include "game/framework/KQLog.h"
#include "game/remoteconfig/FrequencyRecords.h"

namespace Velmora {

using namespace FrequencyRecords;

TriggerLocationConfig::TriggerLocationConfig(const Json& json)
    : ConfigId(As<std::string>(json["ConfigId"])),
      Locations(As<std::vector<std::string>>(json["Locations"])),
      baseRules{std::max(1, As<int>(json["VisitsNeeded"])),
                std::max(0, As<int>(json["MinsSinceLastTrigger"])), As<double>(json["VisitProbability"], 1)},
      rules(baseRules),
      visitsNeededChangePattern(As<std::vector<int>>(json["VisitsNeededChangePattern"])),
      minsSinceLastTriggerChangePattern(As<std::vector<int>>(json["MinsSinceLastTriggerChangePattern"])),
      visitProbabilityChangePattern(As<std::vector<double>>(json["VisitProbabilityChangePattern"])),
      maxSessionTriggerCount(As<int>(json["MaxSessionTriggerCount"], NO_LIMIT)) {
  // A configured 0 becomes 1; -1 stays, as no limit.
  if (maxSessionTriggerCount != NO_LIMIT) maxSessionTriggerCount = std::max(1, maxSessionTriggerCount);

  state.nextTriggerTime = Now() + TimeSpan::FromMinutes(rules.minsSinceLastTrigger);
  if (!As<bool>(json["CrossSessionTimer"]) || ConfigId.empty()) return;
  storageKey = KeyOf("NextTriggerTime", ConfigId);
  // The later time wins: with 12:10 from the rules and 12:30 stored, it is 12:30. Without a stored
  // time, the earliest one stands in and loses.
  state.nextTriggerTime = std::max(state.nextTriggerTime, StoredTime(storageKey).value_or(DateTime()));
}

bool TriggerLocationConfig::Holds(std::string_view location) const {
  return std::ranges::find(Locations, location) != Locations.end();
}

bool TriggerLocationConfig::TryAndTriggerLocation(const std::string& location) {
  if (!Holds(location)) {
    KQLog::LogError("Trying to trigger a TriggerLocation Config with a location: " + location +
                    " but the referenced config does not contain the location");
    return false;
  }
  if (!HasTriggersLeft()) return false;
  if (GetCurrentSecondsUntilVisitsCanTrigger() > 0) {
    Trace(fmt::format("Time since last trigger for this configuration at loc: {} has not passed yet!",
                      location));
    return false;
  }
  // Rolled before the visit is counted, so a failed roll doesn't count, nor does a visit in the
  // cool-down. With 3 visits needed and a probability of 0.5, it takes about 6 on average.
  if (rules.visitProbability < 1) {
    const float roll = The<Random>().Float();
    const bool counts = rules.visitProbability >= roll;
    Trace(fmt::format(
        "Random Roll to trigger location: {} trying to achieve {:.2f} probability and rolled a {:.2f} to {}",
        location, rules.visitProbability, roll, counts ? "succeed in triggering." : "fail to trigger."));
    if (!counts) return false;
  }
  // The count isn't cleared here: until the caller reports a showing or resets, later visits that
  // get this far trigger too.
  if (++state.currentVisitCount >= rules.visitsNeeded) return true;
  Trace("We haven't visited the location enough to trigger the LocationConfig!");
  return false;
}

void TriggerLocationConfig::TriggerLocationSuccessfully() {
  // The count before this trigger, so the patterns start at step 0.
  const int step = state.currentTriggerCount++;
  FollowPattern(rules.visitsNeeded, visitsNeededChangePattern, step);
  FollowPattern(rules.minsSinceLastTrigger, minsSinceLastTriggerChangePattern, step);
  FollowPattern(rules.visitProbability, visitProbabilityChangePattern, step);
  // Patterns can lead out of range: 0 visits become 1, a probability of 1.2 becomes 1.
  rules = {std::max(1, rules.visitsNeeded), std::max(0, rules.minsSinceLastTrigger),
           std::clamp(rules.visitProbability, 0.0, 1.0)};
  // Comes last, because the new cool-down uses the minutes just changed.
  ResetConfigForNextTrigger();
}

void TriggerLocationConfig::ResetConfigForNextTrigger() {
  state.currentVisitCount = 0;
  state.nextTriggerTime = Now() + TimeSpan::FromMinutes(rules.minsSinceLastTrigger);
  if (!storageKey.empty()) StoreTime(storageKey, state.nextTriggerTime);
}

void TriggerLocationConfig::ResetTriggerLocationConfig() {
  state.currentTriggerCount = 0;
  // Set before the next round begins, so its cool-down has the original minutes.
  rules = baseRules;
  ResetConfigForNextTrigger();
}

void TriggerLocationConfig::PrimeLocationToTrigger() {
  // Leaves the trigger count at 0 too, so a limit already reached doesn't stand in the way.
  state = {.currentVisitCount = rules.visitsNeeded, .nextTriggerTime = Now()};
  rules.visitProbability = 1;
}

bool TriggerLocationConfig::CouldTriggerLocationRightNow(bool includeProbability) const {
  // One visit left is enough, as the next visit is counted before it is compared.
  return HasTriggersLeft() && GetVisitsLeftToCauseTrigger() <= 1 &&
         GetCurrentSecondsUntilVisitsCanTrigger() == 0 &&
         (!includeProbability || rules.visitProbability >= 1);
}

double TriggerLocationConfig::GetCurrentSecondsUntilVisitsCanTrigger() const {
  return SecondsUntil(state.nextTriggerTime);
}

int TriggerLocationConfig::GetTriggerCountLeft() const {
  return maxSessionTriggerCount == NO_LIMIT ? NO_LIMIT
                                            : std::max(0, maxSessionTriggerCount - state.currentTriggerCount);
}

}  // namespace Velmora
