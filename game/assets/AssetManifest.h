#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace Velmora {

class ModelTable;

/// The content network's table of contents: all bundles and data files, where they lie below the content
/// root, and in which version. One copy is built in; the network's own, which may be newer, is laid over it.
struct AssetManifest {
  struct MetaData {
    std::string date, hash;
    void Describe(ModelTable& table);
  };
  struct Bundle {
    std::string route, file;
    /// The version, by which this device keeps it.
    std::string crc;
    std::string size;
    /// "resource", "included" or "exported".
    std::string type;
    void Describe(ModelTable& table);
  };
  struct Config {
    std::string route, file, crc;
    void Describe(ModelTable& table);
  };
  template <class T>
  using ByName = std::map<std::string, T, std::less<>>;

  std::string rootUrl;
  MetaData meta;
  ByName<Bundle> bundles;
  ByName<Config> configs;

  /// Empty when the text is no manifest.
  static AssetManifest Read(std::string_view json);

  /// Takes over what the content network's says; what it doesn't name stays, and so does what is built in.
  void UpdateAssetManifest(const AssetManifest& newer);
  /// "assetbundles/_games/chips.bundle", as it stands in an address; empty when a name in it could lead
  /// elsewhere.
  static std::string PathBelowRoot(std::string_view folder, std::string_view route, std::string_view file);
  void Describe(ModelTable& table);
};

}  // namespace Velmora
