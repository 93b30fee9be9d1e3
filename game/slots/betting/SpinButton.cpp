/*
 * Colours and labels the main button of a machine and makes it pulse while it can be pressed.
 * Changes of colour and pulses share one tween, so a new colour cuts off a pulse, and a pulse
 * never starts during a change. Sparkles and idle glow follow one flag.
 */
#include "game/slots/betting/SpinButton.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "engine/text/RichText.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/EffectsManager.h"

namespace Velmora {
namespace {

constexpr float COLOR_INTERVAL = 1;
constexpr float SECONDS_BETWEEN_PULSES = 5, PULSE_SECONDS = 0.2f, PULSE_WHITE = 0.6f;

}  // namespace

void SpinButton::Describe(ClassTable& table) {
  ScalingButton::Describe(table);
  table
      .Fields<&SpinButton::typeText, &SpinButton::spinText, &SpinButton::amountText, &SpinButton::sparkles>();
}

void SpinButton::Awake() {
  ScalingButton::Awake();
  buttonFillSprite = Object()->Find<Sprite>("Fill");
  if (buttonFillSprite) buttonFillSprite->color = currentColor;
}

void SpinButton::OnEnable() {
  ScalingButton::OnEnable();
  StartTask(coPulse());
}

void SpinButton::SetTexts(const std::string& type, const std::string& spin, std::int64_t amount) {
  if (typeText) typeText->text = type;
  if (spinText) spinText->text = spin;
  if (amountText) amountText->text = Util::formatNumber(amount);
}

void SpinButton::SetButtonEnabledWithColor(bool enable, Color color) {
  ScalingButton::SetButtonEnabled(enable);
  SetColor(color);
  SetGlowActive(enable);
}

void SpinButton::SetColor(Color color) {
  // This is the colour aimed for, set at once, so GetColor and the pulse don't see a shade from
  // the middle of the change.
  currentColor = color;
  coloring.Stop();
  coloring = ColorTo(buttonFillSprite, color, COLOR_INTERVAL, Ease::ExpoOut);
  // A button out of sight takes the colour at once instead of fading.
  if (!Object()->IsActiveInScene()) coloring.Complete();
}

void SpinButton::SetDefaultColor(Color color) {
  normalColor = color;
  // A disabled button keeps its colour and takes the new one when SetButtonEnabled turns it on.
  if (IsEnabled()) SetColor(color);
}

void SpinButton::SetGlowActive(bool on) {
  glowActive = on;
  if (sparkles) sparkles->emission = on;
  SetActive(idleGlow, on);
}

void SpinButton::AddIdleGlow() {
  const auto keep = [this](Ref<SceneObject> glow) {
    // The glow comes through a callback, so it is given the state that holds by then.
    idleGlow = glow;
    SetGlowActive(glowActive);
  };
  EffectsManager::GetInstance()->AddGlowEffectToButton(Object(), "main",
                                                       "prefabs/widgets/SpinButtonIdleEffect", {*this, keep});
}

FrameTask SpinButton::coPulse() {
  while (true) {
    co_await GameSeconds(SECONDS_BETWEEN_PULSES);
    // A missed pulse is not made up for: the next chance comes 5 seconds later.
    if (!glowActive || !IsAcceptingInput() || coloring.IsRunning()) continue;
    coloring =
        InSequence({ColorTo(buttonFillSprite, Lerp(currentColor, Color::White(), PULSE_WHITE), PULSE_SECONDS),
                    ColorTo(buttonFillSprite, currentColor, PULSE_SECONDS)});
  }
}

}  // namespace Velmora
