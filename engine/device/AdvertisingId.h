#pragma once
#include <functional>
#include <string>

namespace Velmora {

/// What the device answers when it is asked for its advertising id.
struct AdvertisingId {
  std::string id;
  bool isTrackingAllowed = false;
  std::string error;
};

/// Asks the system for the id by which advertisers know this device.
class AdvertisingIdSource {
 public:
  virtual ~AdvertisingIdSource() = default;

  /// False when the system has none to give; `answer` is then never called.
  virtual bool Request(std::function<void(AdvertisingId)> answer) = 0;
};

/// For a device that has none.
class NoAdvertisingId : public AdvertisingIdSource {
 public:
  bool Request(std::function<void(AdvertisingId)>) override { return false; }
};

}  // namespace Velmora
