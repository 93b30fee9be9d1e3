/*
 * Tests a settings store that keeps its changes in memory until Save or an orderly close writes
 * them to an SQLite file. Crashes are played out in a forked process, damage is done by changing
 * bytes of the closed file, and blocked paths stand for a disk that can't be written. The tests
 * then open the file again, to see which values survived and that a problem was logged just once.
 */
#include <fstream>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/storage/DataFolder.h"
#include "engine/storage/KeyValueStore.h"
#include "tests/support/LoggedLines.h"
#include "tests/support/TemporaryFolder.h"

namespace Velmora {
namespace {

struct KeyValueStoreTest : testing::Test {
  TemporaryFolder folder;
  std::filesystem::path file = folder / "own" / "settings";

  // A game that does something with its settings and is killed in the middle.
  void Crash(void (*play)(KeyValueStore&)) {
    const pid_t game = fork();
    if (game == 0) {
      // The store is released and never destroyed, because its destructor would save what is still
      // unsaved. The callback is a plain function pointer, so the lambdas passed in can't capture
      // anything.
      play(*OpenKeyValueStore(file).release());
      // Leaves at once, without the exit handlers and static destructors that the child inherited
      // from the test program.
      _exit(0);
    }
    // Waits until the child is gone, so that nobody else has the file open when the test reads it.
    ASSERT_EQ(waitpid(game, nullptr, 0), game);
  }
};

TEST_F(KeyValueStoreTest, WhatWasSavedOutlivesACrashAndWhatWasNotIsSavedAtAnOrderlyEnd) {
  Crash([](KeyValueStore& store) {
    store.SetInteger("SessionCount", 7);
    store.SetText("Queue", std::string(524'288, 'q'));
    store.SetText("Gone", "soon");
    store.Save();
    store.Delete("Gone");
    store.SetInteger("SessionCount", 8);
    store.Save();
    // Comes after the last Save and is lost with the process, so 8 is read back.
    store.SetInteger("SessionCount", 9);
  });
  {
    const auto store = OpenKeyValueStore(file);
    EXPECT_EQ(store->GetInteger("SessionCount"), 8);
    EXPECT_EQ(store->GetText("Queue").size(), 524'288);
    EXPECT_FALSE(store->Has("Gone"));
    // No Save follows: closing the store at the end of the block writes it.
    store->SetText("Name", std::string("a\0b", 3));
  }
  EXPECT_EQ(OpenKeyValueStore(file)->GetText("Name"), std::string("a\0b", 3));
}

TEST_F(KeyValueStoreTest, AWipeThatKeepsSomethingIsNeverCaughtHalfDone) {
  Crash([](KeyValueStore& store) {
    store.SetInteger("PlayerPrefs_MusicOn", 0);
    store.SetInteger("Balance", 5);
    store.Save();
    store.DeleteAll();
    store.SetInteger("PlayerPrefs_MusicOn", 0);
  });
  const auto store = OpenKeyValueStore(file);
  // The wipe and the value set after it were both unsaved when the process died, so the old
  // balance is still there.
  EXPECT_TRUE(store->Has("Balance"));

  store->DeleteAll();
  store->SetInteger("PlayerPrefs_MusicOn", 0);
  ASSERT_EQ(store->Save(), SaveOutcome::Saved);
  const auto again = OpenKeyValueStore(file);
  EXPECT_FALSE(again->Has("Balance"));
  // The fallback 1 tells a stored 0 from a missing entry.
  EXPECT_EQ(again->GetInteger("PlayerPrefs_MusicOn", 1), 0);
}

TEST_F(KeyValueStoreTest, ReadsSeeUnsavedChangesAndAWrongKindCountsAsAbsent) {
  MemoryKeyValueStore store;
  store.SetText("VoiceType", "Female");
  store.SetInteger("PlaySpeed", 2);
  EXPECT_EQ(store.GetText("VoiceType"), "Female");
  EXPECT_EQ(store.GetInteger("VoiceType", 3), 3);
  EXPECT_EQ(store.GetText("PlaySpeed", "none"), "none");
  store.Delete("VoiceType");
  EXPECT_FALSE(store.Has("VoiceType"));
}

TEST_F(KeyValueStoreTest, ASettingsFileThatIsNoneIsPutAside) {
  std::filesystem::create_directories(file.parent_path());
  std::ofstream(file) << std::string(5000, '?');
  World world;
  LoggedLines log;
  {
    const auto store = OpenKeyValueStore(file);
    store->SetInteger("SessionCount", 1);
    EXPECT_EQ(store->Save(), SaveOutcome::Saved);
  }
  EXPECT_EQ(OpenKeyValueStore(file)->GetInteger("SessionCount"), 1);
  // The bad file is moved aside whole, under the same name with ".damaged" added.
  EXPECT_EQ(std::filesystem::file_size(file.string() + ".damaged"), 5000);
  EXPECT_EQ(log.size(), 1);
}

TEST_F(KeyValueStoreTest, AFailedSaveIsToldAndPlayGoesOn) {
  // A plain file called "own" keeps the store from creating its folder, so each save must fail.
  std::ofstream(folder / "own") << "a file where the folder should be";
  World world;
  LoggedLines log;
  const auto store = OpenKeyValueStore(file);
  store->SetInteger("SessionCount", 1);
  for (int frame = 0; frame < 3; ++frame) EXPECT_EQ(store->Save(), SaveOutcome::Failed);
  EXPECT_FALSE(store->SaveError().empty());
  // Three failed saves, but a single line in the log.
  EXPECT_EQ(log.size(), 1);
  EXPECT_EQ(store->GetInteger("SessionCount"), 1);
}

TEST_F(KeyValueStoreTest, ADamagedTableHealsWithWhatItHeld) {
  World world;
  LoggedLines log;
  // The temporary store closes at the end of this statement, which saves the value and frees the
  // file.
  OpenKeyValueStore(file)->SetInteger("SessionCount", 7);
  std::string bytes = *ReadFile(file, 1 << 20);
  // SQLite keeps the text of the table's definition in the file. One changed letter turns the
  // column "value" into "walue", with the length unchanged so that nothing else moves.
  bytes[bytes.find("value NOT NULL")] = 'w';
  ASSERT_TRUE(ReplaceFile(file, bytes));

  OpenKeyValueStore(file)->SetText("Voice", "female");
  const auto healed = OpenKeyValueStore(file);
  EXPECT_EQ(healed->GetInteger("SessionCount"), 7);
  EXPECT_EQ(healed->GetText("Voice"), "female");
  EXPECT_EQ(log.size(), 1);
}

TEST_F(KeyValueStoreTest, WhatCanBeReadButNotChangedForDamageStartsAnew) {
  constexpr std::size_t PAGE = 4096, WRITE_VERSION = 18;
  constexpr char INDEX_PAGES[] = {2, 10};
  const std::pair<const char*, std::function<void(std::string&)>> damages[] = {
      {"index",
       [&](std::string& bytes) {
         // Starts at the second page, since the first begins with the file's header and not with a
         // page type. Index pages are told by their first byte, 2 or 10, and 0xff is no valid
         // type.
         for (std::size_t page = PAGE; page < bytes.size(); page += PAGE)
           if (std::ranges::count(INDEX_PAGES, bytes[page])) bytes[page] = char(0xff);
       }},
      {"header", [&](std::string& bytes) { bytes[WRITE_VERSION] = 9; }},
  };
  // The second round goes on with the file healed in the first; the 300 writes set "key 7" back
  // from 70 to 7.
  for (const auto& [what, damage] : damages) {
    World world;
    LoggedLines log;
    {
      const auto store = OpenKeyValueStore(file);
      for (int i = 0; i < 300; ++i) store->SetInteger("key " + std::to_string(i), i);
    }
    std::string bytes = *ReadFile(file, 1 << 20);
    damage(bytes);
    ASSERT_TRUE(ReplaceFile(file, bytes));
    {
      const auto store = OpenKeyValueStore(file);
      store->SetInteger("key 7", 70);
      EXPECT_EQ(store->Save(), SaveOutcome::Saved) << what;
    }
    const auto healed = OpenKeyValueStore(file);
    EXPECT_EQ(healed->GetInteger("key 7"), 70) << what;
    // This key wasn't written after the damage, so it shows that the old entries were carried over
    // and not just the new one.
    EXPECT_EQ(healed->GetInteger("key 299"), 299) << what;
  }
}

TEST_F(KeyValueStoreTest, WhereNothingCanBeWrittenTheSettingsAreStillRead) {
  World world;
  LoggedLines log;
  OpenKeyValueStore(file)->SetInteger("SessionCount", 7);
  // A folder stands where SQLite would put its write-ahead log, so the file can't be opened for
  // writing.
  const std::filesystem::path inTheWay = file.string() + "-wal";
  std::filesystem::create_directory(inTheWay);
  const auto store = OpenKeyValueStore(file);
  EXPECT_EQ(store->GetInteger("SessionCount"), 7);
  EXPECT_EQ(log.size(), 1);

  std::filesystem::remove(inTheWay);
  // The same store saves once the way is free; it needn't be opened again.
  store->SetInteger("SessionCount", 8);
  EXPECT_EQ(store->Save(), SaveOutcome::Saved);
}

}  // namespace
}  // namespace Velmora
