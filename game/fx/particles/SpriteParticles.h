#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Puts copies of a template beside itself at a steady rate, also while the game is paused.
class ParticleEmitterScript : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> particle;
  /// Then its object ends; 0 or less: never.
  float LifeTime = 1;
  /// Copies a second.
  float EmitSpeed = 10;

  void Update() override;

 private:
  float age = 0;
  int emitted = 0;
};

/// An object that behaves as a particle does. All rates are for a second.
class GenericParticleScript : public Component {
 public:
  static void Describe(ClassTable& table);

  /// The most: its own are drawn by chance, in both directions.
  Vector3 Velocity;
  float AngularVelocity = 0;
  float SizeChanging = 0, AlphaChanging = 0;
  float LifeTime = 1;
  bool IgnorePause = false;

  void Start() override;
  void Update() override;

 private:
  float age = 0;
};

/// Its object ends with the last of its children.
class ParticlesRoot : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Update() override;
};

}  // namespace Velmora
