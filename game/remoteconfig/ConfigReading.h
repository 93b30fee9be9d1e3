#pragma once
#include <algorithm>
#include <functional>
#include <string>

#include "engine/value/NamedEnum.h"
#include "engine/value/json/JsonType.h"

namespace Velmora {

/// What is logged of an entry that can't be read: the reason, between two texts.
struct Complaint {
  std::string before, after = "";
  bool isError = true;
};

/// Hands each entry of a configured list to `read`. One that throws a JsonError is dropped with the
/// complaint, and the others are read all the same.
void ReadEach(const Json& list, const Complaint& complaint, const std::function<void(const Json&)>& read);

/// A member of an enumeration by its name in any letter case, or by its number.
template <NamedEnum E>
E ReadChoice(const Json& json, E absent, E unknown = E()) {
  if (!json.HasValue()) return absent;
  const std::optional<E> named = FromName<E>(json.Text());
  return named && std::ranges::count(AllOf<E>(), *named) ? *named : unknown;
}

}  // namespace Velmora
