#include "game/framework/storage/PersistentLocalPrefsManager.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using Prefs = PersistentLocalPrefsManager;

TEST(PersistentLocalPrefsManager, TheWipeKeepsExactlyThePlayersSettings) {
  const TemporaryFolder folder;
  {
    World world;
    KeyValueStore& store = world.Provide<KeyValueStore>(OpenKeyValueStore(folder / "settings.db"));
    store.SetInteger(Prefs::MUSIC_ON, 0);
    store.SetText(Prefs::VOICE_TYPE, "Male");
    store.SetInteger("HAS_SEEN_STRIP_WELCOME", 1);
    store.SetText("ABC-123_LastRoom", "corvel");
    store.Save();
    Prefs::ClearNonPersistentPrefs();
  }
  const auto store = OpenKeyValueStore(folder / "settings.db");
  EXPECT_EQ(store->GetInteger(Prefs::MUSIC_ON, -1), 0);
  EXPECT_EQ(store->GetText(Prefs::VOICE_TYPE), "Male");
  for (const std::string_view neverSet : {Prefs::SFX_ON, Prefs::VIBRATION_ON})
    EXPECT_EQ(store->GetInteger(neverSet, -1), 1) << "Switched off by nobody: " << neverSet;
  EXPECT_EQ(store->GetText(Prefs::LAST_RATED_VERSION), "0.0.0");
  EXPECT_FALSE(store->Has("HAS_SEEN_STRIP_WELCOME"));
  EXPECT_FALSE(store->Has("ABC-123_LastRoom"));
}

}  // namespace
}  // namespace Velmora
