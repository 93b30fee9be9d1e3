#pragma once
#include <filesystem>

#include "engine/assets/PictureFile.h"

namespace Velmora {

/// A picture that isn't drawn here, but comes from a camera or a drawing program: a file .png, .jpg or .jpeg.
bool IsPhoto(const std::filesystem::path& file);
/// Reads one, whichever of them it really is. Throws `PackError` when the game couldn't show it.
Picture ReadPhoto(const std::filesystem::path& file, int largestSide = MAX_PICTURE_SIDE);
/// The same as the bytes of a PNG.
std::string PhotoAsPng(const std::filesystem::path& file);

}  // namespace Velmora
