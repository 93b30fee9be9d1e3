/*
 * Turns a folder of source content into what the game loads: bundles, an archive of built-in
 * resources, files fetched singly, and a manifest that names them. A walk over the folders
 * collects bundles and queues the costly work, which then runs in parallel. Finished assets are
 * gathered under one lock, where two sources for the same asset are an error. Names that published
 * files use are checked once all assets exist, and only then is the output written. At the end,
 * outputs of an earlier run that were not made again are removed, and the build is told which
 * sources were used.
 */
#include "packer/Content.h"

#include <fmt/chrono.h>
#include <fmt/format.h>
#include <fstream>
#include <mutex>
#include <set>

#include "engine/assets/Archive.h"
#include "engine/assets/PictureFile.h"
#include "engine/storage/DataFolder.h"
#include "engine/value/Text.h"
#include "engine/value/json/Json.h"
#include "game/framework/published/PublishedFile.h"
#include "packer/Files.h"
#include "packer/Film.h"
#include "packer/PackCache.h"
#include "packer/Parallel.h"
#include "packer/Photo.h"
#include "packer/PublishedNames.h"
#include "packer/Sheets.h"
#include "packer/SoundRecipe.h"
#include "packer/SvgCheck.h"
#include "packer/SvgDrawing.h"
#include "packer/TextSheets.h"

namespace Velmora {
namespace {

namespace fs = std::filesystem;

/// Where the sources of each kind of bundle lie.
constexpr struct {
  const char *type, *sources;
} BUNDLE_KINDS[] = {
    {"exported", "bundles"},
    {"included", "included"},
    {"resource", "resources/Bundles"},
};
constexpr const char* MANIFEST = "AssetManifest-Android";
constexpr const char* BUILT_IN = "";  // stands for the built-in resources where a bundle's name is wanted

class ContentPacker {
 public:
  ContentPacker(const fs::path& content, const fs::path& out, const fs::path& cacheFolder)
      : content(content), out(out), cache(cacheFolder) {}

  void Run() {
    sources.insert(content);
    // Has to be read before the tasks run, for drawings use it and cache keys contain it. The
    // wrapping element makes the bare fragment one whole for the check.
    if (const fs::path shared = content / "art/shared.defs"; fs::exists(shared))
      CheckSvg(shared, "<defs>" + (definitions = ReadWhole(shared)) + "</defs>", "");
    CheckTexts();
    // Enters each bundle folder with its type before a task can name it; Put makes a bundle it
    // doesn't know "exported".
    for (const auto& kind : BUNDLE_KINDS) FindBundles(content / kind.sources, "", kind.type);
    AddTree(content / "resources", BUILT_IN);
    for (const fs::path& folder : List(content / "art"))
      if (fs::is_directory(folder)) AddCollection(folder);
    AddSounds(content / "sounds");
    AddFonts();
    AddRemoteFiles(content / "remote", "");

    // No task may queue another, since the count is taken here.
    ForAll(tasks.size(), [&](size_t i) { tasks[i](); });
    // Has to come before WriteAll, which moves the files out of the bundles and the resources.
    CheckPublished();
    // Bundles and manifest are written only now, so an error thrown before this leaves the earlier
    // ones as they were.
    WriteAll();
    cache.Sweep();
  }

 private:
  struct Bundle {
    std::string type;
    std::vector<ArchiveFile> files;
  };
  /// What the game fetches singly, by its name without ending.
  struct RemoteFile {
    fs::path source;
    std::string route, name, bytes;
  };

  /// What is in a folder, in a fixed order and without editors' leftovers; nothing when there is no such
  /// folder.
  std::vector<fs::path> List(const fs::path& folder) {
    std::vector<fs::path> found;
    if (!fs::is_directory(folder)) return found;
    // The folder counts as a source as well: its time changes when a file is added or removed,
    // which makes the build run again.
    sources.insert(folder);
    for (const auto& entry : fs::directory_iterator(folder)) {
      const std::string name = entry.path().filename().string();
      if (name.front() == '.' || name.back() == '~') continue;
      found.push_back(entry.path());
      sources.insert(entry.path());
    }
    // The iterator promises no order; sorted, the same files give the same fingerprint on every
    // run.
    std::sort(found.begin(), found.end());
    return found;
  }

