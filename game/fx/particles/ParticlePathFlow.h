#pragma once
#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Path.h"

namespace Velmora {

/// Leads the particles of its object's system along the way through its children, again and again.
class ParticlePathFlow : public Component {
 public:
  static void Describe(ClassTable& table);

  /// How often in a second those that have arrived begin again.
  float emissionRate = 500;
  /// How far they may be from the way.
  float startPathWidth = 0, endPathWidth = 0, zPathWidthMultiplier = 1;
  /// Seconds for the whole way.
  float minStartLifeTime = 0, maxStartLifeTime = 5;
  float minStartRotation = 0, maxStartRotation = 360;
  bool smoothRoute = true;

  void OnEnable() override;
  void LateUpdate() override;

 private:
  struct PathParticleTracker {
    Particle particle;
    /// Where it is beside the way: in parts of the width, and in degrees around it.
    float distance = 0, rotation = 0;
  };
  void Revive(PathParticleTracker& tracker) const;
  void Place(PathParticleTracker& tracker) const;
  Vector3 RoutePosition(float distance) const;

  Ref<ParticleSystem> system;
  std::vector<Vector3> points;
  /// From the first point to each.
  std::vector<float> distances;
  std::optional<Path> smooth;
  std::vector<PathParticleTracker> trackers;
  float untilRevival = 0;
};

}  // namespace Velmora
