#include "game/ui/GuiWidgetBase.h"

#include "engine/draw/Camera.h"
#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/sound/SoundSource.h"
#include "engine/world/World.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/RaycastManager.h"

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
    secondsToWait -= World::Get().clock.realStep;
  } else if (isTrackingPress) {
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
    } else if (touches.size() == 1 &&
               !RaycastManager::GetInstance()->IsCovered(*hit, touch.position, CastCamera())) {
      fingerId = touch.finger;
      return true;
    }
  }
  return false;
}

GuiWidgetBase::Finger GuiWidgetBase::TrackedFinger() {
  const Touch* const touch = The<Touches>().Find(fingerId);
  if (!touch || touch->phase == TouchPhase::Cancelled) return {false, false};
  return {!touch->IsOver(), ColliderHit(touch->position).has_value()};
}

float GuiWidgetBase::Depth() const {
  return (WidgetTransform ? WidgetTransform : Object())->WorldPosition().z;
}

std::optional<RayHit> GuiWidgetBase::ColliderHit(Vector2 point) {
  if (!collider || !collider->IsActive()) return {};
  // It was woken while it was still growing from nothing.
  if (collider->size.x == 0) UpdateColliderBounds();
  return RaycastManager::GetInstance()->Raycast(collider, point, CastCamera());
}

Ref<Camera> GuiWidgetBase::CastCamera() {
  if (viewCamera) return viewCamera;
  const int layer = Object()->layer;
  if (!seenThrough || !seenThrough->IsActive() || !seenThrough->Sees(layer)) {
    seenThrough = CameraOfLayer(layer);
  }
  return seenThrough;
}

void GuiWidgetBase::UpdateColliderBounds() {
  const std::optional<Bounds> shown = WorldBoundsBelow(Object());
  if (!collider || !shown) return;
  const Placement& place = Object()->World();
  const Vector3 low = place.LocalPoint(shown->Min()), high = place.LocalPoint(shown->Max());
  collider->center = {(low.x + high.x) / 2, (low.y + high.y) / 2};
  collider->size = {std::abs(high.x - low.x), std::abs(high.y - low.y)};
}

void GuiWidgetBase::AddSoundSource(bool isNeeded) {
  if (isNeeded) Object()->GetOrAdd<SoundSource>();
}

void GuiWidgetBase::PlaySound(const std::shared_ptr<SoundClip>& clip) {
  if (const Ref<SoundSource> source = Object()->Get<SoundSource>(); source && clip) source->PlayOnce(clip);
}

}  // namespace Velmora
