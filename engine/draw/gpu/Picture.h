#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/value/Counted.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// Pixels in memory: red, green, blue, alpha, a byte each, colours multiplied with their alpha; the first row
/// is the top one.
struct Picture {
  int width = 0, height = 0;
  std::vector<std::uint8_t> pixels;
};

/// A picture that can be drawn. It reaches the graphics driver when it is first drawn and leaves it when the
/// last holder lets go, so loading one needs no screen.
class Texture {
 public:
  std::string name;
  Picture picture;
  /// Holds letters: a single byte a pixel, the distance to the letter's edge.
  bool holdsDistances = false;
  /// Makes the pixels from the much smaller file. With it they are in memory only on their way to the driver,
  /// and there only while they are seen.
  std::function<Picture()> unpack;
  Counted<Texture> counted{};

  Texture() = default;
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;
  ~Texture();
  int Width() const { return picture.width; }
  int Height() const { return picture.height; }
  /// The picture with its pixels, unpacked now if need be.
  const Picture& Unpacked();
  /// The same before anybody needs it, unless too many others are unpacked and wait. May run on any thread.
  void UnpackAhead();
  /// Lets go of what was unpacked.
  void Repack();
  /// To be called when pixels changed after the texture was first drawn.
  void Changed() { Changed(0, picture.height); }
  void Changed(int fromRow, int toRow);

 private:
  friend class GlScreen;
  /// What the driver knows: its number for it, 0 before it is first drawn; its size; rows it hasn't seen yet.
  unsigned driverId = 0;
  int driverWidth = 0, driverHeight = 0, changedFrom = 0, changedTo = 0;
  std::int64_t lastDrawn = 0;
};

/// One sprite of a collection. A pixel of the drawing is one unit.
struct SpriteShape {
  std::string name;
  std::shared_ptr<Texture> sheet;
  /// The part of the sheet that shows it, in pixels from the sheet's lower left corner.
  Rect source;
  /// Width and height as drawn, transparent borders included.
  Vector2 size;
  /// Where `source` lies within `size`, from its lower left corner: borders without colour are cut off.
  Rect visible;
  /// The point that stands at the object's position, in parts of `size`; the middle unless the drawing says
  /// else.
  Vector2 anchor{0.5f, 0.5f};
  /// Borders that keep their size when the sprite is stretched, in units.
  float left = 0, bottom = 0, right = 0, top = 0;
};

/// Sprites drawn and packed together, found by name.
class SpriteCollection {
 public:
  std::string name;
  std::vector<SpriteShape> sprites;

  /// None when there is no such sprite; letter case counts.
  const SpriteShape* Find(std::string_view spriteName) const;
};

}  // namespace Velmora
