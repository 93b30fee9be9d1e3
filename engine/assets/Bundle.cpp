/*
 * Looks assets up in a packed archive by path and kind, makes them on demand and shares them while
 * somebody holds them. Find resolves a path to a Key; Asset and LoadLater look that key up in
 * `loaded`, and otherwise hand the result of Read to Keep. Read leaves `loaded` alone, so
 * LoadLater can run it on a queue's thread and leave Keep to the step that follows. ReleaseUnused
 * trims what has gathered.
 */
#include "engine/assets/Bundle.h"

#include <stdexcept>

#include "engine/assets/Archive.h"
#include "engine/assets/LoadQueue.h"
#include "engine/assets/PictureFile.h"
#include "engine/assets/SpriteTable.h"
#include "engine/sound/SoundClip.h"
#include "engine/storage/DataFolder.h"
#include "engine/value/Text.h"
#include "engine/world/Log.h"

namespace Velmora {
namespace {

// A dot counts only in the last part of the path: "rooms.v2/door" stays whole, "rooms/door.png"
// becomes "rooms/door".
std::string_view WithoutEnding(std::string_view path) {
  const size_t dot = path.rfind('.');
  return dot == path.npos || path.find('/', dot) != path.npos ? path : path.substr(0, dot);
}

// Without a slash `rfind` gives npos, and npos + 1 is 0, so the whole path is taken.
std::string NameOf(std::string_view path) {
  return std::string(WithoutEnding(path.substr(path.rfind('/') + 1)));
}

/// "assets/bundles/_rooms/lounge/" of a path below it: names that start with "_" only group bundles.
std::string RootOf(const std::string& path) {
  constexpr std::string_view ALL = "assets/bundles/";
  if (!path.starts_with(ALL)) return "";
  // In the example above `at` begins at 15, on "_rooms/", and moves on to "lounge/"; the slash
  // after that ends the root.
  size_t at = ALL.size();
  while (at < path.size() && path[at] == '_') at = path.find('/', at) + 1;
  return path.substr(0, path.find('/', at) + 1);
}

/// What the sheets of one collection may unpack to.
constexpr size_t MOST_SHEET_BYTES = 256 << 20;

using PictureReader = std::optional<Picture> (*)(std::string_view);

// Reads only the size now and throws when even that fails; the pixels come when `unpack` is
// called, out of the packed file that it holds.
std::shared_ptr<Texture> PackedTexture(std::string name, std::string file, PictureReader readSize,
                                       PictureReader read) {
  const std::optional<Picture> size = readSize(file);
  if (!size) throw std::runtime_error("is no readable picture");
  const auto texture = std::make_shared<Texture>();
  texture->name = std::move(name);
  texture->picture = *size;
  texture->unpack = [=, file = std::move(file)] {
    if (std::optional<Picture> picture = read(file)) return std::move(*picture);
    // The size has been handed out already, so a picture that fails only here becomes zeros of the
    // same size: 24 bytes for 2 by 3 pixels.
    return Picture{size->width, size->height,
                   std::vector<std::uint8_t>(size_t(size->width) * size->height * 4)};
  };
  return texture;
}

}  // namespace

std::shared_ptr<Bundle> Bundle::Open(std::string bytes) { return Make(Archive::Open(std::move(bytes))); }

std::shared_ptr<Bundle> Bundle::OpenFile(const std::string& file) { return Make(Archive::OpenFile(file)); }

std::shared_ptr<Bundle> Bundle::Make(std::unique_ptr<Archive> archive) {
  if (!archive) return nullptr;
  std::shared_ptr<Bundle> bundle(new Bundle);
  const auto& packed = archive->Entries();
  // Of paths that differ only in letter case the first stays, as `emplace` replaces nothing.
  for (size_t i = 0; i < packed.size(); i++) bundle->entries.emplace(ToLower(packed[i].path), i);
  if (!packed.empty()) bundle->root = RootOf(bundle->entries.begin()->first);
  bundle->archive = std::move(archive);
  return bundle;
}

// Defined here, where Archive is a complete type that the unique_ptr can delete.
Bundle::~Bundle() = default;

std::optional<Bundle::Kind> Bundle::KindOf(const std::type_info& type) {
  if (type == typeid(TextAsset)) return Kind::Text;
  if (type == typeid(Texture)) return Kind::Texture;
  if (type == typeid(SpriteCollection)) return Kind::Sprites;
  if (type == typeid(SoundClip)) return Kind::Sound;
  return {};
}

// Expects small letters. What the table doesn't name, such as "json" or "sheet", counts as Text.
Bundle::Kind Bundle::KindOf(std::string_view ending) {
  constexpr struct {
    std::string_view ending;
    Kind kind;
  } ENDINGS[] = {{"png", Kind::Texture}, {"sprites", Kind::Sprites}, {"mp3", Kind::Sound},
                 {"ogg", Kind::Sound},   {"aif", Kind::Sound},       {"wav", Kind::Sound}};
  for (const auto& row : ENDINGS)
    if (row.ending == ending) return row.kind;
  return Kind::Text;
}

std::string Bundle::FullPath(std::string_view path) const {
  std::string full = ToLower(path);
  return full.starts_with(root) ? full : root + full;
}

std::optional<Bundle::Key> Bundle::Find(std::string_view path, std::optional<Kind> kind) const {
  const std::string wanted = FullPath(path);
  if (const auto exact = entries.find(wanted); exact != entries.end())
    return Key{exact->second, kind.value_or(Kind::Text)};
  for (auto next = entries.lower_bound(wanted + '.');
       next != entries.end() && next->first.starts_with(wanted + '.'); ++next) {
    const std::string_view ending = std::string_view(next->first).substr(wanted.size() + 1);
    // An ending with another dot or a slash belongs to something else: for "hero", "hero.0.sheet"
    // is passed over and "hero.sprites" is taken.
    if (ending.find_first_of("./") == ending.npos && (!kind || kind == KindOf(ending)))
      return Key{next->second, KindOf(ending)};
  }
  return {};
}

bool Bundle::Contains(std::string_view path) const { return Find(path, {}).has_value(); }

std::vector<std::string> Bundle::PathsIn(std::string_view folder) const {
  const std::string start = FullPath(folder);
  std::vector<std::string> paths;
  for (auto next = entries.lower_bound(start); next != entries.end() && next->first.starts_with(start);
       ++next)
    paths.push_back(archive->Entries()[next->second].path);
  return paths;
}

// Bypasses `loaded`, so each call reads the archive again.
std::optional<std::string> Bundle::Text(std::string_view path) {
  const std::optional<Key> key = Find(path, Kind::Text);
  return key ? archive->Read(key->entry) : std::nullopt;
}

std::shared_ptr<void> Bundle::Asset(const std::type_info& type, std::string_view path) {
  const std::optional<Kind> kind = KindOf(type);
  const std::optional<Key> key = kind ? Find(path, kind) : std::nullopt;
  if (!key) return nullptr;
  const auto known = loaded.find(*key);
  // A null in `loaded` counts as known, so a damaged asset is read and logged once, not at each
  // request.
  return known != loaded.end() ? known->second : Keep(*key, Read(*key));
}

void Bundle::LoadLater(LoadQueue& queue, const std::type_info& type, std::string_view path,
                       std::function<void(std::shared_ptr<void>)> done) {
  const std::optional<Kind> kind = KindOf(type);
  const std::optional<Key> key = kind ? Find(path, kind) : std::nullopt;
  const auto known = key ? loaded.find(*key) : loaded.end();
  if (!key || known != loaded.end()) {
    // Even an answer that is already known goes through the queue, so `done` runs in a later
    // PumpLoads instead of inside this call.
    queue.Start([] {}, [asset = key ? known->second : nullptr, done = std::move(done)] { done(asset); });
    return;
  }
  const auto read = std::make_shared<Loaded>();
  // Keeps the bundle alive until the load is over, even when its last owner lets go meanwhile.
  const auto self = shared_from_this();
  queue.Start(
      [self, key, read, isBeside = queue.HasThreads()] {
        *read = self->Read(*key);
        // Without threads this runs on the caller's thread, where unpacking ahead would only hold
        // up the frame.
        if (!isBeside) return;
        // So that the first frame that shows them has less to do.
        for (Texture* texture : TexturesOf(key->kind, read->asset.get())) texture->UnpackAhead();
      },
      [self, key, read, done = std::move(done)] { done(self->Keep(*key, std::move(*read))); });
}

// Two loads of one asset may overlap: `emplace` keeps the first, and the second caller gets that
// one, too.
std::shared_ptr<void> Bundle::Keep(Key key, Loaded read) {
  const auto [place, isNew] = loaded.emplace(key, std::move(read.asset));
  if (isNew && !place->second) LogError(read.fault);
  return place->second;
}

void Bundle::ReleaseUnused() {
  // A count of 1 means that only `loaded` holds it. A null has the count 0 and stays, so a failed
  // load isn't tried again.
  std::erase_if(loaded, [](const auto& asset) { return asset.second.use_count() == 1; });
  // What was unpacked ahead, and has waited since the last time without being drawn, is not wanted so soon.
  const std::set<Texture*> waited = std::exchange(undrawn, {});
  // This takes two calls: one notes a texture that has pixels, the next repacks it. A noted
  // pointer may outlive its texture, so it is compared with those still loaded and not followed.
  for (const auto& [key, asset] : loaded) {
    for (Texture* texture : TexturesOf(key.kind, asset.get())) {
      if (waited.contains(texture)) texture->Repack();
      if (!texture->picture.pixels.empty()) undrawn.insert(texture);
    }
  }
}

// The casts rely on `kind` being the one the asset was made under. Sprites may share a sheet; the
// set names it once.
std::set<Texture*> Bundle::TexturesOf(Kind kind, void* asset) {
  if (asset && kind == Kind::Texture) return {static_cast<Texture*>(asset)};
  std::set<Texture*> sheets;
  if (!asset || kind != Kind::Sprites) return sheets;
  for (const SpriteShape& sprite : static_cast<SpriteCollection*>(asset)->sprites) {
    if (sprite.sheet) sheets.insert(sprite.sheet.get());
  }
  return sheets;
}

// Turns what MakeAsset throws into text, so that the fault can travel to Keep and be logged there.
Bundle::Loaded Bundle::Read(Key key) const {
  try {
    return {MakeAsset(key), ""};
  } catch (const std::exception& error) {
    return {nullptr, archive->Entries()[key.entry].path + ": " + error.what()};
  }
}

std::string Bundle::Bytes(size_t entry) const {
  std::optional<std::string> bytes = archive->Read(entry);
  if (!bytes) throw std::runtime_error("the bundle is damaged here");
  return std::move(*bytes);
}

// Goes by the kind in the key, not by the ending. The type made for a kind must match KindOf,
// since LoadLater casts the void pointer back to it.
std::shared_ptr<void> Bundle::MakeAsset(Key key) const {
  const std::string& path = archive->Entries()[key.entry].path;
  if (key.kind == Kind::Sprites) return MakeSprites(key.entry);
  if (key.kind == Kind::Sound) return ReadSoundClip(NameOf(path), Bytes(key.entry));
  if (key.kind == Kind::Text) return std::make_shared<TextAsset>(TextAsset{NameOf(path), Bytes(key.entry)});
  return PackedTexture(NameOf(path), Bytes(key.entry), ReadPngSize, ReadPng);
}

std::shared_ptr<SpriteCollection> Bundle::MakeSprites(size_t entry) const {
  const std::string& path = archive->Entries()[entry].path;
  const auto collection = std::make_shared<SpriteCollection>();
  collection->name = NameOf(path);
  std::vector<std::shared_ptr<Texture>> sheets;
  size_t unpackedBytes = 0;
  // "Hero.sprites" goes with "hero.0.sheet", "hero.1.sheet" and so on. The first missing number
  // ends the search, so sheets after a gap aren't found.
  while (true) {
    const std::string number = std::to_string(sheets.size());
    const auto sheet = entries.find(ToLower(WithoutEnding(path)) + "." + number + ".sheet");
    if (sheet == entries.end()) break;
    sheets.push_back(
        PackedTexture(collection->name + " " + number, Bytes(sheet->second), ReadSheetSize, ReadSheet));
    // Added up from the sizes, before pixels are unpacked: a sheet of 4096 by 4096 counts 64 MiB,
    // so four of them just fit and a fifth throws.
    unpackedBytes += size_t(sheets.back()->Width()) * sheets.back()->Height() * 4;
    if (unpackedBytes > MOST_SHEET_BYTES) throw std::runtime_error("has sheets that are too large together");
  }
  auto sprites = ReadSpriteTable(Bytes(entry), sheets);
  if (!sprites) throw std::runtime_error("has a sprite that lies on no sheet");
  collection->sprites = std::move(*sprites);
  return collection;
}

// The bundle stays null when the file can't be opened; Text and Asset then give none.
Resources::Resources()
    : bundle(Bundle::OpenFile(DataFolders::OfThisRun().shipped.Root() / "resources.bundle")) {
  if (!bundle) LogError("The application's resources are missing or damaged");
}

}  // namespace Velmora
