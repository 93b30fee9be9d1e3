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
  /// Music and speech are ".ogg", all else ".aif".
  std::string file, ending;
  /// The same as one channel, for a film.
  std::vector<float> samples;
};

/// One, or one for each row of the recipe's table.
std::vector<MadeSound> MakeSounds(const std::filesystem::path& recipe);

}  // namespace Velmora
