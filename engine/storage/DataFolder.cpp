/*
 * Reads, writes and deletes files below a root folder by names that may come from outside. The
 * methods that take a name first turn it into a path with PathOf and do nothing when that refuses
 * it; the free functions take finished paths and check no names. Writing goes through ReplaceFile,
 * which fills a temporary copy and renames it, and RemoveUnfinishedCopies knows such copies by
 * their ending.
 */
#include "engine/storage/DataFolder.h"

#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Velmora {
namespace {

constexpr std::size_t LONGEST_NAME = 200;

bool IsPlainLetter(char letter) {
  return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
         (letter >= '0' && letter <= '9') ||
         std::string_view(" _-.+@").find(letter) != std::string_view::npos;
}

bool WriteAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    // A write may take fewer bytes than asked, so the rest goes round again.
    bytes.remove_prefix(written);
  }
  return true;
}

}  // namespace

bool IsPlainName(std::string_view name) {
  // Refusing a dot in front also rules out "." and "..", and with them a way up the tree.
  return !name.empty() && name.size() <= LONGEST_NAME && name.front() != '.' &&
         std::ranges::all_of(name, IsPlainLetter);
}

std::optional<std::filesystem::path> DataFolder::PathOf(std::string_view name) const {
  std::filesystem::path path = root;
  while (true) {
    // "videos/intro.mp4" is checked as "videos", then "intro.mp4". A slash in front, at the end or
    // doubled leaves an empty part, which is refused.
    const std::size_t slash = name.find('/');
    const std::string_view part = name.substr(0, slash);
    if (!IsPlainName(part)) return std::nullopt;
    path /= part;
    if (slash == std::string_view::npos) return path;
    name.remove_prefix(slash + 1);
  }
}

bool DataFolder::Exists(std::string_view name) const {
  const auto path = PathOf(name);
  std::error_code ignored;
  return path && std::filesystem::is_regular_file(*path, ignored);
}

std::optional<std::string> DataFolder::Read(std::string_view name, std::size_t limit) const {
  const auto path = PathOf(name);
  return path ? ReadFile(*path, limit) : std::nullopt;
}

bool DataFolder::Write(std::string_view name, std::string_view bytes) const {
  const auto path = PathOf(name);
  if (!path) return false;
  std::error_code error;
  // A folder that exists already is no error, so `error` decides and not the return value.
  std::filesystem::create_directories(path->parent_path(), error);
  return !error && ReplaceFile(*path, bytes);
}

bool DataFolder::Delete(std::string_view name) const {
  const auto path = PathOf(name);
  std::error_code ignored;
  // Asked first because remove would also take an empty folder.
  return path && std::filesystem::is_regular_file(*path, ignored) && std::filesystem::remove(*path, ignored);
}

void DataFolder::DeleteOldest(std::string_view name, std::uintmax_t mostBytes) const {
  struct File {
    std::filesystem::file_time_type written;
    std::uintmax_t bytes;
    std::filesystem::path path;
  };
  const auto path = PathOf(name);
  if (!path) return;
  std::vector<File> files;
  std::uintmax_t bytes = 0;
  std::error_code error;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(*path, error)) {
    if (!entry.is_regular_file(error)) continue;
    files.push_back({entry.last_write_time(error), entry.file_size(error), entry});
    bytes += files.back().bytes;
  }
  std::ranges::sort(files, {}, &File::written);
  // With 6 bytes allowed and files of 5, 3 and 4 from oldest to newest, the sum goes from 12 to 7
  // to 4, and the newest stays.
  for (const File& file : files) {
    if (bytes <= mostBytes) break;
    bytes -= file.bytes;
    std::filesystem::remove(file.path, error);
  }
}

DataFolders DataFolders::OfThisRun() {
  const auto variable = [](const char* name) {
    const char* value = std::getenv(name);
    return std::filesystem::path(value ? value : "");
  };
  std::error_code ignored;
  const auto program = std::filesystem::read_symlink("/proc/self/exe", ignored);
  auto home = variable("XDG_DATA_HOME");
  // An unset or relative XDG_DATA_HOME counts as none.
  if (!home.is_absolute()) home = variable("HOME") / ".local/share";
  return {DataFolder(program.parent_path() / "data"), DataFolder(home / "velmora")};
}

std::optional<std::string> ReadFile(const std::filesystem::path& path, std::size_t limit) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return std::nullopt;
  struct stat facts{};
  std::optional<std::string> bytes;
  // The limit is checked before memory is taken for the content.
  if (fstat(file, &facts) == 0 && S_ISREG(facts.st_mode) &&
      static_cast<std::size_t>(facts.st_size) <= limit) {
    bytes.emplace(facts.st_size, '\0');
    std::size_t filled = 0;
    while (filled < bytes->size()) {
      const ssize_t got = read(file, bytes->data() + filled, bytes->size() - filled);
      if (got < 0 && errno == EINTR) continue;
      if (got <= 0) break;
      filled += got;
    }
    // The file became shorter while it was read, or reading failed; a part is not handed out.
    if (filled < bytes->size()) bytes.reset();
  }
  close(file);
  return bytes;
}

void RemoveUnfinishedCopies(const std::filesystem::path& path) {
  std::error_code ignored;
  for (const auto& entry : std::filesystem::directory_iterator(path.parent_path(), ignored)) {
    // For "a.txt" this finds "a.txt.Ab12Cd": its stem is "a.txt" and its ending has 7 characters
    // with the dot.
    const bool isCopy = entry.path().stem() == path.filename() &&
                        entry.path().extension().string().size() == std::strlen(".XXXXXX");
    if (isCopy) std::filesystem::remove(entry, ignored);
  }
}

bool ReplaceFile(const std::filesystem::path& path, std::string_view bytes, FileAccess access) {
  // Beside the old file, because rename can't move across file systems.
  std::string fresh = path.string() + ".XXXXXX";
  const int file = mkostemp(fresh.data(), O_CLOEXEC);  // readable by the owner only
  if (file < 0) return false;
  // A lost secret is a lost account, so that one waits for the disk.
  const bool written =
      WriteAll(file, bytes) && (access == FileAccess::OwnerOnly ? fsync(file) : fchmod(file, 0644)) == 0;
  // Closed whether or not the writing went well; close itself can still report a failed write.
  const bool closed = close(file) == 0;
  if (written && closed && rename(fresh.c_str(), path.c_str()) == 0) return true;
  unlink(fresh.c_str());
  return false;
}

}  // namespace Velmora
