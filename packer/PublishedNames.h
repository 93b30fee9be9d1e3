#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace Velmora {

/// What menus and popups may name.
struct Published {
  /// The assets of each bundle, by their paths in it.
  std::map<std::string, std::vector<std::filesystem::path>> bundles;
  /// What the game fetches one by one for them: "tip.png".
  std::vector<std::string> files;
};

/// Stops at a picture, a bundle, a room, a popup's place or a click's destination that one of these files
/// names and that isn't there. All else is checked by the form of each file alone.
void CheckPublishedNames(const std::vector<std::filesystem::path>& files, const Published& published);

}  // namespace Velmora
