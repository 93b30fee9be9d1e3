#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BlackjackSubView;
class BoldPlayMeter;
class GameSidebarController;
class MetaSidebarController;
class ScalingButton;

/// What lies over a table: the buttons at its lower edge, which stand in panels that slide in and out and
/// send their presses to the page's object, and the items at its sides.
class BJUIController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Init(Ref<BlackjackSubView> page) { table = page; }
  /// Gives the page its anchors, too. Answers whether all buttons are there; they begin hidden and off.
  Task<bool> coCreateButtons();

  Ref<SceneObject> uiRootPlay, uiRootPlayEnd, uiRootInsure, uiRootBet, uiRootSpeed, uiRootHelp;
  Ref<ScalingButton> buttonDoubleDown, buttonStand, buttonHit, buttonSplit;
  Ref<ScalingButton> buttonBet, buttonBet2X, buttonClearBets;
  Ref<ScalingButton> buttonDeal, buttonClear, buttonBetMax;
  Ref<ScalingButton> buttonInsureDone, buttonSpeed, buttonHelp;

  // Buttons
  virtual void EnableButton(Ref<ScalingButton> button);
  void DisableButton(Ref<ScalingButton> button);
  /// Those of the moves that the active seat may make.
  void EnableButtons(bool hasAPair);
  /// All that make a move or change a bet.
  void DisableAllButtons();
  /// After every change of a bet.
  void UpdateBetButtons(bool shouldDelay = false);
  void UpdateBetMaxButton();
  // After a swing
  void EnableRebetButtons();
  void UpdateBet2xButton();
  void UpdateClearBetsButton();

  // Panels
  void ShowUI(Ref<SceneObject> root, bool shouldShow, bool instant = false);
  void SwitchToBetMode();
  void SwitchToPlayMode();
  void ShowPlayButtons(bool instant);
  FrameTask coHandleEndGameButtons();

  // Insurance
  FrameTask coSwitchToInsureMode();
  void SwitchOutOfInsureMode();
  /// The player has asked for it at a seat.
  void setInsureDoneToDone();
  void FlyOutInsureText();

  // Help: BJUIControllerItems.cpp
  void LaunchBlackjackRulesDialog();
  void LaunchInsuranceRulesDialog();
  /// Those of the game, in a room that has none for a side bet.
  void LaunchSidebetRulesDialog();
  /// A `BlackjackRulesDialog` of a bundle, whose pictures are those of a collection in a bundle of help.
  void LaunchRulesDialog(std::string path, std::string helpBundle, std::string collectionRef,
                         std::string dialogBundle = "main");

  // The items at the sides: BJUIControllerItems.cpp
  Ref<GameSidebarController> sidebarController;
  Ref<MetaSidebarController> rightSideBarController;
  /// None until bold play is unlocked.
  Ref<BoldPlayMeter> boldPlayMeter;
  /// The same with collectibles.
  Ref<SceneObject> collectibleButton;

  FrameTask coCreateAccumulators();
  void ShowAccumulators(bool show);
  void EnableAccumulators(bool enable);
  /// With every answer.
  void UpdateBoldPlayMeter();
  void BoldPlayUnlocked();
  void CollectiblesUnlocked();
  /// A won card has reached its meter.
  FrameTask coPlayCollectibleHitEffect();

  // The challenge meter: BJUIControllerStrip.cpp
  void StripUnlocked();
  /// The meter arrives, a dialog tells the news, and the player is taken to the strip; unless he has been
  /// shown it already. Answers whether that is to come.
  bool PresentStrip();
  /// Points the meter out between two swings, to a player who has unlocked the strip away from the tables.
  FrameTask coNudgeToStrip();

 protected:
  Ref<BlackjackSubView> table;

 private:
  void SetButton(Ref<ScalingButton> button, bool enable);
  void PopUpSplitButton();
  void UpdateBoldEffect(Ref<ScalingButton> button, bool shouldEnable);
  FrameTask coLaunchRulesDialog(std::string path, std::string helpBundle, std::string collectionRef,
                                std::string dialogBundle);
  FrameTask coLaunchSidebetRulesDialog();
  FrameTask coCreateBoldPlayMeter();
  FrameTask coCreateStripButton();
  FrameTask coTeachBoldPlay();
  FrameTask coCreateCollectibleButton();

  Ref<SceneObject> insureText, stripButton;
  TaskHandle updatingBetButtons, launchingRules, launchingSidebetRules;
};

}  // namespace Velmora
