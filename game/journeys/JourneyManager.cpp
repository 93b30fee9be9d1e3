/*
 * Holds the server's model of the journeys and answers questions about it: which is active or
 * unlocked, how long one lasts, and how far its stars have come. setInfoModel takes the first
 * model whole and merges later ones into it. Before that, the lookups fall back to empty or fixed
 * values, many with a log entry. Journeys are looked up through Find and stars through EachStar,
 * both ignoring case; SetServerTime supplies the clock difference for the time left.
 */
#include "game/journeys/JourneyManager.h"

#include <algorithm>

#include "engine/value/Format.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/journeys/StripData.h"

namespace Velmora {
namespace {

constexpr int USUAL_UNLOCK_LEVEL = 5;

void LogNotFound(std::string_view name) {
  KQLog::Log(Format("Journey: {0} not found in journeys list", name));
}

}  // namespace

// Takes the second part of a path: "a/b/c" gives "b". A name without a slash is returned whole.
std::string JourneyManager::getCurrentJourneyName() const {
  const std::vector<std::string_view> parts = Split(currentJourney, "/");
  return parts.size() > 1 ? std::string(parts[1]) : currentJourney;
}

std::string JourneyManager::getCurrentServerJourney() const {
  return currentJourneyData ? currentJourneyData->ServerId : "";
}

void JourneyManager::setInfoModel(const JourneyInfoModel& model) {
  // Tests and sets the flag in one go. The first model is copied whole, as there is nothing yet to
  // merge into.
  if (!std::exchange(hasModel, true)) {
    infoModel = model;
    return;
  }
  if (!model.activeJourney.empty()) infoModel.activeJourney = model.activeJourney;
  // Tests whether a value was sent, not what it is, so a sent false does switch journeys off.
  if (model.journeysEnabled) infoModel.journeysEnabled = model.journeysEnabled;
  // Entries are replaced in place, so their order, and with it the ids of getActiveJourneyId,
  // stays the same. A name that isn't held yet is not added, and case counts here, unlike in Find.
  for (const JourneyInfoAvailibilty& now : model.availableJourneys) {
    for (JourneyInfoAvailibilty& held : infoModel.availableJourneys) {
      if (held.name == now.name) held = now;
    }
  }
  // The stars are taken over even when absent, but nodesUnlocked keeps its held value.
  for (const JourneyInfoProgress& now : model.journeyProgress) {
    for (JourneyInfoProgress& held : infoModel.journeyProgress) {
      if (held.journey == now.journey)
        held = {now.journey, now.bronzeStars, now.silverStars, now.goldStars, held.nodesUnlocked};
    }
  }
}

// A model that doesn't say counts as off, and the client's own switch overrules the server.
bool JourneyManager::isActive() const {
  return !journeysDisabled && infoModel.journeysEnabled.value_or(false);
}

void JourneyManager::disableJourneys() {
  KQLog::LogError(
      "Something on the Client has gone very wrong. Client side disable for journeys has been set.");
  setJourneysActive(false);
}

std::string JourneyManager::getActiveJourney() const {
  if (hasModel) return infoModel.activeJourney;
  KQLog::LogError("getActiveJourney called when journeys is not active");
  return "StripQuest";
}

// The id is the place in availableJourneys, so the third entry gives 2. A result of 0 means either
// the first entry or none found.
int JourneyManager::getActiveJourneyId() const {
  if (const auto* active = Find(infoModel.activeJourney))
    return int(active - infoModel.availableJourneys.data());
  KQLog::Log("getActiveJourneyId called when journeys is not active");
  return 0;
}

// The journey must be unlocked, not just listed. A refusal keeps the old one; a later model that
// names an active journey replaces this choice.
bool JourneyManager::setActiveJourney(const std::string& name) {
  if (!isJourneyAvailable(name)) {
    KQLog::Log(Format("Attempt to set {0} as Active Journey. {0} Does not exist", name));
    return false;
  }
  infoModel.activeJourney = name;
  return true;
}

bool JourneyManager::HasModelFor(std::string_view what) const {
  if (!hasModel) KQLog::Log(Format("Attempt to get {0}. Journeys not initilized", what));
  return hasModel;
}

// The pointer leads into infoModel, so don't keep it across setInfoModel. The first match wins.
const JourneyInfoAvailibilty* JourneyManager::Find(std::string_view name) const {
  for (const JourneyInfoAvailibilty& journey : infoModel.availableJourneys) {
    if (EqualIgnoringCase(journey.name, name)) return &journey;
  }
  LogNotFound(name);
  return nullptr;
}

bool JourneyManager::isJourneyAvailable(std::string_view name) const {
  const auto* journey = Find(name);
  return journey && journey->unlocked;
}

// If the server says 10:03 while the device says 10:00, the difference is 3 minutes, which is
// added to the device's time later.
void JourneyManager::SetServerTime(DateTime serverTime) { serverTimeDelta = serverTime - UtcNow(); }

TimeSpan JourneyManager::getTimeRemainingInJourney(std::string_view name) const {
  if (name.empty()) return {};
  if (!hasModel) KQLog::Log(Format("Attempt to get time remaining in {0}. {0} Does not exist", name));
  const auto* journey = hasModel ? Find(name) : nullptr;
  const auto end = journey ? DateTime::Parse(journey->lockDate) : std::nullopt;
  // With the end at 12:00, the device at 11:50 and a difference of 3 minutes, 7 are left. A past
  // end, an unreadable date or an unknown name gives zero.
  return end ? std::max(*end - (UtcNow() + serverTimeDelta), TimeSpan()) : TimeSpan();
}

int JourneyManager::getJourneyFeatureUnlockLevel() const {
  // The minimum of an empty range is undefined, so this test must come first. Otherwise the lowest
  // level counts: 8, 12 and 10 give 8.
  if (infoModel.availableJourneys.empty()) return USUAL_UNLOCK_LEVEL;
  return std::ranges::min(infoModel.availableJourneys, {}, &JourneyInfoAvailibilty::unlockLevel).unlockLevel;
}

std::optional<int> JourneyManager::getUnlockLevel(std::string_view name) const {
  if (!HasModelFor(Format("unlock info for {0}", name))) return std::nullopt;
  const auto* journey = Find(name);
  return journey ? std::optional(journey->unlockLevel) : std::nullopt;
}

std::optional<std::string> JourneyManager::getJourneyUnlockedAtLevel(int level) const {
  if (!HasModelFor(Format("unlock info for level {0}", level))) return std::nullopt;
  // When several journeys share the level, the first in the list is returned.
  const auto found =
      std::ranges::find(infoModel.availableJourneys, level, &JourneyInfoAvailibilty::unlockLevel);
  if (found != infoModel.availableJourneys.end()) return found->name;
  KQLog::Log(Format("No Journey unlocked at level {0}", level));
  return std::nullopt;
}

bool JourneyManager::isJourneyUnlockedAtLevel(int level) const {
  return HasModelFor(Format("unlock info for level {0}", level)) &&
         std::ranges::count(infoModel.availableJourneys, level, &JourneyInfoAvailibilty::unlockLevel) > 0;
}

// Applies the given function to bronze, silver and gold in turn; a star without data counts as 0.
// An empty name returns early, without a log entry.
JourneyManager::Stars JourneyManager::EachStar(std::string_view name,
                                               int (*value)(const JourneyInfoNode&)) const {
  if (name.empty() || !HasModelFor(Format("progress info for {0}", name))) return {};
  const auto of = [value](const std::optional<JourneyInfoNode>& stars) { return stars ? value(*stars) : 0; };
  for (const JourneyInfoProgress& progress : infoModel.journeyProgress) {
    if (!EqualIgnoringCase(progress.journey, name)) continue;
    return {of(progress.bronzeStars), of(progress.silverStars), of(progress.goldStars)};
  }
  LogNotFound(name);
  return {};
}

JourneyManager::Stars JourneyManager::getChallengeCompleteValues(std::string_view name) const {
  return EachStar(name, [](const JourneyInfoNode& stars) { return stars.current; });
}

JourneyManager::Stars JourneyManager::getChallengeCompletePercent(std::string_view name) const {
  return EachStar(name, [](const JourneyInfoNode& stars) {
    // Comes before the division and also catches a max of 0, so nothing is divided by zero.
    if (stars.current >= stars.max) return 100;
    // Rounds down but shows at least 1 once something is done: 1 of 200 gives 1, and 199 of 200
    // gives 99, so 100 means complete. The long long keeps the product from overflowing.
    return stars.current > 0 ? std::max(int(100LL * stars.current / stars.max), 1) : 0;
  });
}

}  // namespace Velmora
