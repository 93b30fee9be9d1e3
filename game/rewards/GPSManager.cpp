/*
 * Asks for permission, runs the location service for a few seconds at most and returns one checked
 * reading. GetCurrentLocation handles support and permission, PollGPSSystemForLocation starts the
 * service and waits for it, and RetrieveGPSData turns its state into a result. The service is
 * stopped a frame after the wait ends, and a stored flag limits the analytics events to the first
 * completed poll.
 */
#include "game/rewards/GPSManager.h"

#include "engine/device/LocationService.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/tasks/Answer.h"
#include "engine/value/Format.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/storage/PersistentLocalPrefsManager.h"

namespace Velmora {
namespace {

using Permission = LocationService::Permission;
using Status = LocationService::Status;

constexpr float DESIRED_ACCURACY_IN_METERS = 500, MIN_MOVE_DELTA_FOR_UPDATE = 500;
constexpr int MAX_WAIT_TIME_FOR_GPS_RESOLVE = 5;
constexpr float LATITUDE_MAX = 90, LONGITUDE_MAX = 180;
const std::string_view WAS_ASKED_KEY = PersistentLocalPrefsManager::Keep("Location_Service_Set", 0);

Status ServiceStatus() { return The<LocationService>().GetStatus(); }
// Zero means that no poll has completed yet; PollGPSSystemForLocation writes 1 after its first
// wait.
bool IsFirstPoll() { return The<KeyValueStore>().GetInteger(WAS_ASKED_KEY) == 0; }

void StopService() {
  The<LocationService>().Stop();
  KQLog::Log("Stopping Location Service for determining rewards zone!", false);
}

}  // namespace

void GPSManager::Start() {
  Manager::Start();
  KQLog::Log(Format("Supports GPS : [{0}]", The<LocationService>().IsSupported()));
}

Task<std::optional<Vector2>> GPSManager::GetCurrentLocation() {
  if (!The<LocationService>().IsSupported()) {
    KQLog::LogWarning("GPSManager: System does not support GPS.  Reward options may be limited.");
    co_return std::nullopt;
  }
  KQLog::Log("Check for Android Location Permission");
  Answer<std::optional<Permission>> asked;
  The<LocationService>().RequestPermission(asked.Callback());
  // An empty answer is not equal to Granted, so it is treated as a refusal.
  const std::optional<Permission> permission = co_await asked;
  // On its own, so that the service is stopped also when nobody waits any more.
  if (permission == Permission::Granted) co_return co_await StartTask(PollGPSSystemForLocation());
  KQLog::LogWarning(permission == Permission::DeniedAndDontAskAgain
                        ? "CoarseLocation PermissionDeniedAndDontAskAgain called"
                        : "CoarseLocation PermissionDenied called");
  co_return std::nullopt;
}

Task<std::optional<Vector2>> GPSManager::PollGPSSystemForLocation() {
  if (IsFirstPoll()) UniversalAnalyticsManager::LogEvent(TrackingCommon::LocationServiceShown);
  KQLog::Log("Starting Location Service for determining rewards zone!", false);
  The<LocationService>().Start(DESIRED_ACCURACY_IN_METERS, MIN_MOVE_DELTA_FOR_UPDATE);
  int waits = 0;
  // The status is looked at before each wait, so a service that is ready at once costs no delay,
  // and one that stays in Initializing is given up after five waits of one game second.
  for (; waits < MAX_WAIT_TIME_FOR_GPS_RESOLVE && ServiceStatus() == Status::Initializing; ++waits) {
    co_await GameSeconds(1);
  }
  // The service may still have become ready during the fifth wait. This only logs; RetrieveGPSData
  // decides by the status itself.
  if (waits == MAX_WAIT_TIME_FOR_GPS_RESOLVE)
    KQLog::Log(Format("Location timed out after {0} seconds", waits));

  // The flag is written after the event, since IsFirstPoll reads it both here and at the start of
  // the poll.
  if (IsFirstPoll()) {
    UniversalAnalyticsManager::LogEvent(TrackingCommon::LocationServiceAccept,
                                        {{"st2", Format("{0}", ServiceStatus() == Status::Running)}});
    The<KeyValueStore>().SetInteger(WAS_ASKED_KEY, 1);
  }
  // Stopping waits for the next frame, so the status and the reading below are still taken from
  // the running service.
  StartTask(After(NextFrame(), StopService));
  co_return RetrieveGPSData();
}

/// Where the player is never goes into the log.
std::optional<Vector2> GPSManager::RetrieveGPSData() {
  // Set anew by each poll that gets this far. It tells of a service that is not running; a reading
  // outside the valid range leaves it false.
  hasFailed = ServiceStatus() != Status::Running;
  if (hasFailed) {
    KQLog::Log("Unable to determine device location");
    return std::nullopt;
  }
  const Vector2 reading = The<LocationService>().LastReading();
  // x is the latitude and y the longitude. The bounds themselves are valid, and a NaN fails the
  // comparison.
  const bool isValid = std::abs(reading.x) <= LATITUDE_MAX && std::abs(reading.y) <= LONGITUDE_MAX;
  KQLog::Log(isValid ? "GPS location has arrived" : "GPS location returned is invalid");
  return isValid ? std::optional(reading) : std::nullopt;
}

}  // namespace Velmora
