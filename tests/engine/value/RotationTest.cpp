#include <gtest/gtest.h>

#include "engine/value/geometry/Rotation.h"

namespace Velmora {
namespace {

void ExpectNear(Vector3 found, Vector3 wanted) {
  EXPECT_NEAR((found - wanted).Length(), 0, 1e-3f)
      << found.x << " " << found.y << " " << found.z << " instead of " << wanted.x << " " << wanted.y << " "
      << wanted.z;
}

TEST(Rotation, AnglesAreAppliedZFirstThenXThenY) {
  // A chip that lies in its stack: its own up axis runs along the stack's back axis.
  ExpectNear(Rotation::FromAngles({90, 180, 0}) * Vector3::Up(), Vector3::Back());
  ExpectNear(Rotation::FromAngles({0, 90, 90}) * Vector3::Right(), Vector3::Up());
  ExpectNear(Rotation::FromAngles({90, 0, 90}) * Vector3::Right(), Vector3::Forward());
}

TEST(Rotation, AnglesReadBackDescribeTheSameTurn) {
  for (Vector3 angles : {Vector3(10, 20, 30), Vector3(300, 200, 100), Vector3(90, 40, 0), Vector3(270, 15, 0),
                         Vector3(0, 0, 180), Vector3(45, 75, 70)}) {
    const Rotation turn = Rotation::FromAngles(angles), again = Rotation::FromAngles(turn.Angles());
    ExpectNear(again * Vector3(1, 2, 3), turn * Vector3(1, 2, 3));
  }
  ExpectNear(Rotation::FromAngles({0, 0, -90}).Angles(), {0, 0, 270});
}

TEST(Rotation, LookTurnsForwardToTheTarget) {
  ExpectNear(Rotation::Look({3, 4, 5}) * Vector3::Forward(), Vector3(3, 4, 5).Normalized());
  ExpectNear(Rotation::Look({0, 5, 0}) * Vector3::Forward(), Vector3::Up());
  ExpectNear(Rotation::Between({1, 0, 0}, {-1, 0, 0}) * Vector3::Right(), {-1, 0, 0});
}

}  // namespace
}  // namespace Velmora
