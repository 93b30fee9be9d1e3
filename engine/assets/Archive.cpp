/*
 * Reads and writes zip archives in memory through libzip, and hashes bytes and files with XXH3.
 * Opening checks each entry's path and size before an Archive is handed out, and Read then fetches
 * entries by their index under a lock. WriteArchive sorts its files and gives them a fixed time,
 * so that neither the order of the input nor the clock changes the result. Reading reports failure
 * by an empty result, writing by an exception.
 */
#include "engine/assets/Archive.h"

#define XXH_INLINE_ALL
#include <fmt/format.h>
#include <fstream>
#include <set>
#include <stdexcept>
#include <xxhash.h>
#include <zip.h>

#include "engine/value/Text.h"

namespace Velmora {
namespace {

constexpr size_t MAX_ENTRIES = 50'000;
constexpr size_t MAX_PATH_LENGTH = 300;
// 128 MiB, or 134,217,728 bytes. Read allocates an entry's stated size up front, so this bounds
// what one entry can claim.
constexpr std::uint64_t MAX_ENTRY_BYTES = 128 << 20;

/// Compressed already, or hardly smaller when they are.
constexpr std::string_view STORED[] = {".sheet", ".png", ".aif", ".ogg", ".mp3", ".mp4"};

/// "A/b.txt": no way up or to the root, nothing that a file system or a log could stumble over.
bool IsPlainPath(std::string_view path) {
  if (path.empty() || path.size() > MAX_PATH_LENGTH || path.front() == '/' || path.back() == '/')
    return false;
  for (const char letter : path)
    if (static_cast<unsigned char>(letter) < ' ' || letter == '\\' || letter == ':') return false;
  // The added slashes make the first and last parts look like those in the middle, so one search
  // finds each case: "a/.." becomes "/a/../" and is refused, while "a..b" passes.
  const std::string framed = fmt::format("/{}/", path);
  return framed.find("//") == std::string::npos && framed.find("/./") == std::string::npos &&
         framed.find("/../") == std::string::npos;
}

// Takes over the source in either case: libzip owns it once the archive is open, and leaves it to
// the caller on failure, so it is freed here. A null source gives null.
zip_t* OpenZip(zip_source_t* source, int flags) {
  zip_t* opened = source ? zip_open_from_source(source, flags, nullptr) : nullptr;
  if (!opened && source) zip_source_free(source);
  return opened;
}

std::string DigitsOf(XXH128_hash_t hash) { return fmt::format("{:016x}{:016x}", hash.high64, hash.low64); }

void CheckPaths(const std::vector<ArchiveFile>& files) {
  std::set<std::string> known;
  for (const ArchiveFile& file : files) {
    if (!IsPlainPath(file.path))
      throw std::runtime_error(fmt::format("\"{}\" can't be a path in an archive", file.path));
    // "A.png" and "a.png" would overwrite each other on a file system that ignores case.
    if (!known.insert(ToLower(file.path)).second)
      throw std::runtime_error(fmt::format("but for letter case, two files are called \"{}\"", file.path));
  }
}

std::string ReadBack(zip_source_t* written) {
  std::string bytes;
  zip_stat_t stat;
  if (zip_source_stat(written, &stat) != 0 || zip_source_open(written) != 0)
    throw std::runtime_error("the archive can't be read back");
  bytes.resize(stat.size);
  const zip_int64_t read = zip_source_read(written, bytes.data(), bytes.size());
  zip_source_close(written);
  if (read != zip_int64_t(bytes.size())) throw std::runtime_error("the archive can't be read back");
  return bytes;
}

}  // namespace

std::unique_ptr<Archive> Archive::Open(std::string bytes) {
  if (bytes.empty()) return nullptr;  // libzip takes nothing for an archive without files
  std::unique_ptr<Archive> archive(new Archive);
  // The bytes must reach their final place before the source is made, because libzip reads them
  // there without a copy. They live as long as the archive does.
  archive->bytes = std::move(bytes);
  const bool good =
      archive->Open(zip_source_buffer_create(archive->bytes.data(), archive->bytes.size(), 0, nullptr));
  return good ? std::move(archive) : nullptr;
}

std::unique_ptr<Archive> Archive::OpenFile(const std::string& file) {
  std::unique_ptr<Archive> archive(new Archive);
  return archive->Open(zip_source_file_create(file.c_str(), 0, -1, nullptr)) ? std::move(archive) : nullptr;
}

// May return false with the zip still open; the callers then drop the Archive, whose destructor
// closes it.
bool Archive::Open(zip_source* source) {
  opened = OpenZip(source, ZIP_RDONLY | ZIP_CHECKCONS);
  if (!opened) return false;
  const zip_int64_t count = zip_get_num_entries(opened, 0);
  if (count > zip_int64_t(MAX_ENTRIES)) return false;
  for (zip_int64_t i = 0; i < count; i++) {
    zip_stat_t stat;
    // libzip fills in only what it knows, so a name or size counts only when its flag is set.
    constexpr auto NEEDED = ZIP_STAT_NAME | ZIP_STAT_SIZE;
    if (zip_stat_index(opened, zip_uint64_t(i), 0, &stat) != 0 || (stat.valid & NEEDED) != NEEDED ||
        stat.size > MAX_ENTRY_BYTES || !IsPlainPath(stat.name))
      return false;
    // Entries keep libzip's order, so a position in this list is also the index that Read passes
    // on.
    entries.push_back({stat.name, stat.size});
  }
  return true;
}

Archive::~Archive() {
  // The archive is only read, so it is let go without writing anything back.
  if (opened) zip_discard(opened);
}

std::optional<std::string> Archive::Read(size_t entry) const {
  // An open zip can't be used by several threads at once, so reads take turns.
  const std::lock_guard lock(reading);
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(opened, entry, 0), zip_fclose);
  if (!file) return {};
  std::string read(entries[entry].size, '\0');
  if (zip_fread(file.get(), read.data(), read.size()) != zip_int64_t(read.size())) return {};
  // Only at the end does libzip compare the checksum.
  char more;
  // Zero means a proper end. One more byte means that the entry is longer than stated, and a
  // negative result an error such as a wrong checksum; both give an empty optional.
  if (zip_fread(file.get(), &more, 1) != 0) return {};
  return read;
}

