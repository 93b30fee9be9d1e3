#pragma once
#include <optional>
#include <string_view>

namespace Velmora {

/// Red, green, blue and alpha from 0 to 1, not multiplied with each other.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  static constexpr Color White() { return {}; }
  static constexpr Color Black() { return {0, 0, 0, 1}; }
  static constexpr Color Clear() { return {0, 0, 0, 0}; }
  static constexpr Color Hex(unsigned rgb, float alpha = 1) {
    return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
  }
  /// "#rgb", "#rrggbb" or "#rrggbbaa"; none for anything else.
  static std::optional<Color> Parse(std::string_view text);
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  constexpr bool operator==(const Color&) const = default;
};

constexpr Color Lerp(Color from, Color to, float t) {
  return {from.r + (to.r - from.r) * t, from.g + (to.g - from.g) * t, from.b + (to.b - from.b) * t,
          from.a + (to.a - from.a) * t};
}

}  // namespace Velmora
