/*
 * Bundles are stored in a cache in a temporary folder and looked for again after restarts, after
 * days on a clock set by hand, and when space runs out. Store tells whether the bundle reached the
 * disk; one that didn't may still be found in memory until the next Restart. BundleRequest sits on
 * top of the cache: it looks there first and otherwise waits for the scripted network, whose
 * answers arrive with Poll.
 */
#include <fstream>
#include <gmock/gmock.h>

#include "engine/assets/Archive.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/BundleCache.h"
#include "engine/assets/BundleRequest.h"
#include "engine/world/World.h"
#include "tests/support/ScriptedHttp.h"
#include "tests/support/TemporaryFolder.h"

namespace Velmora {
namespace {

const std::string ADDRESS = "https://content.example/assetbundles/main.bundle";
const std::string VERSION = "00112233445566778899aabbccddeeff", NEWER = "10112233445566778899aabbccddeeff";

// The order of the members matters: the folder must exist before the cache that is built on it,
// and both the cache and the folder go before the world does.
struct BundleCacheTest : testing::Test {
  World world;
  TemporaryFolder folder;
  // Optional so that Restart can destroy the cache and build another on the same folder. Limits
  // that a test has set are lost with it.
  std::optional<BundleCache> cache{folder / "bundles"};
  const std::string bytes = WriteArchive({{"Assets/Bundles/main/Hello.txt", "Hello"}});

