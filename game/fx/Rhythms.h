#pragma once
#include <cmath>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"

namespace Velmora {

// What the small effect scripts have in common: their clocks, their chance and their rhythms.

/// The game's time, but for objects that go on while the game is paused.
inline double TimeOf(Ref<SceneObject> object) { return object->IsOnRealTime() ? RealTime() : GameTime(); }
inline TimeWait SecondsOf(Ref<SceneObject> object, float seconds) {
  return object->IsOnRealTime() ? RealSeconds(seconds) : GameSeconds(seconds);
}
/// This frame's time however fast the game runs; none while the object stands still with it.
inline float UnscaledStep(Ref<SceneObject> object) {
  return object->StepSeconds() > 0 ? World::Get().clock.realStep : 0;
}

/// A point of the box between the two.
inline Vector3 AnyBetween(Vector3 low, Vector3 high) {
  Random& random = The<Random>();
  return {random.Float(low.x, high.x), random.Float(low.y, high.y), random.Float(low.z, high.z)};
}

/// Rises with `time` to `length`, falls back to 0, and so on.
inline float PingPong(double time, float length = 1) {
  return length > 0 ? length - std::abs(float(std::fmod(std::abs(time), 2.0 * length)) - length) : 0;
}

/// Comes, stays, goes, is away, and again; in seconds.
struct ShineCycle {
  float fade, showing, hiding;

  float Length() const { return 2 * fade + showing + hiding; }
  /// How much of it there is, from 0 to 1.
  float At(float time) const {
    const float into = std::fmod(time, Length()), left = 2 * fade + showing - into;
    if (left <= 0) return 0;
    return into < fade ? into / fade : left < fade ? left / fade : 1;
  }
};

}  // namespace Velmora
