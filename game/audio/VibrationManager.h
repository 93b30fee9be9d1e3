#pragma once
#include "engine/device/Vibrator.h"
#include "engine/world/World.h"
#include "game/audio/PlayerSwitch.h"

namespace Velmora {

/// Lets the device vibrate, if the player wants that.
struct VibrationManager {
  static bool IsVibrationEnabled() { return VIBRATION.IsOn(); }
  /// Switched on, it shows what that feels like.
  static void ToggleVibration() {
    VIBRATION.Set(!VIBRATION.IsOn());
    Vibrate();
  }
  static void Vibrate() {
    if (VIBRATION.IsOn()) The<Vibrator>().Vibrate();
  }
};

}  // namespace Velmora
