#include <benchmark/benchmark.h>

#include "engine/draw/Drawing.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

class PlayedTable : public TableTest {
 public:
  ~PlayedTable() override { TearDown(); }

 private:
  void TestBody() override {}
};

/// Three seats with high stacks, without the driver's share: it must stay below 0.5 ms and 60 draw calls.
void BM_FrameInTheMiddleOfASwing(benchmark::State& state) {
  PlayedTable game;
  game.SitDown(TableTest::Regular(1'127));
  game.Tap("BetMax");
  game.Deal("TS 8H AS 9C TD 3D QH 8C");
  game.UntilAsked();
  The<Drawing>();
  for (auto _ : state) game.Frames();
  state.counters["draw calls"] = double(The<Gpu>().drawCalls);
}
BENCHMARK(BM_FrameInTheMiddleOfASwing)->Iterations(600)->Unit(benchmark::kMillisecond);

/// The scene must hold no more objects after 200 swings than after 10.
void BM_ALongEvening(benchmark::State& state) {
  PlayedTable game;
  game.SitDown();
  game.Bet(10);
  int swings = 0;
  for (auto _ : state) {
    game.Play("TS 9H KD 7C TD", "Stand");
    game.ChipsAtRest();
    if (++swings == 10 || swings == state.max_iterations)
      state.counters["objects after " + std::to_string(swings)] = game.ObjectsAtRest();
  }
}
BENCHMARK(BM_ALongEvening)->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Velmora
