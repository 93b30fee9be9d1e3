#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace Velmora {

/// A sound made from its recipe. content/README.md tells how a recipe is written.
struct MadeSound {
  struct Place {
    std::string bundle, path;
  };
  /// Where it is packed; nowhere means the built-in resources, under the recipe's own name.
  std::vector<Place> places;
  /// Music is ".ogg", all else ".aif".
  std::string file, ending;
};

MadeSound MakeSound(const std::filesystem::path& recipe);

}  // namespace Velmora
