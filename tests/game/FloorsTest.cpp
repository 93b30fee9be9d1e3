/*
 * Holds the layers of the source tree to the table in game/README.md. The table gives folders a
 * floor number, and a quoted include in engine or game may lead to the file's own folder row or to
 * a row with a lower number. Files are matched to the nearest listed folder above them.
 */
#include <fstream>
#include <gmock/gmock.h>
#include <regex>

#include "tests/support/SourceFolder.h"

namespace Velmora {
namespace {

namespace fs = std::filesystem;

std::vector<std::string> LinesOf(const fs::path& file) {
  std::ifstream in(file);
  std::vector<std::string> lines;
  for (std::string line; std::getline(in, line);) lines.push_back(line);
  return lines;
}

/// The table of game/README.md, by folder: "game/table/variants" stands on 17.
std::map<fs::path, int> ReadFloors() {
  // A row gives its number and its second cell, and that cell may name several folders in
  // backticks, which then share the floor.
  const std::regex row(R"(^\| (\d+) \|([^|]*)\|)"), folder("`([^`]+)`");
  std::map<fs::path, int> floors;
  for (const std::string& line : LinesOf(SourceFolder() / "game/README.md")) {
    std::smatch cells;
    if (!std::regex_search(line, cells, row)) continue;
    for (std::sregex_iterator name(cells[2].first, cells[2].second, folder), end; name != end; ++name) {
      floors["game" / fs::path((*name)[1].str())] = std::stoi(cells[1]);
    }
  }
  return floors;
}

TEST(FloorsTest, NoIncludePointsUpOrSideways) {
  std::map<fs::path, int> floors = ReadFloors();
  // A README that is missing or laid out differently yields few rows or none, and the check below
  // would mean little.
  ASSERT_GT(floors.size(), 30u);
  floors["engine"] = 0;
  // The fallback for what no row covers: only files directly in game may stand on it, others are
  // reported below.
  floors["game"] = 100;
  const auto rowOf = [&](fs::path path) {
    while (!path.empty() && !floors.contains(path)) path = path.parent_path();
    return path;
  };

  const fs::path root = SourceFolder();
  constexpr std::string_view INCLUDE = "#include \"";
  for (const char* top : {"engine", "game"}) {
    for (const auto& entry : fs::recursive_directory_iterator(root / top)) {
      const fs::path file = entry.path().lexically_relative(root), own = rowOf(file);
      if (!entry.is_regular_file()) continue;
      EXPECT_TRUE(own != "game" || file.parent_path() == "game") << file << " lies on no floor";
      for (const std::string& line : LinesOf(entry.path())) {
        if (!line.starts_with(INCLUDE)) continue;
        const fs::path used = rowOf(line.substr(INCLUDE.size(), line.rfind('"') - INCLUDE.size()));
        // Two different rows on the same floor may not include each other. The test for an empty
        // path comes first because floors[used] would add a missing row with 0, which counts as
        // lower.
        EXPECT_TRUE(used == own || (!used.empty() && floors[used] < floors[own])) << file << ": " << line;
      }
    }
  }
}

}  // namespace
}  // namespace Velmora
