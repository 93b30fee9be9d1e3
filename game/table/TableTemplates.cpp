/*
 * Both loaders pass a bundle's name and a path to the AssetBundleManager and return its task as it
 * is; coFetchTemplate also sets forceBundleLoad, for bundles that may not be loaded yet.
 */
#include "game/table/TableTemplates.h"

#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/BlackJackConfig.h"

namespace Velmora {

Task<Ref<SceneObject>> coLoadTableTemplate(std::string path) {
  return AssetBundleManager::GetInstance()->GetTemplate(
      std::string(BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC), std::move(path));
}

Task<Ref<SceneObject>> coFetchTemplate(std::string_view bundle, std::string path) {
  return AssetBundleManager::GetInstance()->GetTemplate(std::string(bundle), std::move(path),
                                                        {.forceBundleLoad = true});
}

}  // namespace Velmora
