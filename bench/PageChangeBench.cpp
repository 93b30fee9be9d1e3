#include <benchmark/benchmark.h>
#include <malloc.h>

#include "bench/PlayedGame.h"
#include "bench/Visits.h"

namespace Velmora {
namespace {

/// The longest frame on the way from the home page and back, in seconds.
double ThereAndBack(PlayedGame& game, const Visit& visit) {
  const double there = game.LongestFrameOf(visit.open);
  return std::max(there, game.LongestFrameOf(visit.close));
}

/// It must stay below 8 ms: a phone may show 120 pictures a second.
void BM_LongestFrameOfAPageChange(benchmark::State& state) {
  const Visit& visit = VISITS[state.range(0)];
  state.SetLabel(visit.name);
  PlayedGame game;
  game.Start({.level = 30});
  ThereAndBack(game, visit);  // brings the bundles into the cache
  for (auto _ : state) state.SetIterationTime(ThereAndBack(game, visit));
}
BENCHMARK(BM_LongestFrameOfAPageChange)
    ->DenseRange(0, std::size(VISITS) - 1)
    ->UseManualTime()
    ->Iterations(3)
    ->Unit(benchmark::kMillisecond);

/// After every page has been visited, and what ten more rounds add; the test server is in it too. Queues fill
/// and empty over a few rounds, so the most of several is compared.
void BM_MegabytesInUse(benchmark::State& state) {
  PlayedGame game;
  game.Start({.level = 30});
  const auto mostAfterRounds = [&](int rounds) {
    size_t most = 0;
    for (int round = 0; round < rounds; ++round) {
      for (const Visit& visit : VISITS) ThereAndBack(game, visit);
      const struct mallinfo2 heap = mallinfo2();
      most = std::max(most, heap.uordblks + heap.hblkhd);
    }
    return double(most) / 1e6;
  };
  for (auto _ : state) {
    const double first = mostAfterRounds(10);
    state.counters["allPages"] = first;
    state.counters["tenRoundsMore"] = mostAfterRounds(10) - first;
  }
}
BENCHMARK(BM_MegabytesInUse)->Iterations(1)->Unit(benchmark::kSecond);

/// Up to the first page, with all that the device has kept.
void BM_SecondStart(benchmark::State& state) {
  PlayedGame game;
  game.Start({.level = 30});
  for (auto _ : state) game.Restart();
}
BENCHMARK(BM_SecondStart)->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Velmora
