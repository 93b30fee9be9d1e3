/*
 * Lays texts out and checks how they break into lines, how tags change them, where their boxes
 * stand and what is hidden. The fixture holds one font and one sprite; Set builds a layout from
 * them, and LinesOf turns a layout back into plain strings that a test can compare. Many checks
 * set one layout against another instead of against fixed measures, so they lean little on the
 * face's own numbers. The last test does without the fixture, since it needs a Fonts without any
 * face.
 */
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>

#include "engine/text/Markup.h"
#include "engine/text/TextLayout.h"

namespace Velmora {
namespace {

class TextLayoutTest : public testing::Test {
 protected:
  TextLayoutTest() {
    // A missing file raises no error here: the stream then yields no bytes and Add gets empty
    // data. The measures below therefore need this font at this path.
    std::ifstream file("/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf", std::ios::binary);
    fonts.Add("Quicksand Bold", {std::istreambuf_iterator<char>(file), {}});
    SpriteShape& chip = icons.sprites.emplace_back();
    chip.name = "chip";
    chip.size = {60, 60};
    chip.visible = {0, 0, 60, 60};
    chip.source = {0, 0, 60, 60};
  }
  // The layout gets the address of `icons`, and the fixture outlives the layouts made in a test.
  // Fields that a test doesn't name in the style keep their defaults.
  TextLayout Set(std::string_view text, const TextStyle& style = {}) { return {fonts, text, style, &icons}; }
  /// What stands on each line.
  std::vector<std::string> LinesOf(const TextLayout& layout) const {
    // There is one string for each line, empty ones too, so a newline at the end of a text shows
    // as a last "".
    std::vector<std::string> lines(layout.Lines());
    for (const TextCharacter& c : layout.Characters()) {
      // Line breaks are characters of the layout as well, but the split into strings already shows
      // them. The cast keeps one byte, so this suits ASCII texts.
      if (c.letter != '\n') lines[c.line] += c.sprite ? '*' : char(c.letter);
    }
    return lines;
  }

