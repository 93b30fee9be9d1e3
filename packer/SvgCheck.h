#pragma once
#include <filesystem>
#include <string>

namespace Velmora {

/// Stops at names and numbers that the drawing library would pass over without a word, and leave a part out.
/// The drawing may name what the definitions hold.
void CheckSvg(const std::filesystem::path& file, const std::string& svg, const std::string& definitions);

}  // namespace Velmora
