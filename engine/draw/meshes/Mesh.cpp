/*
 * Turns a sprite and its layout into corners of a mesh. `AddSprite` finds the target rectangle
 * with `SpriteRect`, then splits the sprite by kind into parts; each part goes through `AddPart`,
 * which cuts it to what has colour and adds four corners, or none. Positions are relative to the
 * sprite's anchor, which lies at the origin. `ColorGradient` later tints corners by where they lie
 * in the mesh's box.
 */
#include "engine/draw/meshes/Mesh.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {
namespace {

/// A sprite that is tiled finer than this many times is a mistake in the content.
constexpr int MAX_TILES = 4096;

// Turns negative extents round without moving the rectangle: x 5 with width -3 becomes x 2 with
// width 3.
Rect Ordered(Rect rect) {
  if (rect.width < 0) rect.x += rect.width, rect.width = -rect.width;
  if (rect.height < 0) rect.y += rect.height, rect.height = -rect.height;
  return rect;
}

/// A stretch of the drawing and where it goes, along one axis.
struct Span {
  // `from` and `length` are measured in the drawing, `to` and `toLength` in the target before
  // scaling, each from its low end.
  float from, length, to, toLength;
};

/// Border, middle, border. A target shorter than both borders squeezes them.
std::array<Span, 3> Slices(float length, float low, float high, float target) {
  // Borders of 10 and 30 in a target of 20 give a squeeze of 0.5: they become 5 and 15, and the
  // middle gets no length, so `AddPart` drops it.
  const float squeeze = low + high > target && low + high > 0 ? target / (low + high) : 1;
  const float toLow = low * squeeze, toHigh = high * squeeze;
  return {Span{0, low, 0, toLow}, Span{low, length - low - high, toLow, target - toLow - toHigh},
          Span{length - high, high, target - toHigh, toHigh}};
}

void AddSliced(Mesh& mesh, const SpriteShape& shape, Rect target, bool borderOnly, Vector2 scale, Ink ink) {
  // The scale is divided out here and multiplied back in for each part, so borders grow with the
  // scale but not with the layout's size. It also turns a mirrored, negative width positive for
  // the slicing.
  const auto columns = Slices(shape.size.x, shape.left, shape.right, target.width / scale.x);
  const auto rows = Slices(shape.size.y, shape.bottom, shape.top, target.height / scale.y);
  for (std::size_t y = 0; y < 3; ++y) {
    for (std::size_t x = 0; x < 3; ++x) {
      if (borderOnly && x == 1 && y == 1) continue;
      const Span &column = columns[x], &row = rows[y];
      AddPart(mesh, shape, {column.from, row.from, column.length, row.length},
              {target.x + column.to * scale.x, target.y + row.to * scale.y, column.toLength * scale.x,
               row.toLength * scale.y},
              ink);
    }
  }
}

void AddTiled(Mesh& mesh, const SpriteShape& shape, Rect target, Vector2 scale, Ink ink) {
  const Vector2 tile = shape.size, all(target.width / scale.x, target.height / scale.y);
  // The product counts tiles in fractions: 100 by 50 units with tiles of 10 by 10 make 50. Empty
  // tiles must stop here, as the loops below would never advance.
  if (tile.x <= 0 || tile.y <= 0 || all.x / tile.x * (all.y / tile.y) > MAX_TILES) return;
  for (float y = 0; y < all.y; y += tile.y) {
    for (float x = 0; x < all.x; x += tile.x) {
      // The last tile of a row or column is cut, not squeezed: 25 units with tiles of 10 give 10,
      // 10 and 5.
      const Vector2 part(std::min(tile.x, all.x - x), std::min(tile.y, all.y - y));
      AddPart(mesh, shape, {0, 0, part.x, part.y},
              {target.x + x * scale.x, target.y + y * scale.y, part.x * scale.x, part.y * scale.y}, ink);
    }
  }
}

}  // namespace

Bounds Mesh::Box() const {
  if (corners.empty()) return {};
  Vector3 low = corners[0].position, high = low;
  for (const Corner& corner : corners) {
    const Vector3 p = corner.position;
    low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
  }
  return Bounds::Between(low, high);
}

void ColorGradient::Describe(ClassTable& table) {
  table.Fields<&ColorGradient::direction, &ColorGradient::start, &ColorGradient::end>();
}

// `placed` must hold the mesh's corners in the same order and no more of them, since both are read
// with one index. The gradient follows the mesh's own positions, so moving or turning the placed
// corners doesn't shift it.
void ColorGradient::Tint(const Mesh& mesh, std::span<Corner> placed) const {
  const Bounds box = mesh.Box();
  const Vector3 low = box.Min();
  const bool upright = direction == Direction::TopToBottom || direction == Direction::BottomToTop;
  const float from = upright ? low.y : low.x, length = upright ? box.size.y : box.size.x;
  const bool startsHigh = direction == Direction::TopToBottom || direction == Direction::LeftToRight;
  for (std::size_t i = 0; i < placed.size(); ++i) {
    const Vector3 place = mesh.corners[i].position;
    // Runs from 0 at the low side to 1 at the high side; a mesh without extent takes the high
    // side's colour throughout.
    const float at = length > 0 ? ((upright ? place.y : place.x) - from) / length : 1;
    placed[i].ink = placed[i].ink * Ink::Of(startsHigh ? Lerp(end, start, at) : Lerp(start, end, at));
  }
}