  Fonts fonts;
  SpriteCollection icons;
};

TEST_F(TextLayoutTest, MarkupBecomesSpritesAndColours) {
  const TextLayout layout = Set("<sprite name=chip> 5<color=#ff0000>0</color>0 <b> < 7 <sprite=chip>\n");
  // Tags take no index: the sprite is 0, the space 1, the 5 is 2, the red zero 3 and the plain
  // zero 4. What isn't read as a tag, here <b> and a lone <, stays as text.
  EXPECT_EQ(LinesOf(layout), (std::vector<std::string>{"* 500 <b> < 7 *", ""}));
  EXPECT_EQ(layout.Characters()[3].color, Color::Hex(0xff0000));
  EXPECT_EQ(layout.Characters()[4].color, std::nullopt);
  EXPECT_EQ(LinesOf(Set("<color=red>", {.markup = false})), std::vector<std::string>{"<color=red>"});
}

TEST_F(TextLayoutTest, BrokenTextIsReadWithoutHarm) {
  // Nothing is compared; it is enough that each call returns. The texts are tags cut short and
  // bytes that are no whole UTF-8 letter, and the narrow width sends them through wrapping too.
  for (const char* text :
       {"<", "<sprite", "<color=>", "<color=#12>", "\xff\xfe", "\xe2\x82", "</color>", "\xf0"}) {
    Set(text, {.width = 10});
  }
  ASSERT_EQ(ReadMarkup("\xe2\x82\xac").size(), 1u);
  EXPECT_EQ(ReadMarkup("\xe2\x82\xac")[0].letter, U'\u20ac');
}

TEST_F(TextLayoutTest, NamesFromOutsideAreShownAsTheyStand) {
  const std::string name = "<sprite name=chip><<lt></color>1 < 2";
  std::string shown;
  // Each character must come back as a letter of its own. A tag that got through the escaping
  // would be read as a tag, and its characters would be missing from `shown`.
  for (const MarkupPiece& piece : ReadMarkup(EscapeMarkup(name))) shown += char(piece.letter);
  EXPECT_EQ(shown, name);
}

TEST_F(TextLayoutTest, LinesWrapBetweenWordsAndAreAboutEquallyLong) {
  const char* text = "You have played five days in a row";
  const float whole = Set(text).Box().width;
  // Four fifths of the full width is too little for one line and enough for two, so the choice of
  // the break becomes visible.
  const TextStyle wrapped{.width = whole * 0.8f};
  EXPECT_EQ(LinesOf(Set(text, wrapped)),
            (std::vector<std::string>{"You have played ", "five days in a row"}));
  TextStyle greedy = wrapped;
  // Without balancing the first line takes all the words it can hold and leaves "in a row" over.
  // Balancing moves "five days" down, which makes the lines more alike.
  greedy.balanced = false;
  EXPECT_EQ(LinesOf(Set(text, greedy)), (std::vector<std::string>{"You have played five days ", "in a row"}));
  EXPECT_LE(Set(text, wrapped).Box().width, wrapped.width);
  // A word that is too long is cut; one letter always fits.
  EXPECT_EQ(LinesOf(Set("abc", {.width = 1})), (std::vector<std::string>{"a", "b", "c"}));
  // The width would hold "games/de", yet the break comes after the slash, because a place between
  // parts goes before a cut inside a word.
  EXPECT_EQ(LinesOf(Set("games/deck", {.width = Set("games/de").Box().width})),
            (std::vector<std::string>{"games/", "deck"}));
}

TEST_F(TextLayoutTest, ALabelIsSetInCapitalsAndKeepsItsIcons) {
  // The capitals reach the letters but not the tag, where the sprite's name must stay as it is to
  // be found.
  EXPECT_EQ(Set("Bet <sprite name=chip>2x", {.capitals = true}).Box().width,
            Set("BET <sprite name=chip>2X").Box().width);
}

TEST_F(TextLayoutTest, CapitalsStandInTheMiddle) {
  for (const char* text : {"HIT", "gypsy", "HIT\nME\nNOW"}) {
    const Rect box = Set(text, {.size = 100}).Box();
    EXPECT_NEAR(box.Center().x, 0, 0.01) << text;
    EXPECT_NEAR(box.Center().y, 0, 0.01) << text;
  }
  const Rect corner = Set("HIT", {.size = 100, .anchor = Anchor::UpperLeft}).Box();
  EXPECT_NEAR(corner.x, 0, 0.01);
  EXPECT_NEAR(corner.Top(), 0, 0.01);
  EXPECT_NEAR(corner.height, 70, 0.01);
}

TEST_F(TextLayoutTest, LimitsAndPagesHideWithoutMovingAnything) {
  // At this size two lines fit into a height of 200, so five lines make three pages: a b, c d and
  // e. Pages count from zero, so page 1 is the second.
  const TextStyle style{.size = 100, .height = 200, .overflow = Overflow::Pages, .page = 1};
  const TextLayout layout = Set("a\nb\nc\nd<sprite name=chip>\ne", style);
  EXPECT_EQ(layout.Pages(), 3);
  std::string visible;
  for (const TextCharacter& c : layout.Characters()) {
    // Characters of other pages stay in the list and are merely marked as not visible.
    if (c.visible && c.letter != '\n') visible += c.sprite ? '*' : char(c.letter);
  }
  EXPECT_EQ(visible, "cd*");

  const TextLayout whole = Set("12345"), part = Set("12345", {.maxVisibleCharacters = 2});
  EXPECT_EQ(part.Characters()[0].box, whole.Characters()[0].box);
  EXPECT_TRUE(part.Characters()[1].visible);
  EXPECT_FALSE(part.Characters()[2].visible);
}

TEST_F(TextLayoutTest, OnlyTheLinesThatShowAreCentred) {
  // The third line is cut off and must not count for the centring, or the two that show would
  // stand off the middle.
  const Rect two = Set("HIT\nME").Box(), cut = Set("HIT\nME\nNOW", {.maxVisibleLines = 2}).Box();
  EXPECT_NEAR(cut.y, two.y, 0.01);
  EXPECT_NEAR(cut.height, two.height, 0.01);
}

TEST_F(TextLayoutTest, WhatIsToShrinkShowsWhollyInItsRoom) {
  const TextStyle room{.size = 100, .width = 400, .maxVisibleLines = 1, .overflow = Overflow::Shrink};
  EXPECT_EQ(Set("1,000", room).Box().height, Set("1,000", {.size = 100}).Box().height);
  const TextLayout trillion = Set("1,000,000,000,000", room);
  EXPECT_EQ(trillion.Lines(), 1);
  EXPECT_LE(trillion.Box().width, 400);
  // The lower bound matters as well: a text shrunk far more than it needs would still pass the
  // check before.
  EXPECT_GT(trillion.Box().width, 380);
  // Shrinking stops at some size, and what still doesn't fit then goes on to further lines.
  EXPECT_GT(Set(std::string(500, 'W'), room).Lines(), 1) << "There is an end to it";
}

TEST_F(TextLayoutTest, LettersAreKernedPairByPair) {
  EXPECT_LT(fonts.Find("Quicksand Bold").Kerning('A', 'V'), -0.01f);
  EXPECT_EQ(fonts.Find("Quicksand Bold").Kerning('H', 'H'), 0);
  EXPECT_LT(Set("AV").Box().width, Set("A").Box().width + Set("V").Box().width);
}

TEST_F(TextLayoutTest, ABentTextStandsOnItsCircle) {
  for (const float radius : {300.0f, -300.0f}) {
    const TextLayout layout = Set("PAYS 3 TO 2", {.bend = radius});
    for (const TextCharacter& c : layout.Characters()) {
      // The circle's centre lies at (0, -radius): y = -300 for 300 and y = 300 for -300. The sign
      // picks the side, and the distance is 300 both times.
      EXPECT_NEAR((c.Center() - Vector2(0, -radius)).Length(), 300, 0.5) << char(c.letter);
    }
    EXPECT_GT(std::abs(layout.Characters()[0].corners[0].y), 10);
  }
}

TEST_F(TextLayoutTest, TheLettersPictureGrowsWithoutMovingLetters) {
  Font& font = fonts.Find("Quicksand Bold");
  const Rect first = font.GlyphOf('A').pixels;
  const int height = fonts.Letters()->Height();
  // This is row times width plus column, taken before the picture grows. Reading the same index
  // afterwards works because growth adds rows and leaves the width alone.
  const std::size_t middle =
      std::size_t(first.Center().y + 10) * fonts.Letters()->Width() + std::size_t(first.Center().x);
  const int before = fonts.Letters()->picture.pixels[middle];
  // These 351 letters are more than the first height holds, so the picture has to grow while A is
  // already in it.
  for (char32_t letter = 0x21; letter < 0x180; ++letter) font.GlyphOf(letter);
  EXPECT_GT(fonts.Letters()->Height(), height);
  EXPECT_EQ(font.GlyphOf('A').pixels, first);
  EXPECT_EQ(fonts.Letters()->picture.pixels[middle], before);
}

TEST(Fonts, WithoutAnyFaceTextsStillHaveASize) {
  Fonts fonts;
  EXPECT_FALSE(fonts.Add("Quicksand Bold", "no font"));
  const TextLayout layout(fonts, "Loading", {.size = 100});
  // The seven letters get widths even with no face to measure, so a layout keeps its room, while
  // AddLetters has nothing to draw.
  EXPECT_GT(layout.Box().width, 100);
  Mesh mesh;
  layout.AddLetters(mesh);
  EXPECT_TRUE(mesh.corners.empty());
}

}  // namespace
}  // namespace Velmora
