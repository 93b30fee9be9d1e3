/*
 * Times coroutine tasks and events: many tasks that wait or resume from frame to frame, the start
 * and end of a single task, tasks awaited within a task, and an event with ten handlers. The tasks
 * belong to a Player, which each benchmark makes after its World, so that the World outlives it.
 */
#include <benchmark/benchmark.h>

#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "engine/tasks/Tasks.h"

namespace Velmora {
namespace {

struct Player : Owner {
  // A million seconds is 60 million frames of 1/60 s, far beyond a measurement, so these tasks
  // only wait.
  FrameTask coWait() { co_await GameSeconds(1e6f); }
  FrameTask coStepEveryFrame() {
    while (true) co_await NextFrame();
  }
  // The wait of 0.01 s is shorter than a frame of about 0.0167 s, so a frame is enough for it to
  // run out, and the loop then asks for a new one.
  FrameTask coWaitShortly() {
    while (true) co_await GameSeconds(0.01f);
  }
  FrameTask coEnd() { co_return; }
  FrameTask coEndNextFrame() { co_await NextFrame(); }
  FrameTask coNest(int times) {
    for (int i = 0; i < times; ++i) co_await coEnd();
  }
};

// Starts the 10,000 tasks before the loop, so only the frames are timed. The task is passed as a
// pointer to a member so that the benchmarks can share one body.
void PlayFrames(benchmark::State& state, FrameTask (Player::*task)()) {
  World world;
  const Owned<Player> player = MakeOwned<Player>();
  for (int i = 0; i < 10'000; ++i) player->StartTask((*player.*task)());
  for (auto _ : state) world.Frame(1 / 60.f);
}

void TenThousandWaitingTasks(benchmark::State& state) { PlayFrames(state, &Player::coWait); }
BENCHMARK(TenThousandWaitingTasks)->Unit(benchmark::kMicrosecond);

void TenThousandTasksResumedEveryFrame(benchmark::State& state) {
  PlayFrames(state, &Player::coStepEveryFrame);
}
BENCHMARK(TenThousandTasksResumedEveryFrame)->Unit(benchmark::kMicrosecond);

void TenThousandShortWaits(benchmark::State& state) { PlayFrames(state, &Player::coWaitShortly); }
BENCHMARK(TenThousandShortWaits)->Unit(benchmark::kMicrosecond);

void StartAndEndOfATask(benchmark::State& state) {
  World world;
  const Owned<Player> player = MakeOwned<Player>();
  for (auto _ : state) player->StartTask(player->coEnd());
}
BENCHMARK(StartAndEndOfATask);

void ANestedTask(benchmark::State& state) {
  World world;
  const Owned<Player> player = MakeOwned<Player>();
  for (auto _ : state) player->StartTask(player->coNest(1000));
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(ANestedTask);

void RaiseToTenHandlers(benchmark::State& state) {
  World world;
  const Owned<Player> player = MakeOwned<Player>();
  Event<int> event;
  int sum = 0;
  for (int i = 0; i < 10; ++i) event.Subscribe(*player, [&](int number) { sum += number; });
  for (auto _ : state) event.Raise(1);
  // Each Raise(1) adds 10 to the sum, one for each handler; using it here keeps that work from
  // being dropped.
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(RaiseToTenHandlers);

}  // namespace
}  // namespace Velmora
