#pragma once
#include <map>

#include "engine/value/NamedEnum.h"
#include "game/tutorial/TutorialManager.h"

namespace Velmora {

NAMED_ENUM(TutorialStep, HourlyBonus, Games, Rooms, FirstGame, SeatRight, Collectibles, SeatLeft, AutoBet,
           BoldPlay, Strip, Challenges);
NAMED_ENUM(TutorialStepState, PENDING, IN_PROGRESS, COMPLETE);

/// What the player has been taught. None of it is stored: at each connection the steps of all that he has
/// unlocked count as complete, and the others as pending. Whoever owns a step's target starts and completes
/// it.
class BlackjackTutorialManager : public TutorialManager {
 public:
  static void Describe(ClassTable& table) { TutorialManager::Describe(table); }
  static Ref<BlackjackTutorialManager> GetInstance() {
    return Manager::GetInstance<BlackjackTutorialManager>();
  }
  void Awake() override;

  TutorialStepState GetTutorialStepState(TutorialStep step) const;
  void SetTutorialStepState(TutorialStep step, TutorialStepState state) { states[step] = state; }
  bool IsTutorialPending(TutorialStep step) const {
    return GetTutorialStepState(step) == TutorialStepState::PENDING;
  }
  using TutorialManager::IsTutorialInProgress;
  bool IsTutorialInProgress(TutorialStep step) const {
    return GetTutorialStepState(step) == TutorialStepState::IN_PROGRESS;
  }
  bool IsTutorialComplete(TutorialStep step) const {
    return GetTutorialStepState(step) == TutorialStepState::COMPLETE;
  }

  /// Only one that is pending starts, and only one in progress completes.
  void StartTutorial(TutorialStep step, bool markTutorialInProgress = false);
  void CompleteTutorial(TutorialStep step, bool markTutorialComplete = false);
  static void LogAnalyticsTutorialStep(TutorialStep step);

  /// Whoever has any experience has played his first game.
  bool IsFirstGameComplete() const;
  bool IsFirstGamePending() const {
    return IsTutorialPending(TutorialStep::FirstGame) && !IsFirstGameComplete();
  }
  bool IsSeatTutorialInProgress() const;
  void CompleteSeatTutorial();

 private:
  void PlayerConnected();
  void Reset();
  void CheckUnlockStates();

  std::map<TutorialStep, TutorialStepState> states;
};

}  // namespace Velmora
