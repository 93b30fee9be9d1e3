#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "packer/Synth.h"

namespace Velmora {

/// A sound made from its recipe. content/README.md tells how a recipe is written.
struct MadeSound {
  struct Place {
    std::string bundle, path;
  };
  /// Where it is packed; nowhere means the built-in resources, under the recipe's own name.
  std::vector<Place> places;
  /// Of its table's row: what stands in the first column.
  std::string row;
  /// Music and speech are ".ogg", all else ".aif".
  std::string file, ending;
  /// The same before it was packed.
  Samples mix;
  float peak = 0;
  bool stereo = false;
};

/// One, or one for each row of the recipe's table.
std::vector<MadeSound> MakeSounds(const std::filesystem::path& recipe);

}  // namespace Velmora