  /// Of a file, a folder or a bundle that the game fetches.
  static void CheckName(const fs::path& source, std::string_view name) {
    if (!IsPlainName(name))
      throw PackError(fmt::format("{}: the game can't fetch \"{}\": a name may have {}", source.string(),
                                  name, PLAIN_NAME));
  }
  static void CheckBundleName(const fs::path& source, const std::string& bundle) {
    if (bundle != ToLower(bundle))
      throw PackError(source.string() + ": a bundle's name has only small letters");
    // Checked part by part, "_rooms/lounge" as "_rooms" and "lounge".
    for (const std::string_view name : Split(bundle, "/")) CheckName(source, name);
  }

  /// A folder is a bundle, but one whose name starts with "_" holds several: "_rooms/lounge".
  void FindBundles(const fs::path& folder, const std::string& above, const std::string& type) {
    for (const fs::path& inner : List(folder)) {
      const std::string name = above + inner.filename().string();
      if (!fs::is_directory(inner)) throw PackError(inner.string() + ": lies in no bundle");
      CheckBundleName(inner, name);
      if (inner.filename().string().front() == '_') {
        // The folder with the underscore becomes no bundle itself, only the front part of the
        // names below it.
        FindBundles(inner, name + "/", type);
        continue;
      }
      // The three kinds share one map, so a name may be used in only one of them.
      if (!bundles.emplace(name, Bundle{type}).second)
        throw PackError(fmt::format("{}: there is another bundle \"{}\"", inner.string(), name));
      // The files of a resource bundle are found by the walk over "resources", which packs them as
      // "Bundles/name/..."; added here too, they would clash with themselves.
      if (type != "resource") AddTree(inner, name);
    }
  }

  void AddTree(const fs::path& folder, const std::string& bundle, const std::string& above = "") {
    // Folders are walked at once, while files are only queued. `above` is the path within the
    // bundle so far: for "icons/coin.json" it is "icons/". A ".film" is tested first because it is
    // a folder that becomes a single file.
    for (const fs::path& file : List(folder)) {
      const std::string path = above + file.filename().string(), ending = file.extension().string();
      if (ending == ".film") {
        AddFilm(file, bundle, above + file.stem().string() + ".mp4");
      } else if (fs::is_directory(file)) {
        AddTree(file, bundle, path + "/");
      } else if (ending == ".svg") {
        // Captured by value, since the task runs long after this walk has returned.
        tasks.push_back([=, this] { DrawTextures(file, bundle, above); });
      } else if (IsPhoto(file)) {
        tasks.push_back(
            [=, this] { Put(file, bundle, above + file.stem().string() + ".png", PhotoAsPng(file)); });
      } else if (ending != ".table" || !fs::exists(fs::path(file).replace_extension(".svg"))) {
        // A ".table" beside a drawing of the same name belongs to that drawing and isn't packed;
        // other tables are packed as they are.
        tasks.push_back([=, this] { Put(file, bundle, path, Checked(file)); });
      }
    }
  }

  /// What nobody could read is better found now than in the game.
  static std::string Checked(const fs::path& file) {
    std::string bytes = ReadWhole(file);
    const std::string ending = file.extension().string();
    if (IsPhoto(file)) {
      // Reached by fetched photos only, as AddTree turns its own into PNG. The result is dropped:
      // what is answered are the file's own bytes.
      ReadPhoto(file);
    } else if (ending == ".json") {
      SoundPartOf(fs::path(file).replace_extension().string(), bytes,
                  [](const std::string& mistake) { throw PackError(mistake); });
    } else if (ending == ".prefab" || ending == ".asset") {
      try {
        // Parsed for its mistakes alone, which are reported with file and line, as in
        // "menu.prefab:12: ...".
        Json::Parse(bytes, {.relaxed = true});
      } catch (const JsonError& error) {
        throw PackError(fmt::format("{}:{}: {}", file.string(), error.Line(), error.Message()));
      }
    }
    return bytes;
  }

  std::vector<fs::path> FilesBelow(const fs::path& folder, std::string_view ending) {
    std::vector<fs::path> found;
    for (const fs::path& file : List(folder)) {
      // The ending is compared with the whole file name, so it may be longer than an extension,
      // like "_Dynamic_Sheet.xml".
      if (fs::is_directory(file))
        std::ranges::copy(FilesBelow(file, ending), std::back_inserter(found));
      else if (file.filename().string().ends_with(ending))
        found.push_back(file);
    }
    return found;
  }

