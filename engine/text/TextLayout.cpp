/*
 * Sets a text: turns it into characters with places, lines and pages, from which meshes can be
 * filled. The constructor's steps need their order, as each uses what the one before left: `Read`
 * fills `characters` and `advances`, `WrapToFit` finds the lines and may reduce the size, `Place`
 * gives boxes and visibility, and `Measure` takes the bounds of what shows. The two lists run in
 * parallel, one advance for each character. `AddLetters` and `AddSprites` only read the result, so
 * they can be called repeatedly.
 */
#include "engine/text/TextLayout.h"

#include <numbers>

#include "engine/text/Markup.h"

namespace Velmora {
namespace {

/// Inline sprites are as high as this, in parts of the text's size, with a little room at their sides.
constexpr float SPRITE_HEIGHT = 1, SPRITE_MARGIN = 0.06f;
constexpr float SHORTEST_LINE_HEIGHT = 1.15f;
/// Of `Overflow::Shrink`: what doesn't fit even then is cut.
constexpr float SHRINKING_STEP = 0.97f, SMALLEST_PART = 0.4f;

bool IsBlank(const TextCharacter& character) { return !character.sprite && character.letter == ' '; }

/// Lines are wrapped after a blank, and within a path after a stroke.
bool EndsWord(const TextCharacter& character) { return IsBlank(character) || character.letter == '/'; }

float Column(const TextStyle& style) {
  // 0 is left, 0.5 the centre and 1 right: `Align::Center` is 2, and (2 - 1) / 2 gives 0.5.
  return style.align == Align::AsAnchor ? PartsOf(style.anchor).x : float(int(style.align) - 1) / 2;
}

}  // namespace

TextLayout::TextLayout(Fonts& fonts, std::string_view text, const TextStyle& style,
                       const SpriteCollection* sprites)
    : font(fonts.Find(LookOf(style.look).face)), look(LookOf(style.look)), style(style) {
  Read(text, sprites);
  const std::vector<Line> lines = WrapToFit();
  // `Place` counts pages by this, and `Bent` finds the last line with it, so it has to be set
  // before.
  lineCount = int(lines.size());
  Place(lines);
  Measure();
}

void TextLayout::Read(std::string_view text, const SpriteCollection* sprites) {
  const float spacing = (look.spacing + style.letterSpacing) * style.size;
  for (MarkupPiece piece : ReadMarkup(text, style.markup)) {
    // Only the letters a to z change; "é" stays small.
    if (style.capitals && piece.letter >= 'a' && piece.letter <= 'z') piece.letter += 'A' - 'a';
    TextCharacter character{piece.letter};
    character.color = piece.color, character.bottom = piece.bottom;
    float advance = spacing;
    if (piece.letter) {
      const TextCharacter* before = characters.empty() ? nullptr : &characters.back();
      // Kerning goes to the advance of the letter before, since that is what moves this one. A
      // sprite has letter 0, so there is none next to it.
      if (before && before->letter)
        advances.back() += font.Kerning(before->letter, piece.letter) * style.size;
      if (piece.letter != '\n') advance += font.Advance(piece.letter) * style.size;
    } else {
      character.sprite = sprites ? sprites->Find(piece.sprite) : nullptr;
      // An unknown sprite leaves neither a character nor an advance, which keeps both lists in
      // step.
      if (!character.sprite) continue;
      const Vector2 size = character.sprite->size;
      // A sprite of 60 by 40 in a text of size 50 takes (1.5 + 0.12) * 50 = 81 units, besides the
      // spacing. The `max` keeps a shape without height from dividing by 0.
      advance += (size.x / std::max(size.y, 1.0f) * SPRITE_HEIGHT + 2 * SPRITE_MARGIN) * style.size;
    }
    characters.push_back(character);
    advances.push_back(advance);
  }
}

std::vector<TextLayout::Line> TextLayout::WrapToFit() {
  std::vector<Line> lines = Wrap();
  const float smallest = style.size * SMALLEST_PART;
  // Only the number of lines is tested, so nothing shrinks while `maxVisibleLines` isn't exceeded.
  // Each step takes 3 percent off; after 31 steps the size is below 0.4 of what it was and the
  // loop ends, whether the text fits or not.
  while (style.overflow == Overflow::Shrink && int(lines.size()) > style.maxVisibleLines &&
         style.size > smallest) {
    style.size *= SHRINKING_STEP;
    // Every advance is a multiple of the size, so scaling them saves reading the text and asking
    // the font again.
    for (float& advance : advances) advance *= SHRINKING_STEP;
    lines = Wrap();
  }
  return lines;
}

std::vector<TextLayout::Line> TextLayout::Wrap() const {
  std::vector<Line> lines;
  if (characters.empty()) return lines;
  // The `<=` gives a text that ends in a line break its last, empty line: for "a\n" the second
  // round starts at 2, which is also the length.
  for (std::size_t first = 0; first <= characters.size();) {
    std::size_t end = first;
    while (end < characters.size() && characters[end].letter != '\n') ++end;
    const std::size_t before = lines.size();
    WrapParagraph(first, end, style.width, lines);
    const std::size_t count = lines.size() - before;
    // The first pass shows how many lines the paragraph needs; its lines are then dropped, and the
    // paragraph is wrapped again in the least width that needs no more. A paragraph of one line
    // has nothing to balance.
    if (style.balanced && count > 1) {
      lines.resize(before);
      WrapParagraph(first, end, NarrowestFor(first, end, count), lines);
    }
    first = end + 1;
  }
  return lines;
}

void TextLayout::WrapParagraph(std::size_t first, std::size_t end, float width,
                               std::vector<Line>& lines) const {
  // Closes a line of the characters from `from` up to, not including, `to`. Blanks at the end stay
  // in the line but not in its width, and the spacing behind the last letter is taken off as well,
  // or centred and right-aligned lines would stand too far left.
  const auto close = [&](std::size_t from, std::size_t to) {
    Line line{from, to, 0};
    std::size_t inked = to;
    while (inked > from && IsBlank(characters[inked - 1])) --inked;
    for (std::size_t i = from; i < inked; ++i) line.width += advances[i];
    if (inked > from) line.width -= (look.spacing + style.letterSpacing) * style.size;
    lines.push_back(line);
  };
  std::size_t wordStart = first;
  float x = 0;
  for (std::size_t i = first; i < end; ++i) {
    if (i > first && EndsWord(characters[i - 1])) wordStart = i;
    // Blanks never start a new line; they may hang over the edge. `i > first` leaves each line at
    // least one character, so even a tiny width comes to an end. The 0.01 forgives rounding when a
    // line fits exactly.
    if (width > 0 && !IsBlank(characters[i]) && i > first && x + advances[i] > width + 0.01f) {
      const std::size_t next = wordStart > first ? wordStart : i;  // a word longer than the line is cut
      close(first, next);
      // Goes back to the start of the word, whose advances are then added anew. With advances of
      // 10 and a width of 35, "aa bb" overruns at the first "b" (30 + 10), closes "aa " and starts
      // again at index 3 with `x` at 0.
      first = wordStart = i = next;
      x = 0;
    }
    x += advances[i];
  }
  close(first, end);
}

/// The least width that still gives so many lines without cutting words.
float TextLayout::NarrowestFor(std::size_t first, std::size_t end, std::size_t count) const {
  float word = 0, longest = 0;
  for (std::size_t i = first; i < end; ++i) {
    // A stroke doesn't end a word here, so a path counts in full, although `WrapParagraph` may
    // break it.
    word = IsBlank(characters[i]) ? 0 : word + advances[i];
    longest = std::max(longest, word);
  }
  // `high` starts at the width that gave `count` lines and only moves to widths that give no more,
  // so the result never adds a line. The search stops once the ends are an eighth of the size
  // apart, 6 units at size 48.
  float low = std::min(longest, style.width), high = style.width;
  std::vector<Line> lines;
  constexpr int MOST_HALVINGS = 24;
  for (int halvings = 0; halvings < MOST_HALVINGS && high - low > style.size / 8; ++halvings) {
    const float middle = (low + high) / 2;
    lines.clear();
    WrapParagraph(first, end, middle, lines);
    (lines.size() > count ? low : high) = middle;
  }
  return high;
}

void TextLayout::Place(const std::vector<Line>& lines) {
  const float step = std::max(font.lineHeight, SHORTEST_LINE_HEIGHT) * style.size * style.lineSpacing;
  const float capitals = font.capitals * style.size;
  int perPage = lineCount;
  if (style.overflow == Overflow::Pages && style.height > 0) {
    // The first line needs only the height of its capitals, each further one a whole step: with a
    // height of 150, capitals of 34 and steps of 55, 116 / 55 gives 2 more, so 3 lines. A page
    // takes at least one line, however low it is.
    perPage = std::max(1, 1 + int((style.height - capitals) / step + 0.01f));
  }
  // 7 lines at 3 a page give 6 / 3 + 1 = 3 pages. Without lines `perPage` can be 0, so the
  // division is left out.
  pageCount = lineCount ? (lineCount - 1) / perPage + 1 : 1;
  const int shownLines = std::min(lineCount, style.maxVisibleLines);

  float longest = style.width;
  // Lines are aligned within the set width, or within the longest line where that is wider or no
  // width is set.
  for (const Line& line : lines) longest = std::max(longest, line.width);
  const Vector2 anchor = PartsOf(style.anchor);
  for (int i = 0; i < lineCount; ++i) {
    const Line& line = lines[i];
    // Each page is anchored for itself, so a last page with fewer lines has its own height: of 7
    // lines at 3 a page, page 2 holds 7 - 6 = 1.
    const int page = i / perPage, onPage = std::min(perPage, shownLines - page * perPage);
    const float height = capitals + float(onPage - 1) * step;
    // The first term is the top of the page above the anchor. Two lines with capitals of 30 and a
    // step of 50 are 80 high; with a middle anchor the top is at 40 and the feet are at 10 and
    // -40.
    const float foot = (1 - anchor.y) * height - capitals - float(i - page * perPage) * step;
    float x = Column(style) * (longest - line.width) - anchor.x * longest;
    for (std::size_t c = line.first; c < line.end; ++c) {
      TextCharacter& character = characters[c];
      character.line = i;
      character.page = page;
      // The limit counts blanks, line breaks and sprites too, as each is an entry of `characters`.
      character.visible = int(c) < style.maxVisibleCharacters && i < style.maxVisibleLines &&
                          (style.overflow != Overflow::Pages || page == style.page);
      character.box = {x, foot, advances[c], capitals};
      x += advances[c];
      const Rect& r = character.box;
      // `Bent` reads the line and the box of the character, so both must be set before its
      // corners.
      character.corners = {Bent({r.x, r.y}, character), Bent({r.x, r.Top()}, character),
                           Bent({r.Right(), r.Top()}, character), Bent({r.Right(), r.y}, character)};
    }
  }
}

void TextLayout::Measure() {
  bool any = false;
  Vector2 low, high;
  for (const TextCharacter& character : characters) {
    if (!character.visible || character.letter == '\n' || IsBlank(character)) continue;
    for (const Vector2 corner : character.corners) {
      // The first corner sets both ends: starting from the origin would stretch the box to it even
      // when the text lies elsewhere.
      low = any ? Vector2(std::min(low.x, corner.x), std::min(low.y, corner.y)) : corner;
      high = any ? Vector2(std::max(high.x, corner.x), std::max(high.y, corner.y)) : corner;
      any = true;
    }
  }
  box = {low.x, low.y, high.x - low.x, high.y - low.y};
}

/// Letters stay straight; each stands on the circle by its middle.
Vector2 TextLayout::Bent(Vector2 point, const TextCharacter& character) const {
  const float reach = std::abs(style.curveWidth);
  if (std::abs(point.x) < reach && character.line == lineCount - 1 && style.curveStrength != 0) {
    // With a `curveWidth` of 400 and a strength of 4, the line rises by 100 at x = 200 and sinks
    // by 100 at x = -200. A negative width swaps the sides. Each corner moves for itself, so
    // letters slant along the arch.
    point.y += reach / style.curveStrength * std::sin(std::numbers::pi_v<float> * point.x / style.curveWidth);
  }
  if (style.bend == 0) return point;
  const float middle = character.box.Center().x;
  // The way along the line, divided by the radius, is the angle. Taking `bend` off again at the
  // end leaves a letter in the middle, at angle 0, where it was.
  const float angle = middle / style.bend, s = std::sin(angle), c = std::cos(angle);
  const float out = style.bend + point.y, aside = point.x - middle;
  return {out * s + aside * c, out * c - aside * s - style.bend};
}

void TextLayout::AddLetters(Mesh& mesh) const {
  // The layers go in from the lowest to the topmost; what is added later lies over what came
  // before.
  if (look.shadow.a > 0) {
    AddLayer(mesh, {look.shadow, look.shadowGrowth, look.shadowBlur, look.shadowOffset});
  }
  // Hollow, so that a text that fades doesn't show its edge through its letters.
  if (look.edgeWidth > 0) AddLayer(mesh, {style.edge.value_or(look.edge), look.edgeWidth, 0, {}, true});
  // This layer has no colour, which makes `InkAt` choose that of the character, the style or the
  // look.
  AddLayer(mesh, {});
}

void TextLayout::AddLayer(Mesh& mesh, const Layer& layer) const {
  constexpr float PIXEL = 1 / LETTER_SIZE, REACH = LETTER_REACH * PIXEL;
  // The quad grows beyond the ink for edge and blur, with a pixel to spare, but never by more than
  // `REACH`.
  const float margin = std::min(layer.growth + layer.blur / 2 + PIXEL, REACH);
  for (const TextCharacter& character : characters) {
    if (!character.visible || character.sprite || character.letter == '\n') continue;
    const Glyph& glyph = font.GlyphOf(character.letter);
    if (glyph.ink.width == 0) continue;
    for (const float up : {0.0f, 1.0f}) {
      // `2 * up - 1` is -1 at the foot and 1 at the top, so the margin points outwards on both
      // sides.
      const float y = glyph.ink.y + up * glyph.ink.height + (2 * up - 1) * margin;
      for (const float right : {0.0f, 1.0f}) {
        const float x = glyph.ink.x + right * glyph.ink.width + (2 * right - 1) * margin;
        Corner& corner = mesh.corners.emplace_back();
        const Vector2 place = (Vector2(x, y) + layer.offset) * style.size;
        corner.position = Bent({character.box.x + place.x, character.box.y + place.y}, character);
        // Follows the corner through the glyph's picture, whose rows count downwards, hence the
        // minus. The layer's offset is left out: it moves the shadow's place, not what is shown
        // there.
        corner.pixel = {glyph.pixels.x + (x - glyph.ink.x) * LETTER_SIZE,
                        glyph.pixels.Top() - (y - glyph.ink.y) * LETTER_SIZE};
        corner.ink = InkAt(character, layer, y);
        // A growth of 0 gives 128 and one of `REACH` gives 1; a lower cutoff makes the letter
        // wider. `growth` must stay within `REACH`, and `blur` within twice that, for the values
        // to fit into a byte.
        corner.cutoff = std::uint8_t(128 - layer.growth / REACH * 127);
        corner.softness = std::uint8_t(layer.blur / (2 * REACH) * 255);
        corner.hollow = layer.hollow ? 128 : 255;
      }
    }
  }
}

Ink TextLayout::InkAt(const TextCharacter& character, const Layer& layer, float y) const {
  if (layer.color) return Ink::Of(*layer.color);
  // `ReadMarkup` sets a `bottom` only together with a `color`, so `color` can be read here without
  // a test. The share is 0 on the line and 1 at the height of capitals; parts below or above go
  // past the two colours.
  if (character.bottom) return Ink::Of(Lerp(*character.bottom, *character.color, y / font.capitals));
  if (character.color) return Ink::Of(*character.color);
  const Color top = style.top.value_or(look.top);
  // A style that sets only `top` gets one plain colour, not a blend into the look's `bottom`.
  const Color bottom = style.bottom.value_or(style.top.value_or(look.bottom));
  return Ink::Of(Lerp(bottom, top, y / font.capitals));
}

void TextLayout::AddSprites(Mesh& mesh, const Texture* sheet) const {
  for (const TextCharacter& character : characters) {
    if (!character.visible || !character.sprite || character.sprite->sheet.get() != sheet) continue;
    const SpriteShape& shape = *character.sprite;
    // The same width that `Read` reserved between the two margins; both must change together.
    const float high = SPRITE_HEIGHT * style.size, wide = high * shape.size.x / std::max(shape.size.y, 1.0f);
    const Rect& room = character.box;
    const std::size_t first = mesh.corners.size();
    AddPart(mesh, shape, {0, 0, shape.size.x, shape.size.y},
            {room.x + SPRITE_MARGIN * style.size, room.Center().y - high / 2, wide, high});
    // `AddPart` places the sprite flat; only the corners it has just added are bent, so those
    // already in the mesh don't move twice.
    for (std::size_t i = first; i < mesh.corners.size(); ++i) {
      mesh.corners[i].position = Bent(mesh.corners[i].position.XY(), character);
    }
  }
}

}  // namespace Velmora
