#pragma once
#include <cstdlib>
#include <ctime>
#include <optional>
#include <string>

namespace Velmora {

/// Puts the device into another time zone for as long as it lives.
class DeviceZone {
 public:
  explicit DeviceZone(const char* zone) { Set(zone); }
  ~DeviceZone() {
    before ? setenv("TZ", before->c_str(), 1) : unsetenv("TZ");
    tzset();
  }
  static void Set(const char* zone) {
    setenv("TZ", zone, 1);
    tzset();
  }

 private:
  std::optional<std::string> before = std::getenv("TZ") ? std::optional(std::getenv("TZ")) : std::nullopt;
};

}  // namespace Velmora
