#pragma once
#include <string>

#include "game/views/HUDElementController.h"

namespace Velmora {

/// The row of buttons below the menus, which leads to each part of the game.
class BottomNavBarController : public GenericHUDElementController {
 public:
  static void Describe(ClassTable& table);

  /// There while the strip is locked.
  Ref<SceneObject> showDisabled;
  /// Of the bubble that tells when the strip opens; it has the triggers "Pop" and "PopOut".
  Ref<Animator> tooltipsAnimator;

  void OnBlackJackClick();
  void OnSlotsClick();
  void OnRewardClick();
  void OnMoreGamesClick();
  void OnStripClick();

  void Awake() override;

 private:
  FrameTask coAnimateOut() override;
  void OnStripStageChanged();
};

}  // namespace Velmora
