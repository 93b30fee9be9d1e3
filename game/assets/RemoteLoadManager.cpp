/*
 * `LoadAsset` starts a download task and keeps it in `files` under its key; `getLoadedAsset` waits
 * for that task and copies its result. The addresses come from the manifest, so a download that
 * starts before the manifest is there waits for it first.
 */
#include "game/assets/RemoteLoadManager.h"

#include "engine/tasks/Answer.h"
#include "engine/web/HttpClient.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr float TIME_LIMIT_SECONDS = 60;
constexpr std::size_t SIZE_LIMIT = 16 << 20;

}  // namespace

void RemoteLoadManager::UpdateAssetManifestFromCdn(const AssetManifest& manifest) {
  if (!manifestFile) manifestFile.emplace();
  manifestFile->UpdateAssetManifest(manifest);
}

// A task that is over is replaced, so what it had fetched is gone from `files` as soon as the new
// one starts.
void RemoteLoadManager::LoadAsset(const std::string& key) {
  if (!isFileInLoadQueue(key)) files[key] = StartTask(coDownload(key));
}

Task<std::optional<std::string>> RemoteLoadManager::getLoadedAsset(std::string key) {
  const auto known = files.find(key);
  if (known == files.end()) co_return {};
  // The handle is copied out of the map, so the wait doesn't lean on an entry that `LoadAsset` may
  // overwrite.
  const TaskResult<std::optional<std::string>> file = known->second;
  std::optional<std::string> body = co_await file;
  co_return body;
}

Task<std::optional<std::string>> RemoteLoadManager::coDownload(std::string key) {
  // This limit is for the manifest alone. The fetch has its own, so a download may take about 60 +
  // 60 = 120 seconds.
  const double end = RealTime() + TIME_LIMIT_SECONDS;
  while (!manifestFile && RealTime() < end) co_await NextFrame();
  const std::string address = AddressOf(key);
  if (address.empty()) {
    KQLog::LogError("Could not load file: " + key);
    co_return {};
  }
  HttpAnswer file = co_await The<HttpClient>().Fetch(
      {.url = address, .timeLimitSeconds = TIME_LIMIT_SECONDS, .sizeLimit = SIZE_LIMIT});
  if (!file) {
    KQLog::LogError("Could not load file: " + key + ": " + file.error);
    co_return {};
  }
  co_return std::move(file.body);
}

std::string RemoteLoadManager::AddressOf(std::string_view key) const {
  if (!manifestFile || manifestFile->rootUrl.empty()) return "";
  const auto found = manifestFile->configs.find(key);
  if (found == manifestFile->configs.end()) return "";
  const std::string path = AssetManifest::PathBelowRoot("", found->second.route, found->second.file);
  // An empty path is caught here, or else the bare root would be fetched.
  return path.empty() ? "" : manifestFile->rootUrl + path;
}

}  // namespace Velmora
