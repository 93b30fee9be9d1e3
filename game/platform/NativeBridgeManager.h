#pragma once
#include <string>

#include "engine/scene/SceneObject.h"
#include "game/framework/WorldEvent.h"

namespace Velmora {

/// By which address the internet knows this device, once the start has found it out.
struct PublicAddress {
  std::string text = "0.0.0.0";
};

/// What the device's system tells the game: that the player has left it or is back, and by which link it was
/// opened. What the system can be asked stands in `The<DeviceFacts>()`.
class NativeBridgeManager : public Component {
 public:
  static void Describe(ClassTable& table);
  /// The one on "Managers/NativeBridge".
  static Ref<NativeBridgeManager> GetInstance();

  static inline const WorldEvent<> appResignActiveEvent, appBecameActiveEvent;
  /// Heard when the start is over at the earliest.
  static inline const WorldEvent<std::string> AppLaunchedViaDeeplinkURL;

  /// Of several links that come before the start is over only the last counts.
  void OnAppLaunchByDeepLink(const std::string& link);
  /// A link that the social network has opened the game with.
  void OnFBDeeplink(const std::string& link);
  bool IsApplicationActive() const { return applicationActive; }

  /// The store that this build is for, as analytics names it.
  static std::string GetPlatform() { return "gp"; }
  /// From 0 to 1; no system that the game runs on tells it.
  static float DeviceVolume() { return 1; }
  /// 10.3 of "Android OS 10.3.1"; 0 when it isn't known.
  static float OSMajorMinorVersion();
  static int OSMajorVersion() { return int(OSMajorMinorVersion()); }

  void Awake() override;
  void OnApplicationPause(bool paused) override;

 private:
  void HandleAppInitComplete();

  bool AppReady = false;
  bool applicationActive = true;
  std::string heldDeeplinkURL;
};

}  // namespace Velmora
