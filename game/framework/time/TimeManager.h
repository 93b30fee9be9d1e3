#pragma once
#include "engine/world/World.h"

namespace Velmora {

/// The one place that stops and resumes play. `RealSeconds` waits on, and `World::Get().clock` tells real and
/// game time.
struct TimeManager {
  static void PauseGameTime(bool shouldPause) { World::Get().clock.scale = shouldPause ? 0 : 1; }
};

}  // namespace Velmora
