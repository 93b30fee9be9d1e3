#pragma once
#include <memory>

#include "engine/tasks/FrameTask.h"

namespace Velmora {

namespace SlotsModels {
struct SpinResult;
}
/// The server's answer to a spin, checked against the machine.
using SpinOutcome = std::shared_ptr<const SlotsModels::SpinResult>;

/// Who plays a machine's spins: one component of its page the paid ones, another the free ones. One of them
/// is the page's current one, and only the `SpinCompleteHandler` changes that.
class ISpinController {
 public:
  /// The page has all its parts.
  virtual void Activate() = 0;
  /// For the one that is current when the page has opened.
  virtual FrameTask PlayOpeningAnimation() = 0;
  /// It becomes the current one, and stops being it.
  virtual void Enter() {}
  virtual void Exit() {}
  virtual void OnViewWillDisappear() {}

  virtual void SpinButtonPressed() {}
  /// For each line, of the spins that it plays.
  virtual int WagerPerLine() const = 0;
  /// From the start of a spin until its win is shown.
  virtual bool IsSpinning() const = 0;
  /// What stays on the reels after a spin.
  virtual void SpinResultHelper(SpinOutcome result) {}

  /// False when the player can't pay for one.
  virtual bool TryStartAutoSpin(int autospins) { return false; }
  virtual bool IsAutoSpinMode() const { return false; }
  virtual bool WillExitAutoSpinMode() const { return false; }
  /// After the spin under way. Preserved ones go on after the bonus that has stopped them.
  virtual void StopAutoSpin(bool preserve) {}

  virtual bool IsFreeSpinMode() const { return false; }

 protected:
  ~ISpinController() = default;
};

}  // namespace Velmora
