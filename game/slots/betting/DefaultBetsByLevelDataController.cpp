/*
 * Loads a table of levels and bet indices from a bundled JSON file and looks up the index at which
 * a player of a given level starts.
 */
#include "game/slots/betting/DefaultBetsByLevelDataController.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/assets/Bundle.h"
#include "engine/value/json/ModelTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/published/PublishedFile.h"

namespace Velmora {

Task<bool> DefaultBetsByLevelDataController::FetchData() {
  const auto file =
      co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<TextAsset>("main", DEFAULT_BETS_CONFIG);
  if (!file) KQLog::LogError(fmt::format("{} failed to load!", DEFAULT_BETS_CONFIG));
  if (file) Read(file->text);
  co_return file != nullptr;
}

void DefaultBetsByLevelDataController::Read(std::string_view json) {
  lineBetsByLevel = As<decltype(lineBetsByLevel)>(ReadPublished("DefaultBetsByLevelConfig", json));
}

// With entries (1, 0), (5, 2) and (10, 4), level 10 still gets 2 and level 11 gets 4. The order of
// entries doesn't matter; without a match the index is 0.
int DefaultBetsByLevelDataController::GetDefaultLineBetIndexForLevel(int level) const {
  int index = 0;
  for (const auto& [minLevel, lineBetIndex] : lineBetsByLevel) {
    if (minLevel < level) index = std::max(index, lineBetIndex);
  }
  return index;
}

}  // namespace Velmora
