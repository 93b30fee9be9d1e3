/*
 * Reads hexadecimal colours, where the number of digits decides what they mean.
 */
#include "engine/value/Color.h"

#include <charconv>

namespace Velmora {

std::optional<Color> Color::Parse(std::string_view text) {
  if (!text.starts_with('#')) return {};
  text.remove_prefix(1);
  unsigned value = 0;
  const char* const end = text.data() + text.size();
  // A stop before the end means that something was no hexadecimal digit.
  if (std::from_chars(text.data(), end, value, 16).ptr != end) return {};
  switch (text.size()) {
    case 3:
      // Each digit is doubled: "#fa3" becomes 0xffaa33.
      return Hex((value >> 8) * 0x110000 | (value >> 4 & 15) * 0x1100 | (value & 15) * 0x11);
    case 6:
      return Hex(value);
    case 8:
      return Hex(value >> 8, float(value & 255) / 255);
    default:
      return {};
  }
}

}  // namespace Velmora
