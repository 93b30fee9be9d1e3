/*
 * Checks the two places where data is kept on disk: a folder that takes file names from outside,
 * and a store for secrets. The folder tests cover which names are accepted, how files are
 * replaced, read and deleted, and how old ones make room. The secrets test starts from an
 * unrelated file open to all, and looks at both the contents and the access rights afterwards.
 */
#include <fstream>
#include <gtest/gtest.h>

#include "engine/storage/DataFolder.h"
#include "engine/storage/ProtectedStore.h"
#include "tests/support/TemporaryFolder.h"

namespace Velmora {
namespace {

using std::filesystem::perms;

perms AccessTo(const std::filesystem::path& path) { return std::filesystem::status(path).permissions(); }

TEST(DataFolderTest, OutsideNamesStayInsideTheFolder) {
  const DataFolder folder("/data");
  const std::pair<const char*, const char*> cases[] = {
      {"env.json", "/data/env.json"},
      {"videos/2024/Lucky Lady.mp4", "/data/videos/2024/Lucky Lady.mp4"},
      {"", nullptr},
      {"..", nullptr},
      {"a/../../etc/passwd", nullptr},
      {"/etc/passwd", nullptr},
      {"a//b", nullptr},
      {"a/", nullptr},
      {".hidden", nullptr},
      {"a\\b", nullptr},
      {"C:name", nullptr},
      {"line\nbreak", nullptr},
  };
  // A null path in the table means that the name must be refused, not mapped to some other place.
  for (const auto& [name, path] : cases) {
    EXPECT_EQ(folder.PathOf(name), path ? std::optional<std::filesystem::path>(path) : std::nullopt) << name;
  }
  // The length is given because a plain C string would end at the zero byte and arrive as the
  // valid name "a".
  EXPECT_FALSE(folder.PathOf(std::string_view("a\0b", 3)));
}

TEST(DataFolderTest, FilesAreWrittenWholeReadWithALimitAndDeleted) {
  const TemporaryFolder place;
  const DataFolder folder(place / "own");
  const std::string old(10'000, 'o');
  // Neither "own" nor "videos" exists yet; writing makes the folders it needs.
  ASSERT_TRUE(folder.Write("videos/intro.mp4", old));
  ASSERT_TRUE(folder.Write("videos/intro.mp4", "new"));
  EXPECT_EQ(folder.Read("videos/intro.mp4"), "new");
  // The file has 3 bytes, and one over the limit gives nothing at all, not its first 2 bytes.
  EXPECT_EQ(folder.Read("videos/intro.mp4", 2), std::nullopt);
  // A single entry shows that replacing the file left no temporary one behind.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(place / "own/videos"), {}), 1);

  EXPECT_FALSE(folder.Exists("videos"));
  EXPECT_FALSE(folder.Delete("videos"));
  EXPECT_TRUE(folder.Delete("videos/intro.mp4"));
  EXPECT_FALSE(folder.Exists("videos/intro.mp4"));
  EXPECT_EQ(folder.Read("videos/intro.mp4"), std::nullopt);
}

TEST(DataFolderTest, TheOldestFilesMakeRoomForNewOnes) {
  const TemporaryFolder place;
  const DataFolder folder(place.path);
  const char* const FILES[] = {"videos/c", "videos/a", "videos/2024/b"};  // by their age
  std::filesystem::file_time_type written;
  for (const char* file : FILES) {
    ASSERT_TRUE(folder.Write(file, "film"));
    // Sets the ages by hand, an hour apart, because files written in quick succession could carry
    // the same time.
    std::filesystem::last_write_time(place / file, written += std::chrono::hours(1));
  }
  // Three films of 4 bytes make 12. Without the oldest there are 8, which fits into 9, so the
  // other two stay, also the one in a subfolder.
  folder.DeleteOldest("videos", 9);
  EXPECT_FALSE(folder.Exists("videos/c"));
  EXPECT_TRUE(folder.Exists("videos/a") && folder.Exists("videos/2024/b"));
}

TEST(ProtectedStoreTest, SecretsLastAndOnlyTheirOwnerCanReadThem) {
  const TemporaryFolder place;
  const auto file = place / "secrets/store";
  std::filesystem::create_directories(file.parent_path());
  std::ofstream(file) << "an open file of an older version";
  std::filesystem::permissions(file, perms(0644));
  {
    const auto store = OpenProtectedStore(file);
    ASSERT_TRUE(store->Set("user_password", "line one\nline=two"));
    ASSERT_TRUE(store->Set("token", "t"));
    ASSERT_TRUE(store->Delete("token"));
    // A value with a zero byte is refused, not cut short.
    EXPECT_FALSE(store->Set("cut", std::string_view("a\0b", 3)));
  }
  EXPECT_EQ(AccessTo(file), perms(0600));
  EXPECT_EQ(AccessTo(file.parent_path()), perms(0700));
  // Opened anew after the first store was closed, so the values come from the file.
  const auto store = OpenProtectedStore(file);
  EXPECT_EQ(store->Get("user_password"), "line one\nline=two");
  EXPECT_EQ(store->Get("token"), "");
}

}  // namespace
}  // namespace Velmora
