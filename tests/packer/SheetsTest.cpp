/*
 * Checks how PackSheets divides drawings among sheets. One test packs rectangles of plain colour,
 * reads the sheets and the table back and looks at the pixels in and around each sprite; the other
 * compares just the widths of the sheets. Filled gives a drawing a single shade, by which Shows
 * knows it again on its sheet.
 */
#include <gtest/gtest.h>

#include "engine/assets/PictureFile.h"
#include "engine/assets/SpriteTable.h"
#include "packer/Sheets.h"

namespace Velmora {
namespace {

Picture Filled(int width, int height, std::uint8_t shade) {
  return {width, height, std::vector<std::uint8_t>(size_t(width) * height * 4, shade)};
}

/// Whether the sheet shows the shade all over the part and as many pixels around it.
bool Shows(const SpriteShape& sprite, int border, std::uint8_t shade) {
  const Picture& sheet = sprite.sheet->picture;
  // The source counts y from the bottom while rows are stored from the top, so y 0 of a sheet 100
  // high is row 99. A border beyond the upper or lower edge makes at() throw.
  for (int y = int(sprite.source.y) - border; y < int(sprite.source.Top()) + border; y++)
    for (int x = int(sprite.source.x) - border; x < int(sprite.source.Right()) + border; x++)
      if (sheet.pixels.at((size_t(sheet.height - 1 - y) * sheet.width + x) * 4) != shade) return false;
  return true;
}

TEST(SheetsTest, SpritesThatFillTheirDrawingsNeverTouchEachOther) {
  // Far more than fits on one sheet.
  std::vector<DrawnSprite> drawn;
  for (int i = 0; i < 250; i++) {
    const int width = 60 + i * 7 % 240, height = 40 + i * 13 % 300;
    // Shades run from 1 to 250, so they fit a byte, differ from each other and are never 0.
    drawn.push_back({.name = std::to_string(i),
                     .picture = Filled(width, height, std::uint8_t(i + 1)),
                     .size = {float(width), float(height)}});
  }
  std::vector<std::shared_ptr<Texture>> sheets;
  std::vector<ArchiveFile> files = PackSheets("art/many", drawn);
  // The table comes last, after the sheets, so the loop leaves out the final file.
  for (size_t i = 0; i + 1 < files.size(); i++) {
    EXPECT_EQ(files[i].path, "art/many." + std::to_string(i) + ".sheet");
    sheets.push_back(std::make_shared<Texture>());
    sheets.back()->picture = *ReadSheet(files[i].bytes);
  }
  EXPECT_GT(sheets.size(), 1);
  const auto sprites = ReadSpriteTable(files.back().bytes, sheets);
  ASSERT_TRUE(sprites && sprites->size() == drawn.size());
  for (const SpriteShape& sprite : *sprites)
    EXPECT_TRUE(Shows(sprite, 2, std::uint8_t(std::stoi(sprite.name) + 1)));
}

TEST(SheetsTest, ASmallCollectionStaysTogetherAndALargeOneGoesOnSheetsThatJustHoldItsSprites) {
  const auto widthsOfSheets = [](std::vector<int> sides) {
    std::vector<DrawnSprite> drawn;
    for (const int side : sides)
      drawn.push_back(
          {.name = std::to_string(drawn.size()), .picture = Filled(side, side, 1), .size = {1, 1}});
    std::vector<int> widths;
    for (const ArchiveFile& file : PackSheets("art/some", drawn))
      if (const auto sheet = ReadSheetSize(file.bytes)) widths.push_back(sheet->width);
    return widths;
  };
  EXPECT_EQ(widthsOfSheets({900, 900}), std::vector({1856}));
  // The sprite of 1100 is second in the list, yet its sheet comes last: it can't fit a width of
  // 960.
  EXPECT_EQ(widthsOfSheets({900, 1100, 900}), std::vector({960, 960, 1152}));
}

}  // namespace
}  // namespace Velmora
