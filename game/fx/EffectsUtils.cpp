/*
 * Sets the emission flag on inactive systems too, so that one switched on later already has the
 * right state.
 */
#include "game/fx/EffectsUtils.h"

#include "engine/motion/ParticleSystem.h"

namespace Velmora {

void EffectsUtils::SetEmission(Ref<SceneObject> object, bool on) {
  if (!object) return;
  for (const Ref<ParticleSystem>& system : object->AllBelow<ParticleSystem>(Inactive::Include))
    system->emission = on;
}

}  // namespace Velmora
