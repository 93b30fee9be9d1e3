#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace Velmora {

/// What menus and popups may name.
struct Published {
  /// The assets of each bundle, by their paths in it without ending.
  std::map<std::string, std::vector<std::string>> bundles;
  /// What the game fetches one by one for them: "tip.png".
  std::vector<std::string> files;
};

/// Stops at a picture, a bundle or a popup's place that one of these files names and that isn't there. All
/// else is checked by the form of each file alone.
void CheckPublishedNames(const std::vector<std::filesystem::path>& files, const Published& published);

}  // namespace Velmora
