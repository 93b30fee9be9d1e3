/*
 * Turns published manifest text into an AssetManifest, lays a newer one over it, and builds
 * escaped paths below the content root from a folder, route and file. The Describe methods tie the
 * fields to the names they are read by.
 */
#include "game/assets/AssetManifest.h"

#include "engine/storage/DataFolder.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "game/framework/KQLog.h"
#include "game/framework/published/PublishedFile.h"

namespace Velmora {

AssetManifest AssetManifest::Read(std::string_view json) {
  return As<AssetManifest>(ReadPublished("AssetManifest-Android", json));
}

void AssetManifest::UpdateAssetManifest(const AssetManifest& newer) {
  if (!newer.meta.hash.empty()) meta.hash = newer.meta.hash;
  if (!newer.meta.date.empty()) meta.date = newer.meta.date;
  if (!newer.rootUrl.empty()) rootUrl = newer.rootUrl;
  for (const auto& [name, bundle] : newer.bundles) {
    // An entry that exists is left untouched by try_emplace, so its own type decides: a "resource"
    // bundle keeps its entry even if the newer manifest calls it "exported", while any other is
    // replaced whole.
    const auto [own, isNew] = bundles.try_emplace(name, bundle);
    if (!isNew && own->second.type != "resource") own->second = bundle;
  }
  for (const auto& [name, config] : newer.configs) configs[name] = config;
}

std::string AssetManifest::PathBelowRoot(std::string_view folder, std::string_view route,
                                         std::string_view file) {
  std::string path;
  if (file.empty()) return path;
  const std::string whole = std::string(folder).append(route).append(file);
  // Each name is checked and escaped by itself, so the slashes between them survive; one bad name
  // empties the whole path.
  for (const std::string_view name : Split(whole, "/")) {
    if (!IsPlainName(name)) {
      KQLog::LogError("The asset manifest names a file that can't be: " + whole);
      return "";
    }
    path.append(path.empty() ? "" : "/").append(EscapeUrl(name));
  }
  return path;
}

void AssetManifest::MetaData::Describe(ModelTable& table) {
  table.Field("_Date", date);
  table.Field("_Hash", hash);
}

void AssetManifest::Bundle::Describe(ModelTable& table) { MODEL_FIELDS(table, route, file, crc, size, type); }

void AssetManifest::Config::Describe(ModelTable& table) { MODEL_FIELDS(table, route, file, crc); }

void AssetManifest::Describe(ModelTable& table) { MODEL_FIELDS(table, rootUrl, meta, bundles, configs); }

}  // namespace Velmora
