#pragma once
#include "engine/tasks/Event.h"
#include "engine/tasks/Owner.h"
#include "engine/value/json/Json.h"
#include "game/platform/orvane/sdk/OrvaneModels.h"
#include "game/platform/orvane/sdk/PushMessagingHelper.h"

namespace Velmora {

class DummyLogger;
class InjectionBinder;
class OrvaneCouponManager;
namespace Utils::Config {
class ConfigManager;
}

enum class OrvaneLoginState { None, Success, Failure };

/// The game's side of the platform service, which knows a player across the maker's games: it logs him in,
/// tells how he stands, and passes on the coupons and links that the service has for him.
class OrvaneManager : public Owner {
 public:
  explicit OrvaneManager(const InjectionBinder& services);

  /// Lets the service send notifications to this device, if "OrvaneEnabled" is on in AppConfig.json.
  void Init();
  /// Before the service is activated only the last token is kept.
  void LoginWithJwt(const std::string& token);

  bool IsInitialized() const;
  bool IsLoggedIn() const { return LoginState == OrvaneLoginState::Success; }
  /// The game doesn't tell the service when it was installed.
  bool IsNewInstall() const;
  std::int64_t NewInstallDate() const;
  OrvaneLoginState LoginState = OrvaneLoginState::None;
  /// The parameters of the campaign that has brought the player.
  Event<Json> AttributionChangedSignal;

 private:
  void Listen();
  void HandleActivation();
  void HandleActivationFailure(const Orvane::KQAuthenticationError& error) const;
  void HandleLogin(const std::optional<Orvane::KQUserIdentityCredentials>& credentials);
  void HandleAttribution(const std::optional<Orvane::KQAttributionResult>& result);
  void HandleDeeplink(Orvane::TextMap payload) const;

  const std::shared_ptr<DummyLogger> logger;
  const std::shared_ptr<Utils::Config::ConfigManager> configManager;
  const std::shared_ptr<OrvaneCouponManager> couponManager;
  const Orvane::PushMessagingHelper pushMessagingHelper;
  std::optional<std::string> waitingToken;
};

/// Through which the start logs the player in. While "OrvaneEnabled" is off it does nothing.
class OrvaneAuthController {
 public:
  explicit OrvaneAuthController(const InjectionBinder& services);
  /// With the token of the start-up answer.
  void LoginWithJwt(const std::string& token) const;

 private:
  const std::shared_ptr<Utils::Config::ConfigManager> configManager;
  const std::shared_ptr<OrvaneManager> orvane;
};

}  // namespace Velmora
