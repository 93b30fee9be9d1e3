/*
 * Moves the content below an anchor by finger, momentum, spring or automatic scrolling. Update
 * runs one of three states: at rest it glides and watches for touches, a drag follows one finger,
 * and a zoom just watches two. Drag and glide both pass through `MoveContent`, which limits the
 * place and tells listeners before it changes. The speed measured in the drag is what the glide
 * starts from. Positions of the content are local to the anchor, while those of the finger are in
 * the world, so ways are divided by the anchor's scale.
 */
#include "game/ui/scrolling/Slider.h"

#include <fmt/format.h>

#include "engine/draw/Camera.h"
#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {
namespace {

/// Of what the finger pulls over an end, so much is held back.
constexpr float HELD_BACK = 0.67f;
/// After so many steps without a move it rests.
constexpr int IDLE_STEPS = 5;

float Step() { return World::Get().clock.realStep; }

constexpr KQLog::Category Trace{KQLog::LogFilter::UI};

}  // namespace

void Slider::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Slider::horizontalEnabled, &Slider::verticalEnabled, &Slider::damping, &Slider::springK,
               &Slider::dragThreshold, &Slider::maxStretchX, &Slider::maxStretchY,
               &Slider::canSlideIfFullyVisible, &Slider::canZoom, &Slider::canSlide,
               &Slider::interactionEnabled, &Slider::uiBounds, &Slider::handle>();
  table.Operations<&Slider::SetSlideable, &Slider::SetInteractionEnabled, &Slider::ForceEndDrag>();
}

// Needs the children "anchor", with "ui" below it, and "collider". If one is missing, Update does
// nothing.
void Slider::Awake() {
  Component::Awake();
  uiAnchor = Object()->Find("anchor");
  if (!uiAnchor) return KQLog::LogError("Anchor child missing!");
  uiTransform = uiAnchor->Find("ui");
  if (!uiTransform) return KQLog::LogError("UI child of Anchor missing!");
  if (!Object()->Find("collider")) return KQLog::LogError("Collider child missing!");
  if (!SliderCollider()) KQLog::LogError("Collider child is missing BoxCollider component");
}

Ref<BoxCollider> Slider::SliderCollider() {
  // Looked up on demand, so others may ask for it before this has woken.
  if (!sliderCollider) sliderCollider = Object()->Find<BoxCollider>("collider");
  return sliderCollider;
}

void Slider::Update() {
  if (!canSlide || !uiTransform || !sliderCollider) return;
  switch (state) {
    case State::NOT_DRAGGING:
      return Rest();
    case State::DRAGGING:
      return Drag();
    case State::ZOOMING:
      return Zoom();
  }
}

void Slider::SetSlideable(bool slideable) {
  canSlide = slideable;
  // Otherwise the content would glide on when sliding is allowed again.
  if (!slideable) velocity = {};
}

void Slider::Rest() {
  const std::vector<Touch>& touches = The<Touches>().All();
  const auto isOn = [&](Ref<BoxCollider> collider) {
    return RaycastManager::GetInstance()->Raycast(collider, touches[0].position).has_value();
  };
  // A finger must land here; one that slides in from elsewhere starts nothing.
  if (interactionEnabled && touches.size() == 1 && touches[0].phase == TouchPhase::Began &&
      (isOn(sliderCollider) || (handle && isOn(handle->Get<BoxCollider>()))))
    return StartDrag(touches[0]);
  if (interactionEnabled && canZoom && touches.size() == 2) return StartZoom();
  Glide();
}

void Slider::StartZoom() {
  state = State::ZOOMING;
  velocity = {};
  const std::vector<Touch>& touches = The<Touches>().All();
  fingersBeforeZoom = {touches[0].position, touches[1].position};
  // Beside a finger that has stayed, one that lands on a button may only tap.
  const std::optional<RayHit> hit = RaycastManager::GetInstance()->Raycast(sliderCollider, touches[1].start);
  isPinching = hit && !RaycastManager::GetInstance()->IsCovered(*hit, touches[1].start);
  Trace("Start zooming");
}

