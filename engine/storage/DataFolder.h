#pragma once
#include <cstddef>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Velmora {

/// A folder of ours, shipped with the application or written by it. Files are named by relative paths such
/// as "videos/intro.mp4", which may come from outside: none leads out of the folder.
class DataFolder {
 public:
  static constexpr std::size_t DEFAULT_LIMIT = 64 << 20;

  explicit DataFolder(std::filesystem::path root) : root(std::move(root)) {}

  /// The one way from an outside name to a path; none unless each part of the name is a plain one.
  std::optional<std::filesystem::path> PathOf(std::string_view name) const;

  bool Exists(std::string_view name) const;
  /// None when there is no such file or it holds more than `limit` bytes.
  std::optional<std::string> Read(std::string_view name, std::size_t limit = DEFAULT_LIMIT) const;
  /// Creates the folders in between. Readers see the old file or the new one, never a part.
  bool Write(std::string_view name, std::string_view bytes) const;
  bool Delete(std::string_view name) const;
  /// Of the files below the folder `name`, until no more than so many bytes are left.
  void DeleteOldest(std::string_view name, std::uintmax_t mostBytes) const;

  const std::filesystem::path& Root() const { return root; }

 private:
  std::filesystem::path root;
};

/// The two folders that every run has.
struct DataFolders {
  DataFolder shipped;  ///< read only: what came with the application, the environment file among it
  DataFolder own;      ///< what this device keeps

  /// "data" beside the program, and "velmora" where the user's programs keep their data.
  static DataFolders OfThisRun();
};

/// One that is the same file on every system.
bool IsPlainName(std::string_view name);
/// What may stand in it, for who has to choose another.
constexpr std::string_view PLAIN_NAME =
    "up to 200 letters from a to z, digits, blanks and \"_-.+@\", and no dot in front";

enum class FileAccess { Normal, OwnerOnly };

/// Puts a new file in the place of an old one in one step; false when the disk is full or forbids it.
bool ReplaceFile(const std::filesystem::path& path, std::string_view bytes,
                 FileAccess access = FileAccess::Normal);
/// What `ReplaceFile` has left behind when it was killed half way.
void RemoveUnfinishedCopies(const std::filesystem::path& path);
std::optional<std::string> ReadFile(const std::filesystem::path& path, std::size_t limit);

}  // namespace Velmora
