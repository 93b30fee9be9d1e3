#pragma once
#include "engine/scene/SceneObject.h"
#include "game/fx/EffectsControllerScriptBase.h"

namespace Velmora {

class ParticleSystem;

/// Plays its object's particle system for a while. Without one it only lives out its time.
class ParticleEmitControllerScript : public EffectsControllerScriptBase {
 public:
  static void Describe(ClassTable& table);

  float TimeDelay = 0;
  /// After the delay; 0: it is never stopped.
  float EmitTime = 0;

  void SetEmissionRate(float emissionRate);
  void SetSize(float size);
  /// How many seconds its particles live.
  void SetEnergy(float energy);
  /// How many come in one round of the system.
  float GetTotalNumberOfCoins() const;

 protected:
  void controllerUpdate() override;

 private:
  Ref<ParticleSystem> System() const;

  bool hasStartedEmitting = false, hasStoppedEmitting = false;
};

/// Carries its object clockwise round a rectangle, and lets it send out particles for one lap. All boxes are
/// at the same point of their laps.
class BoxParticles : public EffectsControllerScriptBase {
 public:
  static void Describe(ClassTable& table);

  /// The middle, in the world.
  Vector3 Position;
  float boxWidth = 320, boxHeight = 340;
  /// Seconds for a side.
  float timeBetweenPoints = 0.3f;

  void Start() override;

 protected:
  void controllerUpdate() override;
};

/// For a box whose template moves by itself.
class BoxParticlesScript : public EffectsControllerScriptBase {
 public:
  static void Describe(ClassTable& table) { EffectsControllerScriptBase::Describe(table); }
};

}  // namespace Velmora
