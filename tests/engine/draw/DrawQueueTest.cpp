/*
 * Squares are put into a DrawQueue and the frame that reaches the Gpu is examined for order,
 * clipping and number of batches. Add numbers the squares from 1 and writes the number into the
 * red of their corners, Drawn reads it back from the frame, and so a test can state its
 * expectation as a list of numbers. The last test leaves the queue aside and takes points through
 * a View to the screen and back.
 */
#include <gtest/gtest.h>
#include <map>

#include "engine/draw/gpu/DrawQueue.h"

namespace Velmora {
namespace {

/// Keeps the frame instead of drawing it.
struct FrameKeeper : Gpu {
  DrawnFrame frame;
  void Draw(const DrawnFrame& drawn) override {
    // Still called, as a test reads drawCalls, which isn't set here.
    Gpu::Draw(drawn);
    frame = drawn;
  }
};

/// Squares of 10 units, told apart by the red of their ink.
class DrawQueueTest : public testing::Test {
 protected:
  struct Square {
    Vector3 at;
    DrawOrder order;
    int layer = 0;
    Texture* texture = nullptr;
  };

  // The camera looks along z from -400, so a greater z is farther away and drawn earlier.
  DrawQueueTest() { view.place.origin.z = -400; }

  void Add(const Square& square) {
    // The red of the ink has 8 bits, so a test can tell at most 255 squares apart.
    const auto number = std::uint8_t(++count);
    // The queue is given addresses, so meshes and places are allocated singly; held by value, they
    // would move when the vectors grow.
    Mesh& mesh = *meshes.emplace_back(std::make_unique<Mesh>());
    for (const Vector2 corner : {Vector2(-5, -5), Vector2(5, -5), Vector2(-5, 5), Vector2(5, 5)}) {
      mesh.corners.push_back({.position = corner, .ink = {number, 0, 0, 255}});
    }
    places.push_back(std::make_unique<Placement>(Placement{.origin = square.at}));
    queue.Add({.mesh = &mesh,
               .place = places.back().get(),
               .texture = square.texture,
               .layer = std::uint8_t(square.layer),
               .order = square.order});
  }

  /// The squares in the order in which the driver gets them.
  std::vector<int> Drawn(std::span<const View> views) {
    queue.Draw(gpu, views);
    std::vector<int> numbers;
    // A square is two triangles and thus six indices, and any of its corners tells its number.
    for (std::size_t i = 0; i < gpu.frame.indices.size(); i += 6) {
      numbers.push_back(gpu.frame.corners[gpu.frame.indices[i]].ink.r);
    }
    return numbers;
  }
  std::vector<int> Drawn() { return Drawn({&view, 1}); }

  View view;
  DrawQueue queue;
  FrameKeeper gpu;
  Texture chips, cards;

