#pragma once
#include <cstdlib>
#include <ctime>

namespace Velmora {

/// Puts the device into another time zone than UTC, where all tests begin, for as long as it lives.
class DeviceZone {
 public:
  explicit DeviceZone(const char* zone) { Set(zone); }
  ~DeviceZone() { Set(); }
  static void Set(const char* zone = "UTC0") {
    setenv("TZ", zone, 1);
    tzset();
  }
};

}  // namespace Velmora
