#pragma once
#include <string>
#include <vector>

#include "engine/assets/Archive.h"
#include "packer/SvgDrawing.h"

namespace Velmora {

/// Lays the sprites on one sheet, or many of them on several small ones: "PATH.sprites" says where,
/// "PATH.0.sheet" and so on hold the pictures.
std::vector<ArchiveFile> PackSheets(const std::string& path, std::vector<DrawnSprite> sprites);

}  // namespace Velmora
