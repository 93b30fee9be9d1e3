/*
 * Runs whole frames of a small world and checks what reaches the Gpu: which sprites, in what
 * order, where and in which ink. A test changes fields of scene objects and then calls Frame() or
 * DrawnAt(), which lets the world run for a sixtieth of a second and reads the frame that
 * FrameKeeper copied. Changes made between two frames show in the second one. Cameras, bounds and
 * anchors are also asked directly, without a frame between the change and the answer.
 */
#include <gmock/gmock.h>

#include "engine/draw/Drawing.h"
#include "engine/draw/meshes/MeshRenderer.h"
#include "engine/draw/meshes/Solid.h"
#include "engine/draw/meshes/Trail.h"
#include "engine/draw/sprites/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "engine/storage/DataFolder.h"
#include "engine/world/World.h"
#include "tests/support/LoggedLines.h"
#include "tests/support/SavePicture.h"
#include "tests/support/TemporaryFolder.h"

namespace Velmora {
namespace {

// Lets the base class draw first and then keeps a copy of the frame, so that a test can still read
// it after the world's frame is over.
struct FrameKeeper : Gpu {
  using Gpu::Gpu;
  DrawnFrame frame;
  void Draw(const DrawnFrame& drawn) override {
    Gpu::Draw(drawn);
    frame = drawn;
  }
};

/// A scene with one interface camera, and a collection of two sprites of 100 x 50 units.
class SceneDrawingTest : public testing::Test {
 protected:
  // The members are initialised before this body runs, so the world and its Gpu are already there
  // when Drawing is asked for.
  SceneDrawingTest() {
    The<Drawing>();
    camera = NewObject("Camera")->Add<Camera>();
    camera->Object()->SetLocalPosition({0, 0, -400});
    for (const char* name : {"chip", "card"}) {
      SpriteShape& shape = art->sprites.emplace_back();
      shape.name = name;
      shape.sheet = sheet;
      shape.size = {100, 50};
      shape.visible = shape.source = {0, 0, 100, 50};
      // The new shape is already counted here: chip starts at pixel 0 and card at pixel 100. A
      // corner's pixel.x therefore tells which of the two was drawn.
      shape.source.x = 100 * float(art->sprites.size() - 1);
    }
    sheet->picture = {256, 64, std::vector<std::uint8_t>(256 * 64 * 4)};
  }
  Ref<Sprite> NewSprite(const char* name, Vector3 position = {}, Ref<SceneObject> parent = {}) {
    const Ref<Sprite> sprite = NewObject(name, parent)->Add<Sprite>();
    sprite->collection = art;
    sprite->sprite = name;
    sprite->Object()->SetLocalPosition(position);
    return sprite;
  }
  // The result refers to the kept frame, which the next call overwrites.
  const DrawnFrame& Frame() {
    world.Frame(1.0f / 60);
    return gpu.frame;
  }
  /// The x of the middles of what is drawn, in the order of drawing.
  std::vector<int> DrawnAt() {
    std::vector<int> places;
    const DrawnFrame& frame = Frame();
    // Six indices make one rectangle, and the first and last of them name opposite corners. Half
    // the sum of their x is the middle, also when the sprite is mirrored or turned.
    for (std::size_t i = 0; i + 5 < frame.indices.size(); i += 6) {
      places.push_back(int(std::lround(
          (frame.corners[frame.indices[i]].position.x + frame.corners[frame.indices[i + 5]].position.x) /
          2)));
    }
    return places;
  }

