/*
 * Adds the particle and lightning component classes to the class list that the caller passes in.
 */
#include "engine/scene/ClassList.h"
#include "game/fx/particles/Lightning.h"
#include "game/fx/particles/ParticleEmitControllerScript.h"
#include "game/fx/particles/ParticlePathFlow.h"
#include "game/fx/particles/ParticleScripts.h"
#include "game/fx/particles/SpriteParticles.h"

namespace Velmora {

void InstallParticles(ClassList& classes) {
  // Each class is named by its type alone, so its header has to be included above;
  // LightningSettings and this one share Lightning.h.
  classes.Add<BoldMeterLightningRotateAndScale>();
  classes.Add<BoldMoveRotateAndScale>();
  classes.Add<BoxParticles>();
  classes.Add<BoxParticlesScript>();
  classes.Add<GenericParticleScript>();
  classes.Add<LightningSettings>();
  classes.Add<MouseParticleEffect>();
  classes.Add<ParticleEmitControllerScript>();
  classes.Add<ParticleEmitterScript>();
  classes.Add<ParticlePathFlow>();
  classes.Add<ParticleSystemSeedControl>();
  classes.Add<ParticlesRoot>();
  classes.Add<SubEmitter>();
}

}  // namespace Velmora