  /// As the next run of the game finds it.
  void Restart() { cache.emplace(folder / "bundles"); }
  // The clock counts ticks of 100 nanoseconds, 10'000'000 to the second.
  void PassDays(std::int64_t days) { world.clock.deviceTicks += days * 24 * 3600 * 10'000'000; }
  std::vector<std::filesystem::path> Files() const {
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(folder / "bundles"))
      if (file.path().filename() != "begun") files.push_back(file.path());
    return files;
  }
};

TEST_F(BundleCacheTest, AddressAndVersionTogetherFindABundle) {
  EXPECT_FALSE(cache->IsCached(ADDRESS, VERSION));
  ASSERT_TRUE(cache->Store(ADDRESS, VERSION, bytes));
  // The first round asks the cache that stored the bundle, the second one that has just the folder
  // to go by.
  for (int run = 0; run < 2; run++) {
    // The hex digits of a version may be written in either case.
    EXPECT_TRUE(cache->IsCached(ADDRESS, "00112233445566778899AABBCCDDEEFF"));
    EXPECT_EQ(cache->Open(ADDRESS, VERSION)->Text("Hello"), "Hello");
    EXPECT_FALSE(cache->IsCached(ADDRESS, NEWER));
    EXPECT_FALSE(cache->Open(ADDRESS + "2", VERSION));
    Restart();
  }
  cache->Clear();
  EXPECT_FALSE(cache->IsCached(ADDRESS, VERSION));
  EXPECT_TRUE(Files().empty());
}

TEST_F(BundleCacheTest, ABundleStaysForThirtyDaysAfterItsLastUse) {
  cache->Store(ADDRESS, VERSION, bytes);
  cache->Store(ADDRESS, NEWER, bytes);
  PassDays(20);
  EXPECT_TRUE(cache->Open(ADDRESS, VERSION));
  Restart();
  PassDays(20);
  // Day 40: this version was opened on day 20, the newer one not since day 0, so 20 days stand
  // against 40.
  EXPECT_TRUE(cache->IsCached(ADDRESS, VERSION));
  EXPECT_FALSE(cache->IsCached(ADDRESS, NEWER));
  EXPECT_EQ(Files().size(), 1);
  // Day 51 is 31 days after the Open. Had IsCached on day 40 counted as a use, the bundle would
  // still be here.
  PassDays(11);
  EXPECT_FALSE(cache->IsCached(ADDRESS, VERSION));
}

TEST_F(BundleCacheTest, WhereRoomIsShortThoseGoThatWereUsedLongestAgo) {
  // Room for two bundles, but not for three.
  cache->mostBytes = 2 * bytes.size() + 1;
  const auto isThere = [&](const char* name) { return cache->IsCached(ADDRESS + name, VERSION); };
  for (const char* name : {"a", "b", "c"}) {
    cache->Store(ADDRESS + name, VERSION, bytes);
    PassDays(1);
    // When "c" arrives on day 4, "a" was last used on day 3 and "b" on day 2, so "b" has to go
    // although "a" was stored earlier.
    cache->Open(ADDRESS + "a", VERSION);
    PassDays(1);
  }
  EXPECT_TRUE(isThere("a") && isThere("c"));
  EXPECT_FALSE(isThere("b"));
  EXPECT_EQ(Files().size(), 2u);
}

TEST_F(BundleCacheTest, OnAFullDiskTheOldestMakeRoomButNoneThatThisRunOrTheLastHasUsed) {
  const auto store = [&](const char* name) { return cache->Store(ADDRESS + name, VERSION, bytes); };
  const auto areThere = [&](const char* names) {
    std::string there;
    for (const char* name = names; *name; ++name)
      if (cache->IsCached(ADDRESS + *name, VERSION)) there += *name;
    return there;
  };
  const auto startOnFullDisk = [&] {
    PassDays(1);
    Restart();
    // No disk has this much to spare, so the cache finds it full whatever machine the test runs
    // on. It has to be set after Restart, which brings back the default.
    cache->spareBytes = std::uintmax_t(-1);
  };
  EXPECT_TRUE(store("a") && store("b") && store("c"));
  startOnFullDisk();
  // The last run stored the first three, so none of them may go. "d" is kept in memory instead,
  // which is why it is found below.
  EXPECT_FALSE(store("d"));
  EXPECT_EQ(areThere("abcd"), "abcd") << "this run hasn't come to the first three yet";
  startOnFullDisk();
  // Now "a" belongs to this run, while "b" and "c" were last used two runs ago and may go.
  cache->Open(ADDRESS + "a", VERSION);
  std::string tooLong;
  // The squares of 0 to 999 make 5537 digits with little repetition, so their archive stays larger
  // than "b" and "c" together.
  for (int i = 0; i < 1000; ++i) tooLong += std::to_string(i * i);
  const std::string tooMuch = WriteArchive({{"Assets/Big.txt", tooLong}});
  EXPECT_FALSE(cache->Store(ADDRESS, VERSION, tooMuch));
  EXPECT_EQ(areThere("abc"), "abc") << "they would go in vain";
  // Each of these takes the place of one old bundle. After that "a", "d" and "e" are all in use by
  // this run, and "f" finds nothing to push out.
  EXPECT_TRUE(store("d") && store("e"));
  EXPECT_FALSE(store("f"));
  EXPECT_EQ(areThere("abcdef"), "adef") << "the last in memory, for this run";
  Restart();
  EXPECT_EQ(areThere("abcdef"), "ade");
}

TEST_F(BundleCacheTest, DamagedAndHalfFilesCountAsAbsent) {
  cache->Store(ADDRESS, VERSION, bytes);
  const std::filesystem::path file = Files()[0];
  // Opening with std::ios::in keeps the content; without it the file would be emptied instead of
  // getting one wrong byte at 40.
  std::ofstream(file, std::ios::in | std::ios::binary).seekp(40).put('!');
  std::ofstream(file.string() + ".Ab12Xy") << "half";
  std::ofstream(folder / "bundles/notes.txt") << "somebody else's";
  Restart();
  EXPECT_FALSE(cache->IsCached(ADDRESS, VERSION));
  EXPECT_FALSE(cache->Open(ADDRESS, VERSION));
  // The damaged bundle and the half-written file are deleted, but a file with a name foreign to
  // the cache is left alone.
  EXPECT_THAT(Files(), testing::ElementsAre(folder / "bundles/notes.txt"));
}

TEST_F(BundleCacheTest, WhatCannotBeWrittenStaysInMemoryForThisRun) {
  // With a plain file where the folder was, nothing can be created beneath it.
  std::filesystem::remove_all(folder / "bundles");
  std::ofstream(folder / "bundles") << "as on a full disk";
  EXPECT_FALSE(cache->Store(ADDRESS, VERSION, bytes));
  EXPECT_TRUE(cache->IsCached(ADDRESS, VERSION));
  EXPECT_EQ(cache->Open(ADDRESS, VERSION)->Text("Hello"), "Hello");
  // Memory now holds exactly one bundle of this size, so the next one pushes out the first.
  cache->mostBytesInMemory = bytes.size();
  cache->Store(ADDRESS, NEWER, bytes);
  EXPECT_FALSE(cache->IsCached(ADDRESS, VERSION));
  EXPECT_TRUE(cache->IsCached(ADDRESS, NEWER));
  cache->Clear();
  EXPECT_FALSE(cache->IsCached(ADDRESS, NEWER));
}

TEST_F(BundleCacheTest, AnOpenBundleOutlastsItsFile) {
  cache->Store(ADDRESS, VERSION, bytes);
  const std::shared_ptr<Bundle> bundle = cache->Open(ADDRESS, VERSION);
  cache->Clear();
  EXPECT_EQ(bundle->Text("Hello"), "Hello");
}

TEST_F(BundleCacheTest, ARequestAsksTheNetworkOnlyForWhatIsntCached) {
  ScriptedHttp http;
  BundleRequest first(http, *cache, ADDRESS, VERSION);
  EXPECT_FALSE(first.IsDone());
  http.answer = [&](const HttpRequest&) { return ScriptedHttp::Success(bytes); };
  http.Poll();
  ASSERT_TRUE(first.IsDone() && first.Result());
  EXPECT_EQ(first.Result()->Text("Hello"), "Hello");

  // A cached bundle makes the request done on construction, without any Poll.
  BundleRequest second(http, *cache, ADDRESS, VERSION);
  EXPECT_TRUE(second.IsDone() && second.Result());
  EXPECT_EQ(http.sent.size(), 1);
}

TEST_F(BundleCacheTest, FailedRequestsSayWhyAndCacheNothing) {
  ScriptedHttp http;
  // The 404 carries a sound bundle, so the status must count before the content. The last answer
  // is a success whose content is no archive.
  for (const HttpAnswer& answer : {ScriptedHttp::NoAnswer(), ScriptedHttp::Status(404, bytes),
                                   ScriptedHttp::Success("<html>Please log in</html>")}) {
    http.answer = [&](const HttpRequest&) { return answer; };
    BundleRequest request(http, *cache, ADDRESS, VERSION);
    http.Poll();
    EXPECT_TRUE(request.IsDone());
    EXPECT_FALSE(request.Result());
    EXPECT_NE(request.Error(), "");
    EXPECT_FALSE(cache->IsCached(ADDRESS, VERSION));
  }
  // Nobody is left to tell.
  {
    BundleRequest forgotten(http, *cache, ADDRESS, VERSION);
  }
  http.Poll();
}

}  // namespace
}  // namespace Velmora
