/*
 * Keeps the player's place on the strip of challenges and merges news from the server into it.
 * `ProcessNewStripState` replaces the whole state, while the two update methods change single
 * challenges inside the state already held. The lookups read that same shared state and, like the
 * updates, treat a missing one as a strip with no challenges. Start times are kept apart from it,
 * in the local storage.
 */
#include <algorithm>
#include <span>

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/events/EventManager.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {
namespace {

/// Completing it opens the strip; it is no stop on the map.
constexpr int OPENING_CHALLENGE = 0;

std::string StartTimeKey(int challengeId) { return "StartTimeChallenge_" + std::to_string(challengeId); }

std::span<std::shared_ptr<Challenge>> ChallengesOf(const std::shared_ptr<Challenges::State>& state) {
  if (!state) return {};
  return state->challenges;
}

/// Goals belong together by their places.
std::size_t CommonGoals(const Challenge& a, const Challenge& b) {
  return std::min(a.goals.size(), b.goals.size());
}

// The flag goes on the newer copy, so `before` must still hold the old percentages. A goal that
// goes from 0.8 to 1 is marked; one that was at 1 already is not.
void MarkJustCompleted(const Challenge& before, Challenge& now) {
  for (std::size_t i = 0; i < CommonGoals(before, now); ++i) {
    if (before.goals[i].percentComplete < 1 && now.goals[i].percentComplete == 1)
      now.goals[i].justCompleted = true;
  }
}

}  // namespace

void PlayerProgressManager::ProcessNewStripState(const std::shared_ptr<Challenges::State>& stripState) {
  if (!stripState) return;
  // The lookups and updates dereference each entry without a test, so null ones have to go before
  // the state is stored.
  std::erase(stripState->challenges, nullptr);
  currentChallengeId = stripState->activeChallengeId;
  currentStripState = stripState;
  // Raised last, so that a listener who asks this manager finds the new state and the new current
  // challenge.
  EventManager::OnNewStripStateSeen(stripState);
}

std::shared_ptr<Challenge> PlayerProgressManager::GetMetaForChallengeId(int challengeId) const {
  const auto challenges = ChallengesOf(currentStripState);
  const auto found = std::ranges::find(challenges, challengeId, &Challenge::challengeId);
  return found == challenges.end() ? nullptr : *found;
}

std::shared_ptr<Challenge> PlayerProgressManager::GetMetaForCurrentChallenge() const {
  return GetMetaForChallengeId(currentChallengeId);
}

std::shared_ptr<Challenge> PlayerProgressManager::GetHighestChallenge() const {
  const auto challenges = ChallengesOf(currentStripState);
  return challenges.empty() ? nullptr : *std::ranges::max_element(challenges, {}, &Challenge::challengeId);
}

PlayerProgressManager::Stars PlayerProgressManager::GetStarsCompleted() const {
  Stars stars;
  for (const auto& challenge : ChallengesOf(currentStripState)) {
    // The opening challenge earns no stars here, and a count above 3 is left out altogether rather
    // than cut down to 3.
    if (challenge->challengeId <= OPENING_CHALLENGE || challenge->completedStars > 3) continue;
    // Each grade includes those below it: 2 completed stars add one bronze and one silver, but no
    // gold.
    stars.bronze += challenge->completedStars >= 1;
    stars.silver += challenge->completedStars >= 2;
    stars.gold += challenge->completedStars >= 3;
  }
  return stars;
}

std::optional<DateTime> PlayerProgressManager::GetChallengeStartTime(int challengeId) {
  const auto ticks = Decimal::Parse(The<KeyValueStore>().GetText(StartTimeKey(challengeId)));
  // The ticks are a whole number, so text that doesn't parse or that has decimal places counts as
  // no start time.
  if (!ticks || ticks->Places() > 0) return std::nullopt;
  return DateTime::FromFileTime(ticks->ToInt64());
}

void PlayerProgressManager::UpdateStripState(const std::shared_ptr<Challenge>& progress) {
  for (const auto& stored : ChallengesOf(currentStripState)) {
    if (stored->challengeId != progress->challengeId) continue;
    // Must come before the loop below, which overwrites the stored percentages it compares. The
    // mark lands on `progress`; the stored challenge takes over only the percentages.
    MarkJustCompleted(*stored, *progress);
    for (std::size_t i = 0; i < CommonGoals(*stored, *progress); ++i) {
      stored->goals[i].percentComplete = progress->goals[i].percentComplete;
    }
  }
}

void PlayerProgressManager::UpdateStripStateWithCompletion(const std::shared_ptr<Challenge>& complete,
                                                           const std::shared_ptr<Challenge>& progress) {
  if (complete->challengeId == OPENING_CHALLENGE) stripIsUnlocked = true;
  for (std::shared_ptr<Challenge>& stored : ChallengesOf(currentStripState)) {
    if (stored->challengeId == complete->challengeId) {
      MarkJustCompleted(*stored, *complete);
      // `stored` is a reference into the state's own list, so this swaps the entry itself. The
      // next test sees the new entry, and if both arguments have the same id, `progress` is what
      // stays.
      stored = complete;
    }
    if (stored->challengeId == progress->challengeId) stored = progress;
  }
  // A challenge that the strip didn't have yet was not met in the loop, so it is added here.
  if (currentStripState && !GetMetaForChallengeId(progress->challengeId)) {
    currentStripState->AddNewChallenge(progress);
  }
  currentChallengeId = progress->challengeId;

  KeyValueStore& store = The<KeyValueStore>();
  // The first start counts: a repeated call for the same challenge leaves the stored time as it
  // is.
  if (store.Has(StartTimeKey(currentChallengeId))) return;
  store.SetText(StartTimeKey(currentChallengeId), std::to_string(UtcNow().FileTime()));
  store.Save();
}

}  // namespace Velmora
