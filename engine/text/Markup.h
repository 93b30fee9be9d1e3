#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/value/Color.h"

namespace Velmora {

/// A letter of a text, or the name of a sprite that stands in its place.
struct MarkupPiece {
  char32_t letter = 0;
  std::string_view sprite;
  std::optional<Color> color;
};

/// Reads UTF-8 with `<sprite name=chip>`, `<color=#ffd45e>` or `<color=gold>`, and `</color>`. What is no
/// such tag is shown as it stands. The pieces point into the text.
std::vector<MarkupPiece> ReadMarkup(std::string_view text, bool markup = true);

}  // namespace Velmora
