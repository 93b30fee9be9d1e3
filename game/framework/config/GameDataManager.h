#pragma once
#include <string_view>

#include "engine/value/Color.h"
#include "engine/value/Text.h"

namespace Velmora {

/// The few things in which slot machines differ by their theme: `GameDataManager::Of(name).genericPayline`.
struct GameDataManager {
  struct Theme {
    std::string_view name;
    bool genericPayline = false, transitionSoundSeparated = false;
    bool usingDDE = false, createDivider = false, createFSDialog = false;
    Color fsAccumulatorColor{1, 0.8f, 0.1f, 1};
    int freeSpinValue = 3, reelIndexCount = 3, smallWinIndexCount = 3;
    float freeSpinSoundDelay = 0, freeSpinInstantSoundDelay = 0;
  };

  /// Letter case counts; any other name has the usual values.
  static Theme Of(std::string_view name);
  static bool UsingSeparateSubView(std::string_view name) { return Contains(name, "Gloomgobblers"); }
};

}  // namespace Velmora
