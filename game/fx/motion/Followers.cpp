/*
 * Steers objects by the place or rotation of others, frame by frame. The projectile camera has
 * three states: registering a target starts a transition, which turns idle once the camera comes
 * to rest, and `BeginFollowing` starts the chase within limits. Both moving states go through
 * `Approach` and share its `velocity`, so speed carries over from one to the other.
 */
#include "game/fx/motion/Followers.h"

#include "engine/draw/Camera.h"
#include "engine/scene/ClassTable.h"
#include "game/framework/scene/CameraManager.h"

namespace Velmora {

void FollowTransform::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&FollowTransform::transformToFollow, &FollowTransform::followOffest>();
}

void FollowTransform::Update() {
  if (transformToFollow) Object()->SetWorldPosition(transformToFollow->WorldPosition() + followOffest);
}

void SmoothLookAt::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SmoothLookAt::target, &SmoothLookAt::damping, &SmoothLookAt::smooth>();
}

void SmoothLookAt::Update() {
  const Ref<SceneObject> object = Object();
  const Vector3 way = target ? (target->WorldPosition() - object->WorldPosition()).Normalized() : Vector3();
  // No target gives a zero direction, which can't be turned to, so the rotation stays.
  if (way == Vector3()) return;
  // Damping 16 turns 0.32 of the way in a step of 0.02 seconds; a step of 0.1 would give 1.6 and
  // is cut to 1.
  const float part = std::min(1.f, object->StepSeconds() * damping);
  object->SetWorldRotation(smooth ? Slerp(object->WorldRotation(), Rotation::Look(way), part)
                                  : Rotation::Between(Vector3::Back(), way));
}

void CameraFacingObject::LateUpdate() {
  if (const Ref<Camera> camera = CameraManager::GetInstance()->mainCamera) {
    Object()->SetWorldRotation(camera->Object()->WorldRotation());
  }
}

void SmoothFollowProjectile::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = SmoothFollowProjectile;
  table.Fields<&This::smoothTime, &This::minX, &This::minY, &This::maxX, &This::maxY>();
  table.Operations<&This::RegisterObjectToFollow, &This::BeginFollowing>();
}

void SmoothFollowProjectile::Start() {
  Component::Start();
  Object()->SetLocalPosition({minX, minY, -10});
}

void SmoothFollowProjectile::RegisterObjectToFollow(Ref<SceneObject> object) {
  currentTarget = object;
  currentState = CameraFollowState::TransitionToNextTarget;
}

void SmoothFollowProjectile::Update() {
  // A step of zero moves nothing, and the transition would take that stillness for arrival and go
  // idle.
  if (currentState == CameraFollowState::Idle || !currentTarget || Object()->StepSeconds() <= 0) return;
  const Vector3 here = Object()->LocalPosition();
  const Vector2 target = currentTarget->WorldPosition().XY();
  Vector2 next;
  if (currentState == CameraFollowState::TransitionToNextTarget) {
    next = Approach(here.XY(), target + Vector2::One());
    next.y = std::max(next.y, minY);
    if ((next - here.XY()).Length() < 1e-5f) currentState = CameraFollowState::Idle;
  } else {
    const Ref<Camera> camera = Object()->Get<Camera>();
    const float halfHeight = camera ? camera->ScreenExtents().height / 2 : 0;
    next = Approach(here.XY(), target);
    next.x = std::max(minX, std::min(next.x, maxX));
    if (next.y >= maxY) next.y = maxY - halfHeight;
    if (next.y < minY) next.y = minY + halfHeight;
  }
  Object()->SetLocalPosition({next, here.z});
}

// Solves a critically damped spring over the whole step, so long frames don't make it unstable.
// With `smoothTime` 0.1 the rate is 20; from rest, a step of 0.05 seconds leaves (1 + 1) * 0.368,
// about 0.74 of the distance.
Vector2 SmoothFollowProjectile::Approach(Vector2 from, Vector2 to) {
  const float step = Object()->StepSeconds(), rate = 2 / std::max(smoothTime, 1e-4f),
              kept = std::exp(-rate * step);
  const Vector2 off = from - to, pull = (velocity + off * rate) * step;
  velocity = (velocity - pull * rate) * kept;
  return to + (off + pull) * kept;
}

}  // namespace Velmora
