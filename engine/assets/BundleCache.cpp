/*
 * Keeps bundles as files whose names hold the key and a hash of the content, so that a new run can
 * rebuild `entries` from the folder alone. A file's date records its last use across runs.
 * IsCached, Open and Store first drop what has expired; the first two then let IsWhole compare
 * content and name, while Store makes room before it writes. What finds no place on the disk lives
 * in its entry's `inMemory`.
 */
#include "engine/assets/BundleCache.h"

#include <chrono>

#include "engine/assets/Archive.h"
#include "engine/assets/Bundle.h"
#include "engine/value/DateTime.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view ENDING = ".bundle";
constexpr size_t HASH_LENGTH = 32;
// 32 digits of key, a dash, 32 digits of content hash and 7 characters of ending: 72, with the
// ending at 65.
constexpr size_t NAME_LENGTH = 2 * HASH_LENGTH + 1 + ENDING.size();
constexpr std::int64_t JUST_NOW_SECONDS = 3600;
/// An empty file, dated when the last run began.
constexpr const char* BEGUN = "begun";

// The version's letter case is ignored, the address's isn't. The line break keeps the pairs "1",
// "23" and "12", "3" apart.
std::string KeyOf(std::string_view address, std::string_view version) {
  return HashOf(ToLower(version).append("\n").append(address));
}

/// Seconds since 1970.
std::int64_t Now() { return UtcNow().UnixSeconds(); }

fs::file_time_type ToFileTime(std::int64_t seconds) {
  return fs::file_time_type::clock::from_sys(std::chrono::sys_seconds(std::chrono::seconds(seconds)));
}

std::int64_t FromFileTime(fs::file_time_type time) {
  return std::chrono::floor<std::chrono::seconds>(fs::file_time_type::clock::to_sys(time))
      .time_since_epoch()
      .count();
}

}  // namespace

BundleCache::BundleCache(const fs::path& path) : folder(path), begunSeconds(Now()) {
  std::error_code error;
  fs::create_directories(path, error);
  const auto lastRun = fs::last_write_time(path / BEGUN, error);
  // The old date must be read before it is overwritten below. Without one this counts as the first
  // run; a date in the future is cut to now.
  lastRunSeconds = error ? begunSeconds : std::min(begunSeconds, FromFileTime(lastRun));
  if (error) folder.Write(BEGUN, "");
  fs::last_write_time(path / BEGUN, ToFileTime(begunSeconds), error);
  for (const auto& file : fs::directory_iterator(path, error)) {
    const std::string name = file.path().filename().string();
    if (name.find(ENDING) != NAME_LENGTH - ENDING.size()) continue;
    if (name.size() > NAME_LENGTH) {
      folder.Delete(name);  // half a file of a run that broke off
      continue;
    }
    const auto time = file.last_write_time(error);
    entries[name.substr(0, HASH_LENGTH)] = {name, file.file_size(error), FromFileTime(time)};
  }
}

// Doesn't count as a use, but the first call in a run may read the whole file, and a damaged one
// is dropped.
bool BundleCache::IsCached(std::string_view address, std::string_view version) {
  DropExpired();
  const auto entry = entries.find(KeyOf(address, version));
  return entry != entries.end() && IsWhole(entry);
}

std::shared_ptr<Bundle> BundleCache::Open(std::string_view address, std::string_view version) {
  DropExpired();
  const auto entry = entries.find(KeyOf(address, version));
  if (entry == entries.end() || !IsWhole(entry)) return nullptr;
  entry->second.usedSeconds = Now();
  if (entry->second.inMemory) return entry->second.inMemory;
  std::error_code ignored;
  fs::last_write_time(folder.Root() / entry->second.file, ToFileTime(Now()), ignored);
  std::shared_ptr<Bundle> bundle = Bundle::OpenFile(folder.Root() / entry->second.file);
  // The hash matched, yet the file opens as no bundle, so later calls would fare no better with
  // it.
  if (!bundle) Drop(entry);
  return bundle;
}

