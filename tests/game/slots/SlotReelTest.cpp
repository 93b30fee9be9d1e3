/*
 * Steps a single reel by hand through a simulated world, with frames as short or as long as a test
 * likes. The reel is stopped on a list of face numbers, and the faces are then read back from the
 * heights of the sprites, so a test compares what is on show and not the reel's own record. The
 * tests vary the frame length, the moment of the stop, a pause of the clock and the list of names.
 */
#include "engine/draw/sprites/Sprite.h"
#include "game/slots/reels/SlotReel.h"
#include "game/slots/reels/SlotSymbolController.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

class SlotReelTest : public TestWorld {
 protected:
  /// Its template has the faces "a" to "e".
  static Ref<SlotReel> NewReel(int rows, float height,
                               std::vector<std::string> names = {"a", "b", "c", "d", "e"}) {
    const Ref<SceneObject> symbol = NewObject("Symbol");
    for (const char* face : {"a", "b", "c", "d", "e"}) NewObject(face, symbol)->Add<Sprite>();
    const Ref<SlotReel> reel = NewObject("Reel")->Add<SlotReel>();
    reel->CreateReel({symbol, names, {"e"}, rows, 0, height}, {});
    reel->SkipIntro();
    return reel;
  }

  /// The faces that are switched on in the middle of each row, from the top.
  static std::string Seen(Ref<SlotReel> reel, int rows, float height) {
    std::string seen;
    for (int row = 0; row < rows; ++row) {
      // Rows lie around zero: three of 330 at 330, 0 and -330, four of 250 at 375, 125, -125 and
      // -375. A face more than half a unit off its row is left out of the string.
      const float y = height * (float(rows - 1) / 2 - float(row));
      for (const Ref<Sprite>& face : reel->Object()->AllBelow<Sprite>()) {
        if (std::abs(face->Object()->WorldPosition().y - y) < 0.5f) seen += face->Object()->name;
      }
    }
    return seen;
  }
};

TEST_F(SlotReelTest, RestsSharpOnTheServersFacesAtAnyFrameRate) {
  for (const auto& [rows, height] : {std::pair{3, 330.f}, {4, 250.f}}) {
    const Ref<SlotReel> reel = NewReel(rows, height);
    std::vector<int> faces{0, 1, 2, 3};
    faces.resize(rows);
    for (const float step : {1 / 240.f, 1 / 60.f, 1 / 28.f, 0.1f, 0.33f}) {
      for (int framesOfSpin = 0; framesOfSpin < 12; ++framesOfSpin) {
        reel->PrimeReel();
        world.Frame(step);
        reel->Spin();
        for (int i = 0; i < framesOfSpin; ++i) world.Frame(step);
        // Each stop differs from the one before, so faces left over from the last spin can't pass.
        // The first for three rows is 0, 2, 1, seen as "acb".
        std::ranges::next_permutation(faces);
        reel->StopSpin(faces);
        while (reel->IsSpinning()) world.Frame(step);

        std::string wanted;
        for (const int face : faces) wanted += char('a' + face);
        ASSERT_EQ(Seen(reel, rows, height), wanted) << rows << " rows, steps of " << step;
        EXPECT_EQ(reel->getSymbolByLocation(0)->FirstBelow<Sprite>()->MaterialNumber("_SpinFactor"), 0);
      }
    }
  }
}

TEST_F(SlotReelTest, ItsSymbolsAreBlurredWhileItSpins) {
  const Ref<SlotReel> reel = NewReel(3, 330);
  reel->PrimeReel();
  reel->Spin();
  for (int i = 0; i < 60; ++i) world.Frame(1 / 60.f);
  EXPECT_GT(reel->Object()->FirstBelow<Sprite>()->MaterialNumber("_SpinFactor"), 0);
}

TEST_F(SlotReelTest, RestsInWhicheverFrameADialogPausesTheGame) {
  const Ref<SlotReel> reel = NewReel(3, 330);
  bool pauses = false;
  world.At(Phase::Update, [&] { world.clock.scale = pauses ? 0 : 1; });
  // Each round lets the stop run one frame longer before the clock stands still.
  for (int frame = 0; frame < 30; ++frame) {
    reel->StopSpin({0, 1, 2});
    Frames(frame);
    pauses = true;
    Frames(3);
    pauses = false;
    Seconds(1);
    ASSERT_FALSE(reel->IsSpinning()) << frame;
  }
}

TEST_F(SlotReelTest, AFaceThatTheTemplateLacksShowsNothingAndTheLaterOnesKeepTheirNumbers) {
  const Ref<SlotReel> reel = NewReel(3, 330, {"a", "gone", "c", "e"});
  EXPECT_NE(log.at(0).find("Symbol gone Not Found!"), std::string::npos);
  // Numbers index the list of names: 2 is "c", 1 the missing "gone" and 0 "a", so the middle row
  // stays blank.
  reel->StopSpin({2, 1, 0});
  Seconds(1);
  EXPECT_EQ(Seen(reel, 3, 330), "ca");
}

TEST_F(SlotReelTest, OnlyAFaceOfTheServersIsFoundByItsNumber) {
  const Ref<SlotReel> reel = NewReel(3, 330);
  // Face 1 lies in the top and the middle row, and the lookup gives the middle one. 0 and 4 are
  // faces of the reel but not of this stop; -1 and 9 are outside its list.
  reel->StopSpin({1, 1, 2});
  Seconds(1);
  EXPECT_EQ(reel->getSymbolByIndex(1), reel->getSymbolByLocation(1));
  for (const int absent : {-1, 0, 4, 9}) EXPECT_FALSE(reel->getSymbolByIndex(absent)) << absent;

  reel->randomizeSymbols();
  EXPECT_EQ(Seen(reel, 3, 330), "eee");
  EXPECT_FALSE(reel->getSymbolByIndex(1));
}

}  // namespace
}  // namespace Velmora
