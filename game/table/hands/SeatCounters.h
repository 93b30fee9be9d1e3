#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BetAmountCounter;
class BlackjackPlayer;

/// Beside a seat: what the interface shows at it, the plaques with its bets and the button for insurance.
class SeatCounters : public Component {
 public:
  static void Describe(ClassTable& table);
  void Init(Ref<BlackjackPlayer> player) { seat = player; }

  Ref<BetAmountCounter> counterTemplate;
  Ref<SceneObject> insureButtonTemplate;
  /// None while they don't show.
  Ref<BetAmountCounter> betCounter, betCounterSplit;
  Ref<SceneObject> insureButton;

  // Only a seat that is open and has a bet shows counters.
  /// They stay, with a button that takes the bet back; nothing outside bet mode.
  void ShowForBetting(bool showMaxBetAlert = false);
  /// They go by themselves.
  void ShowBriefly();
  /// Those that show follow a bet that grows or moves.
  void Refresh();
  void Hide();
  void DestroyBetCounter();

  void ShowInsureButton(bool evenMoney);
  void HideInsureButton();

 private:
  void Show(bool showClearBetButton, bool showMaxBetAlert);
  Ref<BetAmountCounter> NewCounter(bool showClearBetButton);

  Ref<BlackjackPlayer> seat;
  TaskHandle hideTimer;
};

}  // namespace Velmora
