#include <benchmark/benchmark.h>

#include "engine/draw/DrawQueue.h"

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
      places[i].origin = {turn * 3, float(i % 97), float((i * 7919 + int(time * 60)) % 800)};
      queue.Add({.mesh = &card, .place = &places[i], .texture = &sheet});
    }
    queue.Draw(gpu, {&view, 1});
  }
  state.counters["calls"] = double(gpu.drawCalls);
}
BENCHMARK(BM_QueueOfMovingSprites)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Velmora
