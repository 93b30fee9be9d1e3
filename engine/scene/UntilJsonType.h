/*
 * Turns a JSON value into the C++ type asked for, by a branch chosen at compile time; what doesn't
 * fit throws a JsonError with its line.
 */
#pragma once
// Stands in until engine/value/JsonType.h is here; then this file goes.
#include <charconv>

#include "engine/value/Color.h"
#include "engine/value/Json.h"
#include "engine/value/NamedEnum.h"
#include "engine/value/Vector.h"

namespace Velmora {
template <class T>
T As(const Json& json) {
  const auto fail = [&json](const char* wanted) {
    throw JsonError(json.Line(), std::string("expected ") + wanted);
  };
  const auto items = [&](std::size_t least, std::size_t most) {
    if (json.Size() < least || json.Size() > most) fail("a list of numbers");
    // What a short list leaves out stays as it is here: [1, 2] as a Vector3 gives {1, 2, 0}, and a
    // Color of three numbers gets 1 as its fourth.
    std::array<float, 4> numbers{0, 0, 0, 1};
    if constexpr (!std::is_arithmetic_v<T>)
      for (std::size_t i = 0; i < json.Size(); ++i) numbers[i] = As<float>(json[i]);
    return numbers;
  };
  if constexpr (std::is_same_v<T, bool>) {
    if (!json.Is(Json::Kind::Flag)) fail("true or false");
    return json.Text() == "true";
  } else if constexpr (std::is_arithmetic_v<T>) {
    T number{};
    const auto text = json.Text();
    // The number must take up the whole text: "12px" stops at the p and fails. An empty text would
    // pass this comparison, so it has its own check.
    if (std::from_chars(text.data(), text.data() + text.size(), number).ptr != text.data() + text.size() ||
        text.empty())
      fail("a number");
    return number;
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (!json.Is(Json::Kind::Text)) fail("a text");
    return std::string(json.Text());
  } else if constexpr (NamedEnum<T>) {
    const auto value = FromName<T>(json.Text());
    if (!value) fail("a name");
    return *value;
  } else if constexpr (std::is_same_v<T, Vector2>) {
    const auto n = items(2, 2);
    return {n[0], n[1]};
  } else if constexpr (std::is_same_v<T, Vector3>) {
    const auto n = items(2, 3);
    return {n[0], n[1], n[2]};
  } else if constexpr (std::is_same_v<T, Color>) {
    const auto n = items(3, 4);
    return {n[0], n[1], n[2], n[3]};
  } else {
    // Thrown only when it is run, so asking for other types still compiles.
    throw JsonError(json.Line(), "can't be read yet");
  }
}
}  // namespace Velmora
