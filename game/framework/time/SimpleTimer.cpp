/*
 * Takes the real step of each frame off the remaining time while the timer runs, and calls back
 * once that is below zero. A timer made by `CreateSimpleTimer` has its time and callback but
 * stands still until `StartTimer` or `SetTimer`.
 */
#include "game/framework/time/SimpleTimer.h"

#include "engine/scene/Scene.h"
#include "engine/world/World.h"

namespace Velmora {

Ref<SimpleTimer> SimpleTimer::CreateSimpleTimer(std::string_view name, TimeSpan span, Callback<> timeExpired,
                                                float tickSeconds) {
  constexpr std::string_view CONTAINER_NAME = "Timers";
  Ref<SceneObject> container = The<Scene>().Root(CONTAINER_NAME);
  if (!container) container = NewObject(CONTAINER_NAME);
  const Ref<SimpleTimer> timer = NewObject(name, container)->Add<SimpleTimer>();
  timer->Initialize(span, std::move(timeExpired), tickSeconds);
  return timer;
}

void SimpleTimer::Initialize(TimeSpan span, Callback<> whenExpired, float secondsOfTick) {
  timeRemaining = span;
  timeExpired = std::move(whenExpired);
  tickSeconds = secondsOfTick;
}

void SimpleTimer::Update() {
  if (!running) return;
  const float step = World::Get().clock.realStep;
  // Looked at before the step is taken off: one second in steps of 0.4 goes to 0.6, 0.2 and -0.2,
  // and the fourth update calls back.
  if (timeRemaining < TimeSpan()) {
    // Cleared before the callback, so that this may call `SetTimer` and have the timer run on.
    running = false;
    timeExpired();
  } else {
    timeRemaining = timeRemaining - TimeSpan::FromSeconds(step);
  }
  sinceTick += step;
  if (sinceTick < tickSeconds || !tick) return;
  // What is over is dropped: with steps of 0.4 and a tick of one second, ticks come every 1.2
  // seconds.
  sinceTick = 0;
  tick(timeRemaining);
}

}  // namespace Velmora
