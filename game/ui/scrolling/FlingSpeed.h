#pragma once
#include <deque>

#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// How fast a finger moves that drags something, which goes on so when it is let go. Many phones have no news
/// of the finger in some frames, so that the last one alone would tell of a stop.
class FlingSpeed {
 public:
  void Begin() { steps.clear(); }
  /// Once for each frame of the drag.
  void Add(Vector2 way, float seconds);
  /// A second.
  Vector2 Get() const;

 private:
  struct Step {
    Vector2 way;
    float seconds;
  };
  std::deque<Step> steps;
};

}  // namespace Velmora
