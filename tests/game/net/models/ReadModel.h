/*
 * Parses a JSON text and converts it to the wanted type.
 */
#pragma once
#include <string_view>

#include "engine/value/json/JsonType.h"

namespace Velmora {

template <class T>
T Read(std::string_view json) {
  return As<T>(Json::Parse(json));
}

}  // namespace Velmora
