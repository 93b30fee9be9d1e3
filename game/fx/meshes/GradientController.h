#pragma once
#include "engine/draw/Renderer.h"
#include "engine/motion/Tween.h"

namespace Velmora {

/// Lays two colours over what its object shows, and fades from one pair to another. Without anything to show
/// it does nothing.
class GradientController : public Component {
 public:
  using Direction = ColorGradient::Direction;
  static void Describe(ClassTable& table);

  bool setOnAwake = true;
  /// The default gradient.
  Direction direction = Direction::TopToBottom;
  Color startColor, endColor;

  void SetGradient(Direction towards, Color start, Color end, bool overrideDefault = false);
  void RefreshGradient() { SetGradient(direction, startColor, endColor); }
  /// From the colours that show now.
  void SwitchToGradient(Color targetStartColor, Color targetEndColor, float time);
  void SwitchToDefaultGradient(float time) { SwitchToGradient(startColor, endColor, time); }

  void Awake() override;

 private:
  Tween fade;
};

}  // namespace Velmora
