/*
 * Reads and writes the packer's files, and turns text tables into rows whose values fill
 * templates. ReadTable takes a file through ReadWhole and splits each line with SplitRow; Filled
 * then puts one of the resulting rows into a text. A table's first row of words sets how many
 * every later row must have.
 */
#include "packer/Files.h"

#include <algorithm>
#include <fmt/format.h>
#include <fstream>
#include <sstream>

namespace Velmora {
namespace {

std::vector<std::string> SplitRow(const std::string& line) {
  std::vector<std::string> words;
  std::istringstream in(line);
  // Skipping blanks before the test ends the loop at trailing blanks. An empty pair of quotes
  // still gives an empty word, so a column can be left empty.
  while ((in >> std::ws).good()) {
    std::string word;
    if (in.peek() == '"') {
      in.get();
      std::getline(in, word, '"');
    } else {
      in >> word;
    }
    words.push_back(word);
  }
  return words;
}

}  // namespace

std::string ReadWhole(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary | std::ios::ate);
  // Opened at its end, the stream tells the size. If opening failed, the stream stays failed and
  // even a read of zero bytes throws, while an empty file passes.
  std::string bytes(in ? size_t(in.tellg()) : 0, '\0');
  in.seekg(0);
  if (!in.read(bytes.data(), std::streamsize(bytes.size())))
    throw PackError(file.string() + ": can't be read");
  return bytes;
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
  // Closing flushes, so this test covers opening, writing and flushing before the rename replaces
  // the old file.
  if (!out) throw PackError(part.string() + ": can't be written");
  fs::rename(part, file);
}

Table ReadTable(const std::filesystem::path& file) {
  Table table;
  std::istringstream in(ReadWhole(file));
  int number = 0;
  for (std::string line; std::getline(in, line);) {
    number++;
    std::vector<std::string> words = SplitRow(line);
    if (words.empty() || words[0] == "#") continue;
    if (table.columns.empty())
      table.columns = std::move(words);
    else if (words.size() == table.columns.size())
      table.rows.push_back(std::move(words));
    else
      throw PackError(fmt::format("{}:{}: {} values for {} columns", file.string(), number, words.size(),
                                  table.columns.size()));
  }
  if (table.rows.empty()) throw PackError(file.string() + ": has no rows");
  return table;
}

std::string Filled(const std::string& text, const Table& table, size_t row,
                   const std::filesystem::path& path) {
  constexpr std::string_view NAME_LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_";
  std::string filled;
  size_t from = 0;
  // For "a{x}b" with x = 7, `open` is 1 and `close` 3: "a" and "7" are appended, `from` becomes 4,
  // and the end adds "b". Inserted values aren't searched for braces.
  for (size_t open = text.find('{'); open != std::string::npos; open = text.find('{', open + 1)) {
    const size_t close = text.find_first_not_of(NAME_LETTERS, open + 1);
    if (close == open + 1 || close == std::string::npos || text[close] != '}') continue;  // a style sheet's
    const std::string name = text.substr(open + 1, close - open - 1);
    const auto column = std::find(table.columns.begin(), table.columns.end(), name);
    if (column == table.columns.end())
      throw PackError(fmt::format("{}: the table has no column \"{}\"", path.string(), name));
    filled.append(text, from, open - from).append(table.rows[row][size_t(column - table.columns.begin())]);
    from = close + 1;
  }
  return filled.append(text, from);
}

}  // namespace Velmora
