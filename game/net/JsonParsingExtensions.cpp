/*
 * Reads vectors from texts of comma-separated numbers, and falls back to the caller's value when a
 * number or the count is wrong.
 */
#include "game/net/JsonParsingExtensions.h"

#include "engine/value/JsonType.h"
#include "engine/value/Text.h"

namespace Velmora {
namespace {

/// Exactly as many numbers as asked for, or none.
std::vector<float> NumbersIn(std::string_view text, std::size_t count) {
  // The parentheses come off only as a pair: "(1.5,2" keeps its one.
  if (text.starts_with('(') && text.ends_with(')')) text = text.substr(1, text.size() - 2);
  std::vector<float> numbers;
  try {
    for (const std::string_view part : Split(text, ",")) numbers.push_back(As<float>(Json(part)));
  } catch (const JsonError&) {
    return {};
  }
  // With a count of 2, "1,2,3" reads as none and not as its first two.
  return numbers.size() == count ? numbers : std::vector<float>();
}

}  // namespace

Vector2 GetVector2(const Json& object, std::string_view key, Vector2 absent) {
  const std::vector<float> numbers = NumbersIn(object[key].Text(), 2);
  return numbers.empty() ? absent : Vector2(numbers[0], numbers[1]);
}

Vector3 GetVector3(const Json& object, std::string_view key, Vector3 absent) {
  const std::vector<float> numbers = NumbersIn(object[key].Text(), 3);
  return numbers.empty() ? absent : Vector3(numbers[0], numbers[1], numbers[2]);
}

}  // namespace Velmora
