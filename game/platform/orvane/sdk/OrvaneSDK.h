#pragma once
#include "engine/scene/Component.h"
#include "game/platform/orvane/sdk/OrvaneDomains.h"

namespace Velmora::Orvane {

using OrvaneActivationListener = Outcome<KQAuthenticationError>;
using OrvaneAttributionListener = Outcome<KQAttributionError, std::optional<KQAttributionResult>>;

/// The platform service's library, which lives in the phone's own runtime:
/// `The<OrvaneSDK>().Game.LevelUp(12)`. Where there is no such runtime it is never initialized, and ignores
/// all calls. Callbacks come on the main thread, in a later frame.
class OrvaneSDK {
  const NativeRef library;

 public:
  static constexpr std::string_view SDKPackage = "com.velmora.orvane.";
  static constexpr std::string_view Build = "1.1.532";

  OrvaneSDK();

  const IAdvertisement Ads;
  const IAttribution Attribution;
  const IAuthentication Auth;
  const ICoupon Coupon;
  const ICustomer Customer;
  const IECommerce ECommerce;
  const IGaming Game;
  const IIdentity Identity;
  const IAurelle Aurelle;
  const INotifications Notifications;
  const IRewards Rewards;
  const IPackageManagement PackageManagement;
  const OrvaneDomainStubCustomerSupport CustomerSupport{};
  const OrvaneDomainStubPayments Payments{};
  const OrvaneDomainStubCrossPromo CrossPromo{};
  const OrvaneDomainStubMaxMediation MaxMediation{};

  bool IsInitialized() const { return ParseFlag(library->Call("isInitialized")); }
  std::string Version() const { return ParseText(library->Call("getVersion")); }
  KQEnvironment Environment() const { return ParseEnvironment(library->Call("getEnvironment")); }
  KQLogLevel LogLevel() const { return ParseLogLevel(library->Call("getLogLevel")); }
  auto CurrentUserCredentials() const {
    return ParseUserIdentityCredentials(library->Call("getCurrentUserCredentials"));
  }

  struct Listeners {
    OrvaneActivationListener activation;
    OrvaneAttributionListener attribution;
    /// The keys are in small letters.
    Callback<TextMap> deeplink;
  };
  /// The library activates itself while the application starts, and keeps what came of it until it is given
  /// these.
  void SetListeners(Listeners listeners) const;

  struct Installation {
    bool isNew = false;
    DateTime date = DateTime::FromUnix(0);
  };
  /// For a game that does it by itself.
  void ActivateWithOptionsAndStateListener(const KQActivationOptions& options, const Listeners& listeners,
                                           Installation installation) const;
  void ActivateWithStoredSettings() const { library->Call("activateWithStoredSettings"); }
  void PullStoredActivationEvents() const { library->Call("pullStoredActivationEvents"); }
  void PostLifeCycleOnPauseEvent() const { library->Call("postLifeCycleOnPauseEvent"); }
  void PostLifeCycleOnResumeEvent() const { library->Call("postLifeCycleOnResumeEvent"); }
  void RequestAdvertisingIdentifierUpdate() const { library->Call("requestAdvertisingIdentifierUpdate"); }
  void Reset() const { library->Call("reset"); }

 private:
  NativeRef DomainObject(std::string_view name) const { return NativeAs<NativeRef>(library->Call(name)); }
};

/// On the scene object "OrvaneInternalCallbackObject", to which the library sends what it has kept.
class OrvaneInternalComponent : public Component {
 public:
  static void Describe(ClassTable& table);
  OrvaneSDK::Listeners listeners;

 private:
  void ActivationOnSuccess(const std::string&) { listeners.activation.OnSuccess(); }
  void ActivationOnFailure(const std::string& json) {
    listeners.activation.OnFailure(ParseComplexError(json));
  }
  void AttributionOnSuccess(const std::string& json) {
    listeners.attribution.OnSuccess(ParseAttributionResults(json));
  }
  void AttributionOnFailure(const std::string& json) {
    listeners.attribution.OnFailure(ParseAttributionError(json));
  }
  void OnDeeplinkResponse(const std::string& json) { listeners.deeplink(ParseDeeplink(json)); }
};

struct PushMessagingHelper {
  /// By which notifications find this device. The answer comes in a later frame; empty when there is none.
  static void RetrieveToken(const Callback<std::string>& answer);
};

}  // namespace Velmora::Orvane
