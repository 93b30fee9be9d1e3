#pragma once
#include <compare>
#include <string>

namespace Velmora {

/// Which asset of which bundle. The game doesn't use it yet.
struct AssetData {
  std::string bundle, asset;
  auto operator<=>(const AssetData&) const = default;
  /// The bundle's name brings its slash along.
  std::string Path() const { return bundle + asset; }
  std::string ToString() const { return "AssetData(Bundle: \"" + bundle + "\", Asset: \"" + asset + "\")"; }
};

}  // namespace Velmora
