#include <fmt/format.h>
#include <malloc.h>

#include "engine/assets/PictureFile.h"
#include "packer/Content.h"
#include "packer/Files.h"
#include "packer/SoundRecipe.h"
#include "packer/SvgDrawing.h"

using namespace Velmora;

namespace {

/// The definitions that a drawing shares with the others: the nearest above it, also for one in a bundle.
std::string SharedDefinitionsFor(const std::filesystem::path& svg) {
  for (auto folder = std::filesystem::absolute(svg).parent_path(); folder.has_relative_path();
       folder = folder.parent_path())
    for (const char* file : {"shared.defs", "art/shared.defs"})
      if (std::filesystem::exists(folder / file)) return ReadWhole(folder / file);
  return "";
}

/// Beside the compiler's, so that all checkouts share it.
std::filesystem::path CacheFolder() {
  if (const char* caches = std::getenv("XDG_CACHE_HOME"))
    return std::filesystem::path(caches) / "velmora-packer";
  const char* home = std::getenv("HOME");
  return home ? std::filesystem::path(home) / ".cache/velmora-packer" : "";
}

/// Draws one row of a drawing, named or else the first.
int DrawOne(const std::filesystem::path& svg, const std::filesystem::path& out, std::string_view rowName) {
  const SvgDrawing drawing(svg, SharedDefinitionsFor(svg));
  for (size_t row = 0; row < drawing.Count(); row++) {
    if (!rowName.empty() && drawing.Name(row) != rowName) continue;
    WriteWhole(out, WritePng(drawing.Draw(row).picture));
    return 0;
  }
  throw PackError(fmt::format("{}: no row \"{}\"", svg.string(), rowName));
}

/// Makes one sound of a recipe, named by its table's first column or else the first.
int PlayOne(const std::filesystem::path& recipe, const std::filesystem::path& out, std::string_view rowName) {
  for (const MadeSound& sound : MakeSounds(recipe)) {
    if (!rowName.empty() && sound.row != rowName) continue;
    WriteWhole(out, WriteWav(sound.mix, sound.peak, sound.stereo));
    return 0;
  }
  throw PackError(fmt::format("{}: no row \"{}\"", recipe.string(), rowName));
}

}  // namespace

int main(int count, char** words) {
  // Pictures come and go by the hundred; fetching their memory anew each time takes longer than drawing them.
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  const std::vector<std::string_view> arguments(words + 1, words + count);
  try {
    if (arguments.size() >= 3 && arguments.size() <= 4) {
      const std::string_view row = arguments.size() == 4 ? arguments[3] : "";
      if (arguments[0] == "--sprite") return DrawOne(arguments[1], arguments[2], row);
      if (arguments[0] == "--sound") return PlayOne(arguments[1], arguments[2], row);
    }
    if (arguments.size() == 2 && !arguments[0].starts_with('-')) {
      PackContent(arguments[0], arguments[1], CacheFolder());
      return 0;
    }
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
  fmt::print(stderr,
             "packer CONTENT OUT                       packs the folder CONTENT into the folder OUT\n"
             "packer --sprite FILE.svg OUT.png [ROW]   draws one drawing for a look\n"
             "packer --sound FILE.sound OUT.wav [ROW]  makes one sound to listen to\n");
  return 2;
}

#if __has_feature(address_sanitizer)
// The font library keeps its lists for good.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\n"; }
#endif
