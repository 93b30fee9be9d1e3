#include <benchmark/benchmark.h>

#include "bench/PlayedGame.h"
#include "game/events/EventManager.h"

namespace Velmora {
namespace {

/// The time is that of the longest frame on the way from the home page and back; it must stay below 16 ms.
void BM_LongestFrameOfAPageChange(benchmark::State& state, void (*open)()) {
  PlayedGame game;
  game.Start({.level = 30});
  const auto thereAndBack = [&] {
    const double there = game.LongestFrameOf(open);
    return std::max(there, game.LongestFrameOf(EventManager::OnTransitionToPrevious));
  };
  thereAndBack();  // brings the bundles into the cache
  for (auto _ : state) state.SetIterationTime(thereAndBack());
}

void OpenMenu() { EventManager::OnTransitionToMenu("Games", false); }
void OpenTable() { EventManager::OnTransitionToGame("SingleDeck", {}, ViewTransitionType::GAME, false); }

BENCHMARK_CAPTURE(BM_LongestFrameOfAPageChange, menu, OpenMenu)
    ->UseManualTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_LongestFrameOfAPageChange, table, OpenTable)
    ->UseManualTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Velmora