void Slider::Zoom() {
  const std::vector<Touch>& touches = The<Touches>().All();
  // A finger that stays behind doesn't go on dragging, as `Rest` wants one that has just landed.
  if (touches.size() != 2) {
    state = State::NOT_DRAGGING;
    return Trace("Stop zooming");
  }
  // One finger that moves further than a slip is enough, and it remains a pinch from then on.
  for (std::size_t i = 0; i < touches.size(); ++i)
    isPinching |= !Touches::IsSlip(touches[i].position - fingersBeforeZoom[i]);
  if (isPinching) The<Touches>().FollowAll();
}

void Slider::StartDrag(const Touch& touch) {
  state = State::DRAGGING;
  fingerId = touch.finger;
  touchStartTime = touch.startTime;
  // `fingerId` must be set by now, because `GetCursorPos` looks the finger up by it.
  cursorStartPos = cursorLastPos = GetCursorPos();
  uiStartPos = GetUIPos().XY();
  fling.Begin();
  isSliding = false;
  idleCounter = 0;
  startDragEvent.Raise(this);
  Trace(fmt::format("Start dragging: cursorStartPos[({}, {})]", cursorStartPos.x, cursorStartPos.y));
}

void Slider::Drag() {
  const Touches& touches = The<Touches>();
  const Touch* const touch = touches.Find(fingerId);
  // The velocity is kept here, so the content glides on after the finger lifts.
  if (!touch || touch->IsOver()) {
    EndDrag();
    return Trace("Stop dragging");
  }
  if (canZoom && touches.All().size() == 2) return StartZoom();
  idleCounter = 0;
  const Vector2 cursor = GetCursorPos();
  fling.Add(cursor - cursorLastPos, Step());
  velocity = fling.Get();
  cursorLastPos = cursor;
  const Vector2 way = WayTo(cursor), scale = AnchorScale();
  // Stays true even if the finger comes back to where it began.
  isSliding |= way.Length() > dragThreshold;
  // The finger may rest before a second one joins it to zoom.
  if (isSliding && canZoom) The<Touches>().FollowAll();
  // Reckoned from the start of the drag and not from the last frame, so held-back parts don't add
  // up.
  const Vector2 pulled = uiStartPos + Vector2(way.x / scale.x, way.y / scale.y);
  // With an end at 100, a pull to 130 is 30 over; 20.1 of that is held back, which leaves 109.9.
  MoveContent(pulled - Excess(pulled) * HELD_BACK);
  draggingEvent.Raise(this, way);
}

void Slider::EndDrag() {
  // Raised while the state is still that of a drag.
  endDragEvent.Raise(this, WayTo(GetCursorPos()));
  state = State::NOT_DRAGGING;
}

void Slider::ForceEndDrag() {
  if (!IsDragging()) return;
  // Unlike a lifted finger, this leaves no momentum.
  velocity = {};
  EndDrag();
  Trace("Force stop dragging");
}

Vector2 Slider::GetCursorPos() const {
  const Touch* const touch = The<Touches>().Find(fingerId);
  const Ref<Camera> camera = RaycastManager::GetInstance()->CameraOf(sliderCollider->Object());
  // Once the finger is gone its last known place counts, so the end of a drag still has a way to
  // report.
  return touch && camera ? camera->ScreenToWorld(touch->position).XY() : cursorLastPos;
}

Vector2 Slider::WayTo(Vector2 cursor) const {
  const Vector2 way = cursor - cursorStartPos;
  return {horizontalEnabled ? way.x : 0, verticalEnabled ? way.y : 0};
}

bool Slider::IsDraggedBy(const Touch& touch) const {
  // The start time tells this touch from a later one with the same finger number.
  return touch.finger == fingerId && touch.startTime == touchStartTime && IsSliding();
}

void Slider::Glide() {
  const Vector3 here = GetUIPos();
  // Counts steps without a move and then stops working and raising events; a drag sets the count
  // back.
  if ((here - lastSliderPos).Length() < 1e-5f && ++idleCounter > IDLE_STEPS) return;
  lastSliderPos = here;
  // At a damping of 5, a step of 0.1 halves the speed. A step of 0.3 would turn it round, hence
  // the floor of zero.
  velocity = velocity * std::max(0.0f, 1 - Step() * damping);
  const Vector2 beyond = Excess(here.XY()), scale = AnchorScale();
  // Past an end the momentum is dropped and the spring alone brings the content back.
  if (beyond.x != 0) velocity.x = 0;
  if (beyond.y != 0) velocity.y = 0;
  const Vector2 there = here.XY() + Vector2(velocity.x / scale.x, velocity.y / scale.y) * Step();
  // With 30 over, a `springK` of 10 and a step of 0.02, it goes back by 6. The cap at 1 keeps a
  // long step from overshooting the end.
  MoveContent(there - Excess(there) * std::min(1.0f, Step() * springK));
  notDraggingEvent.Raise(this);
}

