#pragma once
#include <algorithm>
#include <functional>
#include <string_view>

#include "engine/value/JsonType.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

/// Hands each entry of a configured list to `read`. One that throws a JsonError is dropped with a warning
/// about `what`, such as "a card of SlotsMenu", and the others are read all the same.
void ReadEach(const Json& list, std::string_view what, const std::function<void(const Json&)>& read);

/// A member of an enumeration by its name in any letter case, or by its number.
template <NamedEnum E>
E ReadChoice(const Json& json, E absent, E unknown = E()) {
  if (!json.HasValue()) return absent;
  const std::optional<E> named = FromName<E>(json.Text());
  return named && std::ranges::count(AllOf<E>(), *named) ? *named : unknown;
}

}  // namespace Velmora
