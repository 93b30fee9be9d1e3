/*
 * Archives and pictures are written to bytes in memory, read back and compared, then spoiled to
 * see that the readers refuse them. For archives the path runs from WriteArchive through
 * Archive::Open, which may give nothing, to Read by an entry's place in Entries(). PNG and sheet
 * share one loop, as both turn a Picture into bytes and back.
 */
#include <gtest/gtest.h>
#include <random>

#include "engine/assets/Archive.h"
#include "engine/assets/PictureFile.h"
#include "engine/value/Text.h"

namespace Velmora {
namespace {

TEST(ArchiveTest, FilesComeBackWhateverTheirOrderWas) {
  const std::string text(100'000, 'x'), bytes("\0\xff\x80", 3);
  const std::string packed = WriteArchive({{"B/long.txt", text}, {"a.png", bytes}, {"empty", ""}});
  EXPECT_EQ(packed, WriteArchive({{"empty", ""}, {"a.png", bytes}, {"B/long.txt", text}}));
  EXPECT_LT(packed.size(), 1000);

  const auto archive = Archive::Open(packed);
  ASSERT_TRUE(archive && archive->Entries().size() == 3);
  // Entries are sorted by the bytes of their paths, not as they were handed over: 'B' (0x42) comes
  // before 'a' (0x61).
  EXPECT_EQ(archive->Entries()[0].path, "B/long.txt");
  EXPECT_EQ(archive->Read(0), text);
  EXPECT_EQ(archive->Read(1), bytes);
  EXPECT_EQ(archive->Read(2), "");

  const auto nothing = Archive::Open(WriteArchive({}));
  ASSERT_TRUE(nothing);
  EXPECT_TRUE(nothing->Entries().empty());
}

TEST(ArchiveTest, NamesThatLeadOutOfTheArchiveAreRefused) {
  const std::string sound = WriteArchive({{"aa/aa/aa", "content"}});
  ASSERT_TRUE(Archive::Open(sound));
  // These names have eight characters like the sound one, so the exchange moves no other byte of
  // the archive.
  for (const char* evil : {"../aa/aa", "aa/../aa", "aa/aa/..", "/a/aa/aa", "aa//a/aa", "aa/./a/a",
                           "aa\\aa\\aa", "c:/aa/aa", "aa/aa/a/", "aa/aa/a\n"}) {
    EXPECT_FALSE(Archive::Open(Replace(sound, "aa/aa/aa", evil))) << evil;
    EXPECT_THROW(WriteArchive({{evil, ""}}), std::runtime_error) << evil;
  }
}

TEST(ArchiveTest, DamageNeverGivesOtherContent) {
  const std::string text = "Nothing but the truth, again and again and again and again";
  const std::string sound = WriteArchive({{"a.txt", text}, {"b.png", text}});
  for (size_t length = 0; length < sound.size(); length++)
    EXPECT_FALSE(Archive::Open(sound.substr(0, length)));

  std::mt19937 random(7);
  for (int i = 0; i < 5000; i++) {
    std::string damaged = sound;
    // One to three bytes are overwritten, perhaps with the value they had, so an archive that
    // still opens is no failure.
    for (int hits = 1 + int(random() % 3); hits > 0; hits--)
      damaged[random() % damaged.size()] = char(random());
    const auto archive = Archive::Open(damaged);
    for (size_t entry = 0; archive && entry < archive->Entries().size(); entry++) {
      const std::optional<std::string> read = archive->Read(entry);
      // Both files hold the same text, so this is true even if a hit has mixed up their names.
      if (read && !read->empty()) EXPECT_EQ(*read, text);
    }
  }
}

TEST(PictureFileTest, PicturesComeBackAndDamagedOnesDont) {
  Picture picture{37, 21, std::vector<std::uint8_t>(37 * 21 * 4)};
  for (size_t i = 0; i < picture.pixels.size(); i++)
    picture.pixels[i] = i % 4 == 3 ? 255 : std::uint8_t(i * 7);
  const struct {
    std::string bytes;
    std::optional<Picture> (*read)(std::string_view);
  } forms[] = {{WritePng(picture), ReadPng}, {WriteSheet(picture), ReadSheet}};
  for (const auto& form : forms) {
    const auto back = form.read(form.bytes);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->width, 37);
    EXPECT_EQ(back->height, 21);
    EXPECT_EQ(back->pixels, picture.pixels);
    // Even the longest piece lacks at least 14 bytes, more than the 12 of the chunk that closes a
    // PNG.
    for (size_t length = 0; length + 13 < form.bytes.size(); length += 5)
      EXPECT_FALSE(form.read(form.bytes.substr(0, length))) << length;
  }
  // A size that its pixels don't have.
  std::string sheet = forms[1].bytes;
  // As a width, 38 would need 38 * 21 * 4 = 3192 bytes of pixels, but the sheet holds 3108.
  sheet[4] = 38;
  EXPECT_FALSE(ReadSheet(sheet));
  sheet[4] = 0;
  EXPECT_FALSE(ReadSheet(sheet));
}

}  // namespace
}  // namespace Velmora
