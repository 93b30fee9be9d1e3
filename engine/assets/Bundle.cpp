#include "engine/assets/Bundle.h"

#include <fstream>
#include <sstream>

#include "engine/assets/Archive.h"
#include "engine/assets/LoadQueue.h"
#include "engine/assets/PictureFile.h"
#include "engine/assets/SpriteTable.h"

namespace Velmora {
namespace {

/// Every other ending is a text's.
constexpr struct {
  std::string_view ending;
  AssetKind kind;
} ENDINGS[] = {
    {"png", AssetKind::Texture}, {"sprites", AssetKind::Sprites}, {"mp3", AssetKind::Sound},
    {"aif", AssetKind::Sound},   {"otf", AssetKind::Font},        {"ttf", AssetKind::Font},
};

AssetKind KindOf(std::string_view ending) {
  for (const auto& row : ENDINGS)
    if (row.ending == ending) return row.kind;
  return AssetKind::Text;
}

std::string Lower(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower)
    if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
  return lower;
}

std::string_view WithoutEnding(std::string_view path) {
  const size_t dot = path.rfind('.');
  return dot == path.npos || path.find('/', dot) != path.npos ? path : path.substr(0, dot);
}

std::string NameOf(std::string_view path) {
  return std::string(WithoutEnding(path.substr(path.rfind('/') + 1)));
}

}  // namespace

std::shared_ptr<Bundle> Bundle::Open(std::string bytes) {
  std::shared_ptr<Bundle> bundle(new Bundle);
  bundle->archive = Archive::Open(std::move(bytes));
  if (!bundle->archive) return nullptr;
  const auto& packed = bundle->archive->Entries();
  for (size_t i = 0; i < packed.size(); i++) bundle->entries.emplace(Lower(packed[i].path), i);
  return bundle;
}

std::shared_ptr<Bundle> Bundle::OpenFile(const std::string& file) {
  std::ifstream in(file, std::ios::binary);
  std::ostringstream bytes;
  bytes << in.rdbuf();
  return in ? Open(std::move(bytes).str()) : nullptr;
}

Bundle::~Bundle() = default;

bool Bundle::Contains(std::string_view path) const {
  const std::string wanted = Lower(path);
  if (entries.contains(wanted)) return true;
  const auto next = entries.lower_bound(wanted + '.');
  return next != entries.end() && WithoutEnding(next->first) == wanted;
}

size_t Bundle::Find(std::string_view path, AssetKind kind) const {
  const std::string wanted = Lower(path);
  if (const auto exact = entries.find(wanted); exact != entries.end()) return exact->second;
  for (auto next = entries.lower_bound(wanted + '.');
       next != entries.end() && next->first.starts_with(wanted + '.'); ++next)
    if (WithoutEnding(next->first) == wanted && KindOf(next->first.substr(wanted.size() + 1)) == kind)
      return next->second;
  return MISSING;
}

std::shared_ptr<void> Bundle::LoadNow(std::string_view path, AssetKind kind) {
  const Key key{Find(path, kind), kind};
  if (key.entry == MISSING) return nullptr;
  std::shared_ptr<void>& asset = loaded[key];
  if (!asset) asset = Read(key);
  return asset;
}

void Bundle::LoadLater(LoadQueue& queue, std::string_view path, AssetKind kind,
                       std::function<void(std::shared_ptr<void>)> done) {
  const Key key{Find(path, kind), kind};
  const auto read = std::make_shared<std::shared_ptr<void>>();
  if (const auto known = loaded.find(key); known != loaded.end()) *read = known->second;
  const auto work = [self = shared_from_this(), key, read] {
    if (!*read && key.entry != MISSING) *read = self->Read(key);
  };
  queue.Start(work, [self = shared_from_this(), key, read, done = std::move(done)] {
    // Another load may have been faster; all get the same asset.
    std::shared_ptr<void>& asset = self->loaded[key];
    if (!asset) asset = *read;
    done(asset);
  });
}

void Bundle::ReleaseUnused() {
  std::erase_if(loaded, [](const auto& asset) { return asset.second.use_count() <= 1; });
}

std::shared_ptr<void> Bundle::Read(Key key) const {
  if (key.kind == AssetKind::Sprites) return ReadSprites(key.entry);
  std::optional<std::string> bytes = archive->Read(key.entry);
  if (!bytes) return nullptr;
  const std::string name = NameOf(archive->Entries()[key.entry].path);
  switch (key.kind) {
    case AssetKind::Text:
      return std::make_shared<TextAsset>(TextAsset{{name, std::move(*bytes)}});
    case AssetKind::Sound:
      return std::make_shared<SoundAsset>(SoundAsset{{name, std::move(*bytes)}});
    case AssetKind::Font:
      return std::make_shared<FontAsset>(FontAsset{{name, std::move(*bytes)}});
    default:
      break;
  }
  std::optional<Picture> picture = ReadPng(*bytes);
  if (!picture) return nullptr;
  const auto texture = std::make_shared<Texture>();
  texture->name = name;
  texture->picture = std::move(*picture);
  return texture;
}

std::shared_ptr<SpriteCollection> Bundle::ReadSprites(size_t entry) const {
  const std::string& path = archive->Entries()[entry].path;
  const auto collection = std::make_shared<SpriteCollection>();
  collection->name = NameOf(path);
  std::vector<std::shared_ptr<Texture>> sheets;
  while (true) {
    const std::string number = std::to_string(sheets.size());
    const auto sheet = entries.find(Lower(std::string(WithoutEnding(path)) + "." + number + ".sheet"));
    if (sheet == entries.end()) break;
    const std::optional<std::string> bytes = archive->Read(sheet->second);
    std::optional<Picture> picture = bytes ? ReadSheet(*bytes) : std::nullopt;
    if (!picture) return nullptr;
    sheets.push_back(std::make_shared<Texture>());
    sheets.back()->name = collection->name + " " + number;
    sheets.back()->picture = std::move(*picture);
  }
  const std::optional<std::string> table = archive->Read(entry);
  auto sprites = table ? ReadSpriteTable(*table, sheets) : std::nullopt;
  if (!sprites) return nullptr;
  collection->sprites = std::move(*sprites);
  return collection;
}

}  // namespace Velmora
