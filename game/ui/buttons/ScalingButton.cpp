/*
 * Moves a button's scale on press and release, and swaps its colours when it is disabled and let
 * up again. Setup records the object's scale and the fill's gradient, and later scaling and
 * recolouring start from those records and not from what is on screen, so interrupted changes
 * don't add up. The two subclasses run the same up and disabled steps and add an exchange of
 * objects or of sprite names.
 */
#include "game/ui/buttons/ScalingButton.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/framework/scene/Sprite2DUtils.h"

namespace Velmora {
namespace {

constexpr Color GREY = Color::Hex(0x767676);

}  // namespace

void ScalingButton::Describe(ClassTable& table) {
  BaseButton::Describe(table);
  table.Fields<&ScalingButton::targetScale, &ScalingButton::scaleTime>();
}

void ScalingButton::SetupDerivedButton() {
  defaultScale = Object()->LocalScale();
  base = Object()->Find<Sprite>("Base");
  fill = Object()->Find<Renderer>("Base/Fill");
  if (fill && fill->gradient) defaultFill = *fill->gradient;
}

void ScalingButton::ButtonDown(bool playSound, bool fireEvent) {
  BaseButton::ButtonDown(playSound, fireEvent);
  ScaleButtonTo(targetScale);
}

void ScalingButton::ButtonUp(bool playSound, bool fireEvent) {
  BaseButton::ButtonUp(playSound, fireEvent);
  // Does nothing unless the button is grey, so an ordinary release keeps a gradient that was set
  // from outside.
  if (isHandlingButtonUpColor) ColorButtonDeactivated(false);
  ScaleButtonUp();
}

void ScalingButton::ButtonDisabled() {
  BaseButton::ButtonDisabled();
  // Until SetupDerivedButton has run, `defaultScale` is still One, and resetting to it would
  // overwrite the template's scale.
  if (!IsButtonAwake()) return;
  ResetScale();
  ColorButtonDeactivated(true);
}

void ScalingButton::ScaleButtonTo(float part) {
  // The old tween has to end first, or two would write the scale at once. The goal comes from
  // `defaultScale`: with 2 and a part of 0.9 it is 1.8, even when the press interrupts a release.
  scaling.Stop();
  const Vector3 scale = defaultScale * part;
  if (Object()->IsActiveInScene()) {
    scaling = ScaleTo(Object(), scale, scaleTime, Ease::Linear).OnRealTime();
  } else {
    Object()->SetLocalScale(scale);
  }
}

void ScalingButton::ResetScale() {
  scaling.Stop();
  Object()->SetLocalScale(defaultScale);
}

void ScalingButton::ColorButtonDeactivated(bool deactivate) {
  // A second greying in a row could save the grey sprite and look as the coloured ones.
  if (deactivate == isDisabledColor) return;
  isDisabledColor = deactivate;
  if (deactivate) {
    SetButtonFillGradientColors(GREY, GREY);
  } else {
    SetButtonFillGradientColors(defaultFill.start, defaultFill.end);
  }
  if (!base) return;
  if (!deactivate) {
    // Empty means that no grey sprite was found, so neither sprite nor label was changed.
    if (baseInColor.empty()) return;
    base->sprite = std::exchange(baseInColor, "");
    if (label) label->look = labelInColor;
  } else if (const std::string grey = Sprite2DUtils::InColor(base, "grey"); !grey.empty()) {
    baseInColor = std::exchange(base->sprite, grey);
    if (label) labelInColor = std::exchange(label->look, Look::Label);
  }
}

void ScalingButton::SetButtonFillGradientColors(Color start, Color end) {
  if (fill && fill->gradient) fill->gradient = ColorGradient{defaultFill.direction, start, end};
}

void ScaleButton::Describe(ClassTable& table) {
  ScalingButton::Describe(table);
  table.Fields<&ScaleButton::enabledSprite, &ScaleButton::disabledSprite>();
}

void ScaleButton::ShowEnabled(bool enabled) {
  SetActive(enabledSprite, enabled);
  SetActive(disabledSprite, !enabled);
}

void ScaleButton::ButtonUp(bool playSound, bool fireEvent) {
  ShowEnabled(true);
  ScalingButton::ButtonUp(playSound, fireEvent);
}

void ScaleButton::ButtonDisabled() {
  ShowEnabled(false);
  ScalingButton::ButtonDisabled();
}

void ScalingSpriteButton::Describe(ClassTable& table) {
  ScalingButton::Describe(table);
  table.Fields<&ScalingSpriteButton::enabledSpriteName, &ScalingSpriteButton::disabledSpriteName>();
}

void ScalingSpriteButton::SetupDerivedButton() {
  ScalingButton::SetupDerivedButton();
  buttonSprite = Object()->FirstBelow<Sprite>(Inactive::Include);
  if (!buttonSprite) return;
  if (enabledSpriteName.empty()) enabledSpriteName = buttonSprite->sprite;
  Show(enabledSpriteName);
}

void ScalingSpriteButton::Show(const std::string& name) {
  if (buttonSprite && !name.empty()) buttonSprite->sprite = name;
}

void ScalingSpriteButton::ButtonUp(bool playSound, bool fireEvent) {
  ScalingButton::ButtonUp(playSound, fireEvent);
  // Comes after the base's step, so the named sprite wins if `buttonSprite` is also the "Base"
  // whose sprite was just restored.
  Show(enabledSpriteName);
}

void ScalingSpriteButton::ButtonDisabled() {
  ScalingButton::ButtonDisabled();
  Show(disabledSpriteName);
}

}  // namespace Velmora
