/*
 * Plays a slot machine through the test fixture and times its frames while the reels spin and
 * during a big win, then watches the number of scene objects over a long run of spins. Each
 * benchmark opens the machine and brings it to the wanted moment before the timed loop starts.
 */
#include <benchmark/benchmark.h>

#include "engine/draw/Drawing.h"
#include "tests/game/slots/SlotsTest.h"
#include "tests/support/CountObjects.h"

namespace Velmora {
namespace {

// Lets a benchmark use the fixture without a test runner: TestBody is there only to make the class
// concrete, and the destructor calls TearDown itself.
class PlayedMachine : public SlotsTest {
 public:
  ~PlayedMachine() override { TearDown(); }

  /// Without the driver's share: a frame must stay below 0.7 ms.
  void MeasureFrames(benchmark::State& state) {
    The<Drawing>();
    for (auto _ : state) Frames();
    state.counters["draw calls"] = double(The<Gpu>().drawCalls);
  }

 private:
  void TestBody() override {}
};

void BM_FrameWithAllReelsSpinning(benchmark::State& state) {
  PlayedMachine game;
  game.Open();
  // The delay must outlast the measurement. At 60 frames a second, 240 frames take 4 s, which with
  // the 1 s before them stays within the 6 s.
  game.server.Fail({.path = "spin", .delaySeconds = 6});
  game.Tap("SpinButton");
  game.Seconds(1);
  game.MeasureFrames(state);
}
BENCHMARK(BM_FrameWithAllReelsSpinning)->Iterations(240)->Unit(benchmark::kMillisecond);

void BM_FrameOfAnEpicWin(benchmark::State& state) {
  PlayedMachine game;
  game.Open();
  game.Spin("EPIC");
  game.Seconds(1.2);
  game.MeasureFrames(state);
}
BENCHMARK(BM_FrameOfAnEpicWin)->Iterations(120)->Unit(benchmark::kMillisecond);

/// The scene must hold no more objects after 500 spins than after 10.
void BM_ALongNightAtTheMachine(benchmark::State& state) {
  constexpr const char* ROUND[] = {"SMALL",   "Nothing", "Symbol", "MEDIUM", "Nothing",
                                   "Nothing", "HUGE",    "SMALL",  "EPIC",   "Nothing"};
  PlayedMachine game;
  game.patienceSeconds = 90;
  game.Open("Rurezozu", SlotsTest::Regular(1'000'000));
  int spins = 0;
  for (auto _ : state) {
    game.Spin(ROUND[spins % std::size(ROUND)]);
    game.ChipsAtRest();
    // Counts only after the 10th and the last spin. Both fall on the last entry of ROUND, since 9
    // % 10 and 499 % 10 are 9, so the two counts follow the same result. The names compared below
    // hold only for 500 iterations.
    if (++spins != 10 && spins != state.max_iterations) continue;
    game.Seconds(20);
    state.counters["objects after " + std::to_string(spins)] = CountObjects();
  }
  if (state.counters["objects after 500"] != state.counters["objects after 10"])
    state.SkipWithError("The scene holds other objects after 500 spins than after 10");
}
BENCHMARK(BM_ALongNightAtTheMachine)->Iterations(500)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Velmora
