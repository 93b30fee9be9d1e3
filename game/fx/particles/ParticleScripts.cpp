/*
 * Holds three independent helpers for particles: one restarts a group of systems from a common
 * seed, one emits from the particles of the parent object's system, and one moves its object to
 * the pointer. The second works in LateUpdate on the particle lists of both systems directly, and
 * may end particles of the parent's.
 */
#include "game/fx/particles/ParticleScripts.h"

#include "engine/input/Touches.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/framework/scene/CameraManager.h"

namespace Velmora {

void ParticleSystemSeedControl::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ParticleSystemSeedControl::particleSystemsToShareSeed, &ParticleSystemSeedControl::seed>();
}

void ParticleSystemSeedControl::OnEnable() {
  Component::OnEnable();
  if (particleSystemsToShareSeed.empty()) return;
  const auto shared = std::uint32_t(seed ? seed : The<Random>().Whole(1, 10000));
  KQLog::LogWithFilter(KQLog::LogFilter::UI, "ParticleSystem seed: " + std::to_string(shared));
  // Empty entries leave the list for good, since both loops below use each entry unchecked.
  std::erase_if(particleSystemsToShareSeed, [](Ref<ParticleSystem> system) { return !system; });
  // All of them are seeded, stopped and emptied before the first one plays, so that they set out
  // together from the same state.
  for (const Ref<ParticleSystem>& system : particleSystemsToShareSeed) {
    system->seed = shared;
    system->Stop();
    system->Clear();
  }
  for (const Ref<ParticleSystem>& system : particleSystemsToShareSeed) {
    system->Object()->SetActive(true);
    system->Play();
  }
}

void SubEmitter::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SubEmitter::perSecond, &SubEmitter::atEnd>();
}

void SubEmitter::LateUpdate() {
  const Ref<ParticleSystem> own = Object()->Get<ParticleSystem>(),
                            source = Object()->Find<ParticleSystem>("..");
  const float seconds = Object()->StepSeconds();
  if (!own || !source || seconds <= 0) return;
  for (Particle& particle : source->particles) {
    // The random part makes up for what the cut to a whole number loses: 30 a second in a step of
    // 0.016 is 0.48, which gives one particle in about 48 of 100 frames and none in the others.
    int count = int(perSecond * seconds + The<Random>().Float());
    // It is ended here, a little early, for the system takes it away in the very step in which it ends.
    if (atEnd > 0 && particle.remainingLifetime <= 2 * seconds) {
      particle.remainingLifetime = 0;
      count += atEnd;
    }
    // The old size marks where the new particles begin. An index still holds after the list has
    // grown, where an iterator might not.
    const std::size_t first = own->particles.size();
    own->Emit(count);
    for (Particle& sent : std::span(own->particles).subspan(first)) {
      // Shifts each new particle from its place around this object to the same place around the
      // source particle: with the object at x 10 and the source at 25, one sent out at 11 lands at
      // 26.
      sent.position += particle.position - Object()->WorldPosition();
      sent.color = sent.color * particle.color;
    }
  }
}

void MouseParticleEffect::Update() {
  if (const Ref<Camera> camera = CameraManager::GetInstance()->mainCamera)
    Object()->SetWorldPosition(camera->ScreenToWorld({The<Touches>().Primary().position, 0.5f}));
}

}  // namespace Velmora
