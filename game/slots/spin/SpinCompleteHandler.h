#pragma once
#include "engine/scene/Component.h"
#include "game/slots/spin/ISpinController.h"

namespace Velmora {

class SlotsBonusComponent;
class SlotsSubView;

/// Starts what a spin has won besides chips, and changes between the page's controller of paid spins and that
/// of free spins.
class SpinCompleteHandler : public Component {
 public:
  enum class SpinState { SPIN, FREESPIN };
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// The page has both controllers; one of them becomes its current one.
  void Initialize(Ref<SlotsSubView> page);
  SpinState CurrentSpinState() const { return state; }
  /// The current controller exits, the other enters.
  virtual void TransitionToState(SpinState newState);
  void ExitCurrentState();

  /// Notes whether an answer has won a bonus.
  void CheckBlockingBonusEvents(SpinOutcome result);
  /// Ends when free spins have begun, or the page is being left for a bonus game.
  FrameTask HandleBonusEvents(SpinOutcome result);
  /// No paid spin can begin then.
  bool IsBonusComing() const { return blockingBonusInProgress || willEnterBonusGame; }

  /// The last answer has won a bonus of any kind.
  bool blockingBonusInProgress = false;
  bool willEnterBonusGame = false;
  /// Otherwise the machine has only free spins.
  bool launchesBonusGames = true;

 protected:
  Ref<SlotsSubView> SubView;

 private:
  void Choose(SpinState newState);
  FrameTask coLaunch(SpinOutcome result, std::shared_ptr<const SlotsBonusComponent> bonusGame);

  SpinState state = SpinState::SPIN;
};

}  // namespace Velmora
