#pragma once
#include <filesystem>

namespace Velmora {

/// Packs the sources in `content`, whose README.md says how they are laid out, into the folder `out`:
///   data/      what is shipped with the application: the built-in resources and included bundles
///   network/   the content network's files: the manifest, bundles, and files fetched one by one
/// `out/packed.d` tells the build what all this was made from. Drawings and sounds that are in the folder
/// `cache` are not made again. Throws `PackError`.
void PackContent(const std::filesystem::path& content, const std::filesystem::path& out,
                 const std::filesystem::path& cache = {});

}  // namespace Velmora
