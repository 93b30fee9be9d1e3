/*
 * Finds a tier's colour by its name in a small table, with the novice's colour as the fallback.
 */
#include "game/player/VIPColors.h"

#include "engine/value/Text.h"
#include "game/net/models/Levels.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {

Color VIPColors::GetColorForString(std::string_view colorString) {
  constexpr std::pair<std::string_view, Color> TIERS[] = {{"BRONZE", BRONZE},   {"SILVER", SILVER},
                                                          {"GOLD", GOLD},       {"PLATINUM", PLATINUM},
                                                          {"DIAMOND", DIAMOND}, {"NOIRE", NOIRE}};
  for (const auto& [name, color] : TIERS) {
    if (EqualIgnoringCase(name, colorString)) return color;
  }
  return NOVICE;
}

Color VIPColors::GetPlayerLevelColor() {
  // Read afresh on each call, so a new tier shows at the next one. The manager and its `levelInfo`
  // must exist by then.
  return GetColorForString(PlayerProgressManager::GetInstance()->levelInfo->vipColor);
}

}  // namespace Velmora
