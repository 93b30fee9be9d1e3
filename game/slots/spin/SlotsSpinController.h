#pragma once
#include "game/framework/Manager.h"
#include "game/slots/spin/ReelSpinController.h"

namespace Velmora {

/// The automatic spins that a bonus has interrupted. They outlast the machine's page, but not the session.
class PreservedAutoSpins : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<PreservedAutoSpins> GetInstance() { return Manager::GetInstance<PreservedAutoSpins>(); }
  void Initialize() override;

  std::string machine;
  int count = 0;
};

/// Plays paid spins: one for a press of the button, or one after the other by itself.
class SlotsSpinController : public ReelSpinController {
 public:
  static void Describe(ClassTable& table) { ReelSpinController::Describe(table); }

  void Activate() override;
  FrameTask PlayOpeningAnimation() override;
  /// Goes on with preserved automatic spins, or gives the machine to the player.
  void Enter() override;
  void Exit() override;
  void SpinButtonPressed() override;
  void SpinResultHelper(SpinOutcome result) override;

  bool TryStartAutoSpin(int autospins) override;
  bool IsAutoSpinMode() const override { return autoSpinMode; }
  bool WillExitAutoSpinMode() const override { return willExitAutoSpinMode; }
  void StopAutoSpin(bool preserve) override;

 protected:
  /// View, button and panel are the player's again.
  void Unlock();
  bool HasPreservedAutoSpins() const;
  void RestartAutoSpins();
  /// At once.
  void EndAutoSpins(bool preserve);

  FrameTask coHoldReels() override;
  FrameTask coReelsStopped() override;

  /// No spin can begin until a jackpot has been collected.
  bool locksForJackpot = true;

 private:
  bool StartSpinReels();
  FrameTask coSpin(int wagerPerLine, Stake stake);
  void BeginAutoSpins(int autospins);
  void AutoSpin();
  FrameTask PulseSpinButton();

  bool autoSpinMode = false, willExitAutoSpinMode = false;
  int remainingAutoSpinCount = 0;
  /// What was left of double experience is being shown as chips.
  bool doubleXPBonusFiring = false;
};

}  // namespace Velmora
