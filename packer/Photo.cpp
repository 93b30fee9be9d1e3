/*
 * Recognises photos by their ending, decodes them within a size limit, and supplies them as PNG.
 */
#include "packer/Photo.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "packer/Files.h"

namespace Velmora {

bool IsPhoto(const std::filesystem::path& file) {
  const std::string ending = ToLower(file.extension().string());
  return ending == ".png" || ending == ".jpg" || ending == ".jpeg";
}

Picture ReadPhoto(const std::filesystem::path& file, int largestSide) {
  std::optional<Picture> picture = ReadPicture(ReadWhole(file));
  if (!picture || std::max(picture->width, picture->height) > largestSide)
    throw PackError(
        fmt::format("{}: is no PNG or JPEG of at most {} pixels a side", file.string(), largestSide));
  return std::move(*picture);
}

// Decoding comes first even for a PNG, so a broken or too large file throws. A sound PNG then
// keeps its own bytes; a JPEG is written anew from its pixels.
std::string PhotoAsPng(const std::filesystem::path& file) {
  const Picture picture = ReadPhoto(file);
  std::string bytes = ReadWhole(file);
  return ReadPngSize(bytes) ? bytes : WritePng(picture);
}

}  // namespace Velmora
