#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value/Color.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

class Json;
class XmlElement;

/// From a text such as "(1.5, -2)", with the braces or without. None at all if one of them is no number.
std::vector<float> NumbersIn(std::string_view text);

/// Vectors and colours as remote configuration writes them. What is missing or can't be read is the fallback.
struct EngineJsonParsingExtensions {
  static Vector2 GetVector2(const Json& object, std::string_view field, Vector2 fallback);
  static Vector3 GetVector3(const Json& object, std::string_view field, Vector3 fallback);
  /// From four numbers between 0 and 1: "Tint_r", "Tint_g", "Tint_b" and "Tint_a".
  static Color GetColor(const Json& object, std::string_view field, Color fallback);
};

/// Lays JSON out for the log. The game doesn't use it yet.
struct JSonPrettyPrinter {
  /// The same JSON text with a line for each value, for people to read. It needn't be valid.
  static std::string Pretty(std::string_view json);
};

/// Looks things up in an Android manifest. The game doesn't use it yet.
struct XmlUtils {
  /// The first direct child whose "android:name" is this.
  static XmlElement FindChildElementByAndroidName(const XmlElement& parent, std::string_view androidName);
};

/// Checks the form of what a player has typed.
struct RegexUtilities {
  static bool IsValidEmail(std::string_view email);
};

}  // namespace Velmora
