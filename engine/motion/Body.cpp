/*
 * Moves an object by its velocity and turns it by its angular velocity, once for each update with
 * a step above 0. Gravity and drag change the speed first, so the way flown uses the speed at the
 * end of the step.
 */
#include "engine/motion/Body.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {

namespace {

constexpr Vector3 GRAVITY{0, -981, 0};  // a unit is about a centimetre

}  // namespace

void Body::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Body::velocity, &Body::angularVelocity, &Body::drag, &Body::angularDrag, &Body::useGravity,
               &Body::isKinematic>();
}

void Body::Update() {
  const float seconds = Object()->StepSeconds();
  if (isKinematic || seconds <= 0) return;
  const Ref<SceneObject> object = Object();
  if (useGravity) velocity += GRAVITY * seconds;
  // Held at 0, or a long step would turn the flight round: drag 3 over 0.5 s would give a factor
  // of -0.5.
  velocity *= std::max(0.0f, 1 - drag * seconds);
  angularVelocity *= std::max(0.0f, 1 - angularDrag * seconds);
  if (velocity != Vector3()) object->SetWorldPosition(object->WorldPosition() + velocity * seconds);
  if (const float degrees = angularVelocity.Length() * seconds; degrees > 0) {
    object->SetWorldRotation(Rotation::About(angularVelocity, degrees) * object->WorldRotation());
  }
}

}  // namespace Velmora
