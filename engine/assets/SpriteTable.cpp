/*
 * Turns sprites into lines of text and back. A line holds the sheet's number, the sprite's
 * measures and its name, parted by single spaces; the name comes last, so it may contain spaces
 * but no newline. Reading is all or nothing: one bad line discards the whole table, while an empty
 * text gives an empty list.
 */
#include "engine/assets/SpriteTable.h"

#include <charconv>
#include <fmt/format.h>

namespace Velmora {
namespace {

/// The numbers of a line, in their order; the sheet's number stands before them.
template <class Sprite>
auto NumbersOf(Sprite& s) {
  // Writer and reader share this order, so a change here makes stored tables unreadable or wrong.
  // A const sprite yields pointers to const.
  return std::array{&s.source.x,      &s.source.y,       &s.source.width, &s.source.height,
                    &s.size.x,        &s.size.y,         &s.visible.x,    &s.visible.y,
                    &s.visible.width, &s.visible.height, &s.anchor.x,     &s.anchor.y,
                    &s.left,          &s.bottom,         &s.right,        &s.top};
}

template <class Number>
bool TakeNumber(std::string_view& line, Number& number) {
  // Takes one number and the space behind it: "3 0.5 hero" gives 3 and leaves "0.5 hero". A number
  // that ends the line fails, since a name must follow.
  const auto [end, error] = std::from_chars(line.data(), line.data() + line.size(), number);
  if (error != std::errc() || end == line.data() + line.size() || *end != ' ') return false;
  line.remove_prefix(size_t(end - line.data()) + 1);
  return true;
}

bool LiesOn(const Rect& part, const Texture& sheet) {
  return part.x >= 0 && part.y >= 0 && part.width >= 0 && part.height >= 0 &&
         part.Right() <= float(sheet.Width()) && part.Top() <= float(sheet.Height());
}

}  // namespace

std::string WriteSpriteTable(const std::vector<SpriteShape>& sprites, const std::vector<size_t>& sheetOf) {
  std::string text;
  for (size_t i = 0; i < sprites.size(); i++) {
    text += std::to_string(sheetOf[i]);
    for (const float* number : NumbersOf(sprites[i])) text += fmt::format(" {}", *number);
    text += fmt::format(" {}\n", sprites[i].name);
  }
  return text;
}

std::optional<std::vector<SpriteShape>> ReadSpriteTable(std::string_view text,
                                                        const std::vector<std::shared_ptr<Texture>>& sheets) {
  std::vector<SpriteShape> sprites;
  while (!text.empty()) {
    std::string_view line = text.substr(0, text.find('\n'));
    // The last line may lack its newline; the minimum keeps the cut within the text.
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    SpriteShape sprite;
    size_t sheet = 0;
    if (!TakeNumber(line, sheet) || sheet >= sheets.size()) return {};
    for (float* number : NumbersOf(sprite))
      if (!TakeNumber(line, *number) || !std::isfinite(*number)) return {};
    sprite.sheet = sheets[sheet];
    sprite.name = line;
    if (!LiesOn(sprite.source, *sprite.sheet)) return {};
    sprites.push_back(std::move(sprite));
  }
  return sprites;
}

}  // namespace Velmora
