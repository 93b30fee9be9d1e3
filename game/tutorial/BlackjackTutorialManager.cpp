/*
 * Keeps the state of each tutorial step in a map in which a missing entry means pending.
 * Connecting or logging out empties the map and marks the steps of unlocked features as complete.
 * After that, unlock events and other callers move steps forward through StartTutorial and
 * CompleteTutorial, which ignore a step that isn't in the state they expect.
 */
#include "game/tutorial/BlackjackTutorialManager.h"

#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/net/NetworkManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {
namespace {

using enum TutorialStep;
using enum TutorialStepState;

// Steps that aren't listed here, such as FirstGame and Challenges, are pending again after every
// reset.
constexpr std::pair<TutorialStep, bool (BlackjackGameManager::*)() const> FEATURE_STEPS[] = {
    {Strip, &BlackjackGameManager::IsStripUnlocked},
    {SeatRight, &BlackjackGameManager::IsSeatRightUnlocked},
    {SeatLeft, &BlackjackGameManager::IsSeatLeftUnlocked},
    {Collectibles, &BlackjackGameManager::AreCollectiblesUnlocked},
    {BoldPlay, &BlackjackGameManager::IsBoldPlayUnlocked},
    {AutoBet, &BlackjackGameManager::IsAutoBetUnlocked},
};

/// Wherever the player is when they unlock.
constexpr struct {
  const WorldEvent<>& event;
  TutorialStep step;
} TAUGHT_AT_THE_NEXT_TABLE[] = {
    {BlackjackEventManager::SeatRightUnlocked, SeatRight},
    {BlackjackEventManager::SeatLeftUnlocked, SeatLeft},
    {BlackjackEventManager::AutoBetUnlocked, AutoBet},
};

}  // namespace

void BlackjackTutorialManager::Awake() {
  TutorialManager::Awake();
  NetworkManager::OnConnected.Subscribe(*this, &BlackjackTutorialManager::PlayerConnected);
  const auto resetAtLogOut = [this](bool isLoggedIn) {
    // Logging in does nothing here; only logging out starts over.
    if (!isLoggedIn) PlayerConnected();
  };
  EventManager::FacebookLoginChange.Subscribe(*this, resetAtLogOut);
  EventManager::AppleLoginChange.Subscribe(*this, resetAtLogOut);
  // The step is only put in progress. The general flag tutorialInProgress stays as it is, since
  // the second argument is left at false.
  for (const auto& [event, step] : TAUGHT_AT_THE_NEXT_TABLE)
    event.Subscribe(*this, [this, step] { StartTutorial(step); });
}

void BlackjackTutorialManager::PlayerConnected() {
  // The order matters: a reset after the check would wipe out the steps just completed.
  Reset();
  CheckUnlockStates();
}

void BlackjackTutorialManager::Reset() {
  states.clear();
  tutorialInProgress = false;
}

void BlackjackTutorialManager::CheckUnlockStates() {
  const Ref<BlackjackGameManager> games = BlackjackGameManager::GetInstance();
  for (const auto& [step, isUnlocked] : FEATURE_STEPS) {
    if (std::invoke(isUnlocked, games.operator->())) states[step] = COMPLETE;
  }
}

TutorialStepState BlackjackTutorialManager::GetTutorialStepState(TutorialStep step) const {
  const auto found = states.find(step);
  // Looking up a step doesn't add it to the map.
  return found == states.end() ? PENDING : found->second;
}

void BlackjackTutorialManager::StartTutorial(TutorialStep step, bool markTutorialInProgress) {
  // A step that was completed at the connection isn't taught again when its unlock event arrives.
  if (!IsTutorialPending(step)) return;
  if (markTutorialInProgress) SetTutorialInProgress(true);
  states[step] = IN_PROGRESS;
}

void BlackjackTutorialManager::CompleteTutorial(TutorialStep step, bool markTutorialComplete) {
  if (!IsTutorialInProgress(step)) return;
  // The flag is shared by all steps, so it is cleared only if the caller asks for it, and not at
  // all for a step that wasn't in progress.
  if (markTutorialComplete) SetTutorialInProgress(false);
  states[step] = COMPLETE;
}

void BlackjackTutorialManager::LogAnalyticsTutorialStep(TutorialStep step) {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::TutorialStep,
                                      {{"st2", NameOf(step)}, {"v", AnalyticsConfig::GetInstallDate()}});
}

bool BlackjackTutorialManager::IsFirstGameComplete() const {
  // The FirstGame entry is lost at each reset, so experience above zero counts as proof as well.
  return IsTutorialComplete(FirstGame) || PlayerProgressManager::GetInstance()->ExperienceBalance() > 0;
}

bool BlackjackTutorialManager::IsSeatTutorialInProgress() const {
  return IsTutorialInProgress(SeatRight) || IsTutorialInProgress(SeatLeft);
}

void BlackjackTutorialManager::CompleteSeatTutorial() {
  // Both can be called blindly: the seat whose step isn't in progress keeps its state.
  CompleteTutorial(SeatRight);
  CompleteTutorial(SeatLeft);
}

}  // namespace Velmora
