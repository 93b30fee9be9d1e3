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
  /// Into the night, or back.
  FrameTask coChangeBackdrop(ViewTransitionType way);
  /// Answers the transition as soon as it covers the machine; none when its template is missing.
  Task<Ref<RizazedBonusGameTransition>> coCover(ViewTransitionType way, Ref<SceneObject> holder);
  void SlideMessageTo(float y, float seconds) const;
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
