#pragma once
#include "game/framework/Manager.h"
#include "game/slots/spin/ReelSpinController.h"

namespace Velmora {

/// The automatic spins that a bonus has interrupted. They outlast the machine's page only on the way through
/// one of its bonus games.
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

  FrameTask PlayOpeningAnimation() override;
  /// Goes on with preserved automatic spins, or gives the machine to the player.
  void Enter() override;
  void Exit() override;
  void SpinButtonPressed() override;
  int WagerPerLine() const override;
  void SpinResultHelper(SpinOutcome result) override;

  bool TryStartAutoSpin(int autospins) override;
  bool IsAutoSpinMode() const override { return autoSpinMode; }
  bool WillExitAutoSpinMode() const override { return willExitAutoSpinMode; }
  void StopAutoSpin(bool preserve) override;

 protected:
  /// View, button and panel are the player's again.
  void Unlock();
  static bool HasPreservedAutoSpins();
  void RestartAutoSpins();
  /// At once.
  void EndAutoSpins(bool preserve);

  FrameTask coReelsStopped() override;

  /// No spin can begin until a jackpot has been collected.
  bool locksForJackpot = true;

 private:
  bool StartSpinReels();
  FrameTask coSpin(int wagerPerLine, Stake stake);
  void BeginAutoSpins(int autospins);
  /// The next one, as soon as nothing lies over the machine.
  FrameTask coAutoSpin();
  FrameTask PulseSpinButton();

  bool autoSpinMode = false, willExitAutoSpinMode = false;
  int remainingAutoSpinCount = 0;
};

}  // namespace Velmora
