#pragma once
#include "engine/value/NamedEnum.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// Nine points of a rectangle.
NAMED_ENUM(Anchor, LowerLeft, LowerCenter, LowerRight, MiddleLeft, MiddleCenter, MiddleRight, UpperLeft,
           UpperCenter, UpperRight);

/// In parts of the rectangle, from its lower left corner.
constexpr Vector2 PartsOf(Anchor anchor) { return {float(int(anchor) % 3) / 2, float(int(anchor) / 3) / 2}; }

}  // namespace Velmora
