#include "packer/Sheets.h"

#include <fmt/format.h>

#include "engine/assets/PictureFile.h"
#include "engine/assets/SpriteTable.h"
#include "packer/Files.h"

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb/stb_rect_pack.h>

namespace Velmora {
namespace {

constexpr int BORDER = 4;
constexpr int SMALLEST_SHEET = 64, USUAL_SHEET = 1024, LARGEST_SHEET = 2048;

/// A part of a picture, from its upper left corner.
struct Part {
  int x, y, width, height;
};

/// What is left without the borders that show nothing.
Part Trimmed(const Picture& picture) {
  int left = picture.width, right = 0, top = picture.height, bottom = 0;
  for (int y = 0; y < picture.height; y++) {
    for (int x = 0; x < picture.width; x++) {
      if (picture.pixels[(size_t(y) * picture.width + x) * 4 + 3] == 0) continue;
      left = std::min(left, x), right = std::max(right, x + 1);
      top = std::min(top, y), bottom = std::max(bottom, y + 1);
    }
  }
  return {left, top, right - left, bottom - top};
}

/// The border around the part shows what the drawing has there. Beyond the drawing its edge goes on, so that
/// two that touch leave no seam.
void CopyWithBorder(const Picture& from, const Part& part, Picture& sheet, int sheetX, int sheetY) {
  for (int y = -BORDER; y < part.height + BORDER; y++) {
    const int fromY = std::clamp(part.y + y, 0, from.height - 1);
    for (int x = -BORDER; x < part.width + BORDER; x++) {
      const int fromX = std::clamp(part.x + x, 0, from.width - 1);
      std::memcpy(&sheet.pixels[(size_t(sheetY + y) * sheet.width + sheetX + x) * 4],
                  &from.pixels[(size_t(fromY) * from.width + fromX) * 4], 4);
    }
  }
}

/// Finds places for as many as fit; true when all do.
bool Place(std::vector<stbrp_rect>& rects, int width, int height) {
  std::vector<stbrp_node> nodes(static_cast<size_t>(width));
  stbrp_context context;
  stbrp_init_target(&context, width, height, nodes.data(), width);
  return stbrp_pack_rects(&context, rects.data(), int(rects.size()));
}

/// No larger than what was placed needs. Its sides can be halved six times, for its smaller copies.
Picture SheetAround(const std::vector<stbrp_rect>& rects) {
  const auto roundedUp = [](int side) {
    return (side + SMALLEST_SHEET - 1) / SMALLEST_SHEET * SMALLEST_SHEET;
  };
  int width = SMALLEST_SHEET, height = SMALLEST_SHEET;
  for (const stbrp_rect& rect : rects) {
    if (!rect.was_packed) continue;
    width = std::max(width, roundedUp(rect.x + rect.w));
    height = std::max(height, roundedUp(rect.y + rect.h));
  }
  return {width, height, std::vector<std::uint8_t>(size_t(width) * height * 4)};
}

/// An empty sheet of the smallest size that holds them all, or else the largest with what fits on it.
Picture PlaceOnSheet(std::vector<stbrp_rect>& rects, int largestSide) {
  std::int64_t area = 0;
  for (const stbrp_rect& rect : rects) area += std::int64_t(rect.w) * rect.h;
  int width = SMALLEST_SHEET, height = SMALLEST_SHEET;
  while (std::int64_t(width) * height < area || !Place(rects, width, height)) {
    if (height == largestSide) {
      Place(rects, width, height);
      break;
    }
    (width > height ? height : width) *= 2;
  }
  return SheetAround(rects);
}

/// What shares a sheet is drawn at once, but one sprite keeps its whole sheet in memory. So a large
/// collection goes on sheets of the usual size, as far as its sprites fit them: those are taken out and
/// answered.
std::vector<stbrp_rect> TakeUsual(std::vector<stbrp_rect>& rects) {
  if (Place(rects, LARGEST_SHEET, USUAL_SHEET)) return {};
  const auto fitting = std::ranges::partition(
      rects, [](const stbrp_rect& rect) { return std::max(rect.w, rect.h) > USUAL_SHEET; });
  std::vector<stbrp_rect> usual(fitting.begin(), fitting.end());
  rects.erase(fitting.begin(), fitting.end());
  return usual;
}

/// Of a sprite whose `part` lies on its sheet so far from the left and from the bottom.
SpriteShape ShapeOf(const DrawnSprite& sprite, const Part& part, int left, int bottom) {
  const Vector2 unit{sprite.size.x / float(sprite.picture.width),
                     sprite.size.y / float(sprite.picture.height)};
  return {.name = sprite.name,
          .source = {float(left), float(bottom), float(part.width), float(part.height)},
          .size = sprite.size,
          .visible = {float(part.x) * unit.x, float(sprite.picture.height - part.y - part.height) * unit.y,
                      float(part.width) * unit.x, float(part.height) * unit.y},
          .anchor = sprite.anchor,
          .left = sprite.left,
          .bottom = sprite.bottom,
          .right = sprite.right,
          .top = sprite.top};
}

}  // namespace

std::vector<ArchiveFile> PackSheets(const std::string& path, std::vector<DrawnSprite> drawn) {
  std::sort(drawn.begin(), drawn.end(), [](const auto& a, const auto& b) { return a.name < b.name; });
  for (size_t i = 1; i < drawn.size(); i++)
    if (drawn[i].name == drawn[i - 1].name)
      throw PackError(fmt::format("{}: two sprites are named \"{}\"", path, drawn[i].name));

  std::vector<Part> parts;
  std::vector<stbrp_rect> rest;
  for (const DrawnSprite& sprite : drawn) {
    parts.push_back(Trimmed(sprite.picture));
    if (parts.back().width <= 0) throw PackError(fmt::format("{}: \"{}\" shows nothing", path, sprite.name));
    rest.push_back({.id = int(rest.size()),
                    .w = parts.back().width + 2 * BORDER,
                    .h = parts.back().height + 2 * BORDER});
  }

  std::vector<SpriteShape> sprites(drawn.size());
  std::vector<size_t> sheetOf(drawn.size());
  std::vector<ArchiveFile> files;
  std::vector<stbrp_rect> usual = TakeUsual(rest);
  while (!usual.empty() || !rest.empty()) {
    std::vector<stbrp_rect>& waiting = usual.empty() ? rest : usual;
    Picture sheet = PlaceOnSheet(waiting, usual.empty() ? LARGEST_SHEET : USUAL_SHEET);
    for (const stbrp_rect& rect : waiting) {
      if (!rect.was_packed) continue;
      const DrawnSprite& sprite = drawn[size_t(rect.id)];
      const Part& part = parts[size_t(rect.id)];
      const int x = rect.x + BORDER, y = rect.y + BORDER;
      CopyWithBorder(sprite.picture, part, sheet, x, y);
      sheetOf[size_t(rect.id)] = files.size();
      sprites[size_t(rect.id)] = ShapeOf(sprite, part, x, sheet.height - y - part.height);
    }
    std::erase_if(waiting, [](const stbrp_rect& rect) { return rect.was_packed != 0; });
    files.push_back({fmt::format("{}.{}.sheet", path, files.size()), WriteSheet(sheet)});
  }
  files.push_back({path + ".sprites", WriteSpriteTable(sprites, sheetOf)});
  return files;
}

}  // namespace Velmora
