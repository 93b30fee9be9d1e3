#include <benchmark/benchmark.h>
#include <cmath>

#include "bench/PlayedGame.h"
#include "engine/input/Touches.h"
#include "engine/world/World.h"
#include "game/lobby/HomeView.h"
#include "game/menus/MenuCard.h"
#include "game/ui/scrolling/Slider.h"

namespace Velmora {
namespace {

/// One frame while a finger moves the cards to and fro; it must stay below 0.3 ms.
void BM_FrameOfTheHomePageWhileDragging(benchmark::State& state) {
  PlayedGame game;
  game.Start({.level = 30});
  game.Seconds(3);
  const Ref<HomeView> home = game.Find<HomeView>();
  const Vector2 start = game.PointOf(home->Cards().at(2)->Object());
  The<Touches>().Press(start);
  game.Frames();
  float turn = 0;
  for (auto _ : state) {
    The<Touches>().Move(start - Vector2(300 - 250 * std::cos(turn += 0.05f), 0));
    game.Frames();
  }
  if (!home->slider->IsDragging()) state.SkipWithError("The cards were not dragged");
}
BENCHMARK(BM_FrameOfTheHomePageWhileDragging)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Velmora
