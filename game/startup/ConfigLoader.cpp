#include "game/startup/ConfigLoader.h"

#include <fmt/format.h>

#include "engine/web/HttpClient.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/RemoteLoadManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/storage/CachedDataManager.h"
#include "game/net/models/StartUpInfo.h"

namespace Velmora {
namespace {

constexpr float FETCH_SECONDS = 60;

}  // namespace

FrameTask ConfigLoader::LoadAssetManifest(std::shared_ptr<const StartUpInfo> startUpInfo) {
  const std::string& url = startUpInfo->assetManifestUrl;
  KQLog::LogWithFilter(KQLog::LogFilter::ASSETBUNDLE, "Loading CDN bundle manifest: " + url);
  const HttpAnswer found = co_await The<HttpClient>().Fetch({.url = url, .timeLimitSeconds = FETCH_SECONDS});
  AssetManifest manifest;
  if (found) {
    manifest = AssetManifest::Read(found.body);
    // What is built into the application only its own manifest can know.
    std::erase_if(manifest.bundles, [](const auto& bundle) { return bundle.second.type == "resource"; });
  } else {
    KQLog::LogError(fmt::format("Could not find AssetManifest at url[{}]: an error occurred.", url));
  }
  // Without the network's own the built-in one knows what is there.
  manifest.rootUrl = startUpInfo->assetRootUrl;
  AssetBundleManager::GetInstance()->UpdateAssetManifestFromCdn(manifest);
  RemoteLoadManager::GetInstance()->UpdateAssetManifestFromCdn(manifest);
}

FrameTask ConfigLoader::LoadLiteConfig(std::shared_ptr<const StartUpInfo> startUpInfo) {
  const auto cache = CachedDataManager::GetInstance();
  if (cache->Initialized()) {
    co_await cache->FetchAgain();
  } else {
    std::vector<std::shared_ptr<ICachedDataController>> controllers;
    for (const auto& make : The<CachedDataControllers>().make) controllers.push_back(make(*startUpInfo));
    co_await cache->Init(std::move(controllers));
  }
  // Not before: who plays on meanwhile still needs the old one.
  EventManager::OnConfigurationReset();
  EventManager::OnConfigurationUpdate();
}

}  // namespace Velmora
