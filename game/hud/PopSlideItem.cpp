/*
 * Pulls a drawer open or pushes it shut by a drag, by code or by a new touch beside it. The slider
 * reports the drag; once that is far enough, PopOpen or PopClose calls Move, which sets the state
 * and starts coMove, and coMove waits for OnOpen or OnClose before it sets the resting state. The
 * slider is held still from Move until then, and stays so while the drawer is locked. Awake finds
 * the slider and wires its events, so it comes before everything else.
 */
#include "game/hud/PopSlideItem.h"

#include <cmath>

#include "engine/input/BoxCollider.h"
#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/ui/buttons/TapEffect.h"
#include "game/ui/scrolling/Slider.h"

namespace Velmora {

void PopSlideItem::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PopSlideItem::slider, &PopSlideItem::popThreshold, &PopSlideItem::buttonMoveThreshold>();
  table.Operations<&PopSlideItem::PopOpen, &PopSlideItem::PopClose>();
}

void PopSlideItem::Awake() {
  Component::Awake();
  if (!slider) slider = Object()->Find<Slider>("Slider");
  slider->draggingEvent.Subscribe(*this, [this](Ref<Slider>, Vector2 way) { OnSliderDragging(way); });
  slider->endDragEvent.Subscribe(*this, [this] { SetButtonsActive(true); });
  // Its content only stretches under the finger, and springs back.
  slider->SetUIBounds(0, 0, 0, 0);
  if (const Ref<SceneObject> anchor = slider->Object()->Find("anchor")) anchor->SetLocalPosition({});
  childButtons = slider->Object()->AllBelow<BaseButton>();
}

// Needs the slider that Awake finds, so it is called after that.
void PopSlideItem::LimitTouchesWhileDragged(float depth) {
  slider->draggingEvent.Subscribe(*this, [this, depth](Ref<Slider>, Vector2 way) {
    // The drag may just have opened or shut it, and be over.
    if (slider->IsDragging() && way.Length() >= buttonMoveThreshold) dragLimit = RayLimit(depth);
  });
  slider->endDragEvent.Subscribe(*this, [this] { dragLimit.Release(); });
}

void PopSlideItem::OnSliderDragging(Vector2 dragOffset) {
  if (dragOffset.Length() >= buttonMoveThreshold) SetButtonsActive(false);
  // Opening counts in the direction of the threshold's sign, closing against it. With -100, a
  // closed drawer opens at a drag of -120, since -120 * -1 >= 100, and an open one closes at +100.
  const float towards = std::copysign(1.f, popThreshold) * (state == State::OPEN ? -1 : 1);
  const auto isFarEnough = [&](float way) { return way * towards >= std::abs(popThreshold); };
  if ((slider->horizontalEnabled && isFarEnough(dragOffset.x)) ||
      (slider->verticalEnabled && isFarEnough(dragOffset.y)))
    state == State::OPEN ? PopClose() : PopOpen();
}

void PopSlideItem::SetButtonsActive(bool active) {
  if (std::exchange(buttonsActive, active) == active) return;
  for (const Ref<BaseButton>& button : childButtons) {
    if (!button || !button->IsEnabled()) continue;
    // A button held down when the drag began would otherwise stay pressed while it takes no input.
    if (!active) button->ChangeState(BaseButton::ButtonStateEnum::Up, false, false);
    button->SetAcceptingInput(active);
  }
}

void PopSlideItem::Update() {
  if (state == State::OPEN && IsTouchedOutside()) PopClose();
}

bool PopSlideItem::IsTouchedOutside() const {
  bool hasBegun = false;
  for (const Touch& touch : The<Touches>().All()) {
    hasBegun |= touch.phase == TouchPhase::Began;
    const std::optional<RayHit> hit = RaycastManager::GetInstance()->Raycast(touch.position);
    // One finger on the drawer is enough to keep it open, whatever the others do.
    if (hit && hit->collider->Object()->Above<PopSlideItem>() == Object()->Get<PopSlideItem>()) return false;
  }
  // A finger that was already down and slides off the drawer doesn't close it; that takes a new
  // touch.
  return hasBegun;
}

void PopSlideItem::PopOpen() {
  if (isLocked || state != State::CLOSED) return;
  PlayMainSound(SoundList::SFX_ui_small_infowindow_appear, 0.5f);
  Move(State::OPENING);
}

void PopSlideItem::PopClose() {
  if (isLocked || state != State::OPEN) return;
  PlayMainSound(SoundList::SFX_message_click_vanish_generic, 0.5f);
  Move(State::CLOSING);
  BlackjackProgressiveController::GetInstance()->hideProgressiveContainerElements();
}

void PopSlideItem::Reset() {
  if (!isLocked && (state == State::OPENING || state == State::OPEN)) Move(State::CLOSING);
}

void PopSlideItem::Lock() {
  // Before the flag, as a locked drawer ignores Reset; and by its full name, so that a subclass's
  // override isn't run.
  PopSlideItem::Reset();
  isLocked = true;
  slider->SetSlideable(false);
}

void PopSlideItem::Unlock() {
  isLocked = false;
  // During a motion this is left to coMove, which does it at its end.
  if (!moving.IsRunning()) slider->SetSlideable(true);
}

void PopSlideItem::Move(State motion) {
  if (!IsActive()) return;
  state = motion;
  slider->ForceEndDrag();
  slider->SetSlideable(false);
  ReplaceTask(moving, coMove());
}

FrameTask PopSlideItem::coMove() {
  const bool opens = state == State::OPENING;
  if (!opens) TapEffect::GetInstance()->CreateTapEffect();
  co_await (opens ? OnOpen() : OnClose());
  state = opens ? State::OPEN : State::CLOSED;
  slider->SetSlideable(!isLocked);
}

FrameTask PopSlideItem::OnOpen() { co_await NextFrame(); }
FrameTask PopSlideItem::OnClose() { co_await NextFrame(); }

void PopSlideItem::OnDisable() {
  Component::OnDisable();
  dragLimit.Release();
  // Its motion ends half way; as an open one it can be closed again.
  if (state == State::CLOSED) return;
  state = State::OPEN;
  // Move took this away, and the motion that would have given it back is over.
  if (slider) slider->SetSlideable(!isLocked);
}

}  // namespace Velmora
