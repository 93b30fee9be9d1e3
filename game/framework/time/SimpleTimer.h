#pragma once
#include <string_view>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/Callback.h"
#include "engine/value/DateTime.h"

namespace Velmora {

/// Counts down in real time, whatever the game does, and tells when the time has run out.
/// The game doesn't use it yet.
class SimpleTimer : public Component {
 public:
  /// On an object of that name below "Timers"; not running yet.
  static Ref<SimpleTimer> CreateSimpleTimer(std::string_view name, TimeSpan span, Callback<> timeExpired,
                                            float tickSeconds = 1);
  void Initialize(TimeSpan span, Callback<> timeExpired, float tickSeconds = 1);
  /// Only when there is time left.
  void StartTimer() { running |= timeRemaining > TimeSpan(); }
  /// With time left it runs from now on.
  void SetTimer(TimeSpan span) {
    timeRemaining = span;
    StartTimer();
  }
  void StopTimer() { running = false; }
  /// Gets the remaining time every `tickSeconds`.
  void RegisterForTick(Callback<TimeSpan> action) { tick = std::move(action); }
  void Update() override;

  TimeSpan timeRemaining;
  bool running = false;

 private:
  Callback<> timeExpired;
  Callback<TimeSpan> tick;
  float tickSeconds = 1;
  float sinceTick = 0;
};

}  // namespace Velmora
