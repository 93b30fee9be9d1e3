#pragma once
#include <deque>
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"
#include "engine/value/Color.h"
#include "game/progressive/ProgressiveDataModelElement.h"

namespace Velmora {

class Animator;
class ProgressiveWinCelebration;
class ProgressiveWinner;
class RichText;
class ScalingButton;
class Sprite;

enum class ProgressiveMeterState { eNone, eStateQualifying, eStateNonqualifying };

/// The jackpot meter at the top of a game. It counts, is bright while the bet plays for the jackpot and dim
/// while it doesn't, turns over to tell of other winners, and makes way for the player's own celebration.
class ProgressiveContainerController : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> textObject;
  Ref<Sprite> BodySprite;
  /// The game's logo comes below it.
  Ref<SceneObject> logoGo;
  /// With the states "On", "OnIdle", "Off", "OffIdle" and "Winner".
  Ref<Animator> jackpotLetters;
  /// Seen while the bet qualifies.
  Ref<SceneObject> ContainerActiveEffect;
  Ref<ScalingButton> helpDialogButton;
  Ref<SceneObject> jackpotWarningUIQual, jackpotWarningUINonQual;
  /// One of these two is a part of the first.
  Ref<SceneObject> CanIncreaseBetLevel, CannotIncreaseBetLevel;
  /// What turns over, what is on its back, and the winner's line and portrait on its front.
  Ref<SceneObject> SpinningObject, WinnerElement, WinnerDataElement;
  /// Is never seen; it fetches his name and picture.
  Ref<ProgressiveWinner> RemoteWinner;
  /// A template; without one a jackpot is a win like any other.
  Ref<ProgressiveWinCelebration> WinCelebration;

  /// From now on it is that jackpot's meter. `isNewGame`: the player wasn't at this game just before.
  FrameTask initilize(std::string jackpotKey, bool isNewGame);
  ProgressiveMeterState State() const { return currentGameState; }
  /// It slides out of sight, and back.
  void hideContainer();
  void showContainer();

  void OnEnable() override;
  void Update() override;

 protected:
  virtual FrameTask coLoadLogo();
  virtual void changeState(ProgressiveMeterState state, bool shouldShowWarningDialog);
  virtual Color TextColor(bool isQualifying) const;
  virtual void showHelpDialog() {}

  std::string gameId;
  Ref<Sprite> LogoInst;
  bool canIncreaseBetLevel = true;
  /// Cleared for a player who has just come, to be shown where he sets his bet.
  bool hasPoppedPopsicle = false;

 private:
  void Listen();
  void evaluateProgressiveState();
  void ShowLook(bool isQualifying);
  void toggleJackpotLetters(bool on);

  void ShowWarning(Ref<SceneObject> panel, Ref<SceneObject> other);
  FrameTask coShowWarning(Ref<SceneObject> panel, Ref<SceneObject> other);
  void dismissAllWarningDialogs();
  FrameTask fadeAllWarningDialogs(float seconds);

  void showWinCelebration(std::int64_t amount);
  void OnWinCelebrationComplete();

  void AnnounceRemoteWins();
  FrameTask coAnnounceRemoteWins();
  FrameTask coPlayRemoteWinnerAnimation(ProgressiveWinEventModel win);
  void ShowWinnerData(bool show);

  ProgressiveMeterState currentGameState = ProgressiveMeterState::eNone;
  /// Waits for the meter to be switched on.
  ProgressiveMeterState queuedGameState = ProgressiveMeterState::eNone;
  std::int64_t shownValue = -1;
  /// The one that is coming or standing.
  Ref<SceneObject> shownWarning;
  TaskHandle warning, announcing;
  std::deque<ProgressiveWinEventModel> remoteWins;
  Ref<ProgressiveWinCelebration> WinCelebrationInst;
  bool containerHidden = false, lettersShine = false;
};

}  // namespace Velmora
