#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/gpu/Picture.h"

namespace Velmora {

/// The text that says where on its sheets a collection's sprites lie: a line each, ending with the name.
/// `sheetOf` has the number of each sprite's sheet.
std::string WriteSpriteTable(const std::vector<SpriteShape>& sprites, const std::vector<size_t>& sheetOf);
/// None when a line doesn't fit the sheets.
std::optional<std::vector<SpriteShape>> ReadSpriteTable(std::string_view text,
                                                        const std::vector<std::shared_ptr<Texture>>& sheets);

}  // namespace Velmora
