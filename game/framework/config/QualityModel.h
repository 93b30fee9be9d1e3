#pragma once
#include <string_view>

namespace Velmora {

/// How well the device keeps up with the game.
struct QualityModel {
  int currentFrameRate = 0;
  int currentQuality = 0;
  std::string_view GetCurrentPerformanceLevel() const {
    return currentQuality == 100 || currentQuality == 200 ? "low" : "";
  }
};

}  // namespace Velmora
