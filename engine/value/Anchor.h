#pragma once
#include <cstdint>

#include "engine/value/Vector.h"

namespace Velmora {

/// Nine points of a rectangle.
enum class Anchor : std::uint8_t {
  LowerLeft,
  LowerCenter,
  LowerRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  UpperLeft,
  UpperCenter,
  UpperRight,
};

/// In parts of the rectangle, from its lower left corner.
constexpr Vector2 PartsOf(Anchor anchor) { return {float(int(anchor) % 3) / 2, float(int(anchor) / 3) / 2}; }

}  // namespace Velmora
