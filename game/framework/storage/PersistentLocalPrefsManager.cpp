#include "game/framework/storage/PersistentLocalPrefsManager.h"

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

template <class T>
using Kept = std::map<std::string_view, T>;

/// Filled before the game starts, by the keys' own declarations.
template <class T>
Kept<T>& AllKept() {
  static Kept<T> kept;
  return kept;
}

/// How many friends the player has invited. Nobody counts them now, but devices have it stored.
const std::string_view INVITED_FRIENDS_KEY = PersistentLocalPrefsManager::Keep("Invite_Friends", 0);

}  // namespace

std::string_view PersistentLocalPrefsManager::Keep(std::string_view key, int unlessSet) {
  AllKept<int>()[key] = unlessSet;
  return key;
}

std::string_view PersistentLocalPrefsManager::Keep(std::string_view key, std::string_view unlessSet) {
  AllKept<std::string>()[key] = unlessSet;
  return key;
}

void PersistentLocalPrefsManager::ClearNonPersistentPrefs() {
  KeyValueStore& store = The<KeyValueStore>();
  Kept<int> integers = AllKept<int>();
  Kept<std::string> texts = AllKept<std::string>();
  for (auto& [key, value] : integers) value = store.GetInteger(key, value);
  for (auto& [key, value] : texts) value = store.GetText(key, value);

  store.DeleteAll();
  for (const auto& [key, value] : integers) store.SetInteger(key, value);
  for (const auto& [key, value] : texts) store.SetText(key, value);
  store.Save();
}

}  // namespace Velmora
