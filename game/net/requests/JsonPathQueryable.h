#pragma once
#include <optional>
#include <string_view>

#include "engine/value/json/JsonType.h"

namespace Velmora {

/// An answer without a model, which is asked by paths: "$.Hands[1].HandId". The game doesn't use it yet.
struct JsonPathQueryable {
  Json token;

  std::optional<JsonPathQueryable> Query(std::string_view jsonPath) const;
  /// A T's default where the path leads to nothing.
  template <class T>
  T Query(std::string_view jsonPath) const {
    const auto found = Query(jsonPath);
    return found ? As<T>(found->token) : T();
  }
};

}  // namespace Velmora
