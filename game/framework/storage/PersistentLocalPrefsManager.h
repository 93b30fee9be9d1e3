#pragma once
#include <string_view>

namespace Velmora {

/// What of this device's `KeyValueStore` outlives the player's account. Whoever stores a value owns its key,
/// and declares one that shall outlive it here. All others go with the account:
///
///     const std::string_view SPEED_KEY = PersistentLocalPrefsManager::Keep("PlaySpeed", 1);
///     constexpr std::string_view LAST_ROOM_KEY = "room";
///
/// Players have the keys stored: a renamed one is a lost value.
struct PersistentLocalPrefsManager {
  /// Returns the key. A reset gives it the second value if it has none.
  static std::string_view Keep(std::string_view key, int unlessSet);
  static std::string_view Keep(std::string_view key, std::string_view unlessSet);

  /// When the account is reset: in one save, everything goes but what is kept.
  static void ClearNonPersistentPrefs();
};

}  // namespace Velmora
