/*
 * Checks which stored values outlive an account reset, from a table of keys, values to store and
 * values expected afterwards. The test runs once with every value set and once with an empty
 * store. Each pass stores and resets inside a world of its own, then opens the file again, so it
 * judges what reached the disk and not what an open store still remembers.
 */
#include "game/framework/storage/PersistentLocalPrefsManager.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

/// What players have on their devices: the keys are as they were stored, whatever their owners call them now.
struct Stored {
  std::string_view key;
  // Differs from unlessSet wherever that is given, so a kept value cannot pass for a default.
  KeyValueStore::Value chosen;
  /// After a reset, when the player never set it; none: the reset forgets the value.
  std::optional<KeyValueStore::Value> unlessSet;
};
const Stored STORED[] = {
    {"Location_Service_Set", 1, 0},
    {"PlayerPrefs_MusicOn", 0, 1},
    {"PlayerPrefs_LevelUpDialogOn", 0, 1},
    {"PlayerPrefs_SoundEffectsOn", 0, 1},
    {"PlayerPrefs_VibrationOn", 0, 1},
    {"SessionCount", 7, 0},
    {"Invite_Friends", 3, 0},
    {"InsuranceOption", 2, 0},
    {"PlaySpeed", 2, 1},
    {"DealerBJ", 40, 0},
    {"PlayerBJ", 30, 0},
    {"Last_Rated_Version", "1.9", "0.0.0"},
    {"Last_Asked_Version", "1.8", "0.0.0"},
    {"VoiceType", "Male", "Female"},
    {"PlayerPrefs_BgFxOn", 0, {}},
    {"Last_Asked_TimeStamp", "638000000000000000", {}},
    {"Rating_Repeat_Stop", 1, {}},
    {"INSTALL_FACEBOOK_BLOCKER", 2, {}},
    {"HAS_SEEN_STRIP_WELCOME", 1, {}},
    {"ABC-123_LastRoom", "corvel", {}},
    {"ACCOUNT_SUPPORT_CODE", "ABC-123", {}},
};

// Writes by the type the variant holds, a number or else text; std::get throws if it is neither.
void Put(KeyValueStore& store, std::string_view key, const KeyValueStore::Value& value) {
  if (const int* number = std::get_if<int>(&value)) return store.SetInteger(key, *number);
  store.SetText(key, std::get<std::string>(value));
}

// The fallback of -1 is a number no row expects, so an absent key cannot pass as a stored 0.
void Expect(const KeyValueStore& store, std::string_view key, const KeyValueStore::Value& value) {
  if (const int* number = std::get_if<int>(&value)) EXPECT_EQ(store.GetInteger(key, -1), *number) << key;
  else EXPECT_EQ(store.GetText(key), std::get<std::string>(value)) << key;
}

TEST(PersistentLocalPrefsManager, AnAccountsResetKeepsThePlayersSettingsAndNothingElse) {
  for (const bool hasChosen : {true, false}) {
    const TemporaryFolder folder;
    {
      World world;
      // The reset below takes no argument, so it has to reach this store through the world.
      KeyValueStore& store = world.Provide<KeyValueStore>(OpenKeyValueStore(folder / "settings.db"));
      for (const Stored& stored : STORED) {
        if (hasChosen) Put(store, stored.key, stored.chosen);
      }
      store.Save();
      PersistentLocalPrefsManager::ClearNonPersistentPrefs();
    }
    const auto store = OpenKeyValueStore(folder / "settings.db");
    for (const auto& [key, chosen, unlessSet] : STORED) {
      // In the second pass nothing was stored, so the 1 expected for PlayerPrefs_MusicOn has to
      // come from the reset itself.
      if (unlessSet) Expect(*store, key, hasChosen ? chosen : *unlessSet);
      else EXPECT_FALSE(store->Has(key)) << key;
    }
  }
}

}  // namespace
}  // namespace Velmora
