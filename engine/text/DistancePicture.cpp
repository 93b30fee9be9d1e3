#include "engine/text/DistancePicture.h"

namespace Velmora {
namespace {

/// Squares of distances, in 64ths of a pixel's; small numbers, because the processor takes many at once.
using Squares = std::vector<std::int16_t>;
constexpr int PARTS = 64;
constexpr std::int16_t FAR = 10'000;

/// Each pixel gets the least that it can have from one up to `reach` steps away, itself included. A row runs
/// on into the next, which does no harm: the borders are as wide as the reach.
void Spread(Squares& squares, int step, int reach) {
  const Squares before = squares;
  const int count = int(squares.size());
  const std::int16_t* const from = before.data();
  std::int16_t* const to = squares.data();
  for (int away = 1; away <= reach; ++away) {
    const auto way = std::int16_t(away * away * PARTS);
    const int offset = away * step;
    for (int i = offset; i < count; ++i) to[i] = std::min(to[i], std::int16_t(from[i - offset] + way));
    for (int i = 0; i < count - offset; ++i) to[i] = std::min(to[i], std::int16_t(from[i + offset] + way));
  }
}

float Distance(std::int16_t square) { return std::sqrt(float(square) / PARTS); }

}  // namespace

Picture DistancesOf(const std::uint8_t* coverage, int width, int height, int stride, int reach) {
  Picture picture{width + 2 * reach, height + 2 * reach};
  const std::size_t count = std::size_t(picture.width) * picture.height;
  Squares outside(count, FAR), inside(count, 0);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      const float covered = float(coverage[y * stride + x]) / 255;
      if (covered <= 0) continue;
      const std::size_t i = std::size_t(y + reach) * picture.width + x + reach;
      // A pixel that is partly covered tells how far the edge is from its middle.
      const float past = 0.5f - covered;
      const auto square = std::int16_t(past * past * PARTS + 0.5f);
      outside[i] = past > 0 ? square : 0;
      inside[i] = covered >= 1 ? FAR : past < 0 ? square : 0;
    }
  }
  for (Squares* squares : {&outside, &inside}) {
    Spread(*squares, 1, reach);
    Spread(*squares, picture.width, reach);
  }

  picture.pixels.resize(count);
  for (std::size_t i = 0; i < count; ++i) {
    const float distance = Distance(inside[i]) - Distance(outside[i]);
    picture.pixels[i] = std::uint8_t(std::clamp(128 + distance * 127 / float(reach), 0.0f, 255.0f) + 0.5f);
  }
  return picture;
}

}  // namespace Velmora
