#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/storage/DataFolder.h"

namespace Velmora {

class Bundle;

/// Downloaded bundles on this device, each known by its address and version. What is damaged or wasn't used
/// for too long isn't there. Where there is no more room, those go that were used longest ago; but none that
/// has just been used, nor in a run's first hour one that the run before has used: this one will want it,
/// too, and each start would fetch them all anew.
class BundleCache {
 public:
  static constexpr std::int64_t DEFAULT_EXPIRY_SECONDS = 30 * 24 * 3600;

  explicit BundleCache(const std::filesystem::path& folder);

  /// How long a bundle stays after its last use.
  std::int64_t expirySeconds = DEFAULT_EXPIRY_SECONDS;
  /// What all of them may take on the disk, and those that found no place there in memory.
  std::uintmax_t mostBytes = std::uintmax_t(1) << 30, mostBytesInMemory = 256 << 20;
  /// What they leave of the disk to all else.
  std::uintmax_t spareBytes = 1 << 20;

  bool IsCached(std::string_view address, std::string_view version);
  /// Counts as a use. None when it isn't cached.
  std::shared_ptr<Bundle> Open(std::string_view address, std::string_view version);
  /// False when the disk has no room or forbids it; it is kept in memory then, for this run.
  bool Store(std::string_view address, std::string_view version, std::string_view bytes);
  void Clear();

 private:
  struct Entry {
    /// "<key>-<hash of the content>.bundle"
    std::string file;
    std::uintmax_t bytes = 0;
    std::int64_t usedSeconds = 0;
    /// Its content was compared with the hash in this run.
    bool checked = false;
    /// Where there is no file.
    std::shared_ptr<Bundle> inMemory;
  };
  using Entries = std::map<std::string, Entry>;

  void DropExpired();
  /// For so many bytes more. False, and all stay, when those that may go aren't enough.
  bool MakeRoom(std::uintmax_t bytes, bool inMemory);
  /// On the disk, for these.
  std::uintmax_t FreeBytes() const;
  Entries::iterator Drop(Entries::iterator entry);
  /// Drops it otherwise.
  bool IsWhole(Entries::iterator entry);

  const DataFolder folder;
  const std::int64_t begunSeconds;
  std::int64_t lastRunSeconds;  // when it began
  Entries entries;              // by a hash of address and version
};

}  // namespace Velmora
