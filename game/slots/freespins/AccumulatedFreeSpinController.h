#pragma once
#include "game/slots/freespins/FreeSpinController.h"

namespace Velmora {

class GameSidebarController;
class TextIconAccumulator;

/// Builds the machines' meter of free spins.
struct SlotsAccumulatorFactory {
  /// Adds the meter of free spins to the side bar, in the machine's look; none when its template is missing.
  static Task<Ref<TextIconAccumulator>> CreateFreeSpinAccumulator(std::string gameName,
                                                                  Ref<GameSidebarController> sidebar);
};

/// Free spins that are collected symbol by symbol on a meter beside the reels, or won at once.
class AccumulatedFreeSpinController : public FreeSpinController {
 public:
  static void Describe(ClassTable& table) { FreeSpinController::Describe(table); }

  AccumulatedFreeSpinController() { plusSign = "+ "; }

  void Activate() override;
  void OnViewWillDisappear() override;
  FrameTask FreeSpinAccumulation(SpinOutcome result) override;

 protected:
  FrameTask coAwardAll(SpinOutcome result) override;
  /// Tokens fly from the reels to the meter.
  virtual FrameTask DisplayFreeSpinDoober();
  void LaunchTokens(std::vector<Ref<SceneObject>> symbols);

  FrameTask coEnterFreeSpins() override;
  FrameTask coLeaveFreeSpins() override;

 private:
  void SwitchEffects(bool on);
  void EmptyFullMeter();

  /// Without one nothing is seen of the collecting.
  Ref<TextIconAccumulator> freeSpinAccumulator;
};

}  // namespace Velmora
