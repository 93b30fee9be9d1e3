#pragma once
#include "engine/tasks/Event.h"
#include "engine/tasks/Owner.h"
#include "engine/value/Json.h"
#include "game/platform/orvane/sdk/OrvaneModels.h"

namespace Velmora {

class DummyLogger;
class InjectionBinder;
class OrvaneCouponManager;
namespace Utils::Config {
class ConfigManager;
}

enum class OrvaneLoginState { None, Success, Failure };

/// The game's side of the platform service, which knows a player across the maker's games: it logs him in,
/// tells how he stands, and passes on the coupons and links that the service has for him. While
/// "OrvaneEnabled" is off in AppConfig.json it only listens.
class OrvaneManager : public Owner {
 public:
  explicit OrvaneManager(const InjectionBinder& services);

  /// Lets the service send notifications to this device.
  void Init();
  /// With the token of the start-up answer. Before the service is activated only the last one is kept.
  void LoginWithJwt(const std::string& token);

  bool IsInitialized() const;
  bool IsLoggedIn() const { return LoginState == OrvaneLoginState::Success; }
  OrvaneLoginState LoginState = OrvaneLoginState::None;
  /// The parameters of the campaign that has brought the player.
  Event<Json> AttributionChangedSignal;

 private:
  void Listen();
  void HandleActivation();
  void HandleLogin(const std::optional<Orvane::KQUserIdentityCredentials>& credentials);
  void HandleAttribution(const Orvane::KQAttributionResult& result);
  void HandleDeeplink(Orvane::TextMap payload) const;

  const std::shared_ptr<DummyLogger> logger;
  const std::shared_ptr<Utils::Config::ConfigManager> configManager;
  const std::shared_ptr<OrvaneCouponManager> couponManager;
  std::optional<std::string> waitingToken;
};

}  // namespace Velmora
