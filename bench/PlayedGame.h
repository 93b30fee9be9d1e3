#pragma once
#include <chrono>

#include "game/views/MainController.h"
#include "game/views/ViewManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {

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

}  // namespace Velmora
