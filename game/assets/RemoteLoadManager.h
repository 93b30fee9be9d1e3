#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/tasks/FrameTask.h"
#include "game/assets/AssetManifest.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// The content network's single data files, such as the texts of each language, by the names that the
/// manifest gives them.
class RemoteLoadManager : public Manager {
 public:
  static Ref<RemoteLoadManager> GetInstance() { return Manager::GetInstance<RemoteLoadManager>(); }

  /// What it doesn't name stays: it may have come without its files.
  void UpdateAssetManifestFromCdn(const AssetManifest& manifest);

  /// Fetches the file anew, unless it is on its way already.
  void LoadAsset(const std::string& key);
  bool isFileInLoadQueue(const std::string& key) const {
    return files.contains(key) && files.at(key).IsRunning();
  }
  /// What it holds, once it is there; none when it couldn't be had or nobody has asked for it.
  Task<std::optional<std::string>> getLoadedAsset(std::string key);

 private:
  Task<std::optional<std::string>> coDownload(std::string key);
  std::string AddressOf(std::string_view key) const;

  std::optional<AssetManifest> manifestFile;
  AssetManifest::ByName<TaskResult<std::optional<std::string>>> files;
};

}  // namespace Velmora
