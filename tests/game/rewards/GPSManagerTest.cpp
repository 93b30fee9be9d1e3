/*
 * Puts one location request through ten outcomes and checks that each ends with a reading or an
 * empty answer, and with the location service switched off. A scripted service is provided before
 * the first scene. Each row of the table is then copied into it, GPSManager is asked for the
 * location, and the finished task is compared with the row. All rows share the one service object,
 * so a row that left it on would carry over into the next.
 */
#include <cmath>

#include "engine/device/LocationService.h"
#include "engine/world/World.h"
#include "game/rewards/GPSManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

using Permission = LocationService::Permission;
using Status = LocationService::Status;

struct Road {
  const char* name;
  bool isFound = false;
  Vector2 reading{1, 2};
  Status status = Status::Running;
  /// None: the question is never answered.
  std::optional<Permission> permission = Permission::Granted;
  bool isSupported = true;
};

struct ScriptedLocation : LocationService {
  Road road{};
  bool isOn = false;

  bool IsSupported() const override { return road.isSupported; }
  void RequestPermission(std::function<void(Permission)> answer) override {
    if (road.permission) answer(*road.permission);
  }
  void Start(float, float) override { isOn = true; }
  void Stop() override { isOn = false; }
  // The row's status shows only between Start and Stop; at other times the answer is Stopped.
  Status GetStatus() const override { return isOn ? road.status : Status::Stopped; }
  Vector2 LastReading() const override { return road.reading; }
};

using GPSManagerTest = GameTest;

TEST_F(GPSManagerTest, EveryRoadEndsWithAnAnswerAndTheServiceOff) {
  const Road roads[] = {
      {"found", true},
      {"at the edge of the map", true, {90, -180}},
      {"beyond it", false, {90.5f, 0}},
      {"no number", false, {0, NAN}},
      {.name = "searching for ever", .status = Status::Initializing},
      {.name = "failed", .status = Status::Failed},
      {.name = "denied", .permission = Permission::Denied},
      {.name = "denied for good", .permission = Permission::DeniedAndDontAskAgain},
      {.name = "never answered", .permission = std::nullopt},
      {.name = "no service", .isSupported = false},
  };
  beforeFirstScene = [] { World::Get().Provide<LocationService>(std::make_unique<ScriptedLocation>()); };
  Start();
  auto& service = static_cast<ScriptedLocation&>(The<LocationService>());
  patienceSeconds = 6;
  for (const Road& road : roads) {
    SCOPED_TRACE(road.name);
    service.road = road;
    const auto asking = Listener().StartTask(GPSManager::GetInstance()->GetCurrentLocation());
    Until([&] { return asking.IsOver(); });
    Frames(2);
    // Rows such as "failed" keep the default reading {1, 2}, a valid place, so a manager that
    // ignored status or permission would be caught returning it.
    EXPECT_EQ(asking.Outcome(), road.isFound ? std::optional(road.reading) : std::nullopt);
    EXPECT_FALSE(service.isOn);
  }
}

}  // namespace
}  // namespace Velmora
