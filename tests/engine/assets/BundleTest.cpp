/*
 * A small archive is opened as a Bundle and its assets are asked for by type and path, at once
 * through Asset or later through a LoadQueue. Assets stay in the bundle until ReleaseUnused finds
 * nobody else holding them; failures give null and a log line. LoadQueue takes pairs of functions,
 * the load and what follows it, and the second runs inside PumpLoads. Two further tests feed PNG
 * and JPEG readers with awkward files.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <thread>

#include "engine/assets/Archive.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/LoadQueue.h"
#include "engine/assets/PictureFile.h"
#include "engine/draw/gpu/Picture.h"
#include "engine/sound/SoundClip.h"
#include "engine/value/Encoding.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

const Picture DOT{1, 1, {10, 20, 30, 255}};

struct BundleTest : testing::Test {
  World world;
  LoggedLines log;
  // Sign exists as text and as picture under one name, and so does Broken as picture and sound,
  // both unreadable. Cards has a sprite that reaches beyond the single pixel of its sheet, which
  // makes the whole collection fail.
  std::shared_ptr<Bundle> bundle = Bundle::Open(WriteArchive({
      {"Assets/Bundles/_rooms/lounge/Sign.prefab", "{}"},
      {"Assets/Bundles/_rooms/lounge/Sign.png", WritePng(DOT)},
      {"Assets/Bundles/_rooms/lounge/Broken.png", "no picture"},
      {"Assets/Bundles/_rooms/lounge/Broken.aif", "no sound"},
      {"Assets/Bundles/_rooms/lounge/Cards.sprites",
       "0 0 0 2 1 1 1 0 0 1 1 0.5 0.5 0 0 0 0 wider than its sheet\n"},
      {"Assets/Bundles/_rooms/lounge/Cards.0.sheet", WriteSheet(DOT)},
  }));
};

TEST_F(BundleTest, TheKindDecidesBetweenAssetsOfOneName) {
  // The full path without its ending, the same in other case, and the bare file name all lead to
  // the same assets.
  for (const char* path :
       {"Assets/Bundles/_rooms/lounge/Sign", "assets/bundles/_ROOMS/Lounge/sign", "SIGN"}) {
    EXPECT_EQ(bundle->Text(path), "{}") << path;
    const auto texture = bundle->Asset<Texture>(path);
    ASSERT_TRUE(texture) << path;
    // The name is spelled as in the archive, not as in the question.
    EXPECT_EQ(texture->name, "Sign");
    EXPECT_EQ(texture->Unpacked().pixels, DOT.pixels);
    EXPECT_TRUE(bundle->Contains(path));
    EXPECT_FALSE(bundle->Asset<SoundClip>(path));
  }
  // Neither a part of a name nor a name with something added counts as a match.
  EXPECT_FALSE(bundle->Contains("Sig"));
  EXPECT_FALSE(bundle->Contains("Cards.0.sheets"));
  // Asking for a kind that isn't there is no error, unlike an asset that is there but can't be
  // read.
  EXPECT_THAT(log, testing::IsEmpty());
}

TEST_F(BundleTest, AnAssetIsSharedForAsLongAsItIsUsed) {
  // A weak pointer watches the texture without counting as a user.
  std::weak_ptr<Texture> first;
  {
    const auto used = bundle->Asset<Texture>("Sign");
    first = used;
    bundle->ReleaseUnused();
    EXPECT_EQ(bundle->Asset<Texture>("sign.png"), used);
  }
  // The block's own pointer is gone, so it is the bundle that still holds the texture, until the
  // next release.
  EXPECT_FALSE(first.expired());
  bundle->ReleaseUnused();
  EXPECT_TRUE(first.expired());

  const auto survivor = bundle->Asset<Texture>("Sign");
  // A texture in use doesn't need its bundle any more.
  bundle.reset();
  EXPECT_EQ(survivor->Width(), 1);
}

TEST_F(BundleTest, PixelsThatNobodyDrawsOutlastOneReleaseOnly) {
  const auto texture = bundle->Asset<Texture>("Sign");
  // Unpacking counts as a use, so the first release spares the pixels and the second drops them.
  // The texture itself stays, and Unpacked brings the same pixels back.
  texture->Unpacked();
  bundle->ReleaseUnused();
  EXPECT_EQ(texture->picture.pixels, DOT.pixels);
  bundle->ReleaseUnused();
  // The capacity is checked, as a cleared vector would have size 0 and still keep its memory.
  EXPECT_EQ(texture->picture.pixels.capacity(), 0u);
  EXPECT_EQ(texture->Unpacked().pixels, DOT.pixels);
}

TEST_F(BundleTest, DamagedAssetsAreNoneAndLoggedOnce) {
  // The second round must fail the same way without adding to the log, so a failure has to be
  // remembered for each path and type.
  for (int i = 0; i < 2; i++) {
    EXPECT_FALSE(bundle->Asset<Texture>("Broken"));
    EXPECT_FALSE(bundle->Asset<SoundClip>("Broken"));
    EXPECT_FALSE(bundle->Asset<SpriteCollection>("Cards"));
  }
  using testing::HasSubstr;
  EXPECT_THAT(log, testing::ElementsAre(HasSubstr("lounge/Broken.png: "), HasSubstr("lounge/Broken.aif"),
                                        HasSubstr("lounge/Cards.sprites: ")));
}

TEST_F(BundleTest, EverybodyWhoLoadsLaterIsToldOnTheMainThread) {
  // Without threads the loads run within PumpLoads; with three they run beside the test, and only
  // the telling is left to PumpLoads.
  for (const int threads : {0, 3}) {
    LoadQueue queue(threads);
    std::vector<std::shared_ptr<Texture>> told;
    const auto keep = [&, main = std::this_thread::get_id()](std::shared_ptr<Texture> texture) {
      EXPECT_EQ(std::this_thread::get_id(), main);
      told.push_back(std::move(texture));
    };
    // Drops the texture of the round before, so that "Sign" is really loaded again.
    bundle->ReleaseUnused();
    for (const char* path : {"Sign", "Sign", "Missing", "Broken"})
      bundle->LoadLater<Texture>(queue, path, keep);
    // Even a load that a thread has already finished waits for PumpLoads to be told.
    EXPECT_TRUE(told.empty());
    queue.PumpLoads();
    // One call has to do without threads. With them, a call may come before the loads are
    // finished, so it is repeated.
    while (told.size() < 4 && threads > 0) {
      std::this_thread::yield();
      queue.PumpLoads();
    }
    ASSERT_EQ(told.size(), 4);
    EXPECT_EQ(std::count(told.begin(), told.end(), nullptr), 2);
    // Both waiters for "Sign" get the one texture that the bundle shares, not copies.
    EXPECT_EQ(std::count(told.begin(), told.end(), bundle->Asset<Texture>("Sign")), 2);
  }
}

TEST_F(BundleTest, AFailureAfterOneLoadLeavesTheOthers) {
  LoadQueue queue(0);
  int told = 0;
  // Here the second function throws, the one that runs on the main thread. PumpLoads has to catch
  // it and go on with the next.
  queue.Start([] {}, [] { throw std::runtime_error("the table is gone"); });
  queue.Start([] {}, [&] { told++; });
  queue.PumpLoads();
  EXPECT_EQ(told, 1);
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("the table is gone")));
}

// Unlike the tests around it, this one reads the real resources, so it fails when a shipped file
// is missing or renamed. Fonts are looked up but not loaded.
TEST(ResourcesTest, TheShippedOnesHoldWhatEveryScreenNeeds) {
  World world;
  Resources& resources = The<Resources>();
  for (const char* collection : {"art/ui", "art/loading", "art/icons"})
    EXPECT_TRUE(resources.Asset<SpriteCollection>(collection)) << collection;
  for (const char* face :
       {"League Spartan ExtraBold", "Lobster Two Bold", "Quicksand Bold", "Linux Libertine Bold"})
    EXPECT_TRUE(resources.bundle->Contains("fonts/" + std::string(face))) << face;
  EXPECT_TRUE(resources.Text("Bundles/AssetManifest-Android"));
  EXPECT_FALSE(resources.Text("Prefabs/Dialogs/Nowhere"));
}

TEST_F(BundleTest, ALoadThatThrowsIsLoggedAndItsWaiterTold) {
  LoadQueue queue(0);
  bool isTold = false;
  // The second function runs even though the load threw, so whoever waits must expect to find no
  // result.
  queue.Start([] { throw std::bad_alloc(); }, [&] { isTold = true; });
  queue.PumpLoads();
  EXPECT_TRUE(isTold);
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("A load broke off")));
}

TEST_F(BundleTest, SheetsThatUnpackToTooMuchTogetherAreRefused) {
  // One sheet of the greatest side is allowed; five add up to more than a collection may unpack
  // to. Equal pixels keep the archive itself small, so its own size gives no warning.
  const std::string sheet =
      WriteSheet({MAX_PICTURE_SIDE, MAX_PICTURE_SIDE,
                  std::vector<std::uint8_t>(size_t(MAX_PICTURE_SIDE) * MAX_PICTURE_SIDE * 4)});
  std::vector<ArchiveFile> files{{"a.sprites", "0 0 0 1 1 1 1 0 0 1 1 0 0 0 0 0 0 dot\n"}};
  for (int i = 0; i < 5; ++i) files.push_back({fmt::format("a.{}.sheet", i), sheet});
  EXPECT_FALSE(Bundle::Open(WriteArchive(files))->Asset<SpriteCollection>("a"));
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("too large together")));
}

TEST(PictureFileTest, AnInterlacedPictureOf16BitsKeepsItsRows) {
  const auto picture = ReadPng(*FromBase64(
      "iVBORw0KGgoAAAANSUhEUgAAAAEAAAAFEAAAAAGGeDWWAAAAF0lEQVR4nGMQZGAIZWAwZmBQYmBwYQAAB24BADAzY5AAAAAASUVORK"
      "5CYII="));
  ASSERT_TRUE(picture);
  // The picture is one pixel wide with four bytes to the pixel, so row * 4 is the start of a row.
  // Interlacing delivers the rows as 0, 4, 2, 1, 3; put back in order they read 0x11, 0x22 up to
  // 0x55.
  for (size_t row = 0; row < 5; ++row) EXPECT_EQ(picture->pixels[row * 4], 0x11 * (row + 1));
}

TEST(PictureFileTest, AMarkWithoutALengthHidesNoHugeJpeg) {
  using namespace std::string_literals;
  // Read as a length, the huge frame's own mark leads to the small frame far behind it.
  const std::string huge = "\xff\xc0\x00\x0b\x08\x4e\x20\x4e\x20\x01\x01\x11\x00"s,
                    small = "\xff\xc0\x00\x0b\x08\x00\x01\x00\x01\x01\x01\x11\x00"s;
  std::string file = "\xff\xd8\xff\xd0" + huge;
  // The bytes ff c0 at offset 4 read as a length of 0xffc0, and a jump that far from there ends
  // exactly where the small frame is appended.
  file.resize(4 + 0xffc0);
  EXPECT_FALSE(IsSmallJpeg(file + small));
  // The same mark before a small frame is accepted, so it was the size that was refused above, not
  // the mark.
  EXPECT_TRUE(IsSmallJpeg("\xff\xd8\xff\xd0" + small));
}

}  // namespace
}  // namespace Velmora
