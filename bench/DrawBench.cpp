/*
 * Times the engine's work for 5000 moving sprites along two paths. The first fills a DrawQueue by
 * hand and draws it to a Gpu, so the scene plays no part; the second builds objects in a World and
 * steps it frame by frame, so component updates count as well. Side by side, the two show roughly
 * what scene objects cost on top of the queue.
 */
#include <benchmark/benchmark.h>

#include "engine/draw/Drawing.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

constexpr int SPRITES = 5000;

/// Placed, sorted and submitted; the driver's own share is left out.
void BM_QueueOfMovingSprites(benchmark::State& state) {
  Texture sheet;
  Mesh card;
  for (const Vector2 corner : {Vector2(-67, -89), Vector2(67, -89), Vector2(-67, 89), Vector2(67, 89)}) {
    card.corners.push_back({.position = corner});
  }
  std::vector<Placement> places(SPRITES);
  DrawQueue queue;
  Gpu gpu;
  const View view{.place = {.origin = {0, 0, -400}}};
  float time = 0;
  for (auto _ : state) {
    time += 0.016f;
    queue.Clear();
    for (int i = 0; i < SPRITES; ++i) {
      const float turn = time + float(i);
      places[i].right = {1 - turn * 1e-6f, turn * 1e-6f, 0};
      // The stride of 7919 scatters the depths over 0 to 799. In the first pass i = 1 lies at 719
      // and i = 2 at 638, so the order of adding is not the order of depth and sorting has real
      // work.
      places[i].origin = {turn * 3, float(i % 97), float((i * 7919 + int(time * 60)) % 800)};
      queue.Add({.mesh = &card, .place = &places[i], .texture = &sheet});
    }
    queue.Draw(gpu, {&view, 1});
  }
  state.counters["calls"] = double(gpu.drawCalls);
}
BENCHMARK(BM_QueueOfMovingSprites)->Unit(benchmark::kMicrosecond);

// Walks its object one unit to the right in each update and wraps from 1000 to -1000, so the
// sprites keep their range however many frames are run.
class Drifter : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Update() override {
    const Vector3 place = Object()->LocalPosition();
    Object()->SetLocalPosition({place.x + 1 > 1000 ? -1000 : place.x + 1, place.y, place.z});
  }
};

/// The same as objects of the scene: updated, placed, compared, sorted and submitted.
void BM_FrameOfMovingSprites(benchmark::State& state) {
  World world;
  The<Drawing>();
  const Ref<SceneObject> camera = NewObject("Camera");
  camera->Add<Camera>();
  camera->SetLocalZ(-400);
  const auto sheet = std::make_shared<Texture>();
  sheet->picture = {256, 256, {}};
  const auto cards = CollectionOf(sheet);
  cards->sprites[0].name = "Queen_Spade";
  const Ref<SceneObject> table = NewObject("Table");
  for (int i = 0; i < SPRITES; ++i) {
    const Ref<SceneObject> object = NewObject("Card", table);
    object->SetLocalPosition({float(i % 2000 - 1000), float(i % 97), float(i * 7919 % 800)});
    const Ref<Sprite> sprite = object->Add<Sprite>();
    sprite->collection = cards;
    sprite->sprite = "Queen_Spade";
    object->Add<Drifter>();
  }
  for (auto _ : state) world.Frame(1.0f / 60);
  state.counters["calls"] = double(The<Gpu>().drawCalls);
}
BENCHMARK(BM_FrameOfMovingSprites)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Velmora