  /// Those that are fetched may say anew what is built in.
  void CheckTexts() {
    for (const fs::path& language : List(content / "resources/localization"))
      CheckTextSheets(FilesBelow(language, ".xml"));
    CheckTextSheets(FilesBelow(content / "remote", "_Dynamic_Sheet.xml"));
  }

  /// When all that menus and popups may name has been made. By then each of them is known to be sound: one
  /// with a mistake would seem to lack what others name.
  void CheckPublished() {
    Published published;
    const auto add = [](auto& names, const std::string& path, const std::string& folder) {
      // Keeps what lies below the folder, without the folder: "Assets/Bundles/lobby/a.png" becomes
      // "a.png" for the bundle "lobby".
      if (path.starts_with(folder)) names.emplace_back(path.substr(folder.size()));
    };
    for (const auto& [name, bundle] : bundles) {
      // Makes an entry even for a bundle without files, so that its name is known.
      std::vector<fs::path>& assets = published.bundles[name];
      for (const ArchiveFile& file : bundle.files)
        add(assets, file.path, fmt::format("Assets/Bundles/{}/", name));
      if (bundle.type != "resource") continue;
      // A resource bundle's own list is empty, as its files went into the built-in resources; they
      // are picked out by their path.
      for (const ArchiveFile& file : resources) add(assets, file.path, fmt::format("Bundles/{}/", name));
    }
    for (const auto& [key, file] : remoteFiles)
      add(published.files, file.route + file.name, "liteconfig/content/");
    std::vector<fs::path> files = FilesBelow(content / "remote/liteconfig", ".json");
    std::ranges::copy(FilesBelow(content / "resources/configs/menus", ".json"), std::back_inserter(files));
    CheckPublishedNames(files, published);
  }

  /// For the cache: the names and bytes of those of the files that there are.
  static std::string Fingerprint(const std::vector<fs::path>& files) {
    std::string all;
    for (const fs::path& file : files) {
      // A file that isn't there, such as a drawing's optional ".table", adds no line, so its
      // coming or going changes the key too.
      if (fs::is_regular_file(file))
        all += fmt::format("{} {}\n", file.filename().string(), HashOf(ReadWhole(file)));
    }
    return all;
  }

  void PutCached(const fs::path& source, const std::string& madeFrom,
                 const std::function<PackedFiles()>& make) {
    // The key has to hold everything that the result depends on. That includes the bundle and
    // path, because the cached files carry them along; a key without them would put a file where
    // an earlier one belonged.
    for (PackedFile& file : cache.Get(madeFrom, make))
      Put(source, file.bundle, file.path, std::move(file.bytes));
  }

  void DrawTextures(const fs::path& svg, const std::string& bundle, const std::string& above) {
    const std::string drawn = Fingerprint({svg, fs::path(svg).replace_extension(".table")});
    PutCached(svg, fmt::format("textures {} {}\n{}{}", bundle, above, drawn, definitions), [&] {
      const SvgDrawing drawing(svg, definitions);
      PackedFiles textures;
      // One drawing can hold several pictures; each becomes a texture named by its row, not by the
      // file.
      for (size_t row = 0; row < drawing.Count(); row++)
        textures.push_back({bundle, above + drawing.Name(row) + ".png", WritePng(drawing.Draw(row).picture)});
      return textures;
    });
  }

  void AddFilm(const fs::path& folder, const std::string& bundle, const std::string& path) {
    // The folder is listed now and not in the task: List adds to `sources`, which has no lock.
    tasks.push_back([=, this, files = List(folder)] {
      PutCached(folder, fmt::format("film {} {}\n{}{}", bundle, path, Fingerprint(files), definitions),
                [&] { return PackedFiles{{bundle, path, MakeFilm(folder, definitions)}}; });
    });
  }

  void AddCollection(const fs::path& folder) {
    tasks.push_back([=, this, path = "art/" + folder.filename().string(), files = List(folder)] {
      // The bundle needn't be in the key by itself, since "collection.json", which names it, is
      // among the fingerprinted files.
      PutCached(folder, path + "\n" + Fingerprint(files) + definitions,
                [&] { return DrawCollection(path, files); });
    });
  }

