#pragma once
#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// From a point in a direction of length 1, as what a finger on the screen points at.
struct Ray {
  Vector3 origin, direction = Vector3::Forward();

  constexpr Vector3 At(float distance) const { return origin + direction * distance; }
};

}  // namespace Velmora
