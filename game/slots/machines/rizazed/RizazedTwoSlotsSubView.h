#pragma once
#include "game/slots/machines/rizazed/JungleSlotsSubView.h"
#include "game/slots/spin/SpinCompleteHandler.h"

namespace Velmora {

/// The lost jungle while its volcano stirs. Its reels count dice beside the eggs, and for free spins the
/// scene catches fire where it stands.
class RizazedTwoSlotsSubView : public JungleSlotsSubView {
 public:
  static constexpr const char* NIGHT_SCENERY = "RizAzedTwoNighttimeAmbient";

  static void Describe(ClassTable& table) { JungleSlotsSubView::Describe(table); }

  void TurnFreeSpinEffects(bool active) const;
  /// The dice if they have won their game, otherwise the eggs.
  void HandleBonusHighlights(SpinOutcome result) override;

 protected:
  Ref<SpinCompleteHandler> InitializeSpinControllers() override;
  FrameTask BuildMPF() override;
  void preloadSoundFiles() override;
  void PlayTheme(bool isFresh) override;
  void OnOpened() override;
  /// In a paid spin eggs and dice count apart, and only the last reel is waited for on account of dice.
  std::optional<bool> Anticipation(int reel, const SlotsModels::SpinResult& result) const override;
  void OnIndexedReelStopped(int index, const std::vector<std::string>& symbols) override;
  void PlayWinSound(std::string_view level) override;

 private:
  /// If the reel shows this face: the next of the sounds for each reel so far that does.
  void PlayRisingSound(int reel, std::string_view name, std::span<const SoundList> sounds) const;
};

/// Keeps the meta side bar away during free spins.
class RizazedTwoSpinCompleteHandler : public SpinCompleteHandler {
 public:
  static void Describe(ClassTable& table) { SpinCompleteHandler::Describe(table); }
  void TransitionToState(SpinState newState) override;
};

}  // namespace Velmora
