/*
 * Swells an object's width and height to `targetPulseScale` and back to the scale found in Awake,
 * with `pulseTime` running from 0 to 2 and being empty while no pulse is under way.
 */
#include "game/fx/motion/PulseScale.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {

void PulseScale::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PulseScale::targetPulseScale, &PulseScale::pulseSpeed, &PulseScale::pulseOnAwake,
               &PulseScale::runContinuously>();
  table.Operations<&PulseScale::Pulse>();
}

void PulseScale::Awake() {
  Component::Awake();
  pulseStartScale = Object()->LocalScale();
  if (pulseOnAwake) Pulse();
}

void PulseScale::StopPulse(bool destroy) {
  Object()->SetLocalScale(pulseStartScale);
  runContinuously = false;
  pulseTime.reset();
  if (destroy) Destroy(this);
}

void PulseScale::Update() {
  if (!pulseTime) return;
  // Rises from 0 at time 0 to 1 at time 1 and falls to 0 at 2. Beyond 2 it stays 0, so the frame
  // that ends a pulse restores the resting scale exactly.
  const float swollen = std::max(0.f, 1 - std::abs(*pulseTime - 1));
  Object()->SetLocalScale(
      Lerp(pulseStartScale, {targetPulseScale, targetPulseScale, pulseStartScale.z}, swollen));
  if (*pulseTime <= 2) {
    *pulseTime += Object()->StepSeconds() * pulseSpeed;
  } else {
    pulseTime = runContinuously ? std::optional(0.f) : std::nullopt;
  }
}

}  // namespace Velmora
