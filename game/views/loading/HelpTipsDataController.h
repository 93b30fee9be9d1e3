#pragma once
#include <map>
#include <string>
#include <vector>

#include "game/framework/storage/CachedDataManager.h"

namespace Velmora {

/// The sentences that the player reads while a game is loading.
class HelpTipsDataController : public ICachedDataController {
 public:
  static constexpr const char* HELP_TIPS_CONFIG = "configs/helptips/HelpTipsConfig.json";

  Task<bool> FetchData() override;
  /// One of the game's own or of those for all games; empty when there is none. Up to level 2 it is the first:
  /// that tells a newcomer the aim.
  std::string GetRandomHelpTip(std::string_view gameName) const;

 private:
  /// Under "general", and under the games' names in small letters.
  std::map<std::string, std::vector<std::string>> helpTips;
};

}  // namespace Velmora
