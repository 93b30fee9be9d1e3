#include "engine/text/DistancePicture.h"

namespace Velmora {
namespace {

constexpr float FAR = 1e10f;

/// Squared distances along one line: the lower envelope of a parabola standing on every pixel.
class LineTransform {
 public:
  explicit LineTransform(int longest) : heights(longest), borders(longest + 1), feet(longest) {}

  void Apply(float* values, int count, int step) {
    for (int i = 0; i < count; ++i) heights[i] = values[i * step];
    int last = 0;
    feet[0] = 0;
    borders[0] = -FAR, borders[1] = FAR;
    for (int i = 1; i < count; ++i) {
      float meet = Meeting(i, feet[last]);
      while (last > 0 && meet <= borders[last]) meet = Meeting(i, feet[--last]);
      feet[++last] = i;
      borders[last] = meet, borders[last + 1] = FAR;
    }
    for (int i = 0, at = 0; i < count; ++i) {
      while (borders[at + 1] < float(i)) ++at;
      const float away = float(i - feet[at]);
      values[i * step] = heights[feet[at]] + away * away;
    }
  }

 private:
  float Meeting(int a, int b) const {
    return (heights[a] - heights[b] + float(a * a - b * b)) / (2 * float(a - b));
  }
  std::vector<float> heights, borders;
  std::vector<int> feet;
};

void Transform(std::vector<float>& squares, int width, int height, LineTransform& line) {
  for (int x = 0; x < width; ++x) line.Apply(&squares[x], height, width);
  for (int y = 0; y < height; ++y) line.Apply(&squares[std::size_t(y) * width], width, 1);
}

}  // namespace

Picture DistancesOf(const std::uint8_t* coverage, int width, int height, int stride, int reach) {
  Picture picture{width + 2 * reach, height + 2 * reach};
  const std::size_t count = std::size_t(picture.width) * picture.height;
  std::vector<float> outside(count, FAR), inside(count, 0);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      const float covered = float(coverage[y * stride + x]) / 255;
      if (covered <= 0) continue;
      const std::size_t i = std::size_t(y + reach) * picture.width + x + reach;
      // A pixel that is partly covered tells how far the edge is from its middle.
      const float past = 0.5f - covered;
      outside[i] = past > 0 ? past * past : 0;
      inside[i] = covered >= 1 ? FAR : past < 0 ? past * past : 0;
    }
  }
  LineTransform line(std::max(picture.width, picture.height));
  Transform(outside, picture.width, picture.height, line);
  Transform(inside, picture.width, picture.height, line);

  picture.pixels.resize(count);
  for (std::size_t i = 0; i < count; ++i) {
    const float distance = std::sqrt(inside[i]) - std::sqrt(outside[i]);
    picture.pixels[i] = std::uint8_t(std::clamp(128 + distance * 127 / float(reach), 0.0f, 255.0f) + 0.5f);
  }
  return picture;
}

}  // namespace Velmora
