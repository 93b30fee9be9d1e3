#pragma once
#include <optional>

#include "engine/value/Decimal.h"
#include "game/slots/bonus/BonusSubView.h"

namespace Velmora {

class SpinButton;
class WheelBonusCore;

/// A bonus game in which the player spins a wheel; no machine has one yet. It only shows: a game's own page
/// derives from one of the two layouts below, knows what the server has drawn, tells it how far the player
/// is, pays, and leaves.
class WheelBonusSubView : public BonusSubView {
 public:
  static void Describe(ClassTable& table);

  Ref<WheelBonusCore> wheelCore;

  FrameTask PrepareView() override;
  FrameTask PlayOpeningAnimation() override;

 protected:
  /// Reads what the server has drawn.
  virtual void SetWheelBonusState() = 0;
  virtual std::vector<int> GetChipWheelSlices() const = 0;
  virtual int GetChipWheelStopIndex() const = 0;
  virtual int GetLargestValueIndex() const = 0;
  virtual void SendChipCompleteMessageToServer() = 0;
  virtual FrameTask BuildGameView() = 0;
  /// Then a press does nothing.
  virtual bool IsComplete() const { return false; }
  /// From the press to what follows the wheel's rest.
  virtual FrameTask coPlaySpin() = 0;

  Ref<SceneObject> CreateSpinButton(Ref<SceneObject> source, NinePointAnchor::Location location,
                                    float xOffset = -184, float yOffset = 118);
  void callAddGlowEffect();
  void AllowSpin();
  FrameTask coSpinTo(int wheelIndex);
  void ShowChipWheelDisplay();
  virtual std::string ChipLabel(int chips) const;
  void ShowValues(std::vector<std::string> values, bool shouldShowEffects);
  /// After four seconds, unless the player spins before.
  FrameTask coInviteToMultiply();

  bool isReadyToSpin = false;

 private:
  void SpinButtonPressed();

  Ref<SpinButton> spinButton;
};

/// A spin for chips; then the same wheel bears multipliers, for a second one.
class WheelBonusSingleMultiplier : public WheelBonusSubView {
 protected:
  virtual std::vector<int> GetMultiplierWheelSlices() const = 0;
  virtual int GetMultiplierWheelStopIndex() const = 0;
  virtual bool GetHasChipWheelBeenShown() const = 0;
  virtual void SendMultiCompleteMessageToServer() = 0;
  virtual FrameTask BonusGameFinalize() = 0;

  FrameTask BuildGameView() override;
  FrameTask coPlaySpin() override;

 private:
  void ShowMultiWheelDisplay(bool shouldShowEffects);

  bool multiplies = false;
};

/// One wheel, whose wedges without chips bear a multiplier; a bonus that has one gives a second spin.
class WheelBonusSliceMultiplier : public WheelBonusSubView {
 protected:
  enum class WheelState { Chip, Froggy, Complete };

  virtual std::optional<Decimal> GetMultiplier() const = 0;
  virtual void SendShowMultiplierMessageToServer() = 0;

  FrameTask BuildGameView() override;
  bool IsComplete() const override { return currentWheelState == WheelState::Complete; }
  FrameTask coPlaySpin() override;
  std::string ChipLabel(int chips) const override;

  /// `SetWheelBonusState` sets it for a game that was begun before.
  WheelState currentWheelState = WheelState::Chip;
};

}  // namespace Velmora
