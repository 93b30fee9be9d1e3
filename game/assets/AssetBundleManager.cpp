/*
 * Fetches, keeps and puts away asset bundles, and hands out templates from them.
 * StartBundleDownloadIfRequired enters a name in downloadingBundles and, unless it bypasses the
 * line, in bundleLoadQueue, which Update works off through StartQueued. coDownload gets the file,
 * and TakeIn moves the name to loadedBundles or failedBundles or leaves the bundle in the cache.
 * WaitForBundles starts this and watches it frame by frame, while coFind turns a bundle and a path
 * into a Place for TemplateAt. Initialize has to come first, and downloads also need the CDN's
 * manifest. The tables are keyed by lower-case names.
 */
#include "game/assets/AssetBundleManager.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/assets/Bundle.h"
#include "engine/assets/BundleCache.h"
#include "engine/assets/BundleRequest.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "engine/value/json/Json.h"
#include "engine/world/World.h"
#include "game/assets/ReadAhead.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/time/ProgressLimit.h"

namespace Velmora {
namespace {

constexpr std::string_view BUNDLE_TYPE_RESOURCE = "resource";
constexpr std::string_view BUNDLE_TYPE_INCLUDED = "included";
constexpr std::string_view BUNDLE_TYPE_EXPORTED = "exported";
constexpr std::string_view CLIENT_MANIFEST_PATH = "Bundles/AssetManifest-Android";
constexpr std::string_view PLAYER_PREFS_FAILED_BUNDLE_LOADS = "FailedBundleLoads";

constexpr KQLog::Category Trace{KQLog::LogFilter::ASSETBUNDLE};

// Takes the ending off only if it is there: "a/b.png" with ".png" is cut from 7 characters to 3,
// "a/b", while "a/b" stays as it is. Callers may therefore pass paths in either form.
std::string WithoutEnding(std::string_view path, std::string_view ending) {
  return std::string(path.substr(0, path.size() - (path.ends_with(ending) ? ending.size() : 0)));
}

std::set<std::string, std::less<>> ReadFailedBundles() {
  std::set<std::string, std::less<>> failed;
  const Json kept = Json::ParseOrNone(The<KeyValueStore>().GetText(PLAYER_PREFS_FAILED_BUNDLE_LOADS));
  for (const Json& name : kept.Items()) {
    KQLog::LogWarning(
        fmt::format("Adding previously failed bundle[{}] from PlayerPrefs to failedBundles", name.Text()));
    failed.emplace(name.Text());
  }
  return failed;
}

}  // namespace

struct AssetBundleManager::AssetBundleRef {
  explicit AssetBundleRef(std::shared_ptr<Bundle> bundle)
      : assetBundle(std::move(bundle)), templates(*assetBundle, &The<TemplateLibrary>()) {}

