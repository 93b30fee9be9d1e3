#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Lets its object swell and shrink back.
class PulseScale : public Component {
 public:
  static void Describe(ClassTable& table);

  /// The width and height that it reaches, whatever they were.
  float targetPulseScale = 1.2f;
  /// A pulse takes 2 / `pulseSpeed` seconds.
  float pulseSpeed = 0.5f;
  bool pulseOnAwake = false, runContinuously = false;

  /// From its beginning.
  void Pulse() { pulseTime = 0; }
  void SetContinuous(bool state) { runContinuously = state; }
  void StopPulse(bool destroy);

  void Awake() override;
  void Update() override;

 private:
  Vector3 pulseStartScale;
  std::optional<float> pulseTime;
};

}  // namespace Velmora
