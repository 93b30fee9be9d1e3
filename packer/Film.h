#pragma once
#include <filesystem>
#include <string>

namespace Velmora {

/// The MP4 file of a folder with "picture.svg", its table of key pictures and perhaps "track.sound".
/// content/README.md tells how they are written.
std::string MakeFilm(const std::filesystem::path& folder, const std::string& sharedDefinitions);

}  // namespace Velmora
