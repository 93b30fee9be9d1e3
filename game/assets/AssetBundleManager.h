#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/TemplateLibrary.h"
#include "engine/tasks/CountedLock.h"
#include "engine/tasks/FrameTask.h"
#include "game/assets/AssetManifest.h"
#include "game/framework/Manager.h"

namespace Velmora {

class Bundle;
class BundleRequest;
struct SoundClip;
class Texture;

/// How a bundle is fetched.
struct BundleFetch {
  /// It stays in memory until it is unloaded; otherwise it only comes into this device's cache.
  bool loadAfterDownload = true;
  /// The sweep at every page change spares it.
  bool persistent = false;
  /// At once, beside what the queue has begun.
  bool bypassLoadQueue = false;
};

/// How an asset is taken out of its bundle.
struct AssetLoad {
  /// A bundle that isn't loaded is fetched first, at once. Otherwise that is an error.
  bool forceBundleLoad = false;
  bool persistent = false;
  /// Off for assets that may well be missing.
  bool logMissingAssetError = true;
};

/// The one way to everything that pages, dialogs and tables are made of:
///
///     const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
///     const Ref<SceneObject> page = co_await bundles->GetTemplate("main", "prefabs/subviews/HomeView");
///     const auto theme = co_await bundles->GetAssetFromBundle<SoundClip>("main", "Audio/LobbyTheme");
///
/// Bundles are built in, shipped beside the application, or fetched from the content network and kept on this
/// device: at once for whoever can't go on without them, otherwise from a queue. From it the pictures of the
/// page in front come first, and last what nobody waits for. Letter case of their names doesn't count.
class AssetBundleManager : public Manager {
 public:
  /// A wait ends when nothing has come for so many seconds.
  static constexpr float DEFAULT_BUNDLE_LOAD_TIMEOUT = 60;

  static Ref<AssetBundleManager> GetInstance() { return Manager::GetInstance<AssetBundleManager>(); }
  ~AssetBundleManager() override;
  void Initialize() override;
  void Update() override;

  // Assets. A load that fails answers none, after it has raised `EventManager::AssetBundleError`.
  /// To be copied at once: it goes with its bundle.
  Task<Ref<SceneObject>> GetTemplate(std::string bundle, std::string path, AssetLoad how = {});
  /// A Texture, SpriteCollection, SoundClip, TextAsset, or a data asset (which takes ClassTable.h). It stays
  /// for as long as it is held.
  template <class T>
  Task<std::shared_ptr<T>> GetAssetFromBundle(std::string bundle, std::string path, AssetLoad how = {});

  /// At once, for bundles that are built in.
  Ref<SceneObject> GetTemplateFromResourceBundle(std::string_view bundle, std::string_view path);
  template <class T>
  std::shared_ptr<T> GetAssetFromResourceBundle(std::string_view bundle, std::string_view path);

  // Bundles
  /// Answers whether all of them are ready, loaded or cached as wanted; false as soon as one has failed or is
  /// unknown, or when nothing has come for `timeoutSeconds`. `progress` hears whole percents.
  Task<bool> WaitForBundles(std::vector<std::string> bundles, BundleFetch how = {},
                            float timeoutSeconds = DEFAULT_BUNDLE_LOAD_TIMEOUT,
                            std::function<void(int)> progress = {});
  Task<bool> WaitForBundle(std::string bundle, BundleFetch how = {},
                           float timeoutSeconds = DEFAULT_BUNDLE_LOAD_TIMEOUT,
                           std::function<void(int)> progress = {});

  /// These don't wait. They answer whether there is something to wait for.
  bool StartBundleDownloadIfRequired(std::string_view bundle, BundleFetch how);
  bool StartBundleDownloadsIfRequired(const std::vector<std::string>& bundles, BundleFetch how);
  bool LoadBundlesIfRequired(const std::vector<std::string>& bundles) {
    return StartBundleDownloadsIfRequired(bundles, {});
  }
  bool LoadBundleIfRequired(std::string_view bundle) { return StartBundleDownloadIfRequired(bundle, {}); }

  bool DoesBundleExist(std::string_view bundle) const;
  bool IsResourceBundle(std::string_view bundle) const;
  /// It needs no network any more.
  bool IsBundleCached(std::string_view bundle) const;
  bool AreBundlesCached(const std::vector<std::string>& bundles) const;
  /// Perhaps in an older version, which serves until it is unloaded, also while the new one is on its way.
  bool IsBundleLoaded(std::string_view bundle) const;
  /// On its way or waiting for its turn.
  bool IsBundleDownloading(std::string_view bundle) const;
  /// The last attempt failed, perhaps in an earlier run. Asking for it again makes another.
  bool DidBundleLoadFail(std::string_view bundle) const;
  // All of them.
  bool DoBundlesExist(const std::vector<std::string>& bundles) const;
  bool AreBundlesLoaded(const std::vector<std::string>& bundles) const;
  // Any of them.
  bool AreBundlesDownloading(const std::vector<std::string>& bundles) const;
  bool DidBundleLoadsFail(const std::vector<std::string>& bundles) const;
  /// In whole percents; 100 when it isn't on its way, none when it has failed.
  std::optional<int> GetBundleDownloadProgress(const std::string& bundle) const;
  /// Their mean, in which one that is neither here nor on its way counts 0.
  int GetBundleDownloadsProgress(const std::vector<std::string>& bundles) const;

