#include <benchmark/benchmark.h>

#include "bench/PlayedGame.h"
#include "engine/draw/Drawing.h"
#include "engine/world/World.h"
#include "game/strip/map/StripMovementController.h"

namespace Velmora {
namespace {

/// One frame while the map is flung from one end of the street to the other and back; it must stay below
/// 0.7 ms, and the worst, in which tiles are made, below 4 ms.
void BM_FrameOfTheFlungStrip(benchmark::State& state) {
  PlayedGame game;
  game.Start({.level = 30, .stars = {0, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}});
  game.Tap("StripQuest");
  const Ref<StripMovementController> map = game.Find<StripMovementController>();
  The<Drawing>();
  game.Seconds(6);

  const Vector2 middle(640, 330);
  Vector2 way(-400, -200);
  double worst = 0;
  float farthest = 0;
  for (auto _ : state) {
    if (map->GetVelocity().Length() < 1500) {
      state.PauseTiming();
      const float x = map->GetUIPos().x;
      if (way.x < 0 ? x < -8000 : x > 0) way = -way;
      game.Drag(middle - way / 2, middle + way / 2, 0.1f);
      state.ResumeTiming();
    }
    const auto start = std::chrono::steady_clock::now();
    game.Frames();
    worst = std::max(
        worst, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    farthest = std::max(farthest, -map->GetUIPos().x);
  }
  state.counters["worst_ms"] = worst;
  state.counters["draw_calls"] = double(The<Gpu>().drawCalls);
  if (farthest < 8000) state.SkipWithError("The map was not flung to its end");
}
BENCHMARK(BM_FrameOfTheFlungStrip)->Unit(benchmark::kMillisecond)->Iterations(600);

}  // namespace
}  // namespace Velmora
