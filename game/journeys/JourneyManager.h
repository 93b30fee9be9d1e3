#pragma once
#include <array>
#include <memory>
#include <optional>
#include <string>

#include "engine/value/DateTime.h"
#include "game/framework/Manager.h"
#include "game/net/models/Journeys.h"

namespace Velmora {

struct StripData;

/// The maps of the strip that the server offers, and the one that is shown. No server tells of journeys yet:
/// `isActive()` is false, and the strip shows its own map. Letter case of their names doesn't count.
class JourneyManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<JourneyManager> GetInstance() { return Manager::GetInstance<JourneyManager>(); }

  // The one that is shown
  /// Its bundle.
  std::string currentJourney;
  std::shared_ptr<StripData> currentJourneyData;

  /// "abc" of "journeys/abc".
  std::string getCurrentJourneyName() const;
  std::string getCurrentServerJourney() const;

  // What the server offers
  /// The first says which journeys there are; later ones only change those.
  void setInfoModel(const JourneyInfoModel& model);

  bool isActive() const;
  bool isFeatureUnlocked() const { return isActive(); }
  void setJourneysActive(bool active) { journeysDisabled = !active; }
  /// For the rest of the run, when something has gone wrong with them.
  void disableJourneys();

  std::string getActiveJourney() const;
  /// Its place among all.
  int getActiveJourneyId() const;
  /// Answers whether it is there and unlocked.
  bool setActiveJourney(const std::string& name);
  bool isJourneyAvailable(std::string_view name) const;
  bool isJourneyUnlocked(std::string_view name) const { return isJourneyAvailable(name); }
  /// From now on the time that remains is counted by the server's clock.
  void SetServerTime(DateTime serverTime);
  TimeSpan getTimeRemainingInJourney(std::string_view name) const;

  int getJourneyFeatureUnlockLevel() const;
  std::optional<int> getUnlockLevel(std::string_view name) const;
  std::optional<std::string> getJourneyUnlockedAtLevel(int level) const;
  bool isJourneyUnlockedAtLevel(int level) const;

  /// Of bronze, silver and gold stars.
  using Stars = std::array<int, 3>;
  Stars getChallengeCompleteValues(std::string_view name) const;
  /// What has been begun is never 0.
  Stars getChallengeCompletePercent(std::string_view name) const;

 private:
  /// Logs that it was asked for `what` too early.
  bool HasModelFor(std::string_view what) const;
  const JourneyInfoAvailibilty* Find(std::string_view name) const;
  Stars EachStar(std::string_view name, int (*value)(const JourneyInfoNode&)) const;

  bool hasModel = false, journeysDisabled = false;
  JourneyInfoModel infoModel;
  TimeSpan serverTimeDelta;
};

using JourneyController = JourneyManager;

}  // namespace Velmora
