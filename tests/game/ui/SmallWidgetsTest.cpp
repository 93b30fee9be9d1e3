/*
 * Checks small parts of the interface one at a time: styled, curved, wrapped and blinking texts,
 * sprites and their order, masks, sound sources and screen anchors. Each test hangs the parts it
 * needs on one bare scene object, lets frames or seconds pass where the part works over time, and
 * compares the result with figures that can be worked out by hand.
 */
#include "engine/device/DeviceFacts.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/draw/sprites/SpriteMask.h"
#include "engine/scene/Message.h"
#include "engine/sound/SoundSource.h"
#include "game/ShippedContent.h"
#include "game/assets/DynamicSpriteManager.h"
#include "game/audio/SoundManager.h"
#include "game/framework/scene/Sprite2DUtils.h"
#include "game/localization/Localizer.h"
#include "game/ui/layout/SpriteLayouts.h"
#include "game/ui/text/BlinkText.h"
#include "game/ui/text/Sprite2DCurvedTextMesh.h"
#include "tests/game/ui/UiTest.h"

namespace Velmora {

namespace {

struct SmallWidgetsTest : UiTest {
  Ref<SceneObject> object = NewObject("Widget");

  SmallWidgetsTest() { OpenShippedContent(); }

  static std::shared_ptr<Texture> TextureOf(int width, int height) {
    const auto texture = std::make_shared<Texture>();
    texture->name = "picture", texture->picture = {width, height};
    return texture;
  }
};

TEST_F(SmallWidgetsTest, OnlyTheLastLineOfACurvedTextRisesInAnArch) {
  const auto text = object->Add<Sprite2DCurvedTextMesh>();
  text->text = "one two three";
  // The width ends after the first letter of "three", so that word moves to a second line. It
  // begins at character 8, spaces being counted, and its "r" is character 10.
  text->width = text->SizeOf("one two t").x;
  const std::vector<TextCharacter> straight = text->Layout().Characters();
  ASSERT_EQ(straight[8].line, 1);
  // Twice the x of character 10 puts that letter in the middle of the curve, where the rise is a
  // quarter of the curve's width. Character 8 stands at its edge and character 2 on the line
  // above, so neither rises.
  text->curveWidth = straight[10].box.x * 2;
  const auto rise = [&](int i) {
    return text->Layout().Characters()[i].corners[0].y - straight[i].corners[0].y;
  };
  EXPECT_NEAR(rise(10), text->curveWidth / 4, 0.01f);
  EXPECT_EQ(rise(8), 0);
  EXPECT_EQ(rise(2), 0);
}

TEST_F(SmallWidgetsTest, StyleCommandsColourWhatFollows) {
  const Color red = Color::Hex(0xff0000), blue = Color::Hex(0x0000ff), wrong = Color::Hex(0xff00ff);
  // "^c" takes four hex digits and "^C" eight, while "^g" takes two colours of four digits for top
  // and bottom. A bad digit gives the colour called wrong here. A double caret shows one, "^3" and
  // a caret at the end vanish, a command cut short shows nothing, and an unknown "^x" loses only
  // its caret.
  const struct {
    const char *written, *shown;
    std::optional<Color> top, bottom;
  } cases[] = {
      {"a^cF00Fb", "ab", red}, {"^C0000ffffb", "b", blue}, {"^gF00F00FFb", "b", red, blue},
      {"^cF0xFb", "b", wrong}, {"a^^^3b^", "a^b"},         {"a^Gff", "a"},
      {"^x<lt>", "x<lt>"},
  };
  const auto text = object->Add<Sprite2DCurvedTextMesh>();
  text->markup = true;
  for (const auto& [written, shown, top, bottom] : cases) {
    text->text = written;
    std::string letters;
    for (const TextCharacter& character : text->Layout().Characters()) letters += char(character.letter);
    EXPECT_EQ(letters, shown);
    EXPECT_EQ(text->Layout().Characters().back().color, top) << written;
    EXPECT_EQ(text->Layout().Characters().back().bottom, bottom) << written;
  }
}

TEST_F(SmallWidgetsTest, ACurvedTextCountsItsLettersWithoutCommandsAndDrawsSixteen) {
  const auto other = NewObject("Other")->Add<RichText>();
  // Ten digits, one caret from the pair and nine letters make 20; the colour command and the line
  // break are not counted.
  other->text = "^cF00F0123456789\n^^abcdefghi";
  const auto text = object->Add<Sprite2DCurvedTextMesh>();
  text->markup = true;
  text->Clone(other);
  EXPECT_EQ(text->NumTotalCharacters(), 20);
  EXPECT_EQ(text->NumDrawnCharacters(), 16);
}

TEST_F(SmallWidgetsTest, ATextIsWrappedBeforeTheWordThatDoesNotFit) {
  const auto text = object->Add<RichText>();
  // The width ends inside "for", so the break comes before that word. The spaces at both ends are
  // dropped.
  EXPECT_EQ(Localizer::WrapText(text, " unbelievably big win for you ", text->SizeOf("big win f").x),
            "unbelievably\nbig win\nfor you");
}

TEST_F(SmallWidgetsTest, ABlinkingTextIsLeftShown) {
  const auto text = object->Add<RichText>();
  const auto blink = object->Add<BlinkText>();
  // Two blinks a second mean a change every 0.25 seconds. The loop stops while the text is hidden,
  // so that removing the blinker has something to restore.
  blink->Frequency = 2;
  for (const bool shown : {false, true, false}) {
    Seconds(0.25);
    EXPECT_EQ(text->IsActive(), shown);
  }
  Destroy(blink);
  Frames();
  EXPECT_TRUE(text->IsActive());
}

TEST_F(SmallWidgetsTest, SortingOrdersFollowDepthAndChildren) {
  // A depth of -12.34 gives order 123, ten times the distance with the fraction cut. The first
  // child gets 124, its own child 125, and the second child 125 as well: the parent's order plus
  // one plus the place among its siblings.
  object->SetLocalZ(-12.34f);
  const Ref<SceneObject> first = NewObject("First", object), second = NewObject("Second", object);
  const Ref<Sprite> sprites[] = {object->Add<Sprite>(), first->Add<Sprite>(),
                                 NewObject("Inner", first)->Add<Sprite>(), second->Add<Sprite>()};
  object->Add<Sprite2DChildFirstSortOrder>();
  Frames();
  for (const auto& [i, order] : {std::pair{0, 123}, {1, 124}, {2, 125}, {3, 125}})
    EXPECT_EQ(sprites[i]->sortingOrder, order);
}

TEST_F(SmallWidgetsTest, ARepeatingSpriteFillsTheScreenEdgeToEdge) {
  const auto sprites = DynamicSpriteManager::CreateSpritesFromTextures({nullptr, TextureOf(800, 100)}, {});
  EXPECT_FALSE(sprites[0]);
  const auto repeating = object->Add<Sprite2DRepeatingSprite>();
  // With -1 the widget works out the columns itself. Eight children in two rows are four columns,
  // and the last one sits at 3 * 800 and 1 * 100.
  repeating->sprite = sprites[1], repeating->rows = 2, repeating->columns = -1;
  Frames();
  ASSERT_EQ(object->ChildCount(), 8u);
  EXPECT_EQ(object->Child(7)->LocalPosition(), Vector3(2400, 100));
}

TEST_F(SmallWidgetsTest, ASpriteIsMeasuredWithAllScalesButUnturned) {
  object->SetLocalScale({2, 3, 1});
  const auto sprite = DynamicSpriteManager::CreateSpriteFromTexture(TextureOf(80, 10), {.parent = object});
  sprite->Object()->SetLocalScale(0.5f);
  sprite->Object()->SetLocalAngles({0, 0, 90});
  // The scales multiply to 80 * 2 * 0.5 = 80 and 10 * 3 * 0.5 = 15. The quarter turn does not swap
  // the sides, and an object without a sprite measures zero.
  EXPECT_EQ(sprite->Object()->Add<Sprite2DSpriteInfo>()->getBounds(), Vector3(80, 15));
  EXPECT_EQ(object->Add<Sprite2DSpriteInfo>()->getBounds(), Vector3());
}

TEST_F(SmallWidgetsTest, AMaskShowsWhatIsWithinItOrAllTheRest) {
  struct Measure : Gpu {
    float area = 0;
    void Draw(const DrawnFrame& frame) override {
      const auto at = [&](std::size_t i) { return frame.corners[frame.indices[i]].position; };
      // Three indices make a triangle, and half the length of the cross product of two sides is
      // its area. The sum is what the sprite still covers after masking: 1000 inside and 9000
      // outside make up its full 10000.
      for (std::size_t i = 0; i < frame.indices.size(); i += 3)
        area += Cross(at(i + 1) - at(i), at(i + 2) - at(i)).Length() / 2;
    }
  };
  object->Add<SpriteMask>()->area = {10, 0, 20, 300};
  DynamicSpriteManager::CreateSpriteFromTexture(TextureOf(100, 100), {.parent = object});
  using enum MaskInteraction;
  for (const auto& [interaction, area] :
       {std::pair{VisibleInsideMask, 1000}, {VisibleOutsideMask, 9000}, {None, 10000}}) {
    Sprite2DUtils::SetMaskInteraction(object, interaction);
    Measure screen;
    The<Drawing>().TakePicture(screen);
    EXPECT_NEAR(screen.area, area, 1);
  }
}

TEST_F(SmallWidgetsTest, ASourceThatPlaysForTheSoundManagerStaysItsOwnersUnlessItBringsItsClipOrLoops) {
  const auto source = object->Add<SoundSource>();
  SoundManager::GetInstance()->playSoundEffect("main", SoundList::SFX_ui_coin_rollover,
                                               {.volume = 0.5f, .source = source});
  Frames(3);
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_EQ(source->volume, 0.5f);
  Seconds(10);
  // The sound has long ended, yet the source is still there, since its owner goes on using it.
  // After the second call below it is destroyed once it has played.
  EXPECT_TRUE(source);

  SoundManager::GetInstance()->playSoundEffect("", "", {.source = source});
  Frames(3);
  EXPECT_TRUE(source->IsPlaying());
  Seconds(10);
  EXPECT_FALSE(source);

  const auto looping = object->Add<SoundSource>();
  SoundManager::GetInstance()->playSoundEffect("main", SoundList::SFX_ui_coin_rollover,
                                               {.loop = true, .source = looping});
  Frames(3);
  SoundManager::GetInstance()->stopAllLoopingSoundEffects();
  // No frame passes between the stop and this check, so a looping source must be gone at once.
  EXPECT_FALSE(looping);
}

TEST_F(SmallWidgetsTest, TheDeviceTellsItsVolumeAsAText) {
  const auto sounds = SoundManager::GetInstance();
  EXPECT_EQ(sounds->deviceVolume, 1);
  Send(sounds->Object(), "OnDeviceVolumeChanged", std::string("0.25"));
  EXPECT_EQ(sounds->deviceVolume, 0.25f);
}

TEST_F(SmallWidgetsTest, AnchorsMoveInFromWhatIsHidden) {
  // Corners move sideways by half of the 80 hidden on the left, the right corner just as far as
  // the left one, and ignore the 20 below. Centred anchors move up or down by the full 20, and the
  // one at the middle of the side stays put.
  The<DeviceFacts>().safeArea = {.left = 80, .bottom = 20};
  using enum Anchor;
  for (const auto& [place, offset] : {std::pair{LowerLeft, Vector2{40, 0}},
                                      {UpperRight, {-40, 0}},
                                      {LowerCenter, {0, 20}},
                                      {UpperCenter, {0, -20}},
                                      {MiddleLeft, {}}}) {
    const auto anchor = NewObject("Anchor")->Add<CameraAnchor>();
    anchor->anchor = place;
    anchor->Object()->Add<Sprite2DAnchorSafeAreaAdjustment>();
    Frames();
    EXPECT_EQ(anchor->offset, offset);
  }
}

}  // namespace

}  // namespace Velmora
