#pragma once
#include <optional>

#include "engine/device/LocationService.h"

namespace Velmora {

/// Asks once a run, and finds the device in Port Avelune after a second.
class LocationStandIn : public LocationService {
 public:
  bool IsSupported() const override { return true; }
  void RequestPermission(std::function<void(Permission)> answer) override;
  void Start(float accuracyMeters, float updateDistanceMeters) override;
  void Stop() override { startTime.reset(); }
  Status GetStatus() const override;
  Vector2 LastReading() const override { return {12.5f, -34.2f}; }

 private:
  std::optional<Permission> decision;
  std::optional<double> startTime;
};

}  // namespace Velmora
