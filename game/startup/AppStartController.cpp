#include "game/startup/AppStartController.h"

#include <stdexcept>

#include "engine/tasks/Answer.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/ioc/InjectionBinder.h"
#include "game/framework/storage/CachedDataManager.h"
#include "game/net/NetworkManager.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/StartUpInfo.h"
#include "game/platform/orvane/OrvaneManager.h"
#include "game/platform/services/CrashReportManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/startup/ConfigLoader.h"
#include "game/startup/UserAgreements.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

struct RunningController {
  AppStartController* controller = nullptr;
};

}  // namespace

AppStartController& AppStartController::GetInstance() {
  AppStartController* const controller = The<RunningController>().controller;
  if (!controller) throw std::logic_error("The root context has not started");
  return *controller;
}

AppStartController::AppStartController(const InjectionBinder& services)
    : configLoader(services.GetInstance<ConfigLoader>()),
      userAgreements(services.GetInstance<UserAgreements>()),
      orvane(services.GetInstance<OrvaneAuthController>()) {
  The<RunningController>().controller = this;
  EventManager::HeartbeatSuccess.Subscribe(*this, &AppStartController::heartbeatSuccess);
  EventManager::AdEnded.Subscribe(*this, &AppStartController::heartbeatSuccess);
  // What is configured for whom is judged anew.
  EventManager::AccountChange.Subscribe(*this, [this] { needsConfiguration = true; });
  The<SessionPorts>().appRefresh = [this] { return AppRefresh(); };
  The<SessionPorts>().accountSync = [this](const Callback<>& onComplete) {
    AccountSync([onComplete](const auto&) { onComplete(); });
  };
}

AppStartController::~AppStartController() {
  The<RunningController>().controller = nullptr;
  The<SessionPorts>().appRefresh = nullptr;
  The<SessionPorts>().accountSync = nullptr;
}

void AppStartController::AppStart(std::shared_ptr<const StartUpInfo> startUpInfo, Callback<> onComplete) {
  const Ref<ViewManager> views = ViewManager::GetInstance();
  PlayerProgressManager::GetInstance()->SetState(*startUpInfo);
  views->OnLoadingProgress("Shuffling decks", 70);
  CrashReportManager::GetInstance()->Init(*startUpInfo);
  views->OnLoadingProgress("Almost There", 99);
  ReplaceTask(configuring, coLoadNecessaryConfigurations(startUpInfo, std::move(onComplete)));
  EventManager::AppStart.Dispatch(startUpInfo);
  EventManager::OnRefreshServerProducts();
}

void AppStartController::AccountSync(Callback<std::shared_ptr<const StartUpInfo>> onComplete) {
  // The player may be another from now on: nobody goes on as whoever he was.
  configuring.Stop();
  NetworkManager::GetInstance()->Connect({*this,
                                          [this, onComplete](const std::shared_ptr<const StartUpInfo>& info) {
                                            Renew(info, [onComplete, info] { onComplete(info); });
                                          }},
                                         ConnectionType::Reconnect);
}

Task<bool> AppStartController::AppRefresh() {
  Answer<> complete;
  NetworkManager::GetInstance()->StartUp(
      {*this, [this, complete = complete.Callback()](const std::shared_ptr<const StartUpInfo>& info) {
         Renew(info, complete);
       }});
  co_return co_await complete;
}

/// Who waits for the session that is renewed is told with this one: nobody else would end his wait.
void AppStartController::Renew(std::shared_ptr<const StartUpInfo> startUpInfo, Callback<> onComplete) {
  std::shared_ptr<std::vector<Callback<>>> waiting = waitingForSession.lock();
  if (!waiting) waitingForSession = waiting = std::make_shared<std::vector<Callback<>>>();
  waiting->push_back(std::move(onComplete));
  AppStart(std::move(startUpInfo), [waiting] {
    for (const Callback<>& tell : std::exchange(*waiting, {})) tell();
  });
}

FrameTask AppStartController::coLoadNecessaryConfigurations(std::shared_ptr<const StartUpInfo> startupInfo,
                                                            Callback<> onComplete) {
  needsConfiguration |= !SessionRunning();
  co_await configLoader->LoadAssetManifest(startupInfo);
  const std::string dailyBonus = BlackJackConfig::GetBundleForGame(BlackJackConfig::GAME_DAILY_BONUS);
  // It comes while the player reads the terms.
  AssetBundleManager::GetInstance()->StartBundleDownloadIfRequired(dailyBonus, {.persistent = true});
  co_await userAgreements->ShowGDPR(startupInfo);
  co_await userAgreements->ShowAppTracking();
  if (needsConfiguration) {
    co_await configLoader->LoadLiteConfig(startupInfo);
    needsConfiguration = !CachedDataManager::GetInstance()->HasAll();
  }
  // Without it the main view opens all the same.
  co_await AssetBundleManager::GetInstance()->WaitForBundle(dailyBonus, {.persistent = true});
  orvane->LoginWithJwt(startupInfo->orvaneToken);
  CrashReportManager::GetInstance()->Login();
  NetworkManager::GetInstance()->LogLoadEvent("Load_Complete");
  KQLog::Log("startup Manager finished startup flow!");
  KQLog::Log("AppInitComplete");
  EventManager::AppInitComplete.Dispatch();
  onComplete();
}

bool AppStartController::SessionRunning() const {
  return World::Get().clock.SteadyTime() < sessionExpirationTime;
}

void AppStartController::heartbeatSuccess() {
  sessionExpirationTime = World::Get().clock.SteadyTime() + 60 * SESSION_TIMEOUT_TIME;
}

}  // namespace Velmora
