#pragma once
#include "game/slots/SlotsSubView.h"

namespace Velmora {

/// The machine of the frontier town. "Bonus" on its second and third reel and a sign on the fourth start
/// hi-lo, match-two or free spins; five rockets bring free spins, too.
class RurezozuSlotsSubView : public SlotsSubView {
 public:
  static void Describe(ClassTable& table) { SlotsSubView::Describe(table); }

  std::string GameName() const override;
  float SymbolHeight() const override { return 330; }

  FrameTask PlayOpeningAnimation() override;
  FrameTask PlayClosingAnimation() override;
  void OnSpinStart() override;
  FrameTask ShowAllPaylineWin(SpinOutcome result) override;
  void handleFreeSpinInstantSound() override;
  void handleFreeSpinAccumulatedSound() override;

 protected:
  Ref<SpinCompleteHandler> InitializeSpinControllers() override;
  FrameTask BuildMPF() override;
  FrameTask BuildGameView() override;
  std::vector<std::string> AvailableSymbols(int reel) const override;
  std::vector<std::string> GetAdditionalGenericMessages() const override;
  std::string PaytablePath() const override { return "Prefabs/PaytableDialogRurezozu"; }
  void preloadSoundFiles() override;
  void OnIndexedReelStopped(int index, const std::vector<std::string>& symbols) override;
  void PlayWinSound(std::string_view level) override;

 private:
  /// So many reels from the second on have shown "Bonus" in this spin.
  int heralds = 0;
};

}  // namespace Velmora
