/*
 * Cuts a text into single letters and named sprites, each with the colour that holds at its place.
 * `ReadMarkup` goes through the text once from the front: a "<" is tried as a tag, and what no tag
 * rule accepts falls through to the code that takes one letter. Open colours lie on a stack, whose
 * last entry goes into each new piece.
 */
#include "engine/text/Markup.h"

#include "engine/value/Text.h"

namespace Velmora {
namespace {

// The ">" has to be among this many bytes from the "<" on, so a "<" without an end costs a short
// search and then shows as a letter.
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
  // A longer word that merely begins with `name` drops out here: "colors=red" leaves "s=red",
  // which has no "=" in front.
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
  // Names are compared exactly, so "Gold" isn't found above and, without a "#", gives no colour
  // here either.
  return Color::Parse(text);
}

}  // namespace

std::vector<MarkupPiece> ReadMarkup(std::string_view text, bool markup) {
  std::vector<MarkupPiece> pieces;
  // The first entry has no colours and is never popped, so `colors.back()` holds outside of all
  // tags too.
  std::vector<MarkupPiece> colors(1);
  const auto add = [&](char32_t letter, std::string_view sprite = {}) {
    pieces.push_back({letter, sprite, colors.back().color, colors.back().bottom});
  };
  while (!text.empty()) {
    const std::size_t end =
        markup && text[0] == '<' ? text.substr(0, LONGEST_TAG).find('>') : std::string_view::npos;
    if (end != std::string_view::npos) {
      const std::string_view tag = text.substr(1, end - 1);
      // `<sprite name=chip>` loses the seven bytes of "sprite " before `name` is looked for;
      // `<sprite=chip>` is read as it is.
      const auto sprite =
          tag.starts_with("sprite ") ? ValueOf(tag.substr(7), "name") : ValueOf(tag, "sprite");
      const auto colorName = ValueOf(tag, "color");
      // "white gold" is cut at 5 into "white" and "gold". Without a blank this is `npos`, and
      // `substr` takes the whole value as the one colour.
      const std::size_t blank = colorName ? colorName->find(' ') : std::string_view::npos;
      const auto color = colorName ? ReadColor(colorName->substr(0, blank)) : std::nullopt;
      const auto bottom =
          color && blank != std::string_view::npos ? ReadColor(colorName->substr(blank + 1)) : std::nullopt;
      if (sprite) add(0, *sprite);
      if (color) colors.push_back({.color = color, .bottom = bottom});
      // A `</color>` too many closes nothing, but is still swallowed below.
      if (tag == "/color" && colors.size() > 1) colors.pop_back();
      if (tag == "lt") add(U'<');
      if (sprite || color || tag == "/color" || tag == "lt") {
        text.remove_prefix(end + 1);
        continue;
      }
    }
    const char32_t letter = TakeCodePoint(text);
    // Dropped so that "\r\n" gives one line break and no stray letter.
    if (letter != '\r') add(letter);
  }
  return pieces;
}

// A tag can only begin with "<", so nothing else needs replacing: "<b>" becomes "<lt>b>", which is
// read back as "<b>".
std::string EscapeMarkup(std::string_view text) { return Replace(text, "<", "<lt>"); }

}  // namespace Velmora
