#pragma once
#include <memory>
#include <vector>

#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"

namespace Velmora {

class ConfigLoader;
class InjectionBinder;
class UserAgreements;
class OrvaneAuthController;
struct StartUpInfo;

/// Begins a session in the game whenever the server has begun one: with the start-up answer it sets up the
/// player, fetches what is configured, asks for what the player must agree to, and announces
/// `EventManager::AppInitComplete`. A new session ends the steps of the one before.
class AppStartController : public Owner {
 public:
  static constexpr double SESSION_TIMEOUT_TIME = 15;  ///< minutes

  /// For those who don't get it from the context; it exists as long as the root context does.
  static AppStartController& GetInstance();

  explicit AppStartController(const InjectionBinder& services);
  ~AppStartController() override;

  void AppStart(std::shared_ptr<const StartUpInfo> startUpInfo);
  /// Connects anew, as whoever the player is by now. `onComplete` follows `AppInitComplete`; it is dropped
  /// when this is done once more before.
  void AccountSync(Callback<std::shared_ptr<const StartUpInfo>> onComplete = {});
  /// Fetches only the start-up answer anew. Tells whether the session has begun with it, or with that of a
  /// refresh that has overtaken it. Content that is new comes after that: who plays isn't kept waiting for
  /// it.
  Task<bool> AppRefresh();

 private:
  FrameTask coLoadNecessaryConfigurations(std::shared_ptr<const StartUpInfo> startupInfo);
  /// A session that has shown a sign of life in the last minutes keeps its configuration when it is renewed.
  bool SessionRunning() const;
  void heartbeatSuccess();

  const std::shared_ptr<ConfigLoader> configLoader;
  const std::shared_ptr<UserAgreements> userAgreements;
  const std::shared_ptr<OrvaneAuthController> orvane;
  TaskHandle configuring, loadingManifest;
  std::vector<Callback<>> waitingToPlayOn;
  Callback<std::shared_ptr<const StartUpInfo>> onSynced;
  /// On the clock that nobody sets.
  double sessionExpirationTime = 0;
  bool hasManifest = false;
  /// Until all of it has come.
  bool needsConfiguration = true;
};

}  // namespace Velmora
