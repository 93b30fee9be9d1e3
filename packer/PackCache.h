#pragma once
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace Velmora {

/// A packed asset and where it belongs.
struct PackedFile {
  std::string bundle, path, bytes;
};
using PackedFiles = std::vector<PackedFile>;

/// Keeps what took long to make, by the hash of all that it was made from. Checkouts may share the folder,
/// and use it at the same time.
class PackCache {
 public:
  /// Without a folder nothing is kept.
  explicit PackCache(std::filesystem::path folder = {});

  /// `sources` must hold everything on which the outcome depends, but for the packer itself.
  PackedFiles Get(const std::string& sources, const std::function<PackedFiles()>& make) const;
  /// Takes away what nobody has asked for in a fortnight.
  void Sweep() const;

 private:
  std::filesystem::path folder;
  std::string packerHash;
};

}  // namespace Velmora
