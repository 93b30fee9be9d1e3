#pragma once
#include <utility>

#include "engine/world/World.h"

namespace Velmora {

/// A time limit for what comes bit by bit: it counts from when more has come last. In real seconds.
class ProgressLimit {
 public:
  explicit ProgressLimit(double seconds) : seconds(seconds) {}
  /// To be asked once a frame, with how much has come.
  bool IsOver(float come) {
    if (std::exchange(last, come) != come) lastTime = RealTime();
    return RealTime() >= lastTime + seconds;
  }

 private:
  const double seconds;
  double lastTime = RealTime();
  float last = 0;
};

}  // namespace Velmora
