#pragma once
#include "game/slots/machines/rizazed/JungleSlotsSubView.h"

namespace Velmora {

/// The lost jungle by day. Its free spins are played at night, before a backdrop of their own in whose lake
/// the running reels are reflected.
class RizazedSlotsSubView : public JungleSlotsSubView {
 public:
  static void Describe(ClassTable& table) { JungleSlotsSubView::Describe(table); }
  RizazedSlotsSubView();

  // Each takes the place of the backdrop, with what lives in it.
  FrameTask coShowNight();
  FrameTask coShowDayAgain();
  /// The scene is that of free spins.
  bool freeSpinBGCreated = false;

  void OnSpinStart() override;
  void OnSpinComplete() override;

 protected:
  Ref<SpinCompleteHandler> InitializeSpinControllers() override;
  FrameTask BuildMPF() override;
  void preloadSoundFiles() override;
  void PlayTheme(bool isFresh) override;
  void OnIndexedReelStopped(int index, const std::vector<std::string>& symbols) override;
  void PlayWinSound(std::string_view level) override;

 private:
  FrameTask coShowDay(Vector3 offset);
  FrameTask delayReflectionSymbolStart();
  void ShowReflection(int reel, bool show) const;
  SoundList SpinLoop() const;

  /// So many reels have shown an egg in this spin.
  int freeSpinSymbolsDisplayed = 0;
};

}  // namespace Velmora