  // Must stay above templates: members are built in the order of their declaration, and templates
  // is built from *assetBundle. They are destroyed in reverse, so the library goes before the
  // bundle it uses.
  const std::shared_ptr<Bundle> assetBundle;
  TemplateLibrary templates;
  std::string url;
  bool persistent = false;
};

AssetBundleManager::~AssetBundleManager() = default;

void AssetBundleManager::Initialize() {
  failedBundles = ReadFailedBundles();
  const std::optional<std::string> text = The<Resources>().Text(CLIENT_MANIFEST_PATH);
  if (!text) {
    KQLog::LogError(fmt::format("Unable to read bundle manifest[{}]!", CLIENT_MANIFEST_PATH));
    return;
  }
  assetManifest = AssetManifest::Read(*text);
  // Without a root, SourceOf gives no address for a bundle that is not shipped, so nothing is
  // downloaded until the CDN's manifest has brought one.
  assetManifest.rootUrl.clear();
  // A copy, since assetManifest changes when the CDN's arrives. SourceOf compares the two to see
  // whether the shipped file is still current.
  shipped = assetManifest.bundles;
  std::erase_if(shipped, [](const auto& bundle) { return bundle.second.type != BUNDLE_TYPE_INCLUDED; });
  Trace("Manifest has been read and parsed.");
}

void AssetBundleManager::Update() {
  // Unloaded bundles stay here until this list holds the last reference, so one that a Place still
  // uses is not destroyed under it.
  std::erase_if(leaving, [](const auto& bundle) { return bundle.use_count() == 1; });
  StartQueued();
}

void AssetBundleManager::UpdateAssetManifestFromCdn(const AssetManifest& manifest) {
  Trace(fmt::format("CDN Manifest: rootURL[{}]", manifest.rootUrl));
  receivedCDNManifest = true;
  assetManifest.UpdateAssetManifest(manifest);
}

const AssetManifest::Bundle* AssetBundleManager::Find(std::string_view bundle) const {
  const auto found = assetManifest.bundles.find(ToLower(bundle));
  return found == assetManifest.bundles.end() ? nullptr : &found->second;
}

bool AssetBundleManager::IsOfType(std::string_view bundle, std::string_view type) const {
  const AssetManifest::Bundle* const entry = Find(bundle);
  return entry && EqualIgnoringCase(entry->type, type);
}

bool AssetBundleManager::DoesBundleExist(std::string_view bundle) const { return Find(bundle) != nullptr; }

bool AssetBundleManager::IsResourceBundle(std::string_view bundle) const {
  return IsOfType(bundle, BUNDLE_TYPE_RESOURCE);
}

// Gives nothing if the bundle cannot be had now. The shipped file serves as long as its crc equals
// the manifest's: with "a1" in both it is used, but once the CDN says "b2" the url becomes root
// plus path, with "b2" as the version for the cache. A download therefore needs both a root and a
// crc.
std::optional<AssetBundleManager::Source> AssetBundleManager::SourceOf(std::string_view bundle) const {
  const AssetManifest::Bundle* const entry = Find(bundle);
  if (!entry) return {};
  const std::string path = AssetManifest::PathBelowRoot("assetbundles/", entry->route, entry->file);
  if (path.empty()) return {};
  const auto own = shipped.find(ToLower(bundle));
  if (own != shipped.end() && own->second.crc == entry->crc) return Source{path, "", true};
  if (assetManifest.rootUrl.empty() || entry->crc.empty()) return {};
  return Source{assetManifest.rootUrl + path, entry->crc};
}

// Resource bundles count as cached. One that is downloading or has failed does not, whatever the
// cache holds. An empty name is logged but still goes through the tests.
bool AssetBundleManager::IsBundleCached(std::string_view name) const {
  const std::string bundle = ToLower(name);
  if (bundle.empty()) KQLog::LogError("Bundle name was null or empty!");
  if (IsResourceBundle(bundle)) return true;
  if (IsBundleDownloading(bundle) || DidBundleLoadFail(bundle)) return false;
  const std::optional<Source> source = SourceOf(bundle);
  if (!source) return false;
  return source->isIncluded || The<BundleCache>().IsCached(source->url, source->version);
}

bool AssetBundleManager::AreBundlesCached(const std::vector<std::string>& bundles) const {
  return std::all_of(bundles.begin(), bundles.end(),
                     [this](const auto& each) { return IsBundleCached(each); });
}

bool AssetBundleManager::IsBundleLoaded(std::string_view bundle) const {
  if (bundle.empty())
    KQLog::LogError("Bundle name was null or empty while checking for IsBundleLoadedInternal");
  return IsResourceBundle(bundle) || loadedBundles.contains(ToLower(bundle));
}

bool AssetBundleManager::IsBundleDownloading(std::string_view bundle) const {
  return downloadingBundles.contains(ToLower(bundle));
}

bool AssetBundleManager::DidBundleLoadFail(std::string_view bundle) const {
  return failedBundles.contains(ToLower(bundle));
}

bool AssetBundleManager::IsReady(std::string_view bundle, const BundleFetch& how) const {
  return how.loadAfterDownload ? IsBundleLoaded(bundle) : IsBundleCached(bundle);
}

bool AssetBundleManager::DoBundlesExist(const std::vector<std::string>& bundles) const {
  return std::ranges::all_of(bundles, std::bind_front(&AssetBundleManager::DoesBundleExist, this));
}

bool AssetBundleManager::AreBundlesLoaded(const std::vector<std::string>& bundles) const {
  return std::ranges::all_of(bundles, std::bind_front(&AssetBundleManager::IsBundleLoaded, this));
}

bool AssetBundleManager::AreBundlesDownloading(const std::vector<std::string>& bundles) const {
  return std::ranges::any_of(bundles, std::bind_front(&AssetBundleManager::IsBundleDownloading, this));
}

bool AssetBundleManager::DidBundleLoadsFail(const std::vector<std::string>& bundles) const {
  return std::ranges::any_of(bundles, std::bind_front(&AssetBundleManager::DidBundleLoadFail, this));
}

// No value means that the bundle has failed. 100 says only that it is neither downloading nor
// failed, so a bundle nobody has asked for gives it too.
std::optional<int> AssetBundleManager::GetBundleDownloadProgress(const std::string& bundle) const {
  if (IsBundleDownloading(bundle)) return GetBundleDownloadsProgress({bundle});
  return DidBundleLoadFail(bundle) ? std::nullopt : std::optional(100);
}

// The average, rounded down, in which a queued bundle counts 0 because it has no downloader yet.
// One cached, one half loaded and one queued give (100 + 50 + 0) / 3 = 50. A failed bundle counts
// 0 as well, and so does an empty list.
int AssetBundleManager::GetBundleDownloadsProgress(const std::vector<std::string>& bundles) const {
  int sum = 0;
  for (const std::string& bundle : bundles) {
    const auto found = downloadingBundles.find(ToLower(bundle));
    if (found == downloadingBundles.end())
      sum += IsBundleCached(bundle) ? 100 : 0;
    else if (found->second.downloader)
      sum += int(found->second.downloader->Progress() * 100);
  }
  return bundles.empty() ? 0 : sum / int(bundles.size());
}

// True means that the bundle is now under way, false that it is ready or has no address, so a
// caller that gets false still has to ask which. An earlier failure does not prevent a new
// attempt.
bool AssetBundleManager::StartBundleDownloadIfRequired(std::string_view name, BundleFetch how) {
  const std::string bundle = ToLower(name);
  // Comes before the test for readiness, because a bundle that is already loaded returns there and
  // would miss the flag.
  if (how.persistent) SetBundleRefPersistence(bundle, true);
  if (IsReady(bundle, how)) return false;
  if (const auto known = downloadingBundles.find(bundle); known != downloadingBundles.end()) {
    // Requests for the same bundle are joined and can only add to what is wanted: if one asks to
    // cache it and another to load it, it is loaded.
    known->second.how.loadAfterDownload |= how.loadAfterDownload;
    known->second.how.persistent |= how.persistent;
    known->second.how.bypassLoadQueue |= how.bypassLoadQueue;
    // The erase gives 1 only if the bundle was still queued, so a download that has already begun
    // is not started twice.
    if (how.bypassLoadQueue && std::erase(bundleLoadQueue, bundle)) StartTask(coDownload(bundle));
    return true;
  }
  const std::optional<Source> source = SourceOf(bundle);
  if (!source) {
    KQLog::LogError(fmt::format("Bundle name: [{}] {}", bundle,
                                DoesBundleExist(bundle) ? "has no address." : "is missing a key."));
    KQLog::LogWarning("Couldn't add bundle to load queue, AssetBundleInfo object was null!");
    return false;
  }
  // Has to come before IsBundleCached below, which answers false for a name in failedBundles. A
  // bundle without an address has returned by now and keeps its entry.
  if (failedBundles.erase(bundle)) {
    KQLog::LogWarning(
        fmt::format("Removing previously failed bundle[{}] from failedBundles for new load attempt", bundle));
  }
  if (IsBundleCached(bundle)) how.bypassLoadQueue = true;  // it has nothing to wait for
  Trace(
      fmt::format("{}: name[{}] url[{}] loadAfterDownload[{}]",
                  how.bypassLoadQueue ? "Bypassing load queue to load bundle" : "Adding bundle to load queue",
                  bundle, source->url, how.loadAfterDownload));
  downloadingBundles[bundle].how = how;
  if (how.bypassLoadQueue)
    StartTask(coDownload(bundle));
  else
    bundleLoadQueue.push_back(bundle);
  return true;
}

bool AssetBundleManager::StartBundleDownloadsIfRequired(const std::vector<std::string>& bundles,
                                                        BundleFetch how) {
  bool required = false;
  for (const std::string& bundle : bundles) required |= StartBundleDownloadIfRequired(bundle, how);
  return required;
}

// Ranks how much a download is missed, for StartQueued to compare. awaited exists once a
// WaitForBundles has asked for the bundle and is locked while one still waits. That the last has
// gone is tested first, so it outweighs even bypassLoadQueue.
AssetBundleManager::MissedBy AssetBundleManager::AssetBundleLoadInfo::WhoMisses() const {
  if (awaited && !awaited->IsLocked()) return MissedBy::PageThatWasLeft;
  if (how.bypassLoadQueue) return how.loadAfterDownload ? MissedBy::WhoeverCantGoOn : MissedBy::CardOfItsGame;
  return awaited ? MissedBy::PageInFront : MissedBy::Nobody;
}

bool AssetBundleManager::IsLineFree() const {
  return !pageOpens.IsLocked() && std::ranges::all_of(downloadingBundles, [](const auto& each) {
    return each.second.WhoMisses() == MissedBy::Nobody;
  });
}

/// The next begins when nothing is under way that is missed as much.
void AssetBundleManager::StartQueued() {
  if (bundleLoadQueue.empty()) return;
  const auto missedBy = [this](const std::string& bundle) { return downloadingBundles[bundle].WhoMisses(); };
  // Of equals the first is taken, so bundles that are missed alike start in the order in which
  // they were queued.
  const auto next = std::ranges::max_element(bundleLoadQueue, {}, missedBy);
  // Looks only at downloads that have begun, which are those no longer in the queue. One of equal
  // or higher rank holds the next back, so a bundle that is missed more can start beside one that
  // is missed less.
  const auto comesFirst = [&, by = missedBy(*next)](const auto& other) {
    return other.second.WhoMisses() >= by && !std::ranges::count(bundleLoadQueue, other.first);
  };
  if (std::ranges::any_of(downloadingBundles, comesFirst)) return;
  if (missedBy(*next) < MissedBy::PageInFront && pageOpens.IsLocked()) return;
  // Copied first, because next points into the queue and is invalid after the erase.
  const std::string bundle = *next;
  bundleLoadQueue.erase(next);
  StartTask(coDownload(bundle));
}

FrameTask AssetBundleManager::coDownload(std::string bundle) {
  // Lets StartBundleDownloadIfRequired return while its entry is still in downloadingBundles,
  // where WaitForBundles then puts its lock. A shipped bundle that was taken in at once would have
  // lost the entry by then.
  co_await NextFrame();
  const Source source = SourceOf(bundle).value_or(Source());
  Trace(fmt::format("Downloading bundle name[{}] from url[{}]", bundle, source.url));
  if (source.isIncluded) {
    const auto file = The<DataFolders>().shipped.PathOf(source.url);
    TakeIn(bundle, source.url, file ? Bundle::OpenFile(*file) : nullptr, "the shipped file is damaged");
    co_return;
  }
  const auto request =
      std::make_shared<BundleRequest>(The<HttpClient>(), The<BundleCache>(), source.url, source.version);
  downloadingBundles[bundle].downloader = request;
  while (!request->IsDone()) co_await NextFrame();
  if (const auto own = shipped.find(bundle); !request->Result() && own != shipped.end()) {
    KQLog::LogError(fmt::format("Error loading bundle name[{}] url[{}]: {}. The shipped one takes its place",
                                bundle, source.url, request->Error()));
    assetManifest.bundles[bundle] = own->second;  // until the next manifest comes
    // The manifest's entry now has the shipped crc, so SourceOf calls it included. The second run
    // therefore takes the branch above and ends without another request.
    co_await coDownload(bundle);
    co_return;
  }
  TakeIn(bundle, source.url, request->Result(), request->Error());
}

// Ends a download, whichever way it went. A bundle that was only to be cached is let go here; one
// that was to be loaded gets an AssetBundleRef with the persistence gathered from its requests.
void AssetBundleManager::TakeIn(const std::string& bundle, const std::string& url,
                                std::shared_ptr<Bundle> arrived, const std::string& error) {
  const BundleFetch how = downloadingBundles[bundle].how;
  downloadingBundles.erase(bundle);
  if (!arrived) {
    KQLog::LogError(fmt::format("Error loading bundle name[{}] url[{}]: {}", bundle, url,
                                error.empty() ? "No error provided" : error));
    KQLog::LogWarning(fmt::format("Adding failed bundle[{}] to failedBundles", bundle));
    failedBundles.insert(bundle);
  } else if (how.loadAfterDownload) {
    const auto loaded = std::make_shared<AssetBundleRef>(std::move(arrived));
    loaded->url = url;
    loaded->persistent = how.persistent;
    loadedBundles[bundle] = loaded;
    Trace(fmt::format("Completed loading bundle name[{}] url[{}]", bundle, url));
  } else {
    Trace(fmt::format("Completed caching bundle name[{}] url[{}]", bundle, url));
  }
  // Needed after a success too, because a new attempt takes the name out of failedBundles without
  // saving.
  SaveFailedBundles();
}

void AssetBundleManager::SaveFailedBundles() const {
  Json names = Json::List();
  for (const std::string& bundle : failedBundles) names.Add(bundle);
  KeyValueStore& store = The<KeyValueStore>();
  const std::string text = names.Write();
  // A missing key counts as "[]", so a device on which nothing has failed is not written to.
  if (store.GetText(PLAYER_PREFS_FAILED_BUNDLE_LOADS, "[]") == text) return;
  store.SetText(PLAYER_PREFS_FAILED_BUNDLE_LOADS, text);
  store.Save();
}

// Gives true if the bundles are ready in the sense of how, false after a timeout, a failure or a
// missing address. A timeout ends only the waiting; the downloads go on. The arguments are taken
// by value because references could dangle once the coroutine has been suspended.
Task<bool> AssetBundleManager::WaitForBundles(std::vector<std::string> bundles, BundleFetch how,
                                              float timeoutSeconds, std::function<void(int)> progress) {
  const double start = RealTime();
  ProgressLimit limit(timeoutSeconds);
  const auto isReady = [&](const std::string& bundle) { return IsReady(bundle, how); };
  const auto isLost = [&](const std::string& bundle) {
    return !isReady(bundle) && !IsBundleDownloading(bundle);
  };
  const auto isShipped = [&](const std::string& bundle) {
    const std::optional<Source> source = SourceOf(bundle);
    return IsResourceBundle(bundle) || (source && source->isIncluded);
  };

  // Until the CDN's manifest is there only resource and shipped bundles can be had, so a list with
  // others waits for it, within the same time limit.
  if (!std::all_of(bundles.begin(), bundles.end(), isShipped)) {
    while (!receivedCDNManifest && !limit.IsOver(0)) co_await NextFrame();
  }
  // The locks live as long as this coroutine. When it ends, WhoMisses ranks a download that nobody
  // else waits for as one whose page was left.
  std::vector<CountedLock> waiting;
  const auto fetch = [&](const std::string& bundle) {
    if (!StartBundleDownloadIfRequired(bundle, how)) return;
    std::optional<LockCount>& awaited = downloadingBundles[ToLower(bundle)].awaited;
    if (!awaited) awaited.emplace();
    waiting.emplace_back(*awaited);
  };
  std::ranges::for_each(bundles, fetch);
  // Progress is measured over what was missing at the start, so bundles that were there already do
  // not raise it: with one of two ready and the other at 40, it shows 40 and not 70.
  std::vector<std::string> missing = bundles;
  std::erase_if(missing, isReady);
  while (!limit.IsOver(float(GetBundleDownloadsProgress(missing))) &&
         !std::all_of(bundles.begin(), bundles.end(), isReady) &&
         std::none_of(bundles.begin(), bundles.end(), isLost)) {
    co_await NextFrame();
    // A change of page may have put one away that was there already.
    for (const std::string& bundle : bundles) {
      // Must happen before the loop's condition is tested again, where a lost bundle ends the
      // wait. One that failed is not fetched again, and so does end it.
      if (isLost(bundle) && !DidBundleLoadFail(bundle)) fetch(bundle);
    }
    if (progress && !missing.empty()) progress(GetBundleDownloadsProgress(missing));
  }

  for (const std::string& bundle : bundles) {
    if (isReady(bundle)) {
      Trace(fmt::format(
          "Bundle[{}] load complete: bundleExists[true] bundleLoadFail[false] loadAfterDownload[{}] "
          "isBundleLoaded[{}] isBundleCached[true] isTimedOut[false]",
          bundle, how.loadAfterDownload, IsBundleLoaded(bundle)));
      continue;
    }
    KQLog::LogError(fmt::format(
        "WaitForBundleInternal: Bundle load attempt encountered an error: bundleName[{}] doesBundleExist[{}] "
        "didBundleLoadFail[{}] loadAfterDownload[{}] isBundleLoaded[{}] isBundleCached[{}] timeout[{}] "
        "elapsedTime[{}]",
        bundle, DoesBundleExist(bundle), DidBundleLoadFail(bundle), how.loadAfterDownload,
        IsBundleLoaded(bundle), IsBundleCached(bundle), timeoutSeconds, RealTime() - start));
  }
  co_return std::ranges::all_of(bundles, isReady);
}

Task<bool> AssetBundleManager::WaitForBundle(std::string bundle, BundleFetch how, float timeoutSeconds,
                                             std::function<void(int)> progress) {
  return WaitForBundles({std::move(bundle)}, how, timeoutSeconds, std::move(progress));
}

// Reaches loaded bundles only; for one under way the flag travels in its BundleFetch until TakeIn.
void AssetBundleManager::SetBundleRefPersistence(std::string_view bundle, bool persistent) {
  if (bundle.empty()) return KQLog::LogError("Can't retrieve bundle with empty or missing name");
  const auto found = loadedBundles.find(ToLower(bundle));
  if (found != loadedBundles.end()) found->second->persistent = persistent;
}

// Moves the bundles that which picks from loadedBundles to leaving, where Update lets go of them
// later. The trace text gets the name as {0} and the url as {1}, and may leave either out.
void AssetBundleManager::Unload(std::string_view trace,
                                const std::function<bool(const std::string&, const AssetBundleRef&)>& which) {
  std::erase_if(loadedBundles, [&](const auto& loaded) {
    const auto& [name, bundle] = loaded;
    if (!which(name, *bundle)) return false;
    Trace(fmt::format(fmt::runtime(trace), name, bundle->url));
    leaving.push_back(bundle);
    return true;
  });
}

void AssetBundleManager::UnloadBundle(std::string_view bundle) {
  Unload("Unloading single bundle: name[{0}] from cache.",
         [name = ToLower(bundle)](const auto& each, const auto&) { return each == name; });
}

// A bundle stays if requiredBundles names it, in upper or lower case, or if it is persistent and
// unloadPersistentBundles is false.
void AssetBundleManager::UnloadUnusedBundles(const std::vector<std::string>& requiredBundles,
                                             bool unloadPersistentBundles) {
  Unload("Unloaded AssetBundle: name[{0}]", [&](const std::string& name, const AssetBundleRef& bundle) {
    return (unloadPersistentBundles || !bundle.persistent) &&
           std::none_of(requiredBundles.begin(), requiredBundles.end(),
                        [&](const std::string& required) { return EqualIgnoringCase(required, name); });
  });
  for (const auto& [name, bundle] : loadedBundles) Trace("AssetBundle still loaded: " + name);
}

void AssetBundleManager::UnloadAllBundles() {
  Unload("Unloading bundle: name[{0}] url[{1}] from cache", [](const auto&, const auto&) { return true; });
}

void AssetBundleManager::DeleteAllCachedBundles() {
  KQLog::LogWarning("Deleting all cached bundles");
  UnloadAllBundles();
  The<BundleCache>().Clear();
  EventManager::OnAssetBundleCacheClean();
}

void AssetBundleManager::ReleaseUnusedAssets() {
  if (const auto& builtIn = The<Resources>().bundle) builtIn->ReleaseUnused();
  for (const auto& [name, bundle] : loadedBundles) bundle->assetBundle->ReleaseUnused();
}

// place lives until the template has been built, and its kept holds the bundle, so library cannot
// vanish in between.
Task<Ref<SceneObject>> AssetBundleManager::GetTemplate(std::string bundle, std::string path, AssetLoad how) {
  const Place place = co_await coFind(std::move(bundle), std::move(path), ENDING<SceneObject>, how);
  co_return TemplateAt(place);
}

Ref<SceneObject> AssetBundleManager::GetTemplateFromResourceBundle(std::string_view bundle,
                                                                   std::string_view path) {
  return TemplateAt(FindInResources(bundle, path, ENDING<SceneObject>));
}

// An empty Place was dealt with where it was made, so it is not reported again. A template that is
// found is set back to the origin before it is handed out.
Ref<SceneObject> AssetBundleManager::TemplateAt(const Place& place) {
  if (!place) return {};
  const Ref<SceneObject> found = place.library->Template(place.path);
  if (found)
    found->SetLocalPosition({});
  else
    ReportUnreadable(place);
  return found;
}

Task<AssetBundleManager::Place> AssetBundleManager::coFind(std::string name, std::string path,
                                                           std::string ending, AssetLoad how) {
  if (IsResourceBundle(name)) {
    Place place = FindInResources(name, path, ending);
    if (place && !place.library->IsBuilt(place.path))
      co_await coReadAhead({The<Resources>().bundle}, place.path);
    co_return place;
  }

  Place place{.bundle = ToLower(name), .path = WithoutEnding(path, ending)};
  place.type = IsOfType(place.bundle, BUNDLE_TYPE_INCLUDED) ? BUNDLE_TYPE_INCLUDED : BUNDLE_TYPE_EXPORTED;
  place.fullPath = fmt::format("Assets/Bundles/{}/{}{}", place.bundle, place.path, ending);
  Trace(fmt::format("bundle[{}] is {}", place.bundle, IsBundleLoaded(name) ? "Loaded!" : "Not Loaded!"));
  if (how.forceBundleLoad) {
    const bool loaded =
        co_await WaitForBundle(place.bundle, {.persistent = how.persistent, .bypassLoadQueue = true});
    // There is no return here: the lookup below decides whether there is a bundle to read from.
    if (!loaded) Report(place, "Unable to load bundle[{0}] to get asset at path[{2}]");
  }
  const auto found = loadedBundles.find(place.bundle);
  if (found == loadedBundles.end()) {
    Report(place,
           "Attempt to load asset prior to bundle being loaded: bundle[{0}] bundleType[{1}] path[{2}]");
    co_return Place();
  }
  // Holds the bundle through the read-ahead below, during which it may be unloaded.
  const std::shared_ptr<AssetBundleRef> loaded = found->second;
  // Works both ways: a forced load that is not persistent also clears the flag of a bundle that
  // was.
  if (how.forceBundleLoad) loaded->persistent = how.persistent;
  if (!loaded->assetBundle->Contains(place.path)) {
    if (how.logMissingAssetError)
      Report(place, "Bundle does not contain asset: bundle[{0}] bundleType[{1}] path[{2}]");
    co_return Place();
  }
  if (!loaded->templates.IsBuilt(place.path))
    co_await coReadAhead({loaded->assetBundle, The<Resources>().bundle}, place.path);
  place.library = &loaded->templates;
  // library points into this AssetBundleRef, so the Place has to keep it alive.
  place.kept = loaded;
  co_return place;
}

// With bundle "lobby", path "Cards/Ace.x" and ending ".x" the path becomes
// "Bundles/lobby/Cards/Ace". The bundle's name keeps its case, whereas coFind lowers it for
// bundles of other types.
AssetBundleManager::Place AssetBundleManager::FindInResources(std::string_view bundle, std::string_view path,
                                                              std::string_view ending) const {
  Place place{.bundle = std::string(bundle), .type = BUNDLE_TYPE_RESOURCE};
  place.path = fmt::format("Bundles/{}/{}", bundle, WithoutEnding(path, ending));
  place.fullPath = place.path;
  if (!IsResourceBundle(bundle)) {
    KQLog::LogError(
        fmt::format("Attempt to load asset as resource from non-resource bundle: bundle[{}] path[{}]", bundle,
                    place.path));
    return {};
  }
  Trace(fmt::format("Loading asset: bundle[{}] bundleType[resource] path[{}] ext[{}]", bundle, place.path,
                    ending));
  place.library = &The<TemplateLibrary>();
  return place;
}

void AssetBundleManager::ReportUnreadable(const Place& place) {
  Report(place, "Unable to load asset: bundle[{0}] bundleType[{1}] path[{2}]");
}

// Errors of resource bundles are logged here, those of others go to the listeners of
// OnAssetBundleError. A message can use {0} for the bundle, {1} for its type and {2} for the full
// path.
void AssetBundleManager::Report(const Place& place, std::string_view message) {
  const std::string text = fmt::format(fmt::runtime(message), place.bundle, place.type, place.fullPath);
  if (place.type == BUNDLE_TYPE_RESOURCE)
    KQLog::LogError(text);
  else
    EventManager::OnAssetBundleError(place.bundle, place.fullPath, text, false);
}

}  // namespace Velmora
