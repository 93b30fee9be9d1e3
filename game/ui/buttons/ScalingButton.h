#pragma once
#include "engine/draw/meshes/Mesh.h"
#include "engine/motion/Tween.h"
#include "engine/text/TextLook.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {

class Renderer;
class Sprite;

/// The game's usual button: it shrinks a little under the finger, and turns grey when it is switched off. Its
/// child "Base" is its body; "Base/Fill", if there is one, is coloured by a gradient.
class ScalingButton : public BaseButton {
 public:
  static void Describe(ClassTable& table);

  /// In parts of its usual scale.
  float targetScale = 0.9f;
  float scaleTime = 0.05f;
  /// When it rests, wherever it came from.
  void SetDefaultScale(Vector3 scale) { defaultScale = scale; }
  void ResetScale();
  /// The same, in `scaleTime`.
  void ScaleButtonUp() { ScaleButtonTo(1); }
  /// It looks and sounds pressed down, without a press.
  void FakeClick() { ButtonDown(true, true); }

  void ColorButtonDeactivated(bool deactivate);
  /// Until it is switched off and on again.
  void SetButtonFillGradientColors(Color start, Color end);
  /// As the template has it.
  const ColorGradient& GetDefaultButtonFillGradientColors() const { return defaultFill; }

 protected:
  void SetupDerivedButton() override;
  void ButtonUp(bool playSound, bool fireEvent) override;
  void ButtonDown(bool playSound, bool fireEvent) override;
  void ButtonDisabled() override;
  /// Letting go gives a grey button its colours back.
  bool isHandlingButtonUpColor = true;

 private:
  void ScaleButtonTo(float part);

  Vector3 defaultScale = Vector3::One();
  Tween scaling;
  bool isDisabledColor = false;
  Ref<Renderer> fill;
  ColorGradient defaultFill;
  Ref<Sprite> base;
  std::string baseInColor;
  Look labelInColor = Look::Label;
};

/// Exchanges what it shows when it is switched off. No template uses it yet.
class ScaleButton : public ScalingButton {
 public:
  static void Describe(ClassTable& table);
  Ref<SceneObject> enabledSprite, disabledSprite;

 protected:
  void ButtonUp(bool playSound, bool fireEvent) override;
  void ButtonDisabled() override;

 private:
  void ShowEnabled(bool enabled);
};

/// The same with pictures of one sprite: the first on or below it. No template uses it yet.
class ScalingSpriteButton : public ScalingButton {
 public:
  static void Describe(ClassTable& table);
  /// Empty: the picture that the template shows.
  std::string enabledSpriteName;
  std::string disabledSpriteName;

 protected:
  void SetupDerivedButton() override;
  void ButtonUp(bool playSound, bool fireEvent) override;
  void ButtonDisabled() override;

 private:
  void Show(const std::string& name);
  Ref<Sprite> buttonSprite;
};

}  // namespace Velmora
