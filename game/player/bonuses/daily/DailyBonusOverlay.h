#pragma once
#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// Builds the daily bonus's dialog when `TimedBonusManager` is asked for it. When the bonus is due and its
/// quest done, it asks by itself: on a new page or after a hand, once for each day.
class DailyBonusOverlay : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  void Awake() override;

 private:
  void PopUp();
  FrameTask coBuildDailyBonus();

  bool dailyBonusHasPoppedUp = false;
  TaskHandle building;
};

}  // namespace Velmora
