#pragma once
#include <filesystem>

namespace Velmora {

/// The checkout that these tests were built from.
inline std::filesystem::path SourceFolder() {
  return std::filesystem::canonical(std::filesystem::canonical("/proc/self/exe").parent_path() / "sources");
}

}  // namespace Velmora
