#pragma once
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BlackjackPlayer;

/// Beside a seat: how its two circles tell the player what they want of him.
class SeatEffects : public Component {
 public:
  static void Describe(ClassTable& table);
  void Init(Ref<BlackjackPlayer> player);
  void InitializeSideBets(std::string hintPath, bool showHelp);

  /// Templates of what shows for a while.
  Ref<SceneObject> burst, maxBurst, lockedWords, lockBreak, tapToBet, dragToBet, sideBetLost, helpButton;

  void EnableSideBetWinnerEffect(bool enable);
  void ShowSideBetLost();
  bool IsSideBetHintShown() const { return sideBetHintEnabled; }

  void PlayChipBetEffect();
  void PlayChipMaxBetEffect();
  /// Tells at which level the seat opens.
  void ShowBetCircleLockedEffect();
  void ShowBetCircleUnlockEffect();
  // For an open seat without a bet; they stay until `DestroyPrompts`.
  void ShowBetCircleTapToBetEffect();
  void ShowBetCircleDragToBetEffect();
  void DestroyPrompts();

  /// The hints follow the seat and the table by themselves.
  void LateUpdate() override;

 private:
  void EnableSideBetHint(bool enable);
  void ShowPrompt(Ref<SceneObject> prompt);
  FrameTask coLoadSideBetHint(std::string path);
  FrameTask coShowLockedWords(int level);

  Ref<BlackjackPlayer> seat;
  Ref<SceneObject> betHint, sideBetHint, sideBetText, sideBetHelpIcon, seatUnlockEffect, shownPrompt;
  TaskHandle lockedEffect;
  bool sideBetHintEnabled = false, sideBetWinnerEnabled = false;
};

}  // namespace Velmora
