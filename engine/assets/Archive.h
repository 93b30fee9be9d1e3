#pragma once
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct zip;
struct zip_source;

namespace Velmora {

/// A packed tree of files: a plain zip file. It may come from anywhere; what is damaged, too
/// large or badly named isn't opened.
class Archive {
 public:
  struct Entry {
    std::string path;
    std::uint64_t size;
  };

  static std::unique_ptr<Archive> Open(std::string bytes);
  /// Reads of the file only what is asked for.
  static std::unique_ptr<Archive> OpenFile(const std::string& file);
  ~Archive();

  const std::vector<Entry>& Entries() const { return entries; }
  /// The file's bytes; none when they are damaged. May be called on any thread.
  std::optional<std::string> Read(size_t entry) const;

 private:
  Archive() = default;
  bool Open(zip_source* source);

  std::string bytes;
  zip* opened = nullptr;
  std::vector<Entry> entries;
  mutable std::mutex reading;
};

/// One file of an archive, in memory.
struct ArchiveFile {
  std::string path, bytes;
};

/// The same files give the same bytes, whatever their order. Throws when a name couldn't be read back.
std::string WriteArchive(std::vector<ArchiveFile> files);

/// 32 hexadecimal digits that tell contents apart.
std::string HashOf(std::string_view bytes);
/// The same of a file's content, which it reads piece by piece; empty when it can't be read.
std::string HashOfFile(const std::string& file);

}  // namespace Velmora
