#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class ParticleSystem;

/// Each time it is enabled, plays some systems anew with the same chance, so that their particles match.
class ParticleSystemSeedControl : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<Ref<ParticleSystem>> particleSystemsToShareSeed;
  /// 0: another each time.
  int seed = 0;

  void OnEnable() override;
};

/// Lets its object's system send out from the particles of the one it hangs from: glitter behind a chip, the
/// stars of a rocket. Both keep their particles `inWorld`.
class SubEmitter : public Component {
 public:
  static void Describe(ClassTable& table);

  /// From each of them.
  float perSecond = 0;
  int atEnd = 0;

  void LateUpdate() override;
};

/// Keeps its object under the pointer.
class MouseParticleEffect : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Update() override;
};

}  // namespace Velmora
