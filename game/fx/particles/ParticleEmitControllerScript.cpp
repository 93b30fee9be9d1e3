/*
 * Times a particle system on the script's own object: it plays once `age` has passed a delay, and
 * stops after a further while if one is set. A second component carries its object round a
 * rectangle and switches its system's emission off after one lap. Both work from the inherited
 * `age`, look the system up anew at each use, do without one if there is none, and end their
 * update in that of the base class.
 */
#include "game/fx/particles/ParticleEmitControllerScript.h"

#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

constexpr float COINS_WITHOUT_SYSTEM = 10;
constexpr Vector2 BOX_CORNERS[] = {{-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}, {-0.5f, -0.5f}};

}  // namespace

void ParticleEmitControllerScript::Describe(ClassTable& table) {
  EffectsControllerScriptBase::Describe(table);
  table.Fields<&ParticleEmitControllerScript::TimeDelay, &ParticleEmitControllerScript::EmitTime>();
}

Ref<ParticleSystem> ParticleEmitControllerScript::System() const { return Object()->Get<ParticleSystem>(); }

void ParticleEmitControllerScript::SetEmissionRate(float emissionRate) {
  if (System()) System()->emissionRate = emissionRate;
}

void ParticleEmitControllerScript::SetSize(float size) {
  if (System()) System()->startSize = size;
}

void ParticleEmitControllerScript::SetEnergy(float energy) {
  if (System()) System()->startLifetime = energy;
}

// Reckons with the high end of the rate: 20 a second over a duration of 3 seconds gives 60.
float ParticleEmitControllerScript::GetTotalNumberOfCoins() const {
  return System() ? System()->emissionRate.high * System()->duration : COINS_WITHOUT_SYSTEM;
}

void ParticleEmitControllerScript::controllerUpdate() {
  if (const Ref<ParticleSystem> system = System()) {
    // The flag is exchanged only once the delay is over, so Play is called a single time. With a
    // delay of 1 and an EmitTime of 2, Play comes just after 1 second and Stop just after 3.
    if (age > TimeDelay && !std::exchange(hasStartedEmitting, true)) system->Play();
    if (EmitTime > 0 && age > TimeDelay + EmitTime && !std::exchange(hasStoppedEmitting, true))
      system->Stop();
  }
  EffectsControllerScriptBase::controllerUpdate();
}

void BoxParticles::Describe(ClassTable& table) {
  EffectsControllerScriptBase::Describe(table);
  table.Fields<&BoxParticles::Position, &BoxParticles::boxWidth, &BoxParticles::boxHeight,
               &BoxParticles::timeBetweenPoints>();
}

void BoxParticles::Start() {
  EffectsControllerScriptBase::Start();
  controllerUpdate();
}

void BoxParticles::controllerUpdate() {
  const Ref<ParticleSystem> system = Object()->Get<ParticleSystem>();
  // At 0.3 seconds a side, emission ends after 1.2 seconds; the object itself goes on circling.
  if (system && age > 4 * timeBetweenPoints) system->emission = false;
  // It follows the game time, not `age`, which keeps boxes with equal side times in step. At 0.75
  // seconds and 0.3 a side this is 2.5: half way along side 2, which is (0, -0.5), or 170 below
  // the middle at a height of 340. A side time of 0 would divide by zero, so the object then rests
  // at the first corner.
  const float sides = timeBetweenPoints > 0 ? float(std::fmod(GameTime() / timeBetweenPoints, 4)) : 0;
  const int side = int(sides);
  const Vector2 place = Lerp(BOX_CORNERS[side % 4], BOX_CORNERS[(side + 1) % 4], sides - float(side));
  Object()->SetWorldPosition(Position + place * Vector2(boxWidth, boxHeight));
  EffectsControllerScriptBase::controllerUpdate();
}

}  // namespace Velmora
