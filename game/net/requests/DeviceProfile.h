#pragma once
#include <string>
#include <string_view>

#include "engine/value/NamedEnum.h"

namespace Velmora {

class HttpHeaders;

NAMED_ENUM(PlatformType, Unknown, Android, Ios, Engine, WindowsPhone, WebGL, WebPlayer, FacebookDesktop);
NAMED_ENUM(StoreType, Unknown, Amazon, Apple, GooglePlay, Facebook, None);

/// What the server is told of the device with every request.
struct DeviceProfile {
  std::string clientVersion, deviceId, deviceAdId;
  PlatformType platformType = PlatformType::Unknown;
  StoreType storeType = StoreType::Unknown;

  /// Headers that are there already stay as they are.
  void AddHeaders(HttpHeaders& headers) const;
};

/// Who this device is.
class AuthenticationUtils {
 public:
  /// The same for as long as the device exists. Throws when it can't be told from others.
  static std::string GetDeviceId();
  /// Empty until the system has told it.
  static std::string AdvertisingID();
  static void SetAdvertisingID(std::string id);
  static PlatformType ClientPlatform();
  static Velmora::StoreType StoreType();
  static DeviceProfile BuildDeviceProfile(std::string clientVersion);
  static std::string GetAuthorizationHeaderValue(std::string_view userName, std::string_view password);
};

/// What kind of device it is.
class Device {
 public:
  static bool IsRunningOnMobileDevice();
  static bool IsRunningOnIPad();
  static bool IsRunningOnKindleFire();
  static bool IsRunningOnTablet();
  static bool IsAndroidVersion4_1_orLower();
  static bool IsHiPerformanceDevice() { return true; }
  static bool ShouldReverseOrientation() { return false; }
  static void PrintDeviceInfo();
};

}  // namespace Velmora