  World world;
  // The world owns the keeper; this reference is good for as long as the world, which is declared
  // first and so destroyed last.
  FrameKeeper& gpu = static_cast<FrameKeeper&>(world.Provide<Gpu>(std::make_unique<FrameKeeper>(1280, 720)));
  LoggedLines log;
  Ref<Camera> camera;
  std::shared_ptr<Texture> sheet = std::make_shared<Texture>();
  std::shared_ptr<SpriteCollection> art = std::make_shared<SpriteCollection>();
};

TEST_F(SceneDrawingTest, OfACardsTwoSidesOnlyTheOneThatFacesTheCameraShows) {
  const Ref<SceneObject> card = NewObject("Card");
  NewSprite("card", {10, 0}, card)->oneSided = true;
  const Ref<Sprite> back = NewSprite("chip", {20, 0}, card);
  back->oneSided = true;
  back->Object()->SetLocalAngles({0, 180, 0});
  EXPECT_EQ(DrawnAt(), std::vector{10});
  // The mirrored front moves from 10 to -10 but still faces the camera, so the side can't be told
  // from the order of its corners on the screen alone.
  card->SetLocalScale({-1, 1, 1});
  EXPECT_EQ(DrawnAt(), std::vector{-10}) << "mirrored is not turned";
  // The scale goes back to 1 first, so that the half turn alone brings the back to the front, at
  // -20.
  card->SetLocalScale(1);
  card->SetLocalAngles({0, 180, 0});
  EXPECT_EQ(DrawnAt(), std::vector{-20});
}

TEST_F(SceneDrawingTest, ASolidShowsItsFaceAndTheNearHalfOfItsEdge) {
  // From here the camera looks up at 45 degrees and sees the face together with the lower half of
  // the edge.
  camera->Object()->SetLocalPosition({0, -400, -400});
  camera->Object()->LookAt({});
  const Ref<SolidSprite> chip = NewObject("Chip")->Add<SolidSprite>();
  chip->collection = art;
  chip->face = "chip";
  chip->edge = "card";
  for (const Solid::Kind kind : {Solid::Kind::Quad, Solid::Kind::Cylinder, Solid::Kind::Slab}) {
    SCOPED_TRACE(NameOf(kind));
    chip->solid = std::make_shared<Solid>(
        Solid{.kind = kind, .size = {160, 120, 30}, .cornerRadius = 20, .edgeRepeats = 7});
    const DrawnFrame& frame = Frame();
    float faceArea = 0, edgeWidth = 0;
    for (std::size_t i = 0; i < frame.indices.size(); i += 3) {
      const auto corner = [&](int n) { return frame.corners[frame.indices[i + n]]; };
      // The length of this product is twice the area of the triangle, and its z and y are twice
      // the areas seen along those axes.
      const Vector3 twice =
          Cross(corner(1).position - corner(0).position, corner(2).position - corner(0).position);
      const bool ofFace = twice.z > 1;  // the edge is seen from its side, but for what rounding leaves
      (ofFace ? faceArea : edgeWidth) += ofFace ? twice.z / 2 : twice.y / 2 / 30;
      EXPECT_TRUE(ofFace || corner(0).position.y < 1e-2f);
      // The face lies on pixels 0 to 100 and the edge on 100 to 200, even though the edge repeats
      // its picture seven times.
      for (const int n : {0, 1, 2})
        EXPECT_NEAR(corner(n).pixel.x, ofFace ? 50 : 150, 50) << "on its own sprite";
    }
    // An ellipse of 160 x 120 has pi * 80 * 60 = 15080, and rounding four corners by 20 takes (4 -
    // pi) * 400 = 343 from 19200. The tolerance leaves room for curves made of straight pieces.
    EXPECT_NEAR(faceArea,
                kind == Solid::Kind::Cylinder ? 15080
                : kind == Solid::Kind::Slab   ? 18857
                                              : 19200,
                120);
    // Whatever the outline, its near half seen from below is as wide as the solid.
    EXPECT_NEAR(edgeWidth, 160, 0.5f);
  }
}

TEST_F(SceneDrawingTest, WhatIsActiveShowsAndFollowsItsFields) {
  const Ref<Sprite> chip = NewSprite("chip", {10, 0});
  const Ref<Sprite> card = NewSprite("card", {20, 0, 5}, chip->Object());
  // The card stands at 10 + 20 = 30 and, with a z of 5, farther from the camera, so it is drawn
  // first. Both lie on one sheet and share a draw call.
  EXPECT_EQ(DrawnAt(), (std::vector{30, 10}));
  EXPECT_EQ(gpu.drawCalls, 1u);

  chip->Object()->SetLocalX(50);
  card->color.a = 0;
  EXPECT_EQ(DrawnAt(), std::vector{50});
  // Disabling the sprite leaves its object active, so the child goes on showing at 50 + 20 = 70.
  // SetActive(false) further down hides the child too.
  chip->SetEnabled(false);
  // An alpha of 2 is cut to 255 in the ink.
  card->color = {1, 0, 0, 2};
  EXPECT_EQ(DrawnAt(), std::vector{70});
  EXPECT_EQ(gpu.frame.corners[0].ink, (Ink{255, 0, 0, 255}));
  card->sprite = "chip";
  // Twice as wide, the sprite reaches 100 units to either side of 70, so its left corner is at
  // -30.
  card->scale = {2, 1};
  EXPECT_EQ(Frame().corners[0].position.x, -30);
  EXPECT_EQ(gpu.frame.corners[0].pixel.x, 0);
  chip->Object()->SetActive(false);
  EXPECT_TRUE(DrawnAt().empty());
}

TEST_F(SceneDrawingTest, AnUnknownSpriteIsLoggedOnceAndTheOldPictureStays) {
  const Ref<Sprite> sprite = NewSprite("card");
  Frame();
  // Names are told apart by case. The sprite keeps the card's picture, from pixel 100, and the
  // second frame adds no further line to the log.
  sprite->sprite = "Card";
  Frame();
  EXPECT_EQ(Frame().corners[0].pixel.x, 100);
  EXPECT_EQ(log.size(), 1u);
  log.clear();
  EXPECT_EQ(sprite->Size(), Vector2(100, 50));
}

TEST_F(SceneDrawingTest, ASortingGroupMovesItsWholeTree) {
  NewSprite("chip", {1, 0})->sortingOrder = 5;
  const Ref<Sprite> card = NewSprite("card", {2, 0});
  card->sortingOrder = 300;
  NewSprite("chip", {1, 0}, card->Object())->sortingOrder = -10;
  // Without a group the orders -10, 5 and 300 are compared directly, parent or not.
  EXPECT_EQ(DrawnAt(), (std::vector{3, 1, 2}));
  // The new group counts as 0 against the chip's 5, so the whole tree goes first; within it -10
  // still comes before 300.
  const Ref<SortingGroup> group = card->Object()->Add<SortingGroup>();
  EXPECT_EQ(DrawnAt(), (std::vector{3, 2, 1}));
  group->sortingOrder = 6;
  EXPECT_EQ(DrawnAt(), (std::vector{1, 3, 2}));
}

TEST_F(SceneDrawingTest, WhatWasHiddenInASortingGroupShowsOutsideOfItAtOnce) {
  NewObject("Another")->Add<SortingGroup>();
  const Ref<SceneObject> page = NewObject("Page");
  page->Add<SortingGroup>();
  const Ref<Sprite> chip = NewSprite("chip", {10, 0}, page);
  chip->SetEnabled(false);
  Frame();
  // The parent changes while the sprite is disabled, and the old group is gone before the next
  // frame. The sprite has to find its place among the groups anew when it is enabled.
  chip->Object()->SetParent({});
  chip->SetEnabled(true);
  Destroy(page);
  EXPECT_EQ(DrawnAt(), std::vector{10});
}

TEST_F(SceneDrawingTest, MaterialValuesAreReadWrittenAndOverridden) {
  const Ref<Sprite> one = NewSprite("chip"), other = NewSprite("chip");
  const auto shared = std::make_shared<Material>();
  shared->values.Set("_Wobble", 0.8f);
  one->material = other->material = shared;
  EXPECT_EQ(one->MaterialNumber("_Wobble"), 0.8f);
  EXPECT_EQ(one->MaterialNumber("_borderColor1"), std::nullopt);

  one->overrides.Set("_Alpha", 0.5f);
  // The ink is multiplied by its alpha: white at 0.5 becomes 128 in all four parts. Corner 4 is
  // the first one of the other sprite, which the override doesn't touch.
  EXPECT_EQ(Frame().corners[0].ink, (Ink{128, 128, 128, 128}));
  EXPECT_EQ(gpu.frame.corners[4].ink, Ink());
  one->overrides = {};
  // OwnMaterial() parts this sprite from the shared material, and the second call gives the same
  // one again: both the tint and the shader take effect.
  one->OwnMaterial()->values.Set("_TintColor", Color{0, 1, 0});
  one->OwnMaterial()->shader = "Custom/Additive";
  // Additive ink keeps its colour but has an alpha of 0, so it takes nothing away from what lies
  // below.
  EXPECT_EQ(Frame().corners[0].ink, (Ink{0, 255, 0, 0}));
  EXPECT_EQ(gpu.frame.corners[4].ink, Ink());
  EXPECT_EQ(other->material, shared);
}

TEST_F(SceneDrawingTest, BoundsFollowPlaceAndTree) {
  const Ref<Sprite> chip = NewSprite("chip", {100, 0});
  chip->Object()->SetLocalScale(2);
  chip->Object()->SetLocalAngles({0, 0, 90});
  Bounds box = chip->WorldBounds();
  EXPECT_NEAR((box.center - Vector3(100, 0)).Length(), 0, 1e-3);
  // 100 x 50 doubled is 200 x 100, and the quarter turn swaps the sides.
  EXPECT_NEAR((box.size - Vector3(100, 200)).Length(), 0, 1e-3);
  NewSprite("card", {0, 100}, chip->Object());  // stands to the left of it, turned and twice as large
  // The child's 100 upwards becomes 200 to the left, so its middle is at -100 and it reaches from
  // -150 to -50. The chip itself ends at 150.
  box = *WorldBoundsBelow(chip->Object());
  EXPECT_NEAR(box.Min().x, -150, 1e-3);
  EXPECT_NEAR(box.Max().x, 150, 1e-3);
  EXPECT_EQ(WorldBoundsBelow(camera->Object()), std::nullopt);
}

TEST_F(SceneDrawingTest, AGradientRunsOverTheWholeShape) {
  const Ref<Sprite> sprite = NewSprite("chip");
  using Direction = ColorGradient::Direction;
  struct Case {
    Direction direction;
    std::array<int, 4> red;  // lower left, lower right, upper left, upper right
  };
  for (const Case& c : {Case{Direction::TopToBottom, {0, 0, 255, 255}},
                        {Direction::BottomToTop, {255, 255, 0, 0}},
                        {Direction::LeftToRight, {0, 255, 0, 255}},
                        {Direction::RightToLeft, {255, 0, 255, 0}}}) {
    sprite->gradient = ColorGradient{c.direction, {1, 0, 0}, {0, 0, 1}};
    Frame();
    for (int i = 0; i < 4; ++i) EXPECT_EQ(gpu.frame.corners[i].ink.r, c.red[i]) << NameOf(c.direction) << i;
  }
}

TEST_F(SceneDrawingTest, AMeshMixesInItsOtherShapes) {
  const Ref<MeshRenderer> face = NewObject("Face")->Add<MeshRenderer>();
  face->mesh = std::make_shared<Mesh>();
  face->mesh->corners.resize(4);
  // The first shape moves just the first corner; the corners it doesn't list stay. Weights are
  // percentages: 50 of 10 gives 5, and 25 of 8 gives 2.
  face->mesh->blendShapes = {{{10, 0}}, {{0, 8}, {0, 8}, {0, 8}, {0, 8}}};
  face->blendWeights = {50, 25};
  EXPECT_EQ(Frame().corners[0].position, Vector3(5, 2));
  EXPECT_EQ(Frame().corners[3].position, Vector3(0, 2));
  face->blendWeights = {};
  EXPECT_EQ(Frame().corners[0].position, Vector3());
}

TEST_F(SceneDrawingTest, AnAnimatedSpriteRunsThroughItsPictures) {
  const Ref<AnimatedSprite> sprite = NewObject("Coin")->Add<AnimatedSprite>();
  sprite->collection = art;
  sprite->pictures = {"chip", "card"};
  sprite->picturesPerSecond = 10;
  std::string shown;
  // At ten pictures a second a frame of 0.1 moves on by one picture, so the first frame already
  // shows the card. The second letter tells them apart: h for chip, a for card. Once looping ends,
  // the last picture stays.
  for (int i = 0; i < 7; ++i) {
    world.Frame(0.1f);
    shown += sprite->sprite[1];
    if (i == 4) sprite->loop = false;
  }
  EXPECT_EQ(shown, "ahahaaa");
  EXPECT_FALSE(sprite->IsPlaying());
}

TEST_F(SceneDrawingTest, ATrailFollowsItsObjectAndFades) {
  const Ref<Trail> trail = NewObject("Ball")->Add<Trail>();
  trail->time = 0.3f;
  for (int i = 0; i < 10; ++i) {
    trail->Object()->SetLocalX(float(i) * 100);
    world.Frame(0.1f);
  }
  std::map<long, float> topAt;
  // Several corners share a place along the trail; the highest y there is half its width. The
  // width shrinks with age: 10 at the object, 10 * (1 - 0.1 / 0.3) = 6.7 one frame back, and
  // nothing after 0.3 seconds, so 600 is missing.
  for (const Corner& corner : gpu.frame.corners) {
    float& top = topAt[std::lround(corner.position.x)];
    top = std::max(top, corner.position.y);
  }
  using testing::FloatNear, testing::Pair;
  EXPECT_THAT(topAt, testing::ElementsAre(Pair(700, FloatNear(3.3f, 0.1f)), Pair(800, FloatNear(6.7f, 0.1f)),
                                          Pair(900, FloatNear(10, 0.1f))));
  EXPECT_EQ(gpu.frame.corners.back().ink, Ink());
  trail->time = 0;
  world.Frame(0.1f);
  EXPECT_TRUE(gpu.frame.indices.empty());
}

TEST_F(SceneDrawingTest, ACameraConvertsPointsWithTheValuesOfThisMoment) {
  EXPECT_EQ(camera->ScreenExtents().height, 1536);
  EXPECT_NEAR(camera->ScreenExtents().width, 1536 * 1280.0 / 720, 0.01);
  // No frame runs in this test, so the answers can't come from values kept since the last one.
  camera->Object()->SetLocalX(30);
  EXPECT_NEAR(camera->WorldToScreen({30, 0, 0}).x, 640, 1e-3);
  EXPECT_NEAR(camera->ViewportToWorld({0, 1, 400}).y, 768, 1e-3);
  camera->orthographic = false;
  camera->Object()->SetLocalScale(3);  // doesn't matter for what it sees
  EXPECT_NEAR(camera->WorldToViewport(camera->ViewportToWorld({0.25f, 0.75f, 100})).x, 0.25, 1e-4);
}

TEST_F(SceneDrawingTest, AnchorsKeepTheirPlaceWhenTheScreenChanges) {
  const Ref<CameraAnchor> anchor = NewObject("UpperRight")->Add<CameraAnchor>();
  anchor->anchor = Anchor::UpperRight;
  anchor->offset = {-72, 0};
  anchor->Object()->SetLocalZ(25);
  anchor->Place();
  // The offset is in pixels of the screen: at a height of 720 a pixel is 1536 / 720 units, so 72
  // pixels are 153.6.
  EXPECT_NEAR(anchor->Object()->WorldPosition().x, 1536 * 1280.0 / 720 / 2 - 153.6, 0.01);
  EXPECT_NEAR(anchor->Object()->WorldPosition().y, 768, 0.01);
  // Native bounds are those of a 4:3 screen, 2048 units wide, whatever the real one measures.
  anchor->nativeBounds = true;
  anchor->Place();
  EXPECT_NEAR(anchor->Object()->WorldPosition().x, 1024 - 153.6, 0.01);
  // At a height of 768 a pixel is 2 units and the offset 144. The frame places the anchor again
  // without a call to Place().
  gpu.Resize(1024, 768);
  Frame();
  EXPECT_NEAR(anchor->Object()->WorldPosition().x, 1024 - 144, 0.01);
  EXPECT_EQ(anchor->Object()->WorldPosition().z, 25);
}

TEST_F(SceneDrawingTest, ASubViewDrawsItsLayersWithinItsWindow) {
  camera->cullingMask = 1 << 0;
  const Ref<Camera> reels = NewObject("SubViewCamera")->Add<Camera>();
  reels->Object()->SetLocalZ(-400);
  reels->cullingMask = 1 << 9;
  reels->depth = 2;
  reels->clips = true;
  // The clip is given in units and the view's area in pixels: 153.6 * 720 / 1536 = 72.
  reels->clip = {153.6f, 0, 307.2f, 1536};
  NewSprite("chip")->Object()->layer = 9;
  NewSprite("card", {7, 0});
  // The card belongs to the first camera and the chip to the second, whose greater depth puts it
  // later.
  EXPECT_EQ(DrawnAt(), (std::vector{7, 0}));
  const Rect area = gpu.frame.views[1].area;
  EXPECT_NEAR(area.x, 72, 1e-3);
  EXPECT_NEAR(area.width, 144, 1e-3);
  EXPECT_EQ(CameraOfLayer(9), reels);
  EXPECT_FALSE(CameraOfLayer(4));
}

TEST_F(SceneDrawingTest, CanBeLookedAtWithoutAScreen) {
  camera->clears = true;
  camera->background = Color::Hex(0x204060);
  std::fill(sheet->picture.pixels.begin(), sheet->picture.pixels.end(), 255);
  NewSprite("chip");
  const TemporaryFolder folder;
  ASSERT_TRUE(SavePicture(folder / "scene.png"));
  const std::optional<Picture> seen = ReadPng(ReadFile(folder / "scene.png", 1 << 20).value());
  ASSERT_TRUE(seen && seen->width == 1280 && seen->height == 720);
  const auto redAt = [&](int x, int y) { return int(seen->pixels[(y * 1280 + x) * 4]); };
  EXPECT_EQ(redAt(640, 360), 255);
  EXPECT_EQ(redAt(5, 5), 0x20);
}

}  // namespace
}  // namespace Velmora
