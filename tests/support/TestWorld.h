#pragma once
#include <chrono>
#include <gtest/gtest.h>

#include "engine/assets/LoadQueue.h"
#include "engine/device/AdvertisingId.h"
#include "engine/device/Browser.h"
#include "engine/device/DeviceFacts.h"
#include "engine/scene/ClassList.h"
#include "engine/scene/Scene.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/value/Random.h"
#include "tests/support/LoggedLines.h"
#include "tests/support/ScriptedHttp.h"

namespace Velmora {

/// A World of a test's own: clocks that only its frames move, the same random numbers in each run, storage in
/// memory, a scripted network, and an empty scene with "Managers". Hours of play take milliseconds.
///
///     using LobbyTest = TestWorld;
///     TEST_F(LobbyTest, TheDoorOpensAfterASecond) { ... Seconds(1); ... }
class TestWorld : public testing::Test {
 protected:
  static constexpr float FRAME_SECONDS = 1 / 60.f;
  /// Noon on the first of January 2026, UTC.
  static constexpr std::int64_t FIRST_TICKS = 639'028'656'000'000'000;

  World world;
  LoggedLines log;
  ScriptedHttp& http =
      static_cast<ScriptedHttp&>(world.Provide<HttpClient>(std::make_unique<ScriptedHttp>()));
  Ref<SceneObject> managers;

  TestWorld() {
    world.deviceClock = [this] { return FIRST_TICKS + std::int64_t(world.clock.realTime * 1e7); };
    world.clock.deviceTicks = FIRST_TICKS;
    world.Provide(std::make_unique<Random>(1));
    world.Provide<KeyValueStore>(std::make_unique<MemoryKeyValueStore>());
    world.Provide<ProtectedStore>(std::make_unique<MemoryProtectedStore>());
    world.Provide<Browser>(std::make_unique<NoBrowser>());
    world.Provide<AdvertisingIdSource>(std::make_unique<NoAdvertisingId>());
    world.At(Phase::Input, [this] { http.Poll(); });
    LoadQueue& loads = world.Provide(std::make_unique<LoadQueue>(0));
    world.At(Phase::Input, [&loads] { loads.PumpLoads(); });
    managers = NewObject("Managers");
  }

  /// While the members of the test's own fixture, which handlers may write to, are still there.
  void TearDown() override { world.Close(); }

  void Frames(int count = 1) {
    for (int i = 0; i < count; ++i) world.Frame(FRAME_SECONDS);
  }
  /// So many real seconds, frame by frame.
  void Seconds(double seconds) {
    const double end = world.clock.realTime + seconds - FRAME_SECONDS / 2;
    while (world.clock.realTime < end) Frames();
  }
  /// Until it holds, or for so long that nobody believes in it any more; for what a real server has a part
  /// in.
  bool PlayUntil(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition() && std::chrono::steady_clock::now() < end) Frames();
    return condition();
  }
};

}  // namespace Velmora
