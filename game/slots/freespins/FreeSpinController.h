#pragma once
#include <vector>

#include "game/slots/spin/ReelSpinController.h"

namespace Velmora {

struct FreeSpinPackage;

/// Plays a batch of free spins, one request after the other, with all that are won meanwhile; also the rest
/// of one that the server has kept. A machine says how a batch begins and ends.
class FreeSpinController : public ReelSpinController {
 public:
  static void Describe(ClassTable& table) { ReelSpinController::Describe(table); }

  /// Shows what a spin, paid or free, has collected towards free spins.
  virtual FrameTask FreeSpinAccumulation(SpinOutcome result) { co_return; }
  /// Awards the free spins that a spin has won. It ends when the first is on its way, or they were added.
  FrameTask HandleBonusResult(SpinOutcome result);
  /// In the bet panel during each spin, unless it is empty.
  virtual std::string GetFreeSpinMessage() const;
  /// What they have over paid ones, in a few words.
  virtual std::string GetFreeSpinPayoutValue() const;

  bool IsFreeSpinMode() const override { return freespinMode; }
  int WagerPerLine() const override { return requiredFreeSpinWager; }
  FrameTask PlayOpeningAnimation() override;

 protected:
  /// So many times the usual do they pay.
  virtual int PayoutFactor() const { return 3; }
  /// Before the first spin of a batch, also of one that is resumed. The view is locked.
  virtual FrameTask coEnterFreeSpins() = 0;
  /// Before each.
  virtual void OnFreeSpinStart() {}
  /// After the last; the paid spins take over when it ends.
  virtual FrameTask coLeaveFreeSpins() = 0;

  /// All packages that the spin has won.
  virtual FrameTask coAwardAll(SpinOutcome result);
  /// The sound and the lights of the symbols that have won free spins at once.
  FrameTask coAnnounceInstantFreeSpins(SpinOutcome result);
  /// Enters free spins with them, or adds them to those that there are.
  FrameTask coAward(FreeSpinPackage package);
  /// Two lines in the middle of the screen.
  static FrameTask coShowTitle(std::string top, std::string bottom);
  FrameTask coShowTotal();

  /// Those that have not been asked for yet.
  int remainingFreeSpinCount = 0;
  std::int64_t freeSpinWinTotal = 0;
  /// Before the number of those that are won during a batch.
  std::string plusSign = "+";

 private:
  FrameTask BeginFreeSpins(int freespins);
  FrameTask coPlayBatch();
  Task<bool> coSpin();
  void UpdateRemainingFreeSpins();

  bool freespinMode = false;
  int requiredFreeSpinWager = 0;
  /// The sizes of the batch's packages.
  std::vector<int> freeSpinsGiven;
};

}  // namespace Velmora
