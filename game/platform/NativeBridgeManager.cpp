/*
 * Passes on to the game what the platform reports: links that launch it, and its going to and from
 * the background. A link that comes before AppInitComplete is kept in heldDeeplinkURL, and
 * HandleAppInitComplete raises it later. After that, links are raised at once.
 */
#include "game/platform/NativeBridgeManager.h"

#include <cstdlib>
#include <fmt/format.h>

#include "engine/device/DeviceFacts.h"
#include "engine/device/PushService.h"
#include "engine/scene/ClassTable.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void NativeBridgeManager::Describe(ClassTable& table) { Component::Describe(table); }

Ref<NativeBridgeManager> NativeBridgeManager::GetInstance() {
  const Ref<SceneObject> managers = Manager::GetManagersContainer();
  // Found by name or made on the first call, so later calls get the same component as long as the
  // object exists.
  Ref<SceneObject> home = managers->Find("NativeBridge");
  if (!home) home = NewObject("NativeBridge", managers);
  return home->GetOrAdd<NativeBridgeManager>();
}

void NativeBridgeManager::Awake() {
  Component::Awake();
  EventManager::AppInitComplete.AddListener(*this, &NativeBridgeManager::HandleAppInitComplete);
  // Those that begin with a slash are the push service's.
  const std::string& link = The<LaunchLink>().text;
  if (!link.starts_with('/')) heldDeeplinkURL = link;
}

void NativeBridgeManager::HandleAppInitComplete() {
  AppReady = true;
  // AppReady is already set, so a link that arrives while listeners run goes straight out. The
  // exchange empties the held link before they are called, so it is not raised twice.
  if (!heldDeeplinkURL.empty()) AppLaunchedViaDeeplinkURL.Raise(std::exchange(heldDeeplinkURL, {}));
}

void NativeBridgeManager::OnAppLaunchByDeepLink(const std::string& link) {
  // It may hold a coupon's code.
  KQLog::Log(fmt::format("Deeplink launced App------> url of {} characters", link.size()));
  if (link.empty()) return;
  if (AppReady) {
    AppLaunchedViaDeeplinkURL.Raise(link);
  } else {
    // There is room for one link: a later one replaces the one held before.
    heldDeeplinkURL = link;
  }
}

void NativeBridgeManager::OnFBDeeplink(const std::string& link) {
  KQLog::Log(fmt::format("NativeBridgeManager:OnFBDeeplink(): DeeplinkPath found is {} characters long",
                         link.size()));
  if (!link.empty()) OnAppLaunchByDeepLink(link);
}

void NativeBridgeManager::OnApplicationPause(bool paused) {
  // Set before the event, so that listeners see the new state.
  applicationActive = !paused;
  (paused ? appResignActiveEvent : appBecameActiveEvent).Raise();
}

float NativeBridgeManager::OSMajorMinorVersion() {
  const std::string& system = The<DeviceFacts>().operatingSystem;
  const std::size_t digit = system.find_first_of("0123456789");
  // Reading stops at the first character that doesn't fit a number: "iOS 17.4.1" gives 17.4. A
  // name without digits gives 0.
  return digit == system.npos ? 0 : std::strtof(system.c_str() + digit, nullptr);
}

}  // namespace Velmora
