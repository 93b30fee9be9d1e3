/*
 * Turns touches into a press that a widget follows with one finger. In each step UpdateWidget sits
 * out a pause, lets HandlePress judge the running press, or looks for a new one through
 * IsBeingPressed. That notes the finger and the pressed spot, from which TrackedFinger tells
 * derived classes whether the press still holds. The questions of where a finger lies end in
 * ColliderHit, a ray cast against the widget's collider.
 */
#include "game/ui/GuiWidgetBase.h"

#include "engine/draw/Camera.h"
#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/RaycastManager.h"
#include "game/ui/scrolling/Slider.h"

namespace Velmora {

void GuiWidgetBase::Describe(ClassTable& table) {
  Component::Describe(table);
  table
      .Fields<&GuiWidgetBase::viewCamera, &GuiWidgetBase::WidgetTransform, &GuiWidgetBase::pressedWaitTime>();
}

void GuiWidgetBase::Awake() {
  Component::Awake();
  collider = Object()->Get<BoxCollider>();
  if (!collider) {
    collider = Object()->Add<BoxCollider>();
    UpdateColliderBounds();
  }
  GuiWidgetManager::GetInstance()->AddGuiWidget(this);
}

bool GuiWidgetBase::UpdateWidget() {
  if (!isAcceptingInput) return isTrackingPress;
  if (secondsToWait > 0) {
    // Real time, so that the pause also runs out while the game's time is stopped.
    secondsToWait -= World::Get().clock.realStep;
  } else if (isTrackingPress) {
    // On the frame in which the press ends this yields false, so the widgets behind get their step
    // in that same frame.
    isTrackingPress = !HandlePress();
  } else {
    isTrackingPress = IsBeingPressed();
  }
  return isTrackingPress;
}

void GuiWidgetBase::SetAcceptingInput(bool accepts) {
  isAcceptingInput = accepts;
  if (!accepts) PressCanceled();
}

/// A press only begins while a single finger is on the screen.
bool GuiWidgetBase::IsBeingPressed() {
  const std::vector<Touch>& touches = The<Touches>().All();
  for (const Touch& touch : touches) {
    if (touch.phase != TouchPhase::Began) continue;
    const std::optional<RayHit> hit = ColliderHit(touch.position);
    if (!hit) {
      NotBeingPressed();
    } else if (touches.size() == 1 && IsTouchedAt(touch.position) &&
               GuiWidgetManager::GetInstance()->IsMeantFor(this, touch.position)) {
      fingerId = touch.finger;
      // Kept in the widget's own space so that it moves along when the widget shrinks or is
      // scrolled; HasOnlySlipped turns it back into a place on the screen.
      pressedSpot = Object()->ToLocal(hit->point);
      The<Touches>().Follow(fingerId);
      return true;
    }
  }
  return false;
}

GuiWidgetBase::Finger GuiWidgetBase::TrackedFinger() {
  const Touch* const touch = The<Touches>().Find(fingerId);
  if (!touch || touch->phase == TouchPhase::Cancelled) return {false, false};
  const Ref<Slider> slider = Object()->Above<Slider>();
  // Checked before the place of the finger: a drag of the slider isn't inside even while the
  // finger is still over the widget.
  const bool isDrag = slider && slider->IsDraggedBy(*touch);
  const bool isInside = !isDrag && (IsTouchedAt(touch->position) || HasOnlySlipped(*touch));
  // Only a finger lifted inside is remembered, with the point where it began, because IsMeantFor
  // compares the next tap with that point.
  if (touch->IsOver() && isInside) GuiWidgetManager::GetInstance()->RememberPress(this, touch->start);
  return {!touch->IsOver(), isInside};
}

bool GuiWidgetBase::IsTouchedAt(Vector2 point) {
  const std::optional<RayHit> hit = ColliderHit(point);
  return hit && !RaycastManager::GetInstance()->IsCovered(*hit, point, viewCamera);
}

bool GuiWidgetBase::IsInReach() { return collider && IsTouchedAt(OnScreen(collider->WorldBounds().center)); }

Vector2 GuiWidgetBase::OnScreen(Vector3 point) const {
  const Ref<Camera> camera = viewCamera ? viewCamera : RaycastManager::GetInstance()->CameraOf(Object());
  return camera ? camera->WorldToScreen(point).XY() : Vector2();
}

/// The widget must still be there.
bool GuiWidgetBase::HasOnlySlipped(const Touch& touch) {
  const Vector2 spot = OnScreen(Object()->ToWorld(pressedSpot));
  // The finger and the pressed spot must both be near the start. A finger beside a shrunken button
  // passes; a widget that has scrolled away from under a resting finger doesn't, nor does one
  // whose spot is now covered.
  return Touches::IsSlip(touch.position - touch.start) && Touches::IsSlip(spot - touch.start) &&
         IsTouchedAt(spot);
}

float GuiWidgetBase::Depth() const {
  return (WidgetTransform ? WidgetTransform : Object())->WorldPosition().z;
}

std::optional<RayHit> GuiWidgetBase::ColliderHit(Vector2 point) {
  if (!collider || !collider->IsActive()) return {};
  // It was woken while it was still growing from nothing.
  if (collider->size.x == 0) UpdateColliderBounds();
  return RaycastManager::GetInstance()->Raycast(collider, point, viewCamera);
}

void GuiWidgetBase::PlaySound(const std::shared_ptr<SoundClip>& clip) {
  SoundManager::GetInstance()->playSoundEffect(clip);
}

void GuiWidgetBase::UpdateColliderBounds() {
  // Needs the collider from Awake, and replaces the measures of a template's own collider too.
  const Bounds shown = SceneObjectUtils::GetSceneObjectBounds(Object());
  collider->center = shown.center;
  collider->size = shown.size;
}

}  // namespace Velmora
