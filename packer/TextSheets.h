#pragma once
#include <filesystem>
#include <vector>

namespace Velmora {

/// Stops at a slip that would cost the sheet all its texts, and at a key that another of them has, too.
void CheckTextSheets(const std::vector<std::filesystem::path>& sheets);

}  // namespace Velmora
