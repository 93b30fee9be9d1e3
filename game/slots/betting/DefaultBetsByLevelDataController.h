#pragma once
#include <string_view>
#include <vector>

#include "game/framework/storage/CachedDataManager.h"
#include "game/net/models/games/Slots.h"

namespace Velmora {

/// With which bet a player begins who has never chosen one.
class DefaultBetsByLevelDataController : public ICachedDataController {
 public:
  static constexpr const char* DEFAULT_BETS_CONFIG = "configs/slots/DefaultBetsByLevelConfig.json";

  Task<bool> FetchData() override;
  void Read(std::string_view json);

  /// A rung of the ladder: the highest of the entries whose level he has left behind.
  int GetDefaultLineBetIndexForLevel(int level) const;

 private:
  std::vector<SlotsModels::LineBetByLevel> lineBetsByLevel;
};

}  // namespace Velmora
