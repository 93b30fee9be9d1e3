/*
 * Makes particle effects out of ordinary scene objects. An emitter copies a template at a steady
 * rate, each copy with a GenericParticleScript moves, turns, grows and fades until it destroys
 * itself, and a root removes itself once it has no children. The copies become siblings of the
 * emitter, not its children, and so can outlive it.
 */
#include "game/fx/particles/SpriteParticles.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

// So that they don't all begin alike, they begin as if they had flown and turned for so many seconds.
constexpr float HEAD_START = 0.07f, TURNING_HEAD_START = 37;

float EitherWay(float most) { return The<Random>().Float(-most, most); }

}  // namespace

void ParticleEmitterScript::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ParticleEmitterScript::particle, &ParticleEmitterScript::LifeTime,
               &ParticleEmitterScript::EmitSpeed>();
}

void ParticleEmitterScript::Update() {
  age += World::Get().clock.realStep;
  // Catches up with the age, so a long frame makes several copies at once: at a speed of 10 and an
  // age of 0.25, the count runs up to 3. An empty template makes none, but the lifetime below
  // still runs.
  for (; particle && float(emitted) < age * EmitSpeed; ++emitted) {
    const Ref<SceneObject> copy =
        Copy(particle, {.parent = Object()->Parent(), .position = Object()->LocalPosition()});
    copy->layer = Object()->layer;
    copy->SetActive(true);
  }
  if (LifeTime > 0 && age > LifeTime) Destroy(Object());
}

void GenericParticleScript::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&GenericParticleScript::Velocity, &GenericParticleScript::AngularVelocity,
               &GenericParticleScript::SizeChanging, &GenericParticleScript::AlphaChanging,
               &GenericParticleScript::LifeTime, &GenericParticleScript::IgnorePause>();
}

void GenericParticleScript::Start() {
  Component::Start();
  Object()->onRealTime |= IgnorePause;
  // From here on the fields hold this object's own rates instead of the limits: an x of 100
  // becomes something from -100 to 100. The head start below needs the drawn values, so the draw
  // comes first.
  Velocity = {EitherWay(Velocity.x), EitherWay(Velocity.y), EitherWay(Velocity.z)};
  AngularVelocity = EitherWay(AngularVelocity);
  Object()->MoveOnOwnAxes(Velocity * HEAD_START);
  Object()->TurnOnOwnAxes({0, 0, -AngularVelocity * TURNING_HEAD_START});
}

void GenericParticleScript::Update() {
  const Ref<SceneObject> object = Object();
  const float seconds = object->StepSeconds();
  object->MoveOnOwnAxes(Velocity * seconds);
  object->TurnOnOwnAxes({0, 0, -AngularVelocity * seconds});
  object->SetLocalScale(object->LocalScale() + Vector3::One() * (SizeChanging * seconds));
  if (const Ref<Sprite> sprite = object->Get<Sprite>())
    sprite->color.a = std::clamp(sprite->color.a + AlphaChanging * seconds, 0.f, 1.f);
  age += seconds;
  // A shrinking object may end before its lifetime: from scale 1 at -0.5 a second, it falls below
  // 0 just after 2 seconds.
  if (age > LifeTime || object->LocalScale().x < 0) Destroy(object);
}

// A root that is still without children at its first update goes at once.
void ParticlesRoot::Update() {
  if (Object()->ChildCount() == 0) Destroy(Object());
}

}  // namespace Velmora
