/*
 * Reads the tips from a JSON text in the bundle "main" into a map by category and later picks one
 * sentence from it; until a fetch has succeeded the map is empty, and so is the answer.
 */
#include "game/views/loading/HelpTipsDataController.h"

#include <fmt/format.h>

#include "engine/assets/Bundle.h"
#include "engine/value/Random.h"
#include "engine/value/Text.h"
#include "engine/value/json/JsonType.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/published/PublishedFile.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {

Task<bool> HelpTipsDataController::FetchData() {
  const auto file =
      co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<TextAsset>("main", HELP_TIPS_CONFIG);
  if (!file) {
    KQLog::LogError(fmt::format("{} failed to load!", HELP_TIPS_CONFIG));
    co_return false;
  }
  helpTips = As<decltype(helpTips)>(ReadPublished("HelpTipsConfig", file->text));
  co_return true;
}

std::string HelpTipsDataController::GetRandomHelpTip(std::string_view gameName) const {
  std::vector<std::string> candidates;
  // The game's own tips go in ahead of the general ones, so index 0 is the game's first tip, or
  // the first general one when the game has none.
  for (const std::string& category : {ToLower(gameName), std::string("general")}) {
    const auto tips = helpTips.find(category);
    if (tips != helpTips.end()) std::ranges::copy(tips->second, std::back_inserter(candidates));
  }
  if (candidates.empty()) return "";
  const bool isNewcomer = PlayerProgressManager::GetInstance()->currentLevel < 2;
  // With 2 own and 3 general tips, level 1 gets index 0 and level 2 a draw among 5.
  return candidates[isNewcomer ? 0 : The<Random>().Whole(int(candidates.size()))];
}

}  // namespace Velmora
