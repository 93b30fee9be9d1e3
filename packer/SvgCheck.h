#pragma once
#include <filesystem>
#include <string>

#include "engine/value/Xml.h"

namespace Velmora {

/// Stops at names and numbers that the drawing library would pass over without a word, and leave a part out.
/// What a drawing program notes for itself is its own matter. The drawing may name what the definitions hold.
/// Answers its outermost element.
XmlElement CheckSvg(const std::filesystem::path& file, const std::string& svg,
                    const std::string& definitions);

}  // namespace Velmora
