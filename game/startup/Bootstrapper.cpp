#include "game/startup/Bootstrapper.h"

#include <arpa/inet.h>

#include "engine/device/AdvertisingId.h"
#include "engine/value/Text.h"
#include "engine/web/HttpClient.h"
#include "engine/world/World.h"
#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/framework/ioc/InjectionBinder.h"
#include "game/net/NetworkManager.h"
#include "game/net/requests/DeviceProfile.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/social/signin/SocialLoginAuthenicator.h"
#include "game/startup/AppStartController.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

bool IsAddress(const std::string& text) {
  in6_addr parsed;
  return inet_pton(AF_INET, text.c_str(), &parsed) == 1 || inet_pton(AF_INET6, text.c_str(), &parsed) == 1;
}

}  // namespace

Bootstrapper::Bootstrapper(const InjectionBinder& services)
    : appStartController(services.GetInstance<AppStartController>()),
      socialLogin(services.GetInstance<SocialLoginAuthenicator>()) {}

FrameTask Bootstrapper::coBootstrap() {
  // Nothing waits for these two.
  The<AdvertisingIdSource>().Request(
      [](const AdvertisingId& answer) { AuthenticationUtils::SetAdvertisingID(answer.id); });
  StartTask(coGetIPAddress());
  // The scene is still waking, the loading screen with it.
  co_await NextFrame();
  ViewManager::GetInstance()->OnLoadingProgress("Setting up Network", 10);
  const auto network = NetworkManager::GetInstance();
  network->SetClientVersion(ConfigManager::GetClientVersion());
  network->SetRootUrl(ConfigManager::GetBaseUrl());
  co_await socialLogin->Init();
  ViewManager::GetInstance()->OnLoadingProgress("Initializing Social", 50);
  EventManager::LoyaltyAllotmentUsedUp.Subscribe(*this, [] {
    PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::LoyaltyAllotmentUsedUp);
  });
  KQLog::Log("establish connection");
  network->Connect({*this, [this](const auto& startUpInfo) { appStartController->AppStart(startUpInfo); }},
                   ConnectionType::Initial);
}

FrameTask Bootstrapper::coGetIPAddress() {
  const std::string& echo = ConfigManager::getConfigModel().services.ipEchoAddress;
  if (echo.empty()) co_return;
  const HttpAnswer found =
      co_await The<HttpClient>().Fetch({.url = echo, .timeLimitSeconds = 60, .sizeLimit = 1000});
  const std::string address(Trim(found.body));
  if (!found) {
    KQLog::LogError("Fetching IP Address returned an Error: " + found.error);
  } else if (!IsAddress(address)) {
    KQLog::LogError("Fetching IP Address returned no address");
  } else {
    The<PublicAddress>().text = address;
    KQLog::Log("Device IP: " + address, false);
  }
}

}  // namespace Velmora
