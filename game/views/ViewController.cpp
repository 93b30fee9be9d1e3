/*
 * Gets a view ready in stages that its caller runs one after another: fetch the bundles, build,
 * then show. The fetch first unloads what is no longer wanted, then starts the downloads and looks
 * at them once a frame. A required bundle that fails to come is logged and turns the answer to
 * false; whether to go on without it is left to the caller.
 */
#include "game/views/ViewController.h"

#include <algorithm>

#include "engine/scene/ClassTable.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/time/ProgressLimit.h"

namespace Velmora {

void ViewController::Describe(ClassTable& table) { Component::Describe(table); }

void ViewController::Awake() {
  Component::Awake();
  const Ref<SceneObject> anchors = Copy(The<TemplateLibrary>().Template("Prefabs/Views/NinePointAnchor"),
                                        {.parent = Object(), .position = Vector3()});
  // Without the template `viewAnchors` stays empty, and later requests for an anchored copy give
  // nullptr.
  if (!anchors) return KQLog::LogError(this, "There are no anchors for views");
  anchors->name = "ViewAnchors";
  viewAnchors = anchors->Get<NinePointAnchor>();
}

Ref<SceneObject> ViewController::InstantiateAndAnchorTemplate(Ref<SceneObject> source,
                                                              NinePointAnchor::Location location,
                                                              Vector3 offset) const {
  return viewAnchors ? viewAnchors->InstantiateAndAnchorTemplate(source, location, offset) : nullptr;
}

std::vector<std::string> ViewController::GetAccessories() const {
  return {BlackJackConfig::GetBundleForGame(BlackJackConfig::GAME_DAILY_BONUS)};
}

Task<bool> ViewController::PrepareViewDependencies() {
  co_await NextFrame();
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::vector<std::string> required = GetBundleDependencies();
  std::vector<std::string> wanted = GetAccessories();
  // An accessory that doesn't exist is dropped here. A required bundle stays in the list either
  // way, so that its absence shows in the final answer.
  std::erase_if(wanted, [bundles](const std::string& bundle) { return !bundles->DoesBundleExist(bundle); });
  wanted.insert(wanted.begin(), required.begin(), required.end());
  bundles->UnloadUnusedBundles(wanted);
  bundles->StartBundleDownloadsIfRequired(wanted, {.bypassLoadQueue = true});

  ProgressLimit limit(AssetBundleManager::DEFAULT_BUNDLE_LOAD_TIMEOUT);
  const auto isAwaited = [bundles](const std::string& bundle) {
    return !bundles->IsBundleLoaded(bundle) && bundles->IsBundleDownloading(bundle);
  };
  // A bundle is awaited only while it is both missing and downloading, so one whose download has
  // stopped doesn't hold the loop. Accessories are awaited too, but the limit is fed with the
  // progress of the required ones alone.
  while (std::ranges::any_of(wanted, isAwaited) &&
         !limit.IsOver(float(bundles->GetBundleDownloadsProgress(required))))
    co_await NextFrame();

  for (const std::string& bundle : required) {
    if (!bundles->IsBundleLoaded(bundle)) KQLog::LogError(this, "Its bundle [" + bundle + "] has not come");
  }
  co_return bundles->AreBundlesLoaded(required);
}

FrameTask ViewController::PrepareView() {
  co_await NextFrame();
  // An override that never makes this call leaves `IsInitialized` false, and whoever waits for it
  // needs another way out.
  InitializationHasCompleted();
}

FrameTask ViewController::CleanUpMemory() {
  co_await NextFrame();
  KQLog::LogWithFilter(KQLog::LogFilter::ASSETBUNDLE, "--- UNLOADING UNUSED ASSETS FROM MEMORY");
  AssetBundleManager::GetInstance()->ReleaseUnusedAssets();
}

}  // namespace Velmora
