#pragma once
#include <filesystem>

namespace Velmora {

/// Where these tests were built: "build/debug".
inline std::filesystem::path BuildFolder() {
  return std::filesystem::canonical("/proc/self/exe").parent_path().parent_path();
}

/// The checkout that they were built from.
inline std::filesystem::path SourceFolder() {
  return std::filesystem::canonical(BuildFolder() / "tests/sources");
}

}  // namespace Velmora