  void SetBundleRefPersistence(std::string_view bundle, bool persistent);
  /// Loads that are under way still get their assets.
  void UnloadBundle(std::string_view bundle);
  void UnloadUnusedBundles(const std::vector<std::string>& requiredBundles,
                           bool unloadPersistentBundles = false);
  void UnloadAllBundles();
  /// Unloads them all and empties this device's cache.
  void DeleteAllCachedBundles();
  /// Lets go of the textures, sounds and sprites that nothing shows any more.
  void ReleaseUnusedAssets();

  /// Locked while a page opens: nothing begins that nobody waits for.
  LockCount pageOpens;
  /// Nobody waits for anything: what may be needed one day can come.
  bool IsLineFree() const;

  // The manifest
  /// That of the content network, with its `rootUrl`: bundles can be fetched from now on. Should only the
  /// `rootUrl` be known, the built-in manifest has the rest.
  void UpdateAssetManifestFromCdn(const AssetManifest& manifest);
  const std::string& GetAssetManifestHash() const { return assetManifest.meta.hash; }
  const std::string& GetAssetManifestDate() const { return assetManifest.meta.date; }

 private:
  /// Who misses a bundle that is on its way. It waits for those that are missed as much or more.
  enum class MissedBy { Nobody, CardOfItsGame, PageThatWasLeft, PageInFront, WhoeverCantGoOn };
  /// A bundle on its way.
  struct AssetBundleLoadInfo {
    BundleFetch how;
    /// Locked by all who wait for it; none when nobody ever has.
    std::optional<LockCount> awaited;
    /// None before its turn has come.
    std::shared_ptr<BundleRequest> downloader;
    MissedBy WhoMisses() const;
  };
  /// A bundle in memory.
  struct AssetBundleRef;
  struct Source {
    std::string url, version;
    /// The url is the path of a file that is shipped with the application.
    bool isIncluded = false;
  };
  /// Where an asset can be had from.
  struct Place {
    std::string bundle;
    std::string_view type;
    std::string path, fullPath;
    TemplateLibrary* library = nullptr;
    std::shared_ptr<const void> kept;  // the library ends with it
    explicit operator bool() const { return library; }
  };

  template <class T>
  static constexpr const char* ENDING = IS_RECORD<T>                     ? ".asset"
                                        : std::is_same_v<T, SceneObject> ? ".prefab"
                                        : std::is_same_v<T, Texture>     ? ".png"
                                        : std::is_same_v<T, SoundClip>   ? ".mp3"
                                                                         : "";

  Task<Place> coFind(std::string name, std::string path, std::string ending, AssetLoad how);
  Place FindInResources(std::string_view bundle, std::string_view path, std::string_view ending) const;
  static Ref<SceneObject> TemplateAt(const Place& place);
  static void ReportUnreadable(const Place& place);
  static void Report(const Place& place, std::string_view message);

  const AssetManifest::Bundle* Find(std::string_view bundle) const;
  bool IsOfType(std::string_view bundle, std::string_view type) const;
  std::optional<Source> SourceOf(std::string_view bundle) const;
  bool IsReady(std::string_view bundle, const BundleFetch& how) const;

  void StartQueued();
  FrameTask coDownload(std::string bundle);
  void TakeIn(const std::string& bundle, const std::string& url, std::shared_ptr<Bundle> arrived,
              const std::string& error);
  void SaveFailedBundles() const;
  /// In `trace`, {0} is the name of each and {1} its address.
  void Unload(std::string_view trace,
              const std::function<bool(const std::string&, const AssetBundleRef&)>& which);

  AssetManifest assetManifest;
  /// What lies beside the application: it serves until another version has come from the content network.
  AssetManifest::ByName<AssetManifest::Bundle> shipped;
  bool receivedCDNManifest = false;
  AssetManifest::ByName<std::shared_ptr<AssetBundleRef>> loadedBundles;
  AssetManifest::ByName<AssetBundleLoadInfo> downloadingBundles;
  /// Those of them that wait for their turn.
  std::vector<std::string> bundleLoadQueue;
  std::set<std::string, std::less<>> failedBundles;
  /// They end with the next frame, and when no load needs them any more: who was given a template in this
  /// frame can still copy it.
  std::vector<std::shared_ptr<AssetBundleRef>> leaving;
};

template <class T>
Task<std::shared_ptr<T>> AssetBundleManager::GetAssetFromBundle(std::string bundle, std::string path,
                                                                AssetLoad how) {
  const Place place = co_await coFind(std::move(bundle), std::move(path), ENDING<T>, how);
  if (!place) co_return nullptr;
  std::shared_ptr<T> asset = place.library->template Asset<T>(place.path);
  if (!asset) ReportUnreadable(place);
  co_return asset;
}

template <class T>
std::shared_ptr<T> AssetBundleManager::GetAssetFromResourceBundle(std::string_view bundle,
                                                                  std::string_view path) {
  const Place place = FindInResources(bundle, path, ENDING<T>);
  return place ? place.library->template Asset<T>(place.path) : nullptr;
}

}  // namespace Velmora
