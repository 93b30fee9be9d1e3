/*
 * Moves a value towards a target in a task, one step a frame, with a pull that grows with the
 * distance and a drag that slows it. The base class keeps velocity and timing; subclasses say how
 * the value is read and written, and may end the motion early.
 */
#include "game/fx/motion/Springs.h"

#include <numeric>

#include "engine/draw/Renderer.h"
#include "engine/scene/ClassTable.h"

namespace Velmora {

void SpringTo::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SpringTo::targetValue, &SpringTo::toggleOnValue, &SpringTo::toggleOffValue,
               &SpringTo::initOnAwake, &SpringTo::springOnAwake, &SpringTo::initValue, &SpringTo::springK,
               &SpringTo::drag, &SpringTo::maxSpringTime, &SpringTo::minVelocityThreshold,
               &SpringTo::velocityFrames>();
}

void SpringTo::Start() {
  Component::Start();
  // The value is set first, so that a spring begun here starts from it.
  if (initOnAwake) SetCurrentValue(initValue);
  if (springOnAwake) Spring(targetValue);
}

void SpringTo::Spring(Vector3 target, Callback<> done, Vector3 startVelocity) {
  targetValue = target;
  velocity = startVelocity;
  ReplaceTask(springing, coSpring(std::move(done)));
  OnSpringStart();
}

FrameTask SpringTo::coSpring(Callback<> done) {
  // A ring of the latest velocity changes, with at least one entry so that the modulo below never
  // divides by zero.
  std::vector<float> changes(std::size_t(std::max(velocityFrames, 1)));
  float time = 0;
  for (std::size_t frame = 0;; ++frame) {
    const float step = Object()->StepSeconds();
    const Vector3 value = GetCurrentValue() + velocity * step;
    SetCurrentValue(value);
    // From rest at distance 1, with springK 60, drag 8 and a step of 0.02, the new velocity is 1.2
    // * 0.84 = 1.008. The lower bound of 0 keeps drag from reversing the motion in a long step.
    const Vector3 next =
        (velocity + (targetValue - value) * (springK * step)) * std::max(0.f, 1 - step * drag);
    changes[frame % changes.size()] = (next - std::exchange(velocity, next)).Length();
    time += step;
    // The ring must be full first, or its unused zeros would pass for rest.
    const bool rests = frame >= changes.size() &&
                       std::accumulate(changes.begin(), changes.end(), 0.f) < minVelocityThreshold;
    if (rests || (maxSpringTime != -1 && time > maxSpringTime) || ShouldStopSpring()) break;
    co_await NextFrame();
  }
  velocity = {};
  SetCurrentValue(targetValue);
  OnSpringStop();
  done();
}

bool SpringToScale::ShouldStopSpring() const {
  const Vector3 scale = GetCurrentValue();
  return targetValue == Vector3() && std::min({scale.x, scale.y, scale.z}) < 0;
}

void SpringToAlpha::Describe(ClassTable& table) {
  SpringTo::Describe(table);
  table.Fields<&SpringToAlpha::sprite>();
}

void SpringToAlpha::SetCurrentValue(Vector3 value) {
  // Kept unclamped, so the spring can swing past 0 or 1 while the sprite's alpha stays in range.
  alpha = value.x;
  if (sprite) sprite->color.a = std::clamp(alpha, 0.f, 1.f);
}

}  // namespace Velmora