// Parts count from the bottom, pixels from the top: at a height of 100, a y of 0.25 becomes 75.
Vector2 PixelAt(const Texture& texture, Vector2 parts) {
  return {parts.x * float(texture.Width()), (1 - parts.y) * float(texture.Height())};
}

// Goes from parts of the whole drawing to its units, then past the cut-off border into the sheet.
// With a size of 100, `visible` from 10 and `source` from 20, both 50 high, on a sheet of 256, a y
// of 0.3 gives 256 - 20 - (30 - 10) = 216. `visible` must not be empty, or this divides by zero.
Vector2 PixelAt(const SpriteShape& shape, Vector2 parts) {
  const Rect &seen = shape.visible, &source = shape.source;
  const float sheetTop = shape.sheet ? float(shape.sheet->Height()) : 0;
  return {source.x + (parts.x * shape.size.x - seen.x) * source.width / seen.width,
          sheetTop - source.y - (parts.y * shape.size.y - seen.y) * source.height / seen.height};
}

void AddPart(Mesh& mesh, const SpriteShape& shape, Rect part, Rect target, Ink ink) {
  const Rect seen = shape.visible;
  if (seen.width <= 0 || seen.height <= 0) return;
  // One pixel more than what has colour, where the drawing goes on: there the edge fades out smoothly.
  const Vector2 rim(seen.width / shape.source.width, seen.height / shape.source.height);
  // With colour from 10 to 60 at one unit a pixel, a part from 0 to 100 is cut to 9 to 61; a part
  // that ends earlier keeps its own end.
  const float left = std::max(part.x, seen.x - rim.x), right = std::min(part.Right(), seen.Right() + rim.x);
  const float bottom = std::max(part.y, seen.y - rim.y), top = std::min(part.Top(), seen.Top() + rim.y);
  // Passing this also proves that `part` has a positive width and height, which the division below
  // needs. A negative target passes and mirrors the part.
  if (left >= right || bottom >= top || target.width == 0 || target.height == 0) return;

  const Vector2 stretch(target.width / part.width, target.height / part.height);
  // The order is lower left, lower right, upper left, upper right; whoever builds triangles from
  // the corners depends on it.
  for (const float y : {bottom, top}) {
    for (const float x : {left, right}) {
      Corner& corner = mesh.corners.emplace_back();
      corner.position = {target.x + (x - part.x) * stretch.x, target.y + (y - part.y) * stretch.y};
      corner.pixel = PixelAt(shape, {x / shape.size.x, y / shape.size.y});
      corner.ink = ink;
    }
  }
}

Rect SpriteRect(const SpriteShape& shape, const SpriteLayout& layout) {
  const bool sized = layout.kind == SpriteLayout::Kind::Sliced || layout.kind == SpriteLayout::Kind::Tiled;
  // Only sliced and tiled sprites heed the layout's size, and an axis that isn't positive falls
  // back to the drawing's own.
  const Vector2 size((sized && layout.size.x > 0 ? layout.size.x : shape.size.x) * layout.scale.x,
                     (sized && layout.size.y > 0 ? layout.size.y : shape.size.y) * layout.scale.y);
  const Vector2 anchor = layout.anchor ? PartsOf(*layout.anchor) : shape.anchor;
  return {-anchor.x * size.x, -anchor.y * size.y, size.x, size.y};
}

void AddSprite(Mesh& mesh, const SpriteShape& shape, const SpriteLayout& layout, Ink ink) {
  const Rect target = SpriteRect(shape, layout);
  if (target.width == 0 || target.height == 0) return;
  switch (layout.kind) {
    case SpriteLayout::Kind::Plain:
      return AddPart(mesh, shape, {0, 0, shape.size.x, shape.size.y}, target, ink);
    case SpriteLayout::Kind::Sliced:
      return AddSliced(mesh, shape, target, layout.borderOnly, layout.scale, ink);
    case SpriteLayout::Kind::Tiled:
      return AddTiled(mesh, shape, target, layout.scale, ink);
    case SpriteLayout::Kind::Clipped: {
      // The clip is in parts of the sprite and cuts drawing and target alike, so nothing is
      // stretched: a width of 0.5 shows half the drawing on half the target. It must be ordered
      // first, because `AddPart` drops parts with negative extents.
      const Rect clip = Ordered(layout.clip);
      return AddPart(mesh, shape,
                     {clip.x * shape.size.x, clip.y * shape.size.y, clip.width * shape.size.x,
                      clip.height * shape.size.y},
                     {target.x + clip.x * target.width, target.y + clip.y * target.height,
                      clip.width * target.width, clip.height * target.height},
                     ink);
    }
  }
}

}  // namespace Velmora
