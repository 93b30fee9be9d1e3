#pragma once
#include <string>
#include <vector>

#include "engine/value/DateTime.h"
#include "engine/value/json/Json.h"

namespace Velmora {

/// Counts the visits to some trigger locations, and says which of them triggers: the so-and-so-manieth, after
/// a cool-down, with a probability, so often in a session. Each trigger may change these by a pattern.
class TriggerLocationConfig {
 public:
  /// The cool-down begins now.
  explicit TriggerLocationConfig(const Json& json);

  std::string ConfigId;
  std::vector<std::string> Locations;
  bool Holds(std::string_view location) const;

  /// One visit; answers whether it triggers.
  bool TryAndTriggerLocation(const std::string& location);
  /// The view was shown because of it.
  void TriggerLocationSuccessfully();
  void ResetConfigForNextTrigger();
  void ResetTriggerLocationConfig();
  /// The next visit triggers.
  void PrimeLocationToTrigger();
  void SetStateFromOtherTriggerLocationConfigState(const TriggerLocationConfig& other) {
    state = other.state;
  }

  /// Whether the next visit could; with `includeProbability`, whether it will.
  bool CouldTriggerLocationRightNow(bool includeProbability) const;
  double GetCurrentSecondsUntilVisitsCanTrigger() const;
  bool HasTriggersLeft() const { return GetTriggerCountLeft() != 0; }
  int GetVisitsLeftToCauseTrigger() const { return rules.visitsNeeded - state.currentVisitCount; }
  /// -1 without a limit, as the configuration writes it.
  int GetTriggerCountLeft() const;

 private:
  struct Rules {
    int visitsNeeded, minsSinceLastTrigger;
    double visitProbability;
  };
  struct State {
    int currentVisitCount = 0, currentTriggerCount = 0;
    DateTime nextTriggerTime;
  };

  Rules baseRules, rules;
  std::vector<int> visitsNeededChangePattern, minsSinceLastTriggerChangePattern;
  std::vector<double> visitProbabilityChangePattern;
  int maxSessionTriggerCount;
  /// Under which its cool-down outlasts the session; empty when it doesn't.
  std::string storageKey;
  State state;
};

}  // namespace Velmora
