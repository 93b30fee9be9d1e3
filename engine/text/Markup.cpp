#include "engine/text/Markup.h"

#include "engine/value/Text.h"

namespace Velmora {
namespace {

constexpr std::size_t LONGEST_TAG = 100;

struct NamedColor {
  std::string_view name;
  unsigned rgb;
};
constexpr NamedColor COLORS[] = {
    {"white", 0xffffff},  {"black", 0x17171c}, {"gold", 0xffd45e}, {"yellow", 0xffe14d},
    {"red", 0xea4335},    {"green", 0x3cc04b}, {"blue", 0x2f92ea}, {"purple", 0x9a41d6},
    {"orange", 0xf79a2b}, {"grey", 0x9c9ca6},  {"gray", 0x9c9ca6},
};

/// What stands behind `name` and an "=", without quotes; none when the tag is another one.
std::optional<std::string_view> ValueOf(std::string_view tag, std::string_view name) {
  if (!tag.starts_with(name)) return {};
  tag.remove_prefix(name.size());
  while (tag.starts_with(' ')) tag.remove_prefix(1);
  if (!tag.starts_with('=')) return {};
  tag.remove_prefix(1);
  while (!tag.empty() && (tag[0] == ' ' || tag[0] == '"')) tag.remove_prefix(1);
  while (!tag.empty() && (tag.back() == ' ' || tag.back() == '"' || tag.back() == '/')) tag.remove_suffix(1);
  return tag;
}

std::optional<Color> ReadColor(std::string_view text) {
  for (const NamedColor& color : COLORS) {
    if (color.name == text) return Color::Hex(color.rgb);
  }
  return Color::Parse(text);
}

}  // namespace

std::vector<MarkupPiece> ReadMarkup(std::string_view text, bool markup) {
  std::vector<MarkupPiece> pieces;
  std::vector<Color> colors;
  const auto current = [&] { return colors.empty() ? std::optional<Color>() : colors.back(); };
  while (!text.empty()) {
    const std::size_t end =
        markup && text[0] == '<' ? text.substr(0, LONGEST_TAG).find('>') : std::string_view::npos;
    if (end != std::string_view::npos) {
      const std::string_view tag = text.substr(1, end - 1);
      const auto sprite =
          tag.starts_with("sprite ") ? ValueOf(tag.substr(7), "name") : ValueOf(tag, "sprite");
      const auto colorName = ValueOf(tag, "color");
      const auto color = colorName ? ReadColor(*colorName) : std::nullopt;
      if (sprite) pieces.push_back({0, *sprite, current()});
      if (color) colors.push_back(*color);
      if (tag == "/color" && !colors.empty()) colors.pop_back();
      if (sprite || color || tag == "/color") {
        text.remove_prefix(end + 1);
        continue;
      }
    }
    const char32_t letter = TakeCodePoint(text);
    if (letter != '\r') pieces.push_back({letter, {}, current()});
  }
  return pieces;
}

}  // namespace Velmora
