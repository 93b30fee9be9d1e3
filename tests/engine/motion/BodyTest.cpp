/*
 * Checks in runs of 50 frames of 0.02 seconds that a body moves and turns by its speeds, is slowed
 * by drag and pulled down by gravity, and stands still while it is kinematic or the clock's scale
 * is 0.
 */
#include <gtest/gtest.h>

#include "engine/motion/Body.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

TEST(Body, FliesOnByItsSpeedUntilItIsKinematic) {
  World world;
  The<Scene>();
  const Ref<Body> body = NewObject("Coin")->Add<Body>();
  body->velocity = {100, 0};
  body->angularVelocity = {0, 0, 90};
  body->angularDrag = 0;
  body->useGravity = false;
  const auto play = [&] {
    for (int i = 0; i < 50; ++i) world.Frame(0.02f);
  };
  play();
  // The tolerance allows for one frame more or less, which is 100 * 0.02 = 2.
  EXPECT_NEAR(body->Object()->LocalPosition().x, 100, 2.1f);
  EXPECT_NEAR(body->Object()->LocalAngles().z, 90, 2);
  body->drag = 1;
  body->useGravity = true;
  play();
  // Losing 0.02 of the speed in each of 50 frames leaves 100 * 0.98^50 = 36.4.
  EXPECT_NEAR(body->velocity.x, 36.4f, 1);  // what is left after a second
  EXPECT_LT(body->velocity.y, -500);
  const Vector3 there = body->Object()->LocalPosition();
  body->isKinematic = true;
  play();
  EXPECT_EQ(body->Object()->LocalPosition(), there);
  world.clock.scale = 0;
  body->isKinematic = false;
  play();
  EXPECT_EQ(body->Object()->LocalPosition(), there);
}

}  // namespace
}  // namespace Velmora
