#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BlackjackSubView;
class ScalingButton;

/// The buttons at the lower edge of a table. They stand in panels that slide in and out, and send their
/// presses to the page's object.
class BJUIController : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> uiRootPlay, uiRootPlayEnd, uiRootInsure, uiRootBet, uiRootSpeed, uiRootHelp;
  Ref<ScalingButton> buttonDoubleDown, buttonStand, buttonHit, buttonSplit;
  Ref<ScalingButton> buttonBet, buttonBet2X, buttonClearBets;
  Ref<ScalingButton> buttonDeal, buttonClear, buttonBetMax;
  Ref<ScalingButton> buttonInsureDone, buttonSpeed, buttonHelp;

  // ---- Buttons

  virtual void EnableButton(Ref<ScalingButton> button);
  void DisableButton(Ref<ScalingButton> button);
  /// All that make a move or change a bet.
  void DisableAllButtons();
  /// After every change of a bet.
  void UpdateBetButtons(bool shouldDelay = false);
  void UpdateBetMaxButton();
  void setInsureDoneToDone();

  // ---- Insurance and help

  void FlyOutInsureText();
  void LaunchSidebetRulesDialog();

 protected:
  Ref<BlackjackSubView> table;
  Ref<SceneObject> insureText;
};

}  // namespace Velmora
