#pragma once
#include <vector>

#include "game/progressive/meter/ProgressiveContainerController.h"

namespace Velmora {

class SlotsProgressiveSubsymbol;
class SlotsSubView;

/// The jackpot meter of a slot machine. It lets spin button and bet panel show whether the bet plays for the
/// jackpot, and lights the marks on the reels.
class SlotsProgressiveContainerController : public ProgressiveContainerController {
 public:
  static constexpr Color COLOR_JACKPOT = Color::Hex(0xfaaf19);
  static void Describe(ClassTable& table);

  /// Templates: on the plus button while the bet doesn't qualify and while it does; on the spin button while
  /// it does.
  Ref<SceneObject> betIdleEffect, betActiveEffect, SpinButtonEffect;

  /// For a page that has its reels and controls: the meter at its top, and a mark on each symbol. Nothing for
  /// a machine without a jackpot.
  static FrameTask CreateProgressiveContainer(Ref<SlotsSubView> page);

  void Update() override;

 private:
  void setGameAssets(Ref<SlotsSubView> slotsPage);
  FrameTask coMarkSymbols();
  FrameTask coLoadLogo() override;
  void changeState(ProgressiveMeterState state, bool shouldShowWarningDialog) override;
  Color TextColor(bool isQualifying) const override;
  void showHelpDialog() override;

  Ref<SlotsSubView> page;
  Ref<SceneObject> betIdleEffectInst, betActiveEffectInst, SpinButtonEffectInst;
  /// Those that this spin has lit.
  std::vector<Ref<SlotsProgressiveSubsymbol>> currentSpinSubsymbols;
};

}  // namespace Velmora
