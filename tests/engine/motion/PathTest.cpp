/*
 * Checks that a path runs evenly by length between its end points, and that its kinds of curve
 * pass through the points their formulas give.
 */
#include <gtest/gtest.h>

#include "engine/motion/Path.h"

namespace Velmora {
namespace {

TEST(Path, IsTravelledAtEvenSpeedFromTheFirstPointToTheLast) {
  const std::vector<Vector3> points = {{0, 0}, {100, 0}, {160, 20, 5}, {250, 100}, {300, 250}, {300, 450}};
  for (std::size_t count = 2; count <= points.size(); ++count) {
    const Path path = Path::Through({points.begin(), points.begin() + count});
    EXPECT_EQ(path.AtLength(0), points[0]);
    EXPECT_EQ(path.AtLength(1), points[count - 1]);
    for (int i = 1; i <= 20; ++i) {
      // Twenty equal shares should each cover 0.05 of the length; the tolerance is for chords,
      // which are shorter than the curve they cut.
      const Vector3 step = path.AtLength(float(i) / 20) - path.AtLength(float(i - 1) / 20);
      EXPECT_NEAR(step.Length() / path.Length(), 0.05f, 0.004f) << count << " points, step " << i;
    }
  }
}

TEST(Path, CurvesAsItsKindSays) {
  EXPECT_EQ(Path::Quadratic({0, 0}, {10, 20}, {20, 0}).At(0.5f), Vector3(10, 10));
  // The expected point shows the order of the arguments: both ends first, then both control
  // points. Half way, ends weigh 1/8 and controls 3/8, so y is 3/8 * 8 + 3/8 * 8 = 6 and x is 1/8
  // * 8 + 3/8 * 8 = 4.
  EXPECT_EQ(Path::Cubic({0, 0}, {8, 0}, {0, 8}, {8, 8}).At(0.5f), Vector3(4, 6));
  // A smooth path meets each of its points.
  const Path smooth = Path::Smooth({{0, 0}, {10, 0}, {10, 50}, {0, 50}, {7, 7}});
  // At gives the four pieces equal shares whatever their lengths, so the second point lies at
  // 0.25.
  EXPECT_EQ(smooth.At(0.25f), Vector3(10, 0));
  EXPECT_EQ(smooth.At(0.5f), Vector3(10, 50));
  EXPECT_EQ(Path::Through({{3, 4}}).AtLength(0.5f), Vector3(3, 4));
}

}  // namespace
}  // namespace Velmora