bool BundleCache::Store(std::string_view address, std::string_view version, std::string_view bytes) {
  DropExpired();
  const std::string key = KeyOf(address, version), name = key + "-" + HashOf(bytes) + std::string(ENDING);
  // The old one goes first, so that its bytes don't count against the new one.
  if (const auto old = entries.find(key); old != entries.end()) Drop(old);
  if (!MakeRoom(bytes.size(), false) || !folder.Write(name, bytes)) {
    MakeRoom(bytes.size(), true);
    // `name` stands here without a file; `checked` is true so that IsWhole doesn't look for one.
    if (auto bundle = Bundle::Open(std::string(bytes)))
      entries[key] = {name, bytes.size(), Now(), true, std::move(bundle)};
    return false;
  }
  std::error_code ignored;
  fs::last_write_time(folder.Root() / name, ToFileTime(Now()), ignored);
  entries[key] = {name, bytes.size(), Now(), true};
  return true;
}

void BundleCache::Clear() {
  for (auto entry = entries.begin(); entry != entries.end();) entry = Drop(entry);
}

void BundleCache::DropExpired() {
  const std::int64_t oldest = Now() - expirySeconds;
  for (auto entry = entries.begin(); entry != entries.end();)
    entry = entry->second.usedSeconds < oldest ? Drop(entry) : std::next(entry);
}

// Counts first and drops afterwards, beginning with the longest unused. With a limit of 1024 MiB,
// 1000 taken and 100 wanted, files of 50 and 60 go: 1050 is still too much, 990 fits. In memory it
// succeeds even when all others are gone and the new one alone exceeds the limit.
bool BundleCache::MakeRoom(std::uintmax_t bytes, bool inMemory) {
  std::vector<Entries::iterator> others;
  std::uintmax_t taken = 0;
  for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
    if (bool(entry->second.inMemory) != inMemory) continue;
    taken += entry->second.bytes;
    others.push_back(entry);
  }
  std::ranges::sort(others, {}, [](auto entry) { return entry->second.usedSeconds; });
  // Dropped files give their bytes back to the disk, so the taken bytes count as available.
  const std::uintmax_t most = inMemory ? mostBytesInMemory : std::min(mostBytes, taken + FreeBytes());
  const std::int64_t justNow = Now() - JUST_NOW_SECONDS;
  // A run begun 10 minutes ago spares what was used since the run before began; one begun 2 hours
  // ago, what was used in the last hour.
  const std::int64_t lately = begunSeconds > justNow ? lastRunSeconds : justNow;
  const auto mayGo = [=](auto entry) { return inMemory || entry->second.usedSeconds < lately; };
  auto staying = others.begin();
  while (taken + bytes > most && staying != others.end() && mayGo(*staying))
    taken -= (*staying++)->second.bytes;
  if (taken + bytes > most && !inMemory) return false;
  std::for_each(others.begin(), staying, [this](auto entry) { Drop(entry); });
  return true;
}

std::uintmax_t BundleCache::FreeBytes() const {
  std::error_code error;
  const std::uintmax_t available = fs::space(folder.Root(), error).available;
  // The numbers are unsigned: without the comparison, too little space would wrap round to a huge
  // amount.
  return error || available < spareBytes ? 0 : available - spareBytes;
}

// Returns the next entry so that a loop can go on; `entry` itself is invalid afterwards.
BundleCache::Entries::iterator BundleCache::Drop(Entries::iterator entry) {
  folder.Delete(entry->second.file);
  return entries.erase(entry);
}

bool BundleCache::IsWhole(Entries::iterator entry) {
  const std::string& file = entry->second.file;
  bool& checked = entry->second.checked;
  // An unreadable file gives an empty hash, which never equals the 32 digits that begin at 33,
  // after key and dash.
  if (!checked) checked = HashOfFile(folder.Root() / file) == file.substr(HASH_LENGTH + 1, HASH_LENGTH);
  if (checked) return true;
  Drop(entry);
  return false;
}

}  // namespace Velmora
