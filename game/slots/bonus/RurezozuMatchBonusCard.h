#pragma once
#include "game/slots/bonus/PickBonusSubView.h"

namespace Velmora {

/// Two swinging doors, and the bottle behind them.
class RurezozuMatchBonusCard : public PickBonusCard {
 public:
  static void Describe(ClassTable& table) { PickBonusCard::Describe(table); }

  void Initialize(Callback<Ref<PickBonusCard>> onCardSelected, int index) override;
  void SetInteractive(bool takesTaps) override;

  /// One that has no picture of its own is a plain bottle.
  void showBottle(std::string_view id);
  void disableBottles() { Object()->Find("Bottles")->SetActive(false); }
  FrameTask openDoors();
  /// It can be picked again then.
  FrameTask closeDoors();

 private:
  /// From 1, closed, to 5.
  void ShowDoors(int frame);
  FrameTask coRaiseDust();

  Ref<SceneObject> doors, bottle;
};

}  // namespace Velmora
