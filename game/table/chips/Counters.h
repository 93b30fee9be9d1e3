#pragma once
#include <cstdint>
#include <functional>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BlackjackSubView;

/// The plaque that tells a seat's bet, with a button that takes it back.
class BetAmountCounter : public Component {
 public:
  static void Describe(ClassTable& table);

  /// It pops up. Without a callback it has no button.
  void Show(Ref<BlackjackSubView> page, std::function<void()> clearBetCallback);
  /// The alert says "MAX" for a second. An amount of 0 changes nothing.
  void UpdateCounter(std::int64_t amount, bool showMaxBetAlert);
  /// As a whole, if it is wider.
  void ShrinkTo(float width);
  /// It shrinks away for good.
  void Hide();
  void ClearBetButtonPressed();

 private:
  Ref<BlackjackSubView> table;
  std::function<void()> clearBet;
  TaskHandle alert;
};

/// The panel that is in view for as long as the table bets by itself, and with which the player stops that.
class AutoBetCounter : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Its local y.
  float closingPos = -465, openPos = -75;
  /// Units a second.
  float animateSpeed = 3000;

  bool IsOpen() const { return isOpen; }
  /// Slides it into view, or out of it.
  void Switch();
  void Cancel();
  void Start() override;
  void Update() override;

 private:
  Ref<BlackjackSubView> table;
  bool isOpen = false;
};

}  // namespace Velmora
