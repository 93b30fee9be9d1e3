#pragma once
#include "game/events/ViewTransitionType.h"
#include "game/slots/freespins/FreeSpinController.h"

namespace Velmora {

class RizazedBonusGameTransition;
class RizazedSlotsSubView;
class RizazedTwoSlotsSubView;

/// The jungle's free spins have more wilds.
class JungleFreeSpinController : public FreeSpinController {
 public:
  static void Describe(ClassTable& table) { FreeSpinController::Describe(table); }
  std::string GetFreeSpinPayoutValue() const override;
};

/// Free spins at night: a dinosaur covers the machine while its backdrop changes, there and back.
class RizazedFreeSpinController : public JungleFreeSpinController {
 public:
  static void Describe(ClassTable& table) { JungleFreeSpinController::Describe(table); }
  RizazedFreeSpinController() { tracksJackpot = false; }

 protected:
  FrameTask coEnterFreeSpins() override;
  void OnFreeSpinStart() override;
  FrameTask coLeaveFreeSpins() override;

 private:
  Ref<RizazedSlotsSubView> Page() const;
  /// Ends when the transition covers the machine; at once when there is none.
  FrameTask coCover(ViewTransitionType type);
  /// Ends when it has gone.
  FrameTask coUncover();
  void SlideMessageTo(float y, float seconds) const;

  Ref<RizazedBonusGameTransition> transition;
};

/// Free spins in flames, on the backdrop that is there.
class RizazedTwoFreeSpinController : public JungleFreeSpinController {
 public:
  static void Describe(ClassTable& table) { JungleFreeSpinController::Describe(table); }
  std::string GetFreeSpinMessage() const override { return {}; }

 protected:
  FrameTask coEnterFreeSpins() override;
  void OnFreeSpinStart() override;
  FrameTask coLeaveFreeSpins() override;

 private:
  Ref<RizazedTwoSlotsSubView> Page() const;
  /// The flames die down while play goes on.
  FrameTask TurnFXOff();
};

}  // namespace Velmora
