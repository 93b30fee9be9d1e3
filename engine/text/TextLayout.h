#pragma once
#include <climits>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/draw/meshes/Mesh.h"
#include "engine/text/Fonts.h"
#include "engine/text/TextLook.h"
#include "engine/value/geometry/Anchor.h"

namespace Velmora {

NAMED_ENUM(Align, AsAnchor, Left, Center, Right);
/// What becomes of lines for which there is no room: they show beyond it, on pages of their own, or all
/// letters become smaller until the text fits into `width` and `maxVisibleLines`.
NAMED_ENUM(Overflow, Show, Pages, Shrink);

/// How a text is set. A new one is a single line around its object.
struct TextStyle {
  Look look = Look::Body;
  /// Of the letters, in units; capitals have some 0.7 of it.
  float size = 48;
  /// The point of the text that stands at its object.
  Anchor anchor = Anchor::MiddleCenter;
  Align align = Align::AsAnchor;
  /// Longer lines are wrapped, in units; 0: never.
  float width = 0;
  /// With `Overflow::Pages`: how high a page is, in units.
  float height = 0;
  /// Wrapped lines become about equally long.
  bool balanced = true;
  /// `<sprite name=chip>`, `<color=...>`; off, everything is shown as it stands.
  bool markup = true;
  /// Small letters are drawn as capitals.
  bool capitals = false;
  /// More room between letters, in parts of the size.
  float letterSpacing = 0;
  /// In parts of the usual distance from line to line.
  float lineSpacing = 1;
  int maxVisibleCharacters = INT_MAX, maxVisibleLines = INT_MAX;
  Overflow overflow = Overflow::Show;
  /// The page that shows, from 0.
  int page = 0;
  /// The text stands on a circle of this radius: above 0 on its top, below 0 in its bottom; 0: straight.
  float bend = 0;
  /// Its last line rises in an arch from x = 0 to this, and dips as far to the left; 0: straight. The arch is
  /// `curveStrength` times as wide as high.
  float curveWidth = 0, curveStrength = 4;
  /// Instead of the look's own colours.
  std::optional<Color> top, bottom, edge;

  bool operator==(const TextStyle&) const = default;
};

/// One letter or inline sprite of a text that was set.
struct TextCharacter {
  char32_t letter = 0;
  /// None for letters.
  const SpriteShape* sprite = nullptr;
  int line = 0, page = 0;
  /// Whether it is drawn, as far as limits and page allow.
  bool visible = true;
  std::optional<Color> color, bottom;
  /// From where it begins to where the next one does, up to the capitals' height; before bending.
  Rect box;
  /// Of `box`, as drawn: lower left, upper left, upper right, lower right.
  std::array<Vector2, 4> corners;

  Vector2 Center() const { return (corners[0] + corners[1] + corners[2] + corners[3]) / 4; }
};

/// A text, measured and set; everything is known at once.
class TextLayout {
 public:
  /// `sprites` are those that the text may show within its lines.
  TextLayout(Fonts& fonts, std::string_view text, const TextStyle& style,
             const SpriteCollection* sprites = nullptr);

  const std::vector<TextCharacter>& Characters() const { return characters; }
  int Lines() const { return lineCount; }
  int Pages() const { return pageCount; }
  /// What is visible, from the top of the first line's capitals to the foot of the last line.
  const Rect& Box() const { return box; }
  void AddLetters(Mesh& mesh) const;
  /// The inline sprites that lie on this sheet.
  void AddSprites(Mesh& mesh, const Texture* sheet) const;

 private:
  /// Blanks at its end are no part of its width.
  struct Line {
    std::size_t first, end;
    float width;
  };
  /// One of the pictures of each letter that lie on each other: shadow, edge, letter.
  struct Layer {
    std::optional<Color> color;
    float growth = 0, blur = 0;
    Vector2 offset;
    bool hollow = false;
  };
  void Read(std::string_view text, const SpriteCollection* sprites);
  std::vector<Line> WrapToFit();
  std::vector<Line> Wrap() const;
  void WrapParagraph(std::size_t first, std::size_t end, float width, std::vector<Line>& lines) const;
  float NarrowestFor(std::size_t first, std::size_t end, std::size_t lines) const;
  void Place(const std::vector<Line>& lines);
  void Measure();
  Vector2 Bent(Vector2 point, const TextCharacter& character) const;
  void AddLayer(Mesh& mesh, const Layer& layer) const;
  Ink InkAt(const TextCharacter& character, const Layer& layer, float y) const;

  Font& font;
  const TextLook& look;
  TextStyle style;
  std::vector<TextCharacter> characters;
  /// How far it is from one character to the next.
  std::vector<float> advances;
  int lineCount = 0, pageCount = 1;
  Rect box;
};

}  // namespace Velmora
