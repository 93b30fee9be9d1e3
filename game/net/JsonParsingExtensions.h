#pragma once
#include <string_view>

#include "engine/value/Vector.h"

namespace Velmora {

class Json;

/// Vectors that are written as texts, "1.5,2" or "(1.5,2)". What is no such text reads as `absent`.
Vector2 GetVector2(const Json& object, std::string_view key, Vector2 absent);
Vector3 GetVector3(const Json& object, std::string_view key, Vector3 absent);

}  // namespace Velmora
