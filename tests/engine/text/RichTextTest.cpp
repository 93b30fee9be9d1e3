/*
 * Checks rich text from its measurements to its draw calls, and then the templates that fill in
 * text, sprites and cameras. The fixture puts a font and a one-sprite collection named "chip" into
 * the world's Fonts, and the texts made afterwards draw on both. Sizes and sprite positions are
 * read without running a frame, so they have to follow the fields by themselves; the batching test
 * alone runs one.
 */
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>

#include "engine/EngineClasses.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassList.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

class RichTextTest : public testing::Test {
 protected:
  // The members are built before this body, so the world already exists when The<Fonts>() is asked
  // for. The font must be installed at this path, as the widths and heights depend on it.
  RichTextTest() {
    std::ifstream file("/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf", std::ios::binary);
    The<Fonts>().Add("Quicksand Bold", {std::istreambuf_iterator<char>(file), {}});
    const auto texture = std::make_shared<Texture>();
    texture->name = "chip";
    texture->picture = {64, 64, {}};
    The<Fonts>().sprites = CollectionOf(texture);
    text = NewObject("Text")->Add<RichText>();
  }
  World world;
  LoggedLines log;
  Ref<RichText> text;
};

TEST_F(RichTextTest, IsMeasuredAtOnceAndFollowsItsFields) {
  text->text = "HIT";
  text->size = 100;
  const float width = text->Size().x;
  EXPECT_GT(width, 100);
  EXPECT_NEAR(text->Size().y, 70, 0.1);
  EXPECT_EQ(text->SizeOf("HIT"), text->Size());
  text->size = 50;
  EXPECT_NEAR(text->Size().x, width / 2, 0.1);
  text->Object()->SetLocalScale(2);
  // Size 50 at scale 2 is as wide in the world as size 100 at scale 1, while Size() leaves the
  // scale out.
  EXPECT_NEAR(text->WorldBounds().size.x, width, 0.1);
}

TEST_F(RichTextTest, TellsWhereItsVisibleSpritesStand) {
  text->text = "You win <sprite name=chip> 500\nand <sprite name=chip> 20";
  text->Object()->SetLocalPosition({1000, 0, 5});
  // Names match whatever their case. The positions are in world space: x lies near the object's
  // 1000, z is its 5, and the first line has the greater y.
  const std::vector<Vector3> both = text->SpritePositions("CHIP");
  ASSERT_EQ(both.size(), 2u);
  EXPECT_GT(both[0].y, both[1].y);
  EXPECT_NEAR(both[0].x, 1000, 100);
  EXPECT_EQ(both[0].z, 5);
  // Hides the second line, and the sprite in it is no longer reported.
  text->maxVisibleLines = 1;
  ASSERT_EQ(text->SpritePositions("chip").size(), 1u);
  EXPECT_EQ(text->SpritePositions("chip")[0].x, both[0].x);
  EXPECT_TRUE(text->SpritePositions("lp").empty());
}

TEST_F(RichTextTest, DrawsLettersAndSpritesInOneBatchEach) {
  NewObject("Camera")->Add<Camera>()->Object()->SetLocalZ(-400);
  The<Drawing>();
  text->text = "<sprite name=chip> 500";
  Copy(text->Object(), {.position = Vector3(0, 200)});
  world.Frame(1.0f / 60);
  // Two texts with letters and a sprite each still make two calls: one for all letters, one for
  // all sprites.
  EXPECT_EQ(The<Gpu>().drawCalls, 2u);
}

struct OneText : AssetSource {
  std::string text;
  // Gives the same text for any name, which is why the template can be asked for as "any".
  std::optional<std::string> Text(std::string_view) override { return text; }
  std::shared_ptr<void> Asset(const std::type_info&, std::string_view) override {
    return The<Fonts>().sprites;  // whatever is asked for
  }
};

TEST_F(RichTextTest, TemplatesSetTheFieldsOfAllThatIsDrawn) {
  // The template names its classes as strings, so they must be in the list before it is copied.
  AddEngineClasses(The<ClassList>());
  EXPECT_TRUE(The<ClassList>().Faults().empty());
  OneText files;
  files.text = R"({
    "RichText": {"text": "Leave", "look": "Gold", "size": 56, "anchor": "UpperLeft", "top": "#ff0000",
                 "color": [1, 1, 1, 0.5], "overflow": "Pages"},
    "Sprite": {"collection": "art/ui", "sprite": "chip", "kind": "Sliced", "size": [300, 100],
               "anchor": "MiddleLeft", "clip": [0, 0, 1, 0.5], "sortingOrder": 5,
               "gradient": {"direction": "BottomToTop", "start": "#ffffff", "end": "#000000"},
               "overrides": {"_Alpha": 0.5, "_TintColor": "#ff0000"}},
    "Camera": {"size": 640, "cullingMask": 256, "clears": true},
    "CameraAnchor": {"anchor": "LowerRight", "offset": [-10, 20]},
    "SortingGroup": {"sortingLayer": "Top"}
  })";
  TemplateLibrary library(files);
  const Ref<SceneObject> copy = Copy(library.Template("any"));
  // Compared before the fields, so that a complaint from reading the template shows up with its
  // text.
  EXPECT_EQ(log, std::vector<std::string>());
  const Ref<RichText> label = copy->Get<RichText>();
  EXPECT_EQ(label->look, Look::Gold);
  EXPECT_EQ(label->anchor, Anchor::UpperLeft);
  EXPECT_EQ(label->top, Color::Hex(0xff0000));
  const Ref<Sprite> sprite = copy->Get<Sprite>();
  EXPECT_EQ(sprite->Size(), Vector2(300, 100));
  // With the anchor at the middle left, the sprite extends from 0 to 300 along x, which puts its
  // center at 150.
  EXPECT_EQ(sprite->LocalBounds().center, Vector3(150, 0));
  EXPECT_EQ(sprite->gradient->direction, ColorGradient::Direction::BottomToTop);
  EXPECT_EQ(sprite->MaterialNumber("_Alpha"), 0.5f);
  EXPECT_EQ(copy->Get<Camera>()->size, 640);
}

}  // namespace
}  // namespace Velmora
