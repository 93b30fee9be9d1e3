#pragma once
#include <string_view>

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"

namespace Velmora {

/// Something that the player can switch off, which this device remembers. It is on until then.
struct PlayerSwitch {
  std::string_view key;

  bool IsOn() const { return The<KeyValueStore>().GetInteger(key, 1) != 0; }
  void Set(bool on) const {
    The<KeyValueStore>().SetInteger(key, on);
    The<KeyValueStore>().Save();
  }
};

constexpr PlayerSwitch MUSIC{"PlayerPrefs_MusicOn"};
constexpr PlayerSwitch SOUND_EFFECTS{"PlayerPrefs_SoundEffectsOn"};
constexpr PlayerSwitch VIBRATION{"PlayerPrefs_VibrationOn"};

}  // namespace Velmora
