/*
 * Animates what a spin of the bonus wheel yields: a won wedge leaps from the wheel into a slot of
 * a window, which counts up the sum, and hints bounce in from below. The window gives out its
 * slots in order and reads a wedge's amount from its label, while the wedge script does the flight
 * and the landing. Clearing a wedge doesn't end its flight but hides it, so code after each wait
 * has to look at the flag. The remaining scripts are small frame-by-frame effects for flicker,
 * sparks and a drifting light.
 */
#include "game/slots/bonus/wheel/WheelEffectScripts.h"

#include <algorithm>
#include <cmath>

#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/EffectsControllerBase.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

// A step is a thirtieth of the way, so a roll-up takes about 30 / 40 = 0.75 seconds: from 0 to
// 3000 in steps of 100, at 4000 per second.
constexpr float ROLL_UP_STEPS_PER_SECOND = 40;
constexpr float WEDGE_WAIT_SECONDS = 1, LEAP_HEIGHT = 750, HINT_DROP = 350;
constexpr Vector3 BEFORE_A_WEDGE{0, 50, -10};

Vector3 ReelsCenter() { return ScreenUtils::GetReelsCenter()->WorldPosition(); }

/// Its letters may stand one under the other.
std::string ValueOn(Ref<SceneObject> wedge) {
  const Ref<RichText> label = wedge->FirstBelow<RichText>();
  std::string value = label ? label->text : "";
  // Undoes the stacking of letters, so that 2, 5 and 0 on three lines read as "250" again.
  std::erase(value, '\n');
  return value;
}

}  // namespace

void WheelCalculationWindowScript::Describe(ClassTable& table) {
  Component::Describe(table);
  using Self = WheelCalculationWindowScript;
  table.Fields<&Self::NumberText, &Self::TotalText, &Self::Wedges, &Self::MovingRoot, &Self::XOffset>();
}

void WheelCalculationWindowScript::Start() {
  Component::Start();
  Object()->SetWorldX(ReelsCenter().x + XOffset);
}

Ref<SceneObject> WheelCalculationWindowScript::TakeSlot() {
  if (NumOfWedgesHaveBeenShown >= Wedges.size()) return {};
  const Ref<SceneObject> slot = Wedges[NumOfWedgesHaveBeenShown++];
  slot->SetActive(true);
  return slot;
}

FrameTask WheelCalculationWindowScript::coTryAddToTotal(Ref<SceneObject> wedge) {
  co_await coSetTotal(totalWinning + ParseWhole(ValueOn(wedge)).value_or(0));
}

FrameTask WheelCalculationWindowScript::coSetTotal(std::int64_t total) {
  // Stored before the wait, so that a wedge added meanwhile builds on the new sum. With 500 and
  // then 300 inside two seconds, the first roll-up already heads for 800.
  totalWinning = total;
  co_await GameSeconds(2);
  // Small or negative differences give a step of 1. A sum below the shown value isn't counted
  // down; the next Update jumps to it.
  rollUpStep = std::max<std::int64_t>((totalWinning - currentValue) / 30, 1);
  isRollingUp = true;
}

void WheelCalculationWindowScript::Update() {
  if (!isRollingUp) return;
  const auto more = std::int64_t(Object()->StepSeconds() * float(rollUpStep) * ROLL_UP_STEPS_PER_SECOND);
  // Short frames can round the advance down to 0, hence at least 1. The upper bound makes the
  // value meet the sum exactly, which is what ends the roll-up.
  Show(std::min(currentValue + std::max<std::int64_t>(more, 1), totalWinning));
}

// If this comes during the two-second wait, the roll-up that starts afterwards finds the full sum
// shown and ends in its first Update.
void WheelCalculationWindowScript::CutOffRollUp() { Show(totalWinning); }

void WheelCalculationWindowScript::ReAttachTotalText() { TotalText->Object()->SetParent(MovingRoot); }

void WheelCalculationWindowScript::Show(std::int64_t value) {
  currentValue = value;
  // A value of 0 leaves the text as it was.
  if (value > 0) NumberText->text = Util::formatNumber(value);
  if (value == totalWinning) isRollingUp = false;
}

FrameTask WedgeEffectScript::coFly(Ref<SceneObject> destinationWedge, bool instant) {
  const Ref<SceneObject> wedge = Object();
  co_await GameSeconds(WEDGE_WAIT_SECONDS);
  // Clear may have been called during the wait; moving the wedge to the main layer would then
  // bring it back into sight.
  if (!HasBeenCleared) wedge->SetLayerBelow(CommonConfig::LAYER_INDEX_MAIN);
  if (!instant && !HasBeenCleared)
    NewEffect("prefabs/wheelbonus/WinningTrailEffect", wedge->WorldPosition() + BEFORE_A_WEDGE, wedge);

  const float seconds = instant ? 0.01f : 0.6f;
  const Vector3 from = wedge->WorldPosition();
  wedge->SetParent(destinationWedge);
  TurnTo(wedge, {}, seconds, Ease::Linear);
  ScaleTo(wedge, 1, seconds, Ease::Linear);
  for (float part = 0; part < 1; part += wedge->StepSeconds() / seconds) {
    // Taken anew in each frame because the destination may itself be moving.
    const Vector3 way = destinationWedge->WorldPosition() - from;
    // The first part rises evenly, the second grows late and pulls the wedge down to its goal. For
    // a slot 400 below the start, the height is about 303 at half time and 750 - 1150 = -400 at
    // the end.
    const float height = part * LEAP_HEIGHT + std::pow(part, 4.f) * (way.y - LEAP_HEIGHT);
    wedge->SetWorldPosition(from + Vector3(part * way.x, height, 0));
    co_await NextFrame();
  }
  // The loop ends once part reaches 1, without drawing that last point, so the exact place is set
  // here.
  wedge->SetWorldPosition(destinationWedge->WorldPosition() + Vector3(0, 0, -10));
  co_await playPostLandingAnimation();
}

