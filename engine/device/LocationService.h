#pragma once
#include <functional>

#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// Where the device is, coarsely. In this form it can't tell.
class LocationService {
 public:
  enum class Permission { Granted, Denied, DeniedAndDontAskAgain };
  enum class Status { Stopped, Initializing, Running, Failed };
  virtual ~LocationService() = default;

  virtual bool IsSupported() const { return false; }
  /// The player is only asked when he has not decided yet.
  virtual void RequestPermission(std::function<void(Permission)> answer) { answer(Permission::Denied); }
  virtual void Start(float accuracyMeters, float updateDistanceMeters) {}
  virtual void Stop() {}
  virtual Status GetStatus() const { return Status::Stopped; }
  /// Latitude and longitude, while it is running.
  virtual Vector2 LastReading() const { return {}; }
};

}  // namespace Velmora
