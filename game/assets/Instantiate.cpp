/*
 * Both functions fetch a template from the AssetBundleManager, one after a wait and one at once,
 * and hand it to `CopyOrLog`. The caller thus gets a copy that it may change, and the manager's
 * template stays as it is.
 */
#include "game/assets/Instantiate.h"

#include <fmt/format.h>

#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

Ref<SceneObject> CopyOrLog(Ref<SceneObject> found, std::string_view operation, std::string_view bundle,
                           std::string_view path) {
  if (found) return Copy(found);
  KQLog::LogError(fmt::format("[GameObjectUtils] {}: Prefab assetPath[{}] in bundle[{}] does not exist!",
                              operation, path, bundle));
  return {};
}

}  // namespace

// Both strings are taken by value, so they live in the coroutine's frame and the views given to
// `CopyOrLog` still hold after the wait.
Task<Ref<SceneObject>> InstantiateFromBundle(std::string bundle, std::string path) {
  const Ref<SceneObject> found = co_await AssetBundleManager::GetInstance()->GetTemplate(bundle, path);
  co_return CopyOrLog(found, "InstantiateFromBundle", bundle, path);
}

Ref<SceneObject> InstantiateFromResourceBundle(const std::string& bundle, const std::string& path) {
  return CopyOrLog(AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle(bundle, path),
                   "InstantiateFromResourceBundle", bundle, path);
}

}  // namespace Velmora
