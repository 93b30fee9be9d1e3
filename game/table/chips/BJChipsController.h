#pragma once
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BlackjackSubView;
class ChipBox;
class ChipController;

/// The tray from which the player bets: those of the room's chips that he can afford.
class BJChipsController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Init(Ref<BlackjackSubView> page);

  /// Where all chips of the table come from, once `coCreateChipsUI` has ended.
  Ref<ChipBox> box;
  /// From the left.
  std::vector<Ref<ChipController>> chipsUI;

  FrameTask coCreateChipsUI();
  /// The room's limits and chips have changed: the page takes the limits, the tray the chips.
  void RecreateChipsUI();
  void EnableChipsUI(bool enable);
  /// With `showInsufficient`, a player who can't make the smallest bet is offered chips after the delay,
  /// unless he has asked for them meanwhile.
  void UpdateBettingChipsAvailability(float delaySeconds = 0, bool showInsufficient = false);

  /// A player who does nothing in bet mode is prompted again and again; the wait for that begins anew.
  void NoteBetTouched();
  void StartPromptPlayerToBet();
  void StopPromptPlayerToBet();

  /// Marks the circle on which the dragged chip would land.
  void CreateSnapEffect(Ref<SceneObject> circle);
  void DisableSnapEffect();

  void Update() override;

 private:
  void FillTray();
  FrameTask coWaitToShowLowFunds(float delaySeconds);
  FrameTask coPromptPlayerToBet();

  Ref<BlackjackSubView> table;
  Ref<SceneObject> chipsBase, emptyChipsBase, chipSnapEffect;
  TaskHandle prompt;
  /// In real time.
  double timeSinceBetTouched = 0;
};

/// On the empty tray: a tap offers chips.
class LaunchLowFundsDialog : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Update() override;

 private:
  double nextOfferTime = 0;
};

}  // namespace Velmora
