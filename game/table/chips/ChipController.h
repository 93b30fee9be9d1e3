#pragma once
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

namespace Velmora {

class BlackjackSubView;

/// A chip of the tray. The player drags it onto a circle, or picks it and taps circles; it stays picked until
/// another is pressed.
class ChipController : public Component {
 public:
  enum class BetState { NONE, DRAGGED, SELECTED };
  static void Describe(ClassTable& table) { Component::Describe(table); }
  /// When it stands at its place.
  void Initialize(Ref<BlackjackSubView> page, int value);

  int amount = 0;
  BetState state = BetState::NONE;
  /// One that isn't is grey, and can't be picked.
  void SetActivated(bool activated);

  /// It pops up or away.
  void SetAffordable(bool affordable);
  bool IsAffordable() const { return isAffordable; }
  void StartBounceChip();
  void StopBounceChip();

  void Update() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void Press();
  void Drag();
  void EndDrag();
  void PointArrow();

  Ref<BlackjackSubView> table;
  /// The dummy is the chip under the finger.
  Ref<SceneObject> effect, dummyChip, dragEffect, arrow;
  Vector3 startingPosition;
  Tween bounce, pop;
  bool isAffordable = true, isActivated = true;
  /// No chip is put down by the tap that brings the table back to bet mode, by one that began on what lies
  /// over the table, or by the second half of a double tap on that.
  bool isTouchForBetting = false;
};

}  // namespace Velmora