std::string WriteArchive(std::vector<ArchiveFile> files) {
  std::sort(files.begin(), files.end(), [](const auto& a, const auto& b) { return a.path < b.path; });
  CheckPaths(files);

  // libzip writes nothing at all for no files; this is the end that every archive has.
  if (files.empty()) return "PK\5\6" + std::string(18, '\0');

  zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  zip_t* writing = OpenZip(target, ZIP_CREATE | ZIP_TRUNCATE);
  if (!writing) throw std::runtime_error("no archive can be made");
  // Closing or discarding the zip gives up its hold on the target. This extra one keeps the
  // written bytes alive for ReadBack, and held releases it on each way out, exceptions included.
  zip_source_keep(target);
  const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> held(target, zip_source_free);
  const auto check = [&](bool good) {
    if (good) return;
    // The text belongs to the zip, so it is copied before the zip is discarded.
    const std::string why = zip_strerror(writing);
    zip_discard(writing);
    throw std::runtime_error("the archive can't be written: " + why);
  };
  for (const ArchiveFile& file : files) {
    // Only points to the bytes; they are read in zip_close, so files must stay unchanged until
    // then.
    zip_source_t* source = zip_source_buffer(writing, file.bytes.data(), file.bytes.size(), 0);
    const zip_int64_t index = zip_file_add(writing, file.path.c_str(), source, ZIP_FL_ENC_UTF_8);
    // A source that was not added still belongs to this function, and must be freed before check
    // throws.
    if (index < 0) zip_source_free(source);
    check(index >= 0);
    const bool stored = std::any_of(std::begin(STORED), std::end(STORED),
                                    [&](std::string_view ending) { return file.path.ends_with(ending); });
    check(zip_set_file_compression(writing, zip_uint64_t(index), stored ? ZIP_CM_STORE : ZIP_CM_DEFLATE, 0) ==
          0);
    // A zip date holds the years since 1980 from bit 9, the month from bit 5 and the day below: 1
    // << 5 | 1 is 33, the first of January.
    constexpr zip_uint16_t MIDNIGHT = 0, FIRST_DAY_OF_1980 = 1 << 5 | 1;
    check(zip_file_set_dostime(writing, zip_uint64_t(index), MIDNIGHT, FIRST_DAY_OF_1980, 0) == 0);
  }
  // Compression and writing happen here. On failure the zip stays open, so check can still ask it
  // for the reason and discard it.
  check(zip_close(writing) == 0);
  return ReadBack(target);
}

std::string HashOf(std::string_view bytes) { return DigitsOf(XXH3_128bits(bytes.data(), bytes.size())); }

std::string HashOfFile(const std::string& file) {
  std::ifstream content(file, std::ios::binary);
  XXH3_state_t state;
  XXH3_128bits_reset(&state);
  // A short last piece fails the read but still counts through gcount: 100,000 bytes come as
  // 65,536, then 34,464, then none. An empty file ends at eof and gets a hash, whereas one that
  // can't be opened never reaches eof and gives an empty string.
  for (char piece[1 << 16]; content.read(piece, sizeof piece).gcount() > 0;)
    XXH3_128bits_update(&state, piece, content.gcount());
  return content.eof() ? DigitsOf(XXH3_128bits_digest(&state)) : "";
}

}  // namespace Velmora
