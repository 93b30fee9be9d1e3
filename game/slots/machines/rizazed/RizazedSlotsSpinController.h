#pragma once
#include "game/slots/spin/SlotsSpinController.h"

namespace Velmora {

/// The jungle's paid spins: they take over from free spins after a moment.
class JungleSpinController : public SlotsSpinController {
 public:
  static void Describe(ClassTable& table) { SlotsSpinController::Describe(table); }

  void Enter() override { StartTask(coEnter()); }

 private:
  FrameTask coEnter();
};

/// On the first page the player needn't collect a jackpot before he spins again.
class RizazedSlotsSpinController : public JungleSpinController {
 public:
  static void Describe(ClassTable& table) { JungleSpinController::Describe(table); }
  RizazedSlotsSpinController() { locksForJackpot = false; }

  void Enter() override;
  /// The panel gets its help button back, although the automatic spins are kept.
  void Exit() override;
  /// The first result after free spins has no cycle of its lines.
  void SpinResultHelper(SpinOutcome result) override;

 private:
  bool wasInFreeSpinMode = false;
};

/// On the second page the bet panel is back at once.
class RizazedTwoSlotsSpinController : public JungleSpinController {
 public:
  static void Describe(ClassTable& table) { JungleSpinController::Describe(table); }
  void Enter() override;
};

}  // namespace Velmora
