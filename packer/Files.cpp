#include "packer/Files.h"

#include <fstream>
#include <sstream>

namespace Velmora {

std::string ReadWhole(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  std::ostringstream bytes;
  bytes << in.rdbuf();
  if (!in) throw PackError(file.string() + ": can't be read");
  return std::move(bytes).str();
}

void WriteWhole(const std::filesystem::path& file, std::string_view bytes) {
  namespace fs = std::filesystem;
  if (fs::exists(file) && fs::file_size(file) == bytes.size() && ReadWhole(file) == bytes) return;
  if (file.has_parent_path()) fs::create_directories(file.parent_path());
  fs::path part = file;
  part += ".part";
  std::ofstream out(part, std::ios::binary);
  out.write(bytes.data(), std::streamsize(bytes.size()));
  out.close();
  if (!out) throw PackError(part.string() + ": can't be written");
  fs::rename(part, file);
}

}  // namespace Velmora
