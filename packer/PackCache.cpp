/*
 * Keeps packed files on disk under a hash of the packer and its sources. Get returns a readable
 * entry and renews its time; otherwise it makes the files and tries to store them. Sweep goes by
 * that time to remove old entries. An empty `folder` means that nothing is stored.
 */
#include "packer/PackCache.h"

#include <fmt/format.h>
#include <fstream>
#include <unistd.h>

#include "engine/assets/Archive.h"
#include "packer/Files.h"

namespace Velmora {
namespace {

namespace fs = std::filesystem;

constexpr std::chrono::days KEPT_DAYS(14);

// An entry is the number of its files, and each text of each behind its length.

void WriteEntry(std::ostream& out, const PackedFiles& files) {
  // Lengths let the texts hold any bytes: one file of "ui", "a" and "xyz" gives 1, 2, "ui" 1, "a"
  // 3, "xyz", with a line break after each number.
  out << files.size() << '\n';
  for (const PackedFile& file : files) {
    for (const std::string* text : {&file.bundle, &file.path, &file.bytes})
      out << text->size() << '\n' << *text;
  }
}

std::optional<PackedFiles> ReadEntry(const fs::path& entry) {
  std::error_code isMissing;
  const std::size_t entrySize = fs::file_size(entry, isMissing);
  std::ifstream in(entry, std::ios::binary);
  const auto readNumber = [&] {
    std::size_t number = 0;
    // No count or length can exceed the entry's own size, so a damaged entry fails here instead of
    // asking for huge memory. The failure sticks, and the whole entry is then made anew.
    if (!(in >> number).ignore() || number > entrySize) in.setstate(std::ios::failbit);
    return in ? number : 0;
  };
  PackedFiles files(readNumber());
  for (PackedFile& file : files) {
    for (std::string* text : {&file.bundle, &file.path, &file.bytes}) {
      text->resize(readNumber());
      in.read(text->data(), std::streamsize(text->size()));
    }
  }
  return in ? std::optional(std::move(files)) : std::nullopt;
}

}  // namespace

PackCache::PackCache(fs::path wanted) {
  std::error_code isReadOnly;
  if (!wanted.empty()) fs::create_directories(wanted, isReadOnly);
  if (wanted.empty() || isReadOnly) return;
  folder = std::move(wanted);
  // A changed packer gets other keys, so it doesn't take up what an older one made.
  packerHash = HashOf(ReadWhole("/proc/self/exe"));
}

PackedFiles PackCache::Get(const std::string& sources, const std::function<PackedFiles()>& make) const {
  if (folder.empty()) return make();
  const fs::path entry = folder / HashOf(packerHash + sources);
  std::error_code ignored;  // a cache that can't be written only costs time
  if (std::optional<PackedFiles> kept = ReadEntry(entry)) {
    fs::last_write_time(entry, fs::file_time_type::clock::now(), ignored);
    return std::move(*kept);
  }
  PackedFiles made = make();
  // The thread's number keeps simultaneous writers apart, and the rename shows readers only a
  // complete entry.
  const fs::path beside = fmt::format("{}.{}", entry.string(), gettid());
  std::ofstream out(beside, std::ios::binary);
  WriteEntry(out, made);
  out.close();
  if (out) fs::rename(beside, entry, ignored);
  return made;
}

void PackCache::Sweep() const {
  std::error_code ignored;
  for (const auto& entry : fs::directory_iterator(folder, ignored)) {
    if (entry.last_write_time(ignored) < fs::file_time_type::clock::now() - KEPT_DAYS)
      fs::remove(entry, ignored);
  }
}

}  // namespace Velmora