// Its value pops up and stays larger than before, a short one the most.
FrameTask WedgeEffectScript::playPostLandingAnimation() {
  if (!HasBeenCleared) {
    NewEffect("prefabs/wheelbonus/WinningBurstEffect", Object()->WorldPosition() + BEFORE_A_WEDGE,
              ScreenUtils::GetSubview());
  }
  const Ref<RichText> text = Object()->FirstBelow<RichText>();
  if (!text) co_return;
  const Ref<SceneObject> label = text->Object();
  const std::string value = ValueOn(Object());
  const bool isCollect = Contains(value, "COLLECT");
  // Read before the first scaling, since both sizes are multiples of it.
  const Vector3 usual = label->LocalScale();
  ScaleTo(label, usual * (isCollect ? 4.5f : 5), 0.2f, Ease::Linear);
  if (!isCollect) MoveBy(label, {0, 15.5f, 0}, 0.2f, Ease::Linear);
  // Outlasts the 0.2 second tweens, so that the two changes of size don't overlap.
  co_await GameSeconds(0.6f);
  // Longer numbers get less room: "250" keeps 2.1 times its size, "1000" 1.9 and "25000" 1.3.
  const float kept = isCollect ? 1.6f : value.size() < 4 ? 2.1f : value.size() == 4 ? 1.9f : 1.3f;
  ScaleTo(label, usual * kept, 0.1f, Ease::Linear);
}

void WedgeEffectScript::Clear() {
  // The flag keeps a flight that is still under way from showing the wedge again or adding
  // effects.
  HasBeenCleared = true;
  Object()->SetLayerBelow(CommonConfig::LAYER_INDEX_TRANSPARENT);
}

void HintTextScript::StartAnimation(float y, bool goAway) { ReplaceTask(animation, coAnimate(y, goAway)); }

// Rises from 350 below its place in 1 second and rests for 1.4 more. Then it drops back if goAway
// is set, and otherwise stays.
FrameTask HintTextScript::coAnimate(float y, bool goAway) {
  const Vector3 shown(ReelsCenter().x, y, Object()->WorldPosition().z),
      hidden = shown - Vector3(0, HINT_DROP, 0);
  Object()->SetWorldPosition(hidden);
  MoveWorldTo(Object(), shown, 1, Ease::BounceOut);
  co_await GameSeconds(2.4f);
  if (goAway) MoveWorldTo(Object(), hidden, 0.5f, Ease::BackIn);
}

void WedgeShiningEffectScript::Describe(ClassTable& table) {
  EffectsControllerScriptBase::Describe(table);
  table.Fields<&WedgeShiningEffectScript::WedgeMesh>();
}

void WedgeShiningEffectScript::controllerUpdate() {
  if (const Ref<Renderer> mesh = WedgeMesh ? WedgeMesh->Get<Renderer>() : nullptr) {
    // Swings about 13 times a second, up to 0.75. Where the sine is below -0.5, a third of each
    // swing, the wedge is black.
    const float blue = std::max((std::sin(80 * age) + 0.5f) / 2, 0.f);
    mesh->color = {0.3f * blue, 0.3f * blue, blue, 1};
  }
  EffectsControllerScriptBase::controllerUpdate();
}

void PaylineSparcleControllerScript::Describe(ClassTable& table) {
  EffectsControllerScriptBase::Describe(table);
  table.Fields<&PaylineSparcleControllerScript::TimeDelay, &PaylineSparcleControllerScript::EmitTime>();
}

void PaylineSparcleControllerScript::controllerUpdate() {
  const Ref<ParticleSystem> sparks = Object()->Get<ParticleSystem>();
  // With the defaults the sparks end once age passes 0 + 1 seconds. An EmitTime of 0 lets them go
  // on.
  if (sparks && EmitTime != 0 && age > TimeDelay + EmitTime) sparks->emission = false;
  EffectsControllerScriptBase::controllerUpdate();
}

void PortennaPickerHighLightScript::Describe(ClassTable& table) {
  Component::Describe(table);
  using Self = PortennaPickerHighLightScript;
  table.Fields<&Self::width, &Self::height, &Self::velocityX, &Self::velocityY>();
}

void PortennaPickerHighLightScript::Update() {
  Vector3 place =
      Object()->WorldPosition() - ReelsCenter() + Vector3(velocityX, velocityY, 0) * Object()->StepSeconds();
  // Passing the right edge at 2410 puts the light at -2390. The left edge isn't tested, so
  // velocityX should be positive.
  if (place.x > width) place.x -= 2 * width;
  // Points the speed toward the middle instead of flipping it, so a light still outside in the
  // next frame isn't sent out again.
  if (std::abs(place.y) > height) velocityY = std::copysign(velocityY, -place.y);
  Object()->SetWorldPosition(ReelsCenter() + place);
}

}  // namespace Velmora