  PackedFiles DrawCollection(const std::string& path, const std::vector<fs::path>& files) const {
    // Stays built in unless "collection.json" names a bundle. Files that are neither that, a
    // drawing nor a photo are passed over.
    std::string bundle = BUILT_IN;
    std::vector<std::function<DrawnSprite()>> makers;
    for (const fs::path& file : files) {
      if (file.filename() == "collection.json") {
        bundle = Json::Parse(Checked(file))["bundle"].Text();
      } else if (file.extension() == ".svg") {
        // Shared by the makers of all its rows, which keep it alive after this loop and may draw
        // from it on several threads at once.
        const auto drawing = std::make_shared<SvgDrawing>(file, definitions);
        for (size_t row = 0; row < drawing->Count(); row++)
          makers.push_back([=] { return drawing->Draw(row); });
      } else if (IsPhoto(file)) {
        makers.push_back([=] { return ReadPhotoSprite(file); });
      }
    }
    std::vector<DrawnSprite> sprites(makers.size());
    // Each maker fills its own place, so no lock is needed, and the sprites keep the order of
    // files and rows whichever is done first.
    ForAll(makers.size(), [&](size_t i) { sprites[i] = makers[i](); });
    PackedFiles sheets;
    for (ArchiveFile& file : PackSheets(path, std::move(sprites)))
      sheets.push_back({bundle, file.path, std::move(file.bytes)});
    return sheets;
  }

  void AddSounds(const fs::path& folder) {
    std::vector<fs::path> recipes, tables;
    for (const fs::path& file : List(folder)) {
      if (fs::is_directory(file)) {
        AddSounds(file);
      } else {
        (file.extension() == ".table" ? tables : recipes).push_back(file);
      }
    }
    // Comes after the whole folder is sorted into recipes and tables, because each key below needs
    // the complete list of tables.
    for (const fs::path& recipe : recipes) {
      if (recipe.extension() != ".sound") throw PackError(recipe.string() + ": is no \".sound\"");
      tasks.push_back([=, this] {
        // A change in one table makes all recipes of its folder anew; tables in other folders
        // don't count.
        PutCached(recipe, "sound " + Fingerprint({recipe}) + Fingerprint(tables),
                  [&] { return MakeSoundFiles(recipe); });
      });
    }
  }

  static PackedFiles MakeSoundFiles(const fs::path& recipe) {
    PackedFiles files;
    for (const MadeSound& sound : MakeSounds(recipe)) {
      // A recipe "click.sound" without places becomes "sounds/click" plus the ending, built in.
      // With places, the same bytes are put once into each.
      if (sound.places.empty())
        files.push_back({BUILT_IN, "sounds/" + recipe.stem().string() + sound.ending, sound.file});
      for (const auto& place : sound.places)
        files.push_back({place.bundle, place.path + sound.ending, sound.file});
    }
    return files;
  }

  void AddFonts() {
    const fs::path list = content / "fonts/fonts.table";
    if (!fs::exists(list)) return;
    sources.insert(list);
    const Table fonts = ReadTable(list);
    // The rows are read by position below, so the order of the columns matters as much as their
    // names.
    if (fonts.columns != std::vector<std::string>{"name", "file", "package"})
      throw PackError(list.string() + ": wants the columns name, file and package");
    for (const auto& row : fonts.rows) {
      const fs::path file = fs::path("/usr/share/fonts") / row[1];
      if (!fs::exists(file))
        throw PackError(
            fmt::format("{}: the font {} is missing; it comes with the package {}, which setup/install "
                        "installs",
                        list.string(), file.string(), row.back()));
      // Fonts lie outside the content folder, where List never comes, so they are noted here for
      // the build.
      sources.insert(file);
      Put(list, BUILT_IN, "fonts/" + row[0] + file.extension().string(), ReadWhole(file));
    }
  }

  void AddRemoteFiles(const fs::path& folder, const std::string& route) {
    for (const fs::path& file : List(folder)) {
      const std::string ending = file.extension().string();
      CheckName(file, file.filename().string());
      if (fs::is_directory(file) && ending != ".film") {
        AddRemoteFiles(file, route + file.filename().string() + "/");
        continue;
      }
      // The key has neither folder nor ending, so "a/coin.json" and "b/coin.svg" clash even though
      // their paths differ.
      const std::string key = file.stem().string();
      const std::string name = ending == ".svg"    ? key + ".png"
                               : ending == ".film" ? key + ".mp4"
                                                   : file.filename().string();
      const auto [added, isNew] = remoteFiles.try_emplace(key, RemoteFile{file, route, name, ""});
      if (!isNew)
        throw PackError(fmt::format("{}: there is another \"{}\": {}", file.string(), key,
                                    added->second.source.string()));
      // A map's entries stay where they are when others are added, so the reference holds until
      // the task runs. Each task writes only to its own entry and needs no lock.
      tasks.push_back([=, this, &bytes = added->second.bytes, filmParts = List(file)] {
        bytes = ending == ".svg"    ? WritePng(SvgDrawing(file, definitions).Draw(0).picture)
                : ending == ".film" ? RemoteFilm(file, filmParts)
                                    : Checked(file);
        // The name tested is that of the result, "coin.png" for "coin.svg", and the limit applies
        // to the bytes as they are fetched.
        if (IsPhoto(name) && bytes.size() > MAX_FETCHED_PICTURE_BYTES)
          throw PackError(fmt::format("{}: is a picture of {} bytes; the game fetches at most {}",
                                      file.string(), bytes.size(), MAX_FETCHED_PICTURE_BYTES));
      });
    }
  }

