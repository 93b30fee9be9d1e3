#pragma once
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Velmora {

/// A fault in the content's sources; its text says where and what was expected.
struct PackError : std::runtime_error {
  using runtime_error::runtime_error;
  PackError(const std::filesystem::path& file, std::size_t line, const std::string& message)
      : runtime_error(file.string() + ":" + std::to_string(line) + ": " + message) {}
};

std::string ReadWhole(const std::filesystem::path& file);
/// Writes beside the file first, so that nobody ever sees half of it; a file that is the same already is left
/// alone.
void WriteWhole(const std::filesystem::path& file, std::string_view bytes);

/// Words in columns; the first line names them.
struct Table {
  std::vector<std::string> columns;
  std::vector<std::vector<std::string>> rows;
};
/// Words stand between blanks, or in double quotes and may hold blanks; a line that starts with "# " is a
/// remark.
Table ReadTable(const std::filesystem::path& file);
/// The text of the file `path` with the row's value for each "{column}".
std::string Filled(const std::string& text, const Table& table, size_t row,
                   const std::filesystem::path& path);

}  // namespace Velmora