void Slider::MoveContent(Vector2 to) {
  const Vector3 here = GetUIPos();
  const Vector3 there =
      ConstrainDestination({horizontalEnabled ? to.x : here.x, verticalEnabled ? to.y : here.y, here.z});
  if (there == here) return;
  // Listeners get the new place first and the old one second, while the content still stands at
  // the old one.
  OnSliderMovingEvent.Raise(there, here);
  SetUIPos(there);
}

Vector3 Slider::ConstrainDestination(Vector3 to) const {
  // The bounds and stretches mustn't be negative in extent, as `std::clamp` needs its lower limit
  // below or equal to the upper.
  if (horizontalEnabled) to.x = std::clamp(to.x, uiBounds.x - maxStretchX, uiBounds.Right() + maxStretchX);
  if (verticalEnabled) to.y = std::clamp(to.y, uiBounds.y - maxStretchY, uiBounds.Top() + maxStretchY);
  return to;
}

// Signed, and zero within the bounds: between 0 and 100, 130 gives 30 and -20 gives -20.
Vector2 Slider::Excess(Vector2 place) const {
  return {place.x - std::clamp(place.x, uiBounds.x, uiBounds.Right()),
          place.y - std::clamp(place.y, uiBounds.y, uiBounds.Top())};
}

Vector2 Slider::AnchorScale() const {
  const Vector3 scale = uiAnchor->LocalScale();
  // Callers divide by this, so a zero becomes 1.
  return {scale.x == 0 ? 1 : scale.x, scale.y == 0 ? 1 : scale.y};
}

bool Slider::AtBounds(bool checkX, bool checkY) const {
  const Vector2 beyond = Excess(GetUIPos().XY());
  return (checkX && std::abs(beyond.x) >= maxStretchX) || (checkY && std::abs(beyond.y) >= maxStretchY);
}

void Slider::ResetUIPosToStart() {
  // With neither direction enabled, both are put back.
  const bool both = !horizontalEnabled && !verticalEnabled;
  const Vector3 here = GetUIPos();
  SetUIPos({horizontalEnabled || both ? 0 : here.x, verticalEnabled || both ? 0 : here.y, here.z});
  StopAllTasks();
}

Tween Slider::TweenUIPositionTo(float duration, Vector3 target, Ease ease, std::function<void()> completion,
                                bool realTime) {
  // Moves the content itself, without the limits and the event of `MoveContent`.
  Tween tween = MoveTo(uiTransform, target, duration, ease);
  if (realTime) tween.OnRealTime();
  return completion ? tween.Then(std::move(completion)) : tween;
}

void Slider::autoScroll(Vector2 rate, float waitTime, bool stopOnInput) {
  // Two scrolls at once would both set the position.
  StopAllTasks();
  StartTask(coAutoScroll(rate, waitTime, stopOnInput));
}

void Slider::stopAutoScroll() { StopAllTasks(); }

FrameTask Slider::coAutoScroll(Vector2 rate, float waitTime, bool stopOnInput) {
  const double begin = RealTime() + waitTime;
  Vector3 there = GetUIPos();
  // With `stopOnInput`, a drag or zoom ends it, even during the wait.
  while (!stopOnInput || state == State::NOT_DRAGGING) {
    if (RealTime() < begin) {
      // Until the wait is over it keeps up with the content, so that scrolling starts from where
      // that is by then.
      there = GetUIPos();
    } else {
      there = there + rate * Step();
      OnSliderMovingEvent.Raise(there, GetUIPos());
      SetUIPos(there);
      const Vector2 beyond = Excess(there.XY());
      // An axis is checked just when it is past an end in the direction of travel. So a scroll can
      // start from beyond one end and run to the other.
      if (AtBounds(beyond.x * rate.x > 0, beyond.y * rate.y > 0)) co_return;
    }
    co_await NextFrame();
  }
}

}  // namespace Velmora
