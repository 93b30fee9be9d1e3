#include "game/framework/storage/PersistentLocalPrefsManager.h"

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

using Prefs = PersistentLocalPrefsManager;

struct KeptInteger {
  std::string_view key;
  int value;  ///< unless the player has set another
};
struct KeptText {
  std::string_view key;
  std::string_view value;
};
constexpr KeptInteger INTEGERS[] = {
    {Prefs::LOCATION_SERVICE_SET, 0},
    {Prefs::MUSIC_ON, 1},
    {Prefs::LV_UP_DIALOG_ON, 1},
    {Prefs::SFX_ON, 1},
    {Prefs::VIBRATION_ON, 1},
    {Prefs::SESSION_COUNT, 0},
    {Prefs::INVITED_FRIENDS, 0},
    {Prefs::INSURANCE_OPTION, 0},
    {Prefs::PLAY_SPEED, 1},
    {Prefs::DEALER_BJ, 0},
    {Prefs::PLAYER_BJ, 0},
};
constexpr KeptText TEXTS[] = {
    {Prefs::LAST_RATED_VERSION, "0.0.0"},
    {Prefs::LAST_ASKED_VERSION, "0.0.0"},
    {Prefs::VOICE_TYPE, "Female"},
};

}  // namespace

void PersistentLocalPrefsManager::ClearNonPersistentPrefs() {
  KeyValueStore& store = The<KeyValueStore>();
  std::vector<int> integers;
  std::vector<std::string> texts;
  for (const auto& [key, value] : INTEGERS) integers.push_back(store.GetInteger(key, value));
  for (const auto& [key, value] : TEXTS) texts.push_back(store.GetText(key, value));

  store.DeleteAll();
  for (std::size_t i = 0; i < integers.size(); ++i) store.SetInteger(INTEGERS[i].key, integers[i]);
  for (std::size_t i = 0; i < texts.size(); ++i) store.SetText(TEXTS[i].key, texts[i]);
  store.Save();
}

}  // namespace Velmora
