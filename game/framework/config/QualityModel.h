#pragma once
#include <string_view>

namespace Velmora {

/// How well the device keeps up with the game. The game doesn't use it yet.
struct QualityModel {
  int currentFrameRate = 0;
  int currentQuality = 0;
  std::string_view GetCurrentPerformanceLevel() const {
    return currentQuality == 100 || currentQuality == 200 ? "low" : "";
  }
};

}  // namespace Velmora