 private:
  int count = 0;
  std::vector<std::unique_ptr<Mesh>> meshes;
  std::vector<std::unique_ptr<Placement>> places;
};

TEST_F(DrawQueueTest, SortsByLayerThenOrderThenDistanceThenAsAdded) {
  Add({{0, 0, -100}});
  Add({{0, 0, 100}});
  Add({{0, 0, 100}, {.order = 1}});
  Add({{0, 0, 100}, {.order = -3}});
  Add({{0, 0, 900}, {.order = -9, .layer = 1}});
  Add({{0, 0, 100.0001f}});  // adding up the places of parents is never exact
  // Order -3 brings 4 to the front and layer 1 puts 5 last despite its order of -9. 6 is farther
  // than 2 by a hair, but counts as equally far and stays behind it as added; 1 is nearer than
  // both.
  EXPECT_EQ(Drawn(), (std::vector{4, 2, 6, 1, 3, 5}));
}

TEST_F(DrawQueueTest, AGroupIsSortedAsOneThing) {
  const std::uint16_t card = queue.AddGroup({.order = 1}, {0, 0, 50});
  const std::uint16_t badge = queue.AddGroup({.order = 5, .group = card}, {0, 0, 50});
  Add({{0, 0, 0}, {.order = 2}});
  Add({{0, 0, 0}, {.order = 300, .group = card}});
  Add({{0, 0, 0}, {.order = -300, .group = card}});
  Add({{0, 0, 0}, {.order = -999, .group = badge}});
  Add({{0, 0, 0}, {.order = 1}});  // the card's group stands farther away
  // Orders inside a group are compared there alone: 3 (-300), the badge with 4 (5), then 2 (300).
  // Outside, the whole card counts as order 1 at z 50, so it comes before 5, with order 1 at z 0,
  // and 1, with order 2.
  EXPECT_EQ(Drawn(), (std::vector{3, 4, 2, 5, 1}));
}

TEST_F(DrawQueueTest, AGroupShowsOnlyWhatLiesWithinItsFrame) {
  // Doubled in size and moved by 100, the area of -10 to 10 covers x from 80 to 120 and y from -20
  // to 20.
  const Placement frame{.right = {2, 0, 0}, .up = {0, 2, 0}, .origin = {100, 0, 0}};
  const std::uint16_t pages = queue.AddGroup({}, {}, ClipArea{frame, {-10, -10, 20, 20}});
  // A group within a group is cut by both areas, which leaves x from 80 to 120 and y from 0 to 20.
  const std::uint16_t page = queue.AddGroup({.group = pages}, {}, ClipArea{{}, {0, 0, 1000, 1000}});
  const struct {
    Vector3 at;
    std::uint16_t group;
    std::optional<Rect> shown;
  } cases[] = {
      {{100, 0, 0}, pages, Rect{95, -5, 10, 10}}, {{82, 0, 0}, pages, Rect{80, -5, 7, 10}},
      {{122, 23, 0}, pages, Rect{117, 18, 3, 2}}, {{60, 0, 0}, pages, std::nullopt},
      {{100, 0, 0}, page, Rect{95, 0, 10, 5}},    {{60, 0, 0}, 0, Rect{55, -5, 10, 10}},
  };
  for (const auto& [at, group, shown] : cases) Add({at, {.group = group}});
  std::map<int, Rect> seen;
  queue.Draw(gpu, {&view, 1});
  for (const std::uint32_t index : gpu.frame.indices) {
    const Corner& corner = gpu.frame.corners[index];
    const auto [x, y, z] = corner.position;
    // The box starts empty at the first corner seen and grows with each further one, so it doesn't
    // matter how a clipped square is cut into triangles.
    const auto [found, isNew] = seen.try_emplace(corner.ink.r, Rect{x, y, 0, 0});
    const Rect old = found->second;
    const float left = std::min(old.x, x), bottom = std::min(old.y, y);
    found->second = {left, bottom, std::max(old.Right(), x) - left, std::max(old.Top(), y) - bottom};
  }
  for (int i = 0; i < int(std::size(cases)); ++i) {
    const auto found = seen.find(i + 1);
    // A square that lies wholly outside must leave no corner in the frame.
    EXPECT_EQ(found == seen.end() ? std::nullopt : std::optional(found->second), cases[i].shown) << i;
  }
}

TEST_F(DrawQueueTest, CamerasDrawTheirLayersOneOverTheOther) {
  Add({{0, 0, 0}, {}, 8});
  Add({{0, 0, 0}, {}, 13});
  Add({{0, 0, 0}, {}, 9});
  View dialogs = view, nothing = view;
  view.layers = 1 << 8 | 1 << 9;
  view.depth = 1;
  dialogs.layers = 1 << 13;
  dialogs.depth = -1;
  nothing.layers = 0;
  // The lower depth is drawn first, so 2 on layer 13 comes before 1 and 3. A camera without layers
  // adds nothing.
  EXPECT_EQ(Drawn(std::array{view, dialogs, nothing}), (std::vector{2, 1, 3}));
}

TEST_F(DrawQueueTest, ThingsShareABatchUnlessSomethingLiesBetweenThem) {
  struct Case {
    float x;  // of the card between two chips that stand at 0
    std::size_t batches;
  };
  // The chip covers -5 to 5. A card at 9 begins at 4 and overlaps it, so the second chip must wait
  // for a third batch; at 10 the edges merely touch, and the second chip may join the first.
  for (const Case& c : {Case{0, 3}, {9, 3}, {10, 2}, {-40, 2}}) {
    queue.Clear();
    Add({{0, 0, 3}, {}, 0, &chips});
    Add({{c.x, 0, 2}, {}, 0, &cards});
    Add({{0, 0, 1}, {}, 0, &chips});
    Drawn();
    EXPECT_EQ(gpu.drawCalls, c.batches) << "card at " << c.x;
  }
}

TEST(View, PointsOnTheScreenLeadBackIntoTheWorld) {
  View interface{.place = {.origin = {100, 50, -400}}, .screen = {1280, 720}};
  // The point lies half a view's height above the middle, 768 of 1536 units, and as far to the
  // right as 1280 by 720 allows, so it lands in the top right corner. Its z is the distance from
  // the camera, 0 - -400.
  const Vector3 corner = interface.ToScreen({100 + 1536 * 1280.0f / 720 / 2, 50 + 768, 0});
  EXPECT_NEAR(corner.x, 1280, 0.01);
  EXPECT_NEAR(corner.y, 720, 0.01);
  EXPECT_NEAR(corner.z, 400, 0.01);

  const Rotation tilt = Rotation::FromAngles({-33, 0, 0});
  View table{
      .place = {tilt * Vector3::Right(), tilt * Vector3::Up(), tilt * Vector3::Forward(), {0, -1218, -1845}},
      .orthographic = false,
      .fieldOfView = 36,
      .screen = {1280, 720}};
  const Vector3 seat(-730, -345, 0);
  const Vector3 point = table.ToScreen(seat);
  EXPECT_NEAR((table.ToWorld(point) - seat).Length(), 0, 0.05);
  const Ray ray = table.RayThrough(point.XY());
  // The seat lies in the plane z = 0, so the ray is followed until its z vanishes. Unlike ToWorld,
  // this way needs no depth from the screen point.
  const Vector3 hit = ray.origin + ray.direction * (-ray.origin.z / ray.direction.z);
  EXPECT_NEAR((hit - seat).Length(), 0, 0.05);
}

}  // namespace
}  // namespace Velmora
