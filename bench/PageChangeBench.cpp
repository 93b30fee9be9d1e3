#include <benchmark/benchmark.h>
#include <chrono>

#include "game/events/EventManager.h"
#include "game/views/MainController.h"
#include "game/views/ViewManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

/// The whole game against the test server, without a driver that draws. Loads and the server's own work,
/// which a device has on other threads, count as part of the frames here.
class PlayedGame : public GameTest {
 public:
  ~PlayedGame() override { TearDown(); }

  /// In seconds, of all frames until the new page and its heads-up display have come in.
  double LongestFrameOf(const std::function<void()>& change) {
    double longest = 0;
    const auto measure = [&](const std::function<void()>& work) {
      const auto start = std::chrono::steady_clock::now();
      work();
      longest =
          std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    };
    measure(change);
    while (ViewManager::GetInstance()->GetMainController()->IsTransitioning()) measure([this] { Frames(); });
    for (int frame = 0; frame < 180; ++frame) measure([this] { Frames(); });
    return longest;
  }

 private:
  void TestBody() override {}
};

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
