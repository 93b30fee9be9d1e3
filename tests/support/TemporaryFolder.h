/*
 * Makes a uniquely named folder and removes it with all its contents when the object goes; copying
 * is barred, since two owners would delete the same folder.
 */
#pragma once
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Velmora {

/// An empty folder for one test; gone with it.
class TemporaryFolder {
 public:
  TemporaryFolder() {
    std::string name = std::filesystem::temp_directory_path() / "velmora-test-XXXXXX";
    // mkdtemp writes the real name over the X's, so the path is taken afterwards.
    if (!mkdtemp(name.data())) throw std::runtime_error("No temporary folder can be made");
    path = name;
  }
  ~TemporaryFolder() { std::filesystem::remove_all(path); }
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;

  std::filesystem::path operator/(std::string_view name) const { return path / name; }

  std::filesystem::path path;
};

}  // namespace Velmora
