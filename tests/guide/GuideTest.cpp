#include <gtest/gtest.h>
#include <regex>

#include "engine/storage/DataFolder.h"
#include "engine/value/Text.h"
#include "tests/support/SourceFolder.h"

namespace Velmora {
namespace {

std::string Read(const std::filesystem::path& file) {
  return ReadFile(SourceFolder() / file, 1 << 20).value_or("");
}

/// What the guides show is built, or played by the tests beside this one. It names the file that a reader
/// would write: one of the project, or one whose example lies here.
TEST(GuideTest, EachExampleStandsInItsFile) {
  const std::regex example("```[a-z]+\n(?://|<!--) ([^ \n]+)[^\n]*\n([^`]+)```");
  int count = 0;
  for (const char* guide : {"README.md", "tests/README.md", "testserver/README.md"}) {
    const std::string text = Read(guide);
    for (std::sregex_iterator found(text.begin(), text.end(), example), end; found != end; ++found, ++count) {
      const std::filesystem::path file = (*found)[1].str();
      const std::string shown = (*found)[2];
      EXPECT_TRUE(Contains(Read(file), shown) || Contains(Read("tests/guide" / file.filename()), shown))
          << guide << " shows something else than " << file << ":\n"
          << shown;
    }
  }
  EXPECT_GE(count, 7);
}

}  // namespace
}  // namespace Velmora
