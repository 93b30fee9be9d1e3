#include <benchmark/benchmark.h>

#include "engine/draw/Drawing.h"
#include "tests/game/videopoker/VideoPokerTest.h"

namespace Velmora {
namespace {

class PlayedPoker : public VideoPokerTest {
 public:
  ~PlayedPoker() override { TearDown(); }

 private:
  void TestBody() override {}
};

/// Without the driver's share it must stay below 0.7 ms. At normal speed the draw outlasts the measurement.
void BM_FrameOfADrawOfFiftyHands(benchmark::State& state) {
  PlayedPoker game;
  game.SitDown();
  game.TapTimes("handCountButton", 5);
  game.Deal("TS JS QS KS 2D");
  game.Hold({0, 1, 2, 3});
  The<Drawing>();
  game.Draw();
  for (auto _ : state) game.Frames();
  state.counters["draw calls"] = double(The<Gpu>().drawCalls);
}
BENCHMARK(BM_FrameOfADrawOfFiftyHands)->Iterations(600)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Velmora
