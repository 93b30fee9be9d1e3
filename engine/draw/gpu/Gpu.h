#pragma once
#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/draw/gpu/Picture.h"
#include "engine/value/Color.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// How a picture becomes colour on the screen.
enum class Shading : std::uint8_t {
  Plain,
  /// The picture's alpha says when a place appears: it shows, opaque, where alpha is at most `cutoff`.
  Cutoff,
  /// The colour is laid over a grey picture: dark stays dark, light stays light.
  Overlay,
  /// The picture holds distances to the edge of letters.
  Text,
};

/// Around a letter's edge its picture holds distances up to so many pixels.
constexpr float LETTER_REACH = 10;

/// A colour as it is drawn: a byte each, multiplied with its alpha. Without alpha it only adds light.
struct Ink {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;

  static Ink Of(Color color, bool additive = false);
  Ink operator*(Ink o) const;
  constexpr bool operator==(const Ink&) const = default;
};

/// A corner of what is drawn.
struct Corner {
  Vector3 position;
  /// In pixels of the picture, from its upper left corner.
  Vector2 pixel;
  Ink ink;
  /// For `Cutoff`, and for letters: the distance from which on there is ink (128 is the letter's edge).
  std::uint8_t cutoff = 255;
  /// Letters only: over how much distance the ink fades in, and from which distance on there is none again.
  std::uint8_t softness = 0, hollow = 255;
  std::uint8_t unused = 0;
};

/// All that a frame shows, ready for the driver. Corners and indices stand in the queue that made it.
struct DrawnFrame {
  /// Triangles that share picture and shading, in one call.
  struct Batch {
    /// None: plain colour.
    Texture* texture;
    Shading shading;
    std::uint32_t firstIndex, indexCount;
  };
  /// What one camera sees.
  struct View {
    /// From the world to the screen, column by column.
    float matrix[16];
    /// The part of the screen it draws on, in pixels from the lower left corner.
    Rect area;
    std::optional<Color> background;
    std::size_t firstBatch, batchCount;
  };
  std::span<const Corner> corners;
  std::span<const std::uint32_t> indices;
  std::vector<Batch> batches;
  std::vector<View> views;
};

/// The screen that frames are drawn on. This base draws nothing and only counts, which is all that most tests
/// need.
class Gpu {
 public:
  explicit Gpu(int width = 2048, int height = 1536) : width(width), height(height) {}
  virtual ~Gpu() = default;
  Gpu(const Gpu&) = delete;
  Gpu& operator=(const Gpu&) = delete;

  /// In pixels; changes when the player resizes the window.
  virtual Vector2 Size() const { return {float(width), float(height)}; }
  virtual void Resize(int newWidth, int newHeight) { width = newWidth, height = newHeight; }
  /// Where no view draws or has a background, the screen is black.
  virtual void Draw(const DrawnFrame& frame);
  /// Brings to the player's eyes what was drawn since the last call.
  virtual void Show() {}
  /// From one frame to the next it takes at least so long. A display sets the pace by itself, in `Show`.
  virtual std::chrono::duration<double> ShortestFrame() const;
  /// Otherwise the screen sleeps when the system wants it to.
  virtual void KeepAwake(bool awake) {}
  /// What was drawn since the last `Show`; black when nothing can be.
  virtual Picture ReadFrame();
  /// "x11", "offscreen" ...; "none" when nothing is drawn.
  virtual std::string Driver() const { return "none"; }

  /// Of the frame drawn last.
  std::size_t drawCalls = 0;

 private:
  int width, height;
};

/// How the screen is to be opened.
struct ScreenOptions {
  std::string title;
  /// A window becomes smaller, in this shape, where the display has no room for it.
  int width = 1280, height = 720;
  /// Draws the same pixels without a window.
  bool offscreen = false;
  /// What packed textures may take. Beyond it, those that were seen longest ago are freed, and unpacked again
  /// when they are wanted; never one that was seen in the last second.
  std::size_t textureBytes = 80 << 20;
};
/// Opens a window, or draws offscreen where there is no display: ask `Driver()`. Throws with the reason when
/// the machine can do neither. At most one may be open.
std::unique_ptr<Gpu> OpenScreen(const ScreenOptions& options);

}  // namespace Velmora
