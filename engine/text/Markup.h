#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value/Color.h"

namespace Velmora {

/// A letter of a text, or the name of a sprite that stands in its place.
struct MarkupPiece {
  char32_t letter = 0;
  std::string_view sprite;
  /// With `bottom`, only that of its top.
  std::optional<Color> color, bottom;
};

/// Reads UTF-8 with `<sprite name=chip>`, `<color=#ffd45e>` or `<color=gold>`, `<color=white gold>` from top
/// to foot, `</color>`, and `<lt>` for a plain "<". What is no such tag is shown as it stands. The pieces
/// point into the text.
std::vector<MarkupPiece> ReadMarkup(std::string_view text, bool markup = true);

/// For names that others have given, players for example: shown as they stand, whatever is in them.
std::string EscapeMarkup(std::string_view text);

}  // namespace Velmora
