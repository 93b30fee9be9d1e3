/*
 * Checks where AddSprite puts the corners of a sprite and which pixels of the sheet they take. The
 * fixture holds one shape; Built() adds it to an empty mesh under a given layout, and the tests
 * compare that mesh with numbers worked out by hand. Nothing is drawn, so the sheet has measures
 * but no pixels.
 */
#include <gtest/gtest.h>

#include "engine/draw/meshes/Mesh.h"

namespace Velmora {
namespace {

using Kind = SpriteLayout::Kind;

/// A drawing of 100 x 50 units, whose outer 10 units left and right are colourless; at 20, 30 on a sheet of
/// 256, two pixels a unit. One colourless pixel is drawn with the rest.
class MeshTest : public testing::Test {
 protected:
  MeshTest() {
    shape.sheet = std::make_shared<Texture>();
    shape.sheet->picture = {256, 256, {}};
    shape.size = {100, 50};
    shape.visible = {10, 0, 80, 50};
    shape.source = {20, 30, 160, 100};
    shape.left = shape.right = 20;
    shape.top = shape.bottom = 10;
  }
  Mesh Built(const SpriteLayout& layout) const {
    Mesh mesh;
    AddSprite(mesh, shape, layout);
    return mesh;
  }
  SpriteShape shape;
};

TEST_F(MeshTest, EveryKindCoversItsRectangle) {
  struct Case {
    const char* what;
    SpriteLayout layout;
    std::size_t parts;
    Rect covered;
  };
  // The plain sprite covers its 80 visible units and half a unit, one pixel, more on both sides:
  // 81 from -40.5. At 20 units wide the two borders of 20 are halved, and that margin with them:
  // 10 - 5 + 0.25 = 5.25 to either side, with no middle column left. The third tile starts at 200
  // and is cut at 250. A negative clip width runs to the left, here from 0.5 back to 0.25.
  const Case cases[] = {
      {"plain", {}, 1, {-40.5f, -25, 81, 50}},
      {"mirrored", {.scale = {-2, 1}}, 1, {-81, -25, 162, 50}},
      {"sliced", {.kind = Kind::Sliced, .size = {300, 100}}, 9, {-140.5f, -50, 281, 100}},
      {"sliced, mirrored",
       {.kind = Kind::Sliced, .size = {300, 100}, .scale = {-1, 1}},
       9,
       {-140.5f, -50, 281, 100}},
      {"border only",
       {.kind = Kind::Sliced, .size = {300, 100}, .borderOnly = true},
       8,
       {-140.5f, -50, 281, 100}},
      {"narrower than its borders", {.kind = Kind::Sliced, .size = {20, 50}}, 6, {-5.25f, -25, 10.5f, 50}},
      {"tiled",
       {.kind = Kind::Tiled, .size = {250, 50}, .anchor = Anchor::LowerLeft},
       3,
       {9.5f, 0, 240.5f, 50}},
      {"clipped", {.kind = Kind::Clipped, .clip = {0, 0, 1, 0.5f}}, 1, {-40.5f, -25, 81, 25}},
      {"clipped to the left", {.kind = Kind::Clipped, .clip = {0.5f, 0, -0.25f, 1}}, 1, {-25, -25, 25, 50}},
      {"clipped away", {.kind = Kind::Clipped, .clip = {0, 0, 0, 1}}, 0, {}},
  };
  for (const Case& c : cases) {
    const Mesh mesh = Built(c.layout);
    EXPECT_EQ(mesh.corners.size(), c.parts * 4) << c.what;
    const Bounds box = mesh.Box();
    EXPECT_NEAR(box.Min().x, c.covered.x, 1e-3) << c.what;
    EXPECT_NEAR(box.Min().y, c.covered.y, 1e-3) << c.what;
    EXPECT_NEAR(box.size.x, c.covered.width, 1e-3) << c.what;
    EXPECT_NEAR(box.size.y, c.covered.height, 1e-3) << c.what;
  }
}

TEST_F(MeshTest, PicturesAreCountedFromTheirUpperLeftCorner) {
  const Mesh mesh = Built({});
  // Corner 0 is the lower left one and 3 the upper right one. The source spans 20 to 180 across,
  // so the extra pixel gives 19 and 181.
  EXPECT_EQ(mesh.corners[0].pixel, Vector2(19, 256 - 30));
  EXPECT_EQ(mesh.corners[3].pixel, Vector2(181, 256 - 130));
}

TEST_F(MeshTest, BordersKeepTheirPartOfThePicture) {
  const Mesh mesh = Built({.kind = Kind::Sliced, .size = {300, 100}});
  // Lower left part: 20 x 10 units, of which the left 10 are colourless.
  EXPECT_EQ(mesh.corners[3].position, Vector3(-130, -40));
  EXPECT_EQ(mesh.corners[3].pixel, Vector2(40, 256 - 50));
}

}  // namespace
}  // namespace Velmora
