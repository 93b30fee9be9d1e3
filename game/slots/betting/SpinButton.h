#pragma once
#include <string>

#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {

class ParticleSystem;

/// The main button of a machine. Its child "Fill" takes the colour of the moment; while it can be pressed it
/// sparkles, and beckons now and then.
class SpinButton : public ScalingButton {
 public:
  static constexpr Color COLOR_NORMAL = Color::Hex(0x7eff00), COLOR_INACTIVE = Color::Hex(0xc8c8c8),
                         COLOR_FREESPIN = Color::Hex(0xfc2bff);

  static void Describe(ClassTable& table);
  /// Each may be missing.
  Ref<RichText> typeText, spinText, amountText;
  Ref<ParticleSystem> sparkles;

  /// "AUTO", "SPIN", 150.
  void SetTexts(const std::string& type, const std::string& spin, std::int64_t amount);
  void SetButtonEnabled(bool enable) {
    SetButtonEnabledWithColor(enable, enable ? normalColor : COLOR_INACTIVE);
  }
  void SetButtonEnabledWithColor(bool enable, Color color);
  void SetColor(Color color);
  Color GetColor() const { return currentColor; }
  /// That of the enabled button from now on; a bet that plays for a jackpot has its own.
  void SetDefaultColor(Color color);

  void SetGlowActive(bool on);
  /// It is seen together with the sparkles.
  void AddIdleGlow();

  void Awake() override;
  void OnEnable() override;

 private:
  FrameTask coPulse();

  Ref<Sprite> buttonFillSprite;
  Ref<SceneObject> idleGlow;
  Color normalColor = COLOR_NORMAL, currentColor = COLOR_NORMAL;
  bool glowActive = true;
  Tween coloring;
};

}  // namespace Velmora
