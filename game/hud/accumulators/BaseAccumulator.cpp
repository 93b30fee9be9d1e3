/*
 * Shows a count against its total as a curved gauge, with a tray that slides out beside it.
 * Initialize comes first: it finds the parts, takes the places and scales they have as those of
 * the open tray, and closes it. A step raises the count, opens the tray, sweeps the gauge and
 * closes the tray again; `steps` is locked meanwhile, and Accumulate and the reset wait for it.
 * `transition` holds the opening or closing under way, and a request made during it is dropped.
 */
#include "game/hud/accumulators/BaseAccumulator.h"

#include <algorithm>
#include <cmath>

#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/events/EventManager.h"
#include "game/fx/meshes/WheelWedge.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr const char* TRAY_SPRITES[] = {".", "Accum_frame_fill", "Accum_frame_countbar", "Accum_frame_shadow",
                                        "Accum_frame_highlight"};
constexpr Vector2 CLOSED_SCALE{0, 1};
/// In degrees: how wide the full gauge is, and how the wedge is turned to point at its lower end.
constexpr float GAUGE_ARC = 84, GAUGE_START = 228;
constexpr Vector3 METER_EFFECT_PLACE{-103, 0, -100};

}  // namespace

void BaseAccumulator::Initialize(Ref<SceneObject> accumIconTemplate, Ref<SceneObject> meterEffect) {
  meterEffectTemplate = meterEffect;
  bar = Object()->Find("AccumBar");
  barFill = bar->Find<Sprite>("Accum_frame_fill");
  meter = Object()->Find("AccumMeter");
  meterWedge = meter->Find<WheelWedge>("AccumMeterFill");
  accumIconInstance =
      Copy(accumIconTemplate, {.parent = Object()->Find("AccumRoundel"), .position = Vector3()});
  // Applies an offset that was set before there was an icon.
  SetOffset(offset);

  for (const char* path : TRAY_SPRITES) {
    if (const Ref<Sprite> sprite = bar->Find<Sprite>(path))
      stretching.push_back({sprite, std::exchange(sprite->scale, CLOSED_SCALE)});
  }
  SlideWithTray(meter, style.meterTravel, 0.95f * TRANSITION_SECONDS);
  if ((descriptionText = bar->Find<RichText>("Accum_desc_text"))) {
    SlideWithTray(descriptionText->Object());
    descriptionText->color.a = 0;
  }
  SetMeterFill(0);

  EventManager::WagerStart.Subscribe(*this, [this] { CloseTray(); });
  // During a slide both branches do nothing, so a quick second tap is lost.
  if (const Ref<BaseButton> button = Object()->Get<BaseButton>())
    button->ButtonPressedEvent.Subscribe(*this, [this] { barIsOpen ? CloseTrayAfter(0) : OpenTray(); });
}

void BaseAccumulator::SetOffset(Vector3 by) {
  offset = by;
  if (!accumIconInstance) return;
  const Vector3 place = accumIconInstance->LocalPosition();
  // Width and height are added to the place it has, so calls add up; the depth is set anew each
  // time.
  accumIconInstance->SetLocalPosition({place.x + by.x, place.y + by.y, by.z + style.iconDepth});
}

void BaseAccumulator::SetIconScale(Vector2 scale) {
  if (const Ref<Sprite> icon = accumIconInstance ? accumIconInstance->Get<Sprite>() : nullptr)
    icon->scale = scale;
}

void BaseAccumulator::SetDescriptionText(std::string text) {
  if (descriptionText) descriptionText->text = std::move(text);
}

void BaseAccumulator::SetColor(Color barColor, Color wedgeColor) {
  barFill->color = barColor;
  meterWedge->color = wedgeColor;
}

float BaseAccumulator::Fraction() const {
  return AccumulationTotal > 0 ? float(CurrentAccumulation) / float(AccumulationTotal) : 0;
}

void BaseAccumulator::SetAccumulation(int count) {
  // Holds also for a total below 0, where std::clamp would be undefined. With a total of 20, 25
  // becomes 20 and -3 becomes 0.
  CurrentAccumulation = std::max(0, std::min(count, AccumulationTotal));
  // A sweep still running would overwrite the fill set here.
  meterMove.Stop();
  SetMeterFill(Fraction());
}

FrameTask BaseAccumulator::Accumulate() {
  while (steps.IsLocked()) co_await NextFrame();
  // Asked after the wait, as the step before may have filled it.
  if (CurrentAccumulation < AccumulationTotal) co_await coStep(1);
}

FrameTask BaseAccumulator::AccumulateAll() {
  if (CurrentAccumulation < AccumulationTotal) co_await coStep(AccumulationTotal - CurrentAccumulation);
}

