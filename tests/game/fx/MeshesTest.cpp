/*
 * Checks generated meshes corner by corner: ribbons along points, lines that face the camera,
 * fan-shaped wedges, and gradients laid over them. The order of corners matters as much as their
 * places, because triangles and expected colours refer to them by index. Ribbons can be examined
 * right after drawing, but the camera-facing line is examined after a picture is taken, since its
 * corners depend on where the camera stands.
 */
#include <gmock/gmock.h>

#include "engine/draw/Drawing.h"
#include "game/fx/meshes/GradientController.h"
#include "game/fx/meshes/LineRenderers.h"
#include "game/fx/meshes/WheelWedge.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

struct MeshesTest : TestWorld {
  Ref<SceneObject> object = NewObject("Shape");

  // ASSERT_EQ returns from this function when the counts differ, which keeps the loop from reading
  // past the end of the mesh. Positions are compared by distance to allow for rounding.
  static void ExpectCorners(const Mesh& mesh, const std::vector<Vector3>& expected) {
    ASSERT_EQ(mesh.corners.size(), expected.size());
    for (std::size_t i = 0; i < expected.size(); ++i)
      EXPECT_LT((mesh.corners[i].position - expected[i]).Length(), 1e-3f) << "corner " << i;
  }
};

TEST_F(MeshesTest, ARibbonKeepsItsWidthRoundCorners) {
  const auto line = object->Add<MeshLineRenderer>();
  line->DrawLine({{0, 0}, {10, 0}});
  // Each point gives two corners, half the width to either side; the width is 3 until it is set.
  ExpectCorners(*line->mesh, {{0, -1.5f}, {0, 1.5f}, {10, -1.5f}, {10, 1.5f}});
  EXPECT_THAT(line->mesh->triangles, testing::ElementsAre(0, 1, 3, 3, 2, 0));
  EXPECT_EQ(line->mesh->corners[2].pixel, Vector2());
  EXPECT_EQ(line->mesh->corners[3].pixel, Vector2::One());

  line->lineWidth = 2;
  line->DrawLine({{0, 0}, {10, 0}, {10, 10}});
  // A single point makes no line, and the ribbon drawn before it stays.
  line->DrawLine({{5, 5}});
  // At the bend the outer corner moves out to (11, -1) and the inner one in to (9, 1), so both
  // arms keep their width of 2.
  ExpectCorners(*line->mesh, {{0, -1}, {0, 1}, {11, -1}, {9, 1}, {11, 10}, {9, 10}});

  // A repeated point has no direction, and a near reversal would throw a mitred corner very far
  // out; both must stay close to the line.
  line->DrawLine({{0, 0}, {0, 0}, {10, 0}, {0, 0}, {10, 0.01f}});
  for (const Corner& corner : line->mesh->corners) EXPECT_LT(corner.position.Length(), 20);
}

TEST_F(MeshesTest, ALineOfItsOwnWidthsTurnsItsFaceToTheCamera) {
  const auto camera = NewObject("Camera")->Add<Camera>();
  const auto line = object->Add<CustomLineRenderer>();
  line->SetVertexCount(2);
  line->SetPosition(1, {10, 0});
  line->SetWidth(2.f, 6.f);
  // With an int first, this sets the width at one point. There is no point 5, so widths 2 and 6
  // remain and give the offsets of 1 and 3 below.
  line->SetWidth(5, 100.f);
  camera->Object()->SetLocalPosition({0, 0, -400});
  The<Drawing>().TakePicture();
  ExpectCorners(*line->mesh, {{0, -1}, {0, 1}, {10, -3}, {10, 3}});
  // Seen from above, the line spreads along z instead of y, with the same widths.
  camera->Object()->SetLocalPosition({0, 400, 0});
  The<Drawing>().TakePicture();
  ExpectCorners(*line->mesh, {{0, 0, -1}, {0, 0, 1}, {10, 0, -3}, {10, 0, 3}});
  line->SetVertexCount(40000);
  // 40000 points would need 80000 corners; the line stops at 32767 points, which makes 65534.
  EXPECT_EQ(line->mesh->corners.size(), 2 * 32767u);
}

TEST_F(MeshesTest, AWedgeIsAFanThatOpensUpwards) {
  const auto wedge = object->Add<WheelWedge>();
  wedge->angle = 180, wedge->radius = 2;
  // Zero segments count as one, which leaves the centre and both ends of the arc.
  for (const int segments : {0, 1}) {
    wedge->interpolation = segments;
    ExpectCorners(wedge->Build(), {{0, 0}, {-2, 0}, {2, 0}});
  }
  wedge->interpolation = 3;
  // Three segments of 60 degrees each: the inner corners lie at 2 * cos 60 = 1 sideways and 2 *
  // sin 60 = 1.732 up.
  ExpectCorners(wedge->Build(), {{0, 0}, {-2, 0}, {-1, 1.732f}, {1, 1.732f}, {2, 0}});
  EXPECT_THAT(wedge->Build().triangles, testing::ElementsAre(0, 1, 2, 0, 2, 3, 0, 3, 4));
}

TEST_F(MeshesTest, AGradientStartsAtTheSideOfItsDirection) {
  using enum GradientController::Direction;
  constexpr Color RED{1, 0, 0, 1}, BLUE{0, 0, 1, 1};
  const auto line = object->Add<MeshLineRenderer>();
  line->DrawLine({{0, 0}, {10, 0}});  // lower left, upper left, lower right, upper right
  const auto gradient = object->Add<GradientController>();
  // One letter for each corner, in the order noted above: red at the top puts r second and fourth,
  // "brbr".
  for (const auto& [direction, expected] : {std::pair{TopToBottom, "brbr"},
                                            {BottomToTop, "rbrb"},
                                            {LeftToRight, "bbrr"},
                                            {RightToLeft, "rrbb"}}) {
    gradient->SetGradient(direction, RED, BLUE);
    // Tinting a copy lets each direction start from the corners as they were drawn.
    std::vector<Corner> corners = line->mesh->corners;
    line->gradient->Tint(*line->mesh, corners);
    std::string seen;
    for (const Corner& corner : corners) seen += corner.ink.r > corner.ink.b ? 'r' : 'b';
    EXPECT_EQ(seen, expected);
  }
}

TEST_F(MeshesTest, ASecondFadeGoesOnFromWhatShows) {
  const auto shown = object->Add<MeshRenderer>();
  const auto gradient = object->Add<GradientController>();
  gradient->SwitchToGradient(Color::Black(), Color::Black(), 1);
  Seconds(0.5);
  // Half a second towards black has brought white down to 0.5. This fade begins there, so its own
  // half reaches 0.75; starting from black it would reach only 0.5.
  gradient->SwitchToDefaultGradient(1);
  Seconds(0.5);
  EXPECT_NEAR(shown->gradient->start.r, 0.75f, 0.03f);
  // Now 1.1 seconds into a fade of one second, so the colour must rest exactly on white.
  Seconds(0.6);
  EXPECT_EQ(shown->gradient->end, Color::White());
}

}  // namespace
}  // namespace Velmora
