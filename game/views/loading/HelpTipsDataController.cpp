#include "game/views/loading/HelpTipsDataController.h"

#include <fmt/format.h>

#include "engine/assets/Bundle.h"
#include "engine/value/Random.h"
#include "engine/value/Text.h"
#include "engine/value/json/JsonType.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"

namespace Velmora {

Task<bool> HelpTipsDataController::FetchData() {
  const auto file =
      co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<TextAsset>("main", HELP_TIPS_CONFIG);
  if (!file) {
    KQLog::LogError(fmt::format("{} failed to load!", HELP_TIPS_CONFIG));
    co_return false;
  }
  helpTips = As<decltype(helpTips)>(Json::ParseOrNone(file->text));
  co_return true;
}

std::string HelpTipsDataController::GetRandomHelpTip(std::string_view gameName) const {
  std::vector<std::string> candidates;
  for (const auto& [category, tips] : helpTips) {
    if (category == "general" || category == ToLower(gameName))
      candidates.insert(candidates.end(), tips.begin(), tips.end());
  }
  return candidates.empty() ? "" : candidates[The<Random>().Whole(int(candidates.size()))];
}

}  // namespace Velmora
