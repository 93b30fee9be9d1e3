#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// For all particle systems on and below an object. Particles that are on their way live on.
struct EffectsUtils {
  static void DisableEmissionOnAllChildEffects(Ref<SceneObject> object) { SetEmission(object, false); }
  static void EnableEmissionOnAllChildEffects(Ref<SceneObject> object) { SetEmission(object, true); }
  static void SetEmission(Ref<SceneObject> object, bool on);
};

}  // namespace Velmora