  std::string RemoteFilm(const fs::path& folder, const std::vector<fs::path>& parts) const {
    // Bundle and path are left blank, as only the bytes are used; the words "remote film" keep the
    // key apart from those of AddFilm.
    const auto make = [&] { return PackedFiles{{"", "", MakeFilm(folder, definitions)}}; };
    return cache.Get("remote film " + Fingerprint(parts) + definitions, make).at(0).bytes;
  }

  /// `path` lies within the bundle. May be called on any thread.
  void Put(const fs::path& source, const std::string& bundleName, const std::string& path,
           std::string bytes) {
    const std::lock_guard lock(packing);
    const bool isSound = path.ends_with(".aif") || path.ends_with(".ogg");
    // Both sound formats count as one asset: "sounds/click.ogg" is refused when "sounds/click.aif"
    // is there.
    const std::string asset = isSound ? fs::path(path).replace_extension(".sound").string() : path;
    // Compared in small letters, so "Icon.png" and "icon.png" in one bundle clash too.
    const auto [other, isNew] = madeFrom.emplace(ToLower(bundleName + ":" + asset), source);
    if (!isNew) {
      // In small letters, for either may have come first.
      const auto [first, second] = std::minmax(source, other->second);
      throw PackError(fmt::format("{}: makes \"{}\"{}, and so does {}", second.string(), ToLower(path),
                                  bundleName.empty() ? "" : " of the bundle \"" + bundleName + '"',
                                  first.string()));
    }
    if (bundleName == BUILT_IN) return void(resources.push_back({path, std::move(bytes)}));
    // Bundles from the walk were checked there; a new name can only come from a recipe or a
    // collection.
    if (!bundles.contains(bundleName)) CheckBundleName(source, bundleName);
    // Leaves a bundle that exists as it is, with its type, and makes a new one otherwise.
    Bundle& bundle = bundles.emplace(bundleName, Bundle{"exported"}).first->second;
    if (bundle.type == "resource")
      resources.push_back({fmt::format("Bundles/{}/{}", bundleName, path), std::move(bytes)});
    else
      bundle.files.push_back({fmt::format("Assets/Bundles/{}/{}", bundleName, path), std::move(bytes)});
  }

  void WriteAll() {
    // A map can't be reached by index, which ForAll needs, so its iterators are lined up first.
    std::vector<std::map<std::string, Bundle>::iterator> all;
    for (auto bundle = bundles.begin(); bundle != bundles.end(); ++bundle) all.push_back(bundle);
    std::vector<Json> entries(all.size());
    // Each call touches only its own bundle and entry; the entries join the manifest afterwards,
    // on this thread.
    ForAll(all.size(), [&](size_t i) { entries[i] = WriteBundle(all[i]->first, all[i]->second); });

    Json manifest = Json::Object();
    manifest.Set("RootUrl", "");
    manifest.Set("Bundles", Json::Object());
    for (size_t i = 0; i < all.size(); i++)
      manifest.Slot("Bundles").Set(all[i]->first, std::move(entries[i]));
    manifest.Set("Configs", Json::Object());
    for (const auto& [key, file] : remoteFiles) {
      manifest.Slot("Configs").Set(
          key, Json::Object({{"Route", file.route}, {"File", file.name}, {"Crc", HashOf(file.bytes)}}));
      Write("network/" + file.route + file.name, file.bytes);
    }
    // Comes last, because the hash covers the manifest as it is without this part.
    manifest.Set("Meta", Identity(manifest));
    const std::string text = manifest.Write();
    Write(fmt::format("network/{}.json", MANIFEST), text);
    // The game carries the same manifest within its resources, so it has to be added before their
    // archive is written.
    resources.push_back({fmt::format("Bundles/{}.json", MANIFEST), text});
    Write("data/resources.bundle", WriteArchive(std::move(resources)));
    Finish();
  }

