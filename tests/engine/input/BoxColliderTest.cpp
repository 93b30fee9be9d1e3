/*
 * Casts rays at box colliders in a small scene and checks which one is hit, how far away and under
 * what conditions. Box() makes an object with a collider, and most rays start 100 units before the
 * origin and run along z. Changes to objects and colliders count for the next ray at once, as no
 * frame runs in between.
 */
#include <gtest/gtest.h>

#include "engine/input/BoxCollider.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

struct BoxColliderTest : testing::Test {
  World world;
  Scene& scene = The<Scene>();

  Ref<BoxCollider> Box(const char* name, Vector3 position, Vector3 size = {10, 10, 2}) {
    const Ref<SceneObject> object = NewObject(name);
    object->SetLocalPosition(position);
    const Ref<BoxCollider> box = object->Add<BoxCollider>();
    box->size = size;
    return box;
  }
  static std::string NameOf(const std::optional<RayHit>& hit) {
    return hit ? hit->collider->Object()->name : "nothing";
  }
};

const Ray AHEAD{{0, 0, -100}, {0, 0, 1}};

TEST_F(BoxColliderTest, TheNearestActiveColliderOnTheLayersIsHit) {
  const Ref<BoxCollider> far = Box("far", {0, 0, 50}), near = Box("near", {2, 2, 10});
  Box("aside", {20, 0, 0});
  EXPECT_EQ(NameOf(CastRay(AHEAD)), "near");
  // The near box is 2 deep round z = 10, so its front is at 9, and 109 from the start. A reach of
  // 108.9 just misses it.
  EXPECT_FLOAT_EQ(CastRay(AHEAD)->distance, 109);
  EXPECT_EQ(CastRay(AHEAD)->point, Vector3(0, 0, 9));
  EXPECT_EQ(NameOf(CastRay(AHEAD, 108.9f)), "nothing");
  near->Object()->layer = 11;
  EXPECT_EQ(NameOf(CastRay(AHEAD, ANY_DISTANCE, ~(1u << 11))), "far");
  EXPECT_EQ(NameOf(CastRay(AHEAD, ANY_DISTANCE, 1u << 11)), "near");
  near->SetEnabled(false);
  EXPECT_EQ(NameOf(CastRay(AHEAD)), "far");
  Destroy(far->Object());
  EXPECT_EQ(NameOf(CastRay(AHEAD)), "nothing");
}

TEST_F(BoxColliderTest, OneColliderIsHitWhateverStandsBeforeIt) {
  const Ref<BoxCollider> far = Box("far", {0, 0, 50});
  Box("near", {0, 0, 10});
  // The near box would be hit at 109, but this form of the call looks at the given collider alone:
  // its front is at 49.
  EXPECT_FLOAT_EQ(CastRay(AHEAD, far)->distance, 149);
  EXPECT_FALSE(CastRay(AHEAD, far, 148));
  far->Object()->SetActive(false);
  EXPECT_FALSE(CastRay(AHEAD, far));
  // An empty reference gives no hit.
  EXPECT_FALSE(CastRay(AHEAD, Ref<BoxCollider>()));
}

TEST_F(BoxColliderTest, TheBoxFollowsItsObjectsPlacement) {
  struct Case {
    const char* what;
    Vector3 angles, scale, size, center;
    Vector2 aim;
    bool hits;
  };
  // Turned by 45 degrees, the half width of 5 reaches 7.07 along x, so 6.9 hits. The point 4.9,
  // 4.9 is 6.93 along the diagonal, where the turned side ends at 5. A box without depth can still
  // be hit from the front, but not from its edge, nor when no size is left at all.
  const Case cases[] = {
      {"turned by 45 degrees it reaches farther", {0, 0, 45}, {1, 1, 1}, {10, 10, 2}, {}, {6.9f, 0}, true},
      {"and less far at its old corner", {0, 0, 45}, {1, 1, 1}, {10, 10, 2}, {}, {4.9f, 4.9f}, false},
      {"scaled", {}, {3, 1, 1}, {10, 10, 2}, {}, {14, 0}, true},
      {"flat", {}, {1, 1, 1}, {10, 10, 0}, {}, {4, 4}, true},
      {"flat by its scale", {}, {1, 1, 0}, {10, 10, 2}, {}, {4, 4}, true},
      {"scaled to nothing", {}, {0, 0, 0}, {10, 10, 2}, {}, {0, 0}, false},
      {"mirrored", {}, {-1, 1, 1}, {10, 10, 2}, {20, 0}, {-20, 0}, true},
      {"seen from its edge", {0, 90, 0}, {1, 1, 1}, {10, 10, 0}, {}, {1, 0}, false},
  };
  const Ref<BoxCollider> box = Box("box", {0, 0, 0});
  // One box serves all cases, so each sets all four values and nothing carries over.
  for (const Case& one : cases) {
    box->Object()->SetLocalAngles(one.angles);
    box->Object()->SetLocalScale(one.scale);
    box->size = one.size;
    box->center = one.center;
    EXPECT_EQ(CastRay({{one.aim.x, one.aim.y, -100}, {0, 0, 1}}).has_value(), one.hits) << one.what;
  }
}

TEST_F(BoxColliderTest, WorldBoundsHoldTheTurnedBox) {
  const Ref<BoxCollider> box = Box("box", {5, 0, 0}, {10, 4, 2});
  box->center = {1, 0, 0};
  box->Object()->SetLocalAngles({0, 0, 90});
  const Bounds bounds = box->WorldBounds();
  // The quarter turn moves the centre from 1, 0 to 0, 1 before the object's 5 is added, and swaps
  // the sides of 10 and 4.
  EXPECT_NEAR((bounds.center - Vector3(5, 1, 0)).Length(), 0, 1e-4f);
  EXPECT_NEAR((bounds.size - Vector3(4, 10, 2)).Length(), 0, 1e-4f);
}

}  // namespace
}  // namespace Velmora