FrameTask BaseAccumulator::coStep(int count) {
  const CountedLock running(steps);
  // Raised before the first wait, so that a second AccumulateAll meanwhile finds nothing left to
  // add.
  CurrentAccumulation += count;
  OpenTray();
  co_await GameSeconds(TRANSITION_SECONDS);
  ShowStep(count);
  co_await GameSeconds(0.3f);
  SpawnMeterEffect();
  co_await GameSeconds(0.4f);
  co_await MeterFillTo(Fraction());
  co_await CloseTrayAfter(0.2f);
}

void BaseAccumulator::ResetAccumulation() {
  // Not on itself: the count must also be reset while the side bar is hidden.
  ViewManager::GetInstance()->StartTask(coReset());
}

FrameTask BaseAccumulator::coReset() {
  while (steps.IsLocked()) co_await NextFrame();
  CurrentAccumulation = 0;
  ShowReset();
  MeterFillTo(0);
}

float BaseAccumulator::Drawable(float fill) const {
  // Zero stays empty, but another fill is kept within the style's limits: with a least fill of
  // 0.1, 0.02 shows as 0.1.
  return fill == 0 ? 0 : std::clamp(fill, style.leastFill, style.mostFill);
}

void BaseAccumulator::SetMeterFill(float fill) {
  currentMeterFill = Drawable(fill);
  meterWedge->angle = currentMeterFill * GAUGE_ARC;
  // Turning by half its width keeps the lower end in place: half full it is 42 wide and turned to
  // 249, full it is 84 wide and turned to 270.
  meterWedge->Object()->SetLocalAngles({0, 0, GAUGE_START + meterWedge->angle / 2});
}

Tween BaseAccumulator::MeterFillTo(float fill) {
  // The time follows the distance: from 0.25 to 0.75 takes half of SWEEP_SECONDS.
  const float seconds = std::abs(Drawable(fill) - currentMeterFill) * SWEEP_SECONDS;
  return meterMove = TweenTo(Ref<BaseAccumulator>(this), &BaseAccumulator::MeterFill,
                             &BaseAccumulator::SetMeterFill, Drawable(fill), seconds);
}

void BaseAccumulator::SpawnMeterEffect() {
  if (IsActive()) Copy(meterEffectTemplate, {.parent = meter, .position = METER_EFFECT_PLACE});
}

void BaseAccumulator::SlideWithTray(Ref<SceneObject> object, float travel, float closingSeconds) {
  const Vector3 open = object->LocalPosition();
  // The object must stand at its open place when this is called. At x 200 with a travel of 150, it
  // closes to 50.
  sliding.push_back({object, open, open - Vector3(travel, 0, 0), closingSeconds});
  object->SetLocalPosition(sliding.back().closed);
}

void BaseAccumulator::DisableInteraction(bool locked) {
  CloseTray();
  // The lock holds back OpenTray, not CloseTrayAfter, so a locked tray can still close.
  barLocked = locked;
}

TaskHandle BaseAccumulator::OpenTray() {
  if (barIsOpen || barLocked || transition.IsRunning() || !IsActive()) return {};
  return transition = StartTask(coOpen());
}

TaskHandle BaseAccumulator::CloseTrayAfter(float seconds) {
  // The delay belongs to the transition, so a second call can't shorten it.
  if (!barIsOpen || transition.IsRunning()) return {};
  return transition = StartTask(coClose(seconds));
}

FrameTask BaseAccumulator::coOpen() {
  MoveTray(true);
  co_await GameSeconds(TRANSITION_SECONDS);
  barIsOpen = true;
}

FrameTask BaseAccumulator::coClose(float delay) {
  co_await GameSeconds(delay);
  MoveTray(false);
  co_await GameSeconds(TRANSITION_SECONDS);
  barIsOpen = false;
}

void BaseAccumulator::MoveTray(bool opening) {
  if (style.isHeard && IsActive()) PlayMainSound(SoundList::SFX_settings_button_toggle, 0.5f);
  for (const Sliding& part : sliding)
    MoveTo(part.object, opening ? part.open : part.closed,
           opening ? TRANSITION_SECONDS : part.closingSeconds);
  for (const Stretching& part : stretching)
    TweenTo(part.sprite, &Sprite::scale, opening ? part.open : CLOSED_SCALE, TRANSITION_SECONDS);
  FadeTo(descriptionText, opening, FADE_SECONDS, Ease::Linear).After(opening ? 0.1f : 0.025f);
  TrayMoves(opening);
}

// Hiding the side bar ends a transition half way; the tray is closed when it comes back.
void BaseAccumulator::OnDisable() {
  Component::OnDisable();
  barIsOpen = false;
  // Before Initialize there is no tray to move.
  if (Object() && bar) MoveTray(false);
}

}  // namespace Velmora
