/*
 * Follows a simple JSON path from the held token, step by step.
 */
#include "game/net/requests/JsonPathQueryable.h"

#include <charconv>

#include "engine/value/Text.h"

namespace Velmora {

std::optional<JsonPathQueryable> JsonPathQueryable::Query(std::string_view jsonPath) const {
  // Turns $.items[2].name into the steps $, items, 2] and name; the bracket left at the end marks
  // an index.
  const std::string steps = Replace(jsonPath, "[", ".");
  const Json* found = &token;
  for (const std::string_view step : Split(steps, ".")) {
    if (step.empty() || step == "$") continue;
    // Without a readable number the index stays one past the last element.
    std::size_t index = found->Size();
    std::from_chars(step.data(), step.data() + step.size(), index);
    found = step.ends_with(']') ? &(*found)[index] : &(*found)[step];
  }
  if (found->Is(Json::Kind::None)) return std::nullopt;
  return JsonPathQueryable{*found};
}

}  // namespace Velmora
