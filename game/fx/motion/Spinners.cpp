/*
 * Three components that turn their object about its own axes in each Update, by speed times
 * elapsed time. They differ in the clock they follow: the object's own step, the real step, or a
 * choice of the two.
 */
#include "game/fx/motion/Spinners.h"

#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"

namespace Velmora {

void Rotate::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Rotate::AlwaysRotateEvenWhenPaused, &Rotate::rotationSpeedPerSecond>();
}

void Rotate::Update() {
  // At 15 degrees a second, a step of 0.02 turns the object by -0.3 degrees about z.
  ForceUpdate(AlwaysRotateEvenWhenPaused ? World::Get().clock.realStep : Object()->StepSeconds());
}

void AutoRotate::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = AutoRotate;
  table.Fields<&This::RotateSpeedX, &This::RotateSpeedY, &This::RotateSpeedZ, &This::Enabled>();
}

void AutoRotate::Update() {
  if (Enabled)
    Object()->TurnOnOwnAxes(Vector3(RotateSpeedX, RotateSpeedY, RotateSpeedZ) * Object()->StepSeconds());
}

void Fx::Rotation::Describe(ClassTable& table) {
  Component::Describe(table);
  // In here `Rotation` means this component, not the engine's value type of that name.
  table.Fields<&Rotation::rotationSpeedX, &Rotation::rotationSpeedY, &Rotation::rotationSpeedZ>();
}

void Fx::Rotation::Update() {
  Object()->TurnOnOwnAxes(Vector3(rotationSpeedX, rotationSpeedY, rotationSpeedZ) *
                          World::Get().clock.realStep);
}

}  // namespace Velmora
