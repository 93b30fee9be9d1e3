#pragma once
#include "game/slots/freespins/AccumulatedFreeSpinController.h"
#include "game/slots/freespins/FreeSpinDoobers.h"

namespace Velmora {

/// The frontier town's free spins pay double, and one rocket flies for its symbols.
class RurezozuFreeSpinController : public AccumulatedFreeSpinController {
 public:
  static void Describe(ClassTable& table) { AccumulatedFreeSpinController::Describe(table); }

 protected:
  int PayoutFactor() const override { return 2; }
  FrameTask DisplayFreeSpinDoober() override;
};

/// The rocket: it loops over its symbol and comes to the meter from below. It is drawn pointing right.
class RurezozuFreeSpinDooberFlyScript : public DooberFlyScript {
 public:
  static void Describe(ClassTable& table);
  /// It points where it flies.
  bool orientDoober = false;

 protected:
  FrameTask MoveToPosition(Vector3 landing) override;
};

}  // namespace Velmora
