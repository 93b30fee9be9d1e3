/*
 * Checks the easing curves in two ways: a sweep over the enum for exact ends and for jumps, and
 * single values worked out from the formulas.
 */
#include <gtest/gtest.h>

#include "engine/motion/Ease.h"

namespace Velmora {
namespace {

TEST(Ease, EveryEaseLeavesAndArrivesWithoutAJump) {
  // The sweep counts from 0 to BounceInOut, so the values have to be contiguous, and an ease
  // placed after BounceInOut would not be covered.
  for (int i = 0; i <= static_cast<int>(Ease::BounceInOut); ++i) {
    const Ease ease = static_cast<Ease>(i);
    EXPECT_EQ(Eased(ease, 0), 0) << i;
    EXPECT_EQ(Eased(ease, 1), 1) << i;
    float last = 0;
    for (int step = 1; step <= 2000; ++step) {
      const float now = Eased(ease, float(step) / 2000);
      // The bound leaves room for the steepest step of CircIn, its last: the square root of 1 -
      // 0.9995^2 is about 0.0316.
      EXPECT_LT(std::abs(now - last), 0.035f) << i << " at " << step;
      last = now;
    }
  }
}

TEST(Ease, FollowsItsCurve) {
  // For example, CubicInOut at 0.25 is 4 * 0.25^3 = 0.0625, and BackOut mirrors BackIn: 1 +
  // 0.0876975 at the middle.
  const struct {
    Ease ease;
    float t, value;
  } cases[] = {
      {Ease::QuadOut, 0.5f, 0.75f},          {Ease::Linear, 0.3f, 0.3f},
      {Ease::SineIn, 0.5f, 0.29289f},        {Ease::CubicIn, 0.5f, 0.125f},
      {Ease::CubicInOut, 0.25f, 0.0625f},    {Ease::QuintInOut, 0.75f, 0.984375f},
      {Ease::ExpoOut, 0.1f, 0.5f},           {Ease::CircIn, 0.6f, 0.2f},
      {Ease::BackIn, 0.5f, -0.0876975f},     {Ease::BackOut, 0.5f, 1.0876975f},
      {Ease::BounceOut, 0.5f, 0.765625f},    {Ease::ElasticOut, 0.15f, 1.3535f},
      {Ease::BackInOut, 0.25f, -0.0996818f},
  };
  for (const auto& [ease, t, value] : cases)
    EXPECT_NEAR(Eased(ease, t), value, 1e-4f) << static_cast<int>(ease);
  // The small one swings back too, but less.
  EXPECT_LT(Eased(Ease::SmallBackInOut, 0.15f), 0);
  // Both values are below zero, so the greater one has swung back less.
  EXPECT_GT(Eased(Ease::SmallBackInOut, 0.15f), Eased(Ease::BackInOut, 0.15f));
}

}  // namespace
}  // namespace Velmora