  /// Answers the bundle's entry in the manifest, where every value is a text.
  Json WriteBundle(const std::string& name, Bundle& bundle) {
    // "_rooms/lounge" gives 7, thus the route "_rooms/" and the file "lounge.bundle". Without a
    // slash, npos + 1 wraps to 0 and the route is empty.
    const size_t slash = name.rfind('/') + 1;
    Json entry = Json::Object({{"Type", bundle.type}});
    // Its files are in the archive of the built-in resources, so it has no file, checksum or size
    // of its own.
    if (bundle.type == "resource") return entry;
    const std::string bytes = WriteArchive(std::move(bundle.files));
    const std::string route = name.substr(0, slash), file = name.substr(slash) + ".bundle";
    entry.Set("Route", route);
    entry.Set("File", file);
    entry.Set("Crc", HashOf(bytes));
    entry.Set("Size", std::to_string(bytes.size()));
    const std::string path = "assetbundles/" + route + file;
    // Also what is shipped: an older version of the game may lack it.
    Write("network/" + path, bytes);
    if (bundle.type == "included") Write("data/" + path, bytes);
    return entry;
  }

  /// The date stays for as long as the content does.
  Json Identity(const Json& manifest) const {
    const std::string hash = HashOf(manifest.Write());
    const fs::path before = out / "network" / fmt::format("{}.json", MANIFEST);
    if (fs::exists(before)) {
      const Json old = Json::ParseOrNone(ReadWhole(before))["Meta"];
      // With the same hash the old part is taken over whole, date included, and the manifest comes
      // out as it was.
      if (old["_Hash"].Text() == hash) return old;
    }
    const std::string date = fmt::format("{:%Y-%m-%d %H:%M}", fmt::gmtime(std::time(nullptr)));
    return Json::Object({{"_Date", date}, {"_Hash", hash}});
  }

  void Write(const std::string& path, std::string_view bytes) {
    WriteWhole(out / path, bytes);
    // Bundles are written in parallel; only the list of paths needs the lock, not the writing
    // itself.
    const std::lock_guard lock(packing);
    written.insert(path);
  }

  /// Its full path as the build reads it.
  static std::string InRule(const fs::path& file) {
    std::string path;
    for (const char letter : fs::absolute(file).string())
      path += (letter == ' ' ? "\\" : "") + std::string(1, letter);
    return path;
  }

  /// Takes away what an earlier run wrote and this one didn't, and tells the build what all was made from.
  void Finish() const {
    const fs::path list = out / "packed.list";
    // The old list has to be read before it is replaced below. Only files named in it are removed,
    // so anything else in the folder stays.
    if (fs::exists(list)) {
      std::ifstream in(list);
      for (std::string path; std::getline(in, path);)
        if (!written.contains(path)) fs::remove(out / path);
    }
    std::string lines, rule = InRule(list) + ":";
    for (const std::string& path : written) lines += path + "\n";
    for (const fs::path& source : sources) rule += " \\\n " + InRule(source);
    WriteWhole(out / "packed.d", rule + "\n");
    WriteWhole(list, lines);
    // The list is the target of the rule, so its time has to be that of this run, or the build
    // would take it for older than its sources.
    fs::last_write_time(list, fs::file_time_type::clock::now());
  }

  const fs::path content, out;
  const PackCache cache;
  // Set once at the start of Run and only read by the tasks, so it needs no lock.
  std::string definitions;
  std::map<std::string, Bundle> bundles;
  std::map<std::string, RemoteFile> remoteFiles;
  // What goes into the one built-in archive, resource bundles included.
  std::vector<ArchiveFile> resources;
  std::vector<std::function<void()>> tasks;
  // Guards `bundles`, `resources` and `madeFrom` while the tasks run, and `written` while the
  // bundles are written.
  std::mutex packing;
  /// The source of each asset.
  std::map<std::string, fs::path> madeFrom;
  // Has no lock, so it may only be added to outside the tasks.
  std::set<fs::path> sources;
  // Paths relative to `out`; whatever the last list names and this set lacks is deleted.
  std::set<std::string> written;
};

}  // namespace

void PackContent(const fs::path& content, const fs::path& out, const fs::path& cache) {
  ContentPacker(content, out, cache).Run();
}

}  // namespace Velmora
