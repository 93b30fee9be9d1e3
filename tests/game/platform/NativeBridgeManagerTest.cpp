/*
 * Checks how the bridge passes on what the phone's system reports: links that open the game,
 * leaving and coming back, and the system's version. The fixture subscribes to the bridge's static
 * events and writes them all into one list, so a test sees their order as well as their number.
 */
#include <gmock/gmock.h>

#include "engine/tasks/Owner.h"
#include "game/events/EventManager.h"
#include "game/platform/NativeBridgeManager.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

struct NativeBridgeManagerTest : TestWorld {
  struct Listener : Owner {};
  Ref<NativeBridgeManager> bridge = NativeBridgeManager::GetInstance();
  std::vector<std::string> heard;

  NativeBridgeManagerTest() {
    // The world owns the listener. The callbacks write to `heard`, so they must not be called once
    // the fixture is gone.
    Listener& listener = world.The<Listener>();
    NativeBridgeManager::AppLaunchedViaDeeplinkURL.Subscribe(
        listener, [this](const std::string& link) { heard.push_back(link); });
    NativeBridgeManager::appResignActiveEvent.Subscribe(listener, [this] { heard.emplace_back("away"); });
    NativeBridgeManager::appBecameActiveEvent.Subscribe(listener, [this] { heard.emplace_back("back"); });
  }
};

// A single link is kept while the game starts, so the second replaces the first. Handing it on
// also forgets it, or the second AppInitComplete would open the coupon again. After the start a
// link goes straight through.
TEST_F(NativeBridgeManagerTest, ALinkThatComesBeforeTheStartIsOverIsHandedOnOnceThen) {
  bridge->OnAppLaunchByDeepLink("coupon/1");
  bridge->OnAppLaunchByDeepLink("coupon/2");
  bridge->OnAppLaunchByDeepLink("");
  EXPECT_TRUE(heard.empty());
  EventManager::AppInitComplete.Dispatch();
  EventManager::AppInitComplete.Dispatch();  // another session
  EXPECT_THAT(heard, ElementsAre("coupon/2"));
  bridge->OnFBDeeplink("coupon/3");
  EXPECT_THAT(heard, ElementsAre("coupon/2", "coupon/3"));
}

TEST_F(NativeBridgeManagerTest, TellsWhenThePlayerLeavesAndComesBack) {
  EXPECT_EQ(NativeBridgeManager::GetInstance(), bridge);
  The<Scene>().PauseApplication(true);
  EXPECT_FALSE(bridge->IsApplicationActive());
  The<Scene>().PauseApplication(false);
  EXPECT_TRUE(bridge->IsApplicationActive());
  EXPECT_THAT(heard, ElementsAre("away", "back"));
}

// Major and minor number are read and the rest is dropped: "10.3.1" gives 10.3, and 10 as the
// major version. Text without a number gives 0.
TEST_F(NativeBridgeManagerTest, ReadsTheSystemsVersion) {
  const std::pair<const char*, float> cases[] = {
      {"Android OS 10.3.1 / API-29", 10.3f}, {"12", 12}, {"iOS 9.0.1b", 9}, {"Plan", 0}};
  for (const auto& [system, version] : cases) {
    The<DeviceFacts>().operatingSystem = system;
    EXPECT_EQ(NativeBridgeManager::OSMajorMinorVersion(), version) << system;
    EXPECT_EQ(NativeBridgeManager::OSMajorVersion(), int(version)) << system;
  }
}

}  // namespace
}  // namespace Velmora
