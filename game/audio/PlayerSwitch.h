#pragma once
#include <string_view>

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/framework/storage/PersistentLocalPrefsManager.h"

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

inline const PlayerSwitch MUSIC{PersistentLocalPrefsManager::Keep("PlayerPrefs_MusicOn", 1)};
inline const PlayerSwitch SOUND_EFFECTS{PersistentLocalPrefsManager::Keep("PlayerPrefs_SoundEffectsOn", 1)};
inline const PlayerSwitch VIBRATION{PersistentLocalPrefsManager::Keep("PlayerPrefs_VibrationOn", 1)};

}  // namespace Velmora
