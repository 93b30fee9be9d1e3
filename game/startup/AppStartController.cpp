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

void AppStartController::AppStart(std::shared_ptr<const StartUpInfo> startUpInfo) {
  const Ref<ViewManager> views = ViewManager::GetInstance();
  PlayerProgressManager::GetInstance()->SetState(*startUpInfo);
  views->OnLoadingProgress("Shuffling decks", 70);
  CrashReportManager::GetInstance()->Init(*startUpInfo);
  views->OnLoadingProgress("Almost There", 99);
  EventManager::AppStart.Dispatch(startUpInfo);
  EventManager::OnRefreshServerProducts();
  ReplaceTask(configuring, coLoadNecessaryConfigurations(startUpInfo));
}

void AppStartController::AccountSync(Callback<std::shared_ptr<const StartUpInfo>> onComplete) {
  // The player may be another from now on: nobody goes on as whoever he was.
  configuring.Stop();
  waitingToPlayOn.clear();
  onSynced = {};
  NetworkManager::GetInstance()->Connect({*this,
                                          [this, onComplete](const auto& info) {
                                            onSynced = onComplete;
                                            AppStart(info);
                                          }},
                                         ConnectionType::Reconnect);
}

Task<bool> AppStartController::AppRefresh() {
  Answer<> begun;
  NetworkManager::GetInstance()->StartUp({*this, [this, tell = begun.Callback()](const auto& info) {
                                            waitingToPlayOn.emplace_back(tell);
                                            AppStart(info);
                                          }});
  co_return co_await begun;
}

FrameTask AppStartController::coLoadNecessaryConfigurations(std::shared_ptr<const StartUpInfo> startupInfo) {
  needsConfiguration |= !SessionRunning();
  ReplaceTask(loadingManifest, configLoader->LoadAssetManifest(startupInfo));
  if (!hasManifest) hasManifest = co_await loadingManifest;
  const std::string dailyBonus = BlackJackConfig::GetBundleForGame(BlackJackConfig::GAME_DAILY_BONUS);
  // It comes while the player reads the terms.
  AssetBundleManager::GetInstance()->StartBundleDownloadIfRequired(dailyBonus, {.persistent = true});
  co_await userAgreements->ShowGDPR(startupInfo);
  co_await userAgreements->ShowAppTracking();
  for (const Callback<>& tell : std::exchange(waitingToPlayOn, {})) tell();
  co_await loadingManifest;
  const CountedLock opensFirstPage(AssetBundleManager::GetInstance()->pageOpens);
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
  std::exchange(onSynced, {})(startupInfo);
}

bool AppStartController::SessionRunning() const {
  return World::Get().clock.SteadyTime() < sessionExpirationTime;
}

void AppStartController::heartbeatSuccess() {
  sessionExpirationTime = World::Get().clock.SteadyTime() + 60 * SESSION_TIMEOUT_TIME;
}

}  // namespace Velmora
