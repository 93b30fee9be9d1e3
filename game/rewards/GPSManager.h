#pragma once
#include <optional>

#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// Tells the catalogue where the device is. The location service only runs for that moment.
class GPSManager : public Manager {
 public:
  static Ref<GPSManager> GetInstance() { return Manager::GetInstance<GPSManager>(); }

  /// Latitude and longitude; none without a service, the player's permission, or a sound reading in time.
  Task<std::optional<Vector2>> GetCurrentLocation();
  bool EncounteredError() const { return hasFailed; }

  void Start() override;

 private:
  Task<std::optional<Vector2>> PollGPSSystemForLocation();
  std::optional<Vector2> RetrieveGPSData();

  bool hasFailed = false;
};

}  // namespace Velmora
