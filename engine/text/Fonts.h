#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/draw/gpu/Picture.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

class Bundle;
class Fonts;

/// Letters are kept at this size, in pixels, and drawn at any.
constexpr float LETTER_SIZE = 64;

/// A letter as it is drawn. Where there is ink, in parts of the text's size from where the letter begins on
/// its line, and the same place in `Fonts::Letters()`. Around it the picture goes on for LETTER_REACH pixels.
struct Glyph {
  Rect ink, pixels;
};

/// One face of letters.
class Font {
 public:
  /// The height of capitals, in parts of the size; lines are centred by it.
  float capitals = 0.7f;
  /// From line to line.
  float lineHeight = 1.2f;

  ~Font();
  /// How far behind it the next letter begins, in parts of the size.
  float Advance(char32_t letter);
  /// Drawn when it is first asked for, which takes a while: not for texts that are only measured.
  const Glyph& GlyphOf(char32_t letter);
  /// How much nearer (below 0) or farther `second` stands when it follows `first`.
  float Kerning(char32_t first, char32_t second);

 private:
  friend class Fonts;
  struct Face;
  Font(Fonts& fonts, std::string bytes);
  bool Has(char32_t letter) const;
  /// Itself, or the first face that has the letter; none when none has.
  Font* DrawerOf(char32_t letter);
  Glyph Draw(char32_t letter);

  Fonts& fonts;
  std::string bytes;
  std::unique_ptr<Face> face;
  std::unordered_map<char32_t, float> advances;
  std::unordered_map<char32_t, Glyph> glyphs;
  std::unordered_map<std::uint64_t, float> kernings;
};

/// All faces of the game, and the one picture that holds their letters: `The<Fonts>()`.
class Fonts {
 public:
  Fonts();
  ~Fonts();
  /// Takes a font file's content; the looks ask for the face by this name. False when it is no font.
  bool Add(const std::string& name, std::string bytes);
  /// All faces in the bundle's folder "fonts".
  void Add(Bundle& bundle);
  bool Has(std::string_view name) const;
  /// A missing face is replaced by the first one; without any, texts have a size but no letters.
  Font& Find(std::string_view name);
  std::size_t FaceCount() const { return faces.size(); }
  const std::shared_ptr<Texture>& Letters() const { return letters; }
  /// What texts may show within their lines: `<sprite name=chip>`.
  std::shared_ptr<SpriteCollection> sprites;

 private:
  friend class Font;
  struct Library;
  /// Room for a letter in the picture, which grows up to a limit.
  std::optional<Vector2> Reserve(int width, int height);
  bool isFull = false;

  std::unique_ptr<Library> library;
  std::vector<std::pair<std::string, std::unique_ptr<Font>>> faces;
  std::unique_ptr<Font> blank;
  std::shared_ptr<Texture> letters = std::make_shared<Texture>();
  int shelfX = 0, shelfY = 0, shelfHeight = 0;
};

}  // namespace Velmora
