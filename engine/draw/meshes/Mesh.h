#pragma once
#include <vector>

#include "engine/draw/gpu/Gpu.h"
#include "engine/value/Counted.h"
#include "engine/value/geometry/Anchor.h"

namespace Velmora {

class ClassTable;

/// A shape to be drawn, in the space of its object.
struct Mesh {
  std::vector<Corner> corners;
  /// Three corners each. Empty: every four corners are a rectangle: lower left, lower right, upper left,
  /// upper right.
  std::vector<std::uint32_t> triangles;
  /// `Corner::pixel` is in parts of the picture instead, from its lower left corner: for pictures of any
  /// size.
  bool pixelsInParts = false;
  /// Other shapes of it, as how far each corner moves, that a `MeshRenderer` can mix in: closed eyes.
  std::vector<std::vector<Vector3>> blendShapes;
  Counted<Mesh> counted{};

  void Clear() {
    corners.clear();
    triangles.clear();
  }
  /// The box that holds it; at the origin and without size when it is empty.
  Bounds Box() const;
};

/// Two colours over a whole shape, multiplied with its own.
struct ColorGradient {
  /// Content counts on it: `start` is at the top, the bottom, the right, the left.
  NAMED_MEMBER_ENUM(Direction, TopToBottom, BottomToTop, LeftToRight, RightToLeft);
  Direction direction = Direction::TopToBottom;
  Color start, end;

  static void Describe(ClassTable& table);
  /// `placed` are the corners of the mesh, wherever they stand now.
  void Tint(const Mesh& mesh, std::span<Corner> placed) const;
};

/// How a sprite's picture is laid out.
struct SpriteLayout {
  NAMED_MEMBER_ENUM(Kind, Plain,
                    Sliced,    // stretched to `size`; the borders of the drawing keep theirs
                    Tiled,     // repeated over `size`
                    Clipped);  // only the part `clip` shows
  Kind kind = Kind::Plain;
  /// Width and height in units; 0 takes the drawing's own.
  Vector2 size;
  /// Sliced: the middle stays empty.
  bool borderOnly = false;
  /// In parts of the drawing, from its lower left corner. A negative width or height reaches to the other
  /// side.
  Rect clip{0, 0, 1, 1};
  /// The point of the sprite that stands at its object; none takes the drawing's own.
  std::optional<Anchor> anchor;
  Vector2 scale{1, 1};

  bool operator==(const SpriteLayout&) const = default;
};

/// For `Corner::pixel`: a place of the drawing or picture, in parts from its lower left corner.
Vector2 PixelAt(const SpriteShape& shape, Vector2 parts);
Vector2 PixelAt(const Texture& texture, Vector2 parts);

/// Lays a part of the drawing, in units from its lower left corner, on a rectangle. What the packer cut off
/// as colourless stays empty.
void AddPart(Mesh& mesh, const SpriteShape& shape, Rect part, Rect target, Ink ink = {});
/// Where the sprite as a whole lies, colourless borders included.
Rect SpriteRect(const SpriteShape& shape, const SpriteLayout& layout);
void AddSprite(Mesh& mesh, const SpriteShape& shape, const SpriteLayout& layout, Ink ink = {});

}  // namespace Velmora
