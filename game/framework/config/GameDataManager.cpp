/*
 * Looks a slot theme up by name in a small constant table. A row states only what differs; the
 * rest comes from the initialisers in Theme, so "Spinkettle" keeps a freeSpinValue of 3.
 */
#include "game/framework/config/GameDataManager.h"

namespace Velmora {
namespace {

// clang-format off
constexpr GameDataManager::Theme THEMES[] = {
    {.name = "Ombrea", .transitionSoundSeparated = true, .usingDDE = true, .createDivider = true,
     .freeSpinValue = 2, .reelIndexCount = 12, .smallWinIndexCount = 6},
    {.name = "Saltmarrow", .usingDDE = true, .reelIndexCount = 8, .smallWinIndexCount = 6,
     .freeSpinSoundDelay = 1, .freeSpinInstantSoundDelay = 1.7f},
    {.name = "Gloomgobblers", .usingDDE = true, .fsAccumulatorColor = {0.4f, 1, 1, 1},
     .freeSpinValue = 1, .reelIndexCount = 15, .smallWinIndexCount = 6},
    {.name = "Spinkettle", .genericPayline = true, .createFSDialog = true, .fsAccumulatorColor = {0.44f, 1, 1, 1}},
};
// clang-format on

}  // namespace

GameDataManager::Theme GameDataManager::Of(std::string_view name) {
  for (const Theme& theme : THEMES) {
    if (theme.name == name) return theme;
  }
  // The usual values, with an empty name by which a caller can tell that nothing matched.
  return {};
}

}  // namespace Velmora
