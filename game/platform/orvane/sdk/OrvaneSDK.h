#pragma once
#include "game/platform/orvane/sdk/OrvaneBridge.h"
#include "game/platform/orvane/sdk/OrvaneInternalComponent.h"

namespace Velmora::Orvane {

/// The game's one door to the platform service: `OrvaneSDK::Game().LevelUp(12)`. Callbacks come on the main
/// thread, in a later frame.
struct OrvaneSDK {
  /// Throws `std::logic_error` when there is one already, which stays.
  static void RegisterBridge(std::unique_ptr<OrvaneBridge> bridge);
  /// In the place of whichever there is.
  static void SetBridge(std::unique_ptr<OrvaneBridge> bridge);
  /// Until one is registered, a null bridge.
  static const OrvaneBridge& Bridge();

  static const IAdvertisement& Ads() { return Bridge().Ads; }
  static const IAttribution& Attribution() { return Bridge().Attribution; }
  static const IAuthentication& Auth() { return Bridge().Auth; }
  static const ICoupon& Coupon() { return Bridge().Coupon; }
  static const ICustomer& Customer() { return Bridge().Customer; }
  static const IECommerce& ECommerce() { return Bridge().ECommerce; }
  static const IGaming& Game() { return Bridge().Game; }
  static const IIdentity& Identity() { return Bridge().Identity; }
  static const IAurelle& Aurelle() { return Bridge().Aurelle; }
  static const INotifications& Notifications() { return Bridge().Notifications; }
  static const IRewards& Rewards() { return Bridge().Rewards; }
  static const IPackageManagement& PackageManagement() { return Bridge().PackageManagement; }
  static const ICustomerSupport& CustomerSupport() { return Bridge().CustomerSupport; }
  static const IPayments& Payments() { return Bridge().Payments; }
  static const ICrossPromo& CrossPromo() { return Bridge().CrossPromo; }
  static const IMaxMediation& MaxMediation() { return Bridge().MaxMediation; }

  static bool IsInitialized() { return Bridge().GetIsInitialized(); }
  static std::string Version() { return Bridge().GetVersion(); }
  static KQEnvironment Environment() { return Bridge().GetEnvironment(); }
  static KQLogLevel LogLevel() { return Bridge().GetLogLevel(); }
  static auto CurrentUserCredentials() { return Bridge().GetCurrentUserCredentials(); }

  /// For a game that activates the service by itself.
  static void ActivateWithOptionsAndStateListener(const KQActivationOptions& options,
                                                  const OrvaneBridge::IActivationStateListener& activation,
                                                  const OrvaneBridge::IAttributionListener& attribution,
                                                  const OrvaneBridge::IInstallationListener& installation,
                                                  const OrvaneBridge::IDeeplinkResponseListener& deeplink) {
    Bridge().ActivateWithOptionsAndStateListener(options, activation, installation, attribution, deeplink);
  }
  static void ActivateWithStoredSettings() { Bridge().ActivateWithStoredSettings(); }
  static void PullStoredActivationEvents() { Bridge().PullStoredActivationEvents(); }
  static void PostLifeCycleOnPauseEvent() { Bridge().PostLifeCycleOnPauseEvent(); }
  static void PostLifeCycleOnResumeEvent() { Bridge().PostLifeCycleOnResumeEvent(); }
  static void RequestAdvertisingIdentifierUpdate() { Bridge().RequestAdvertisingIdentifierUpdate(); }
  static void Reset() { Bridge().Reset(); }

  // Once all three are set, each of these pulls what the library has kept.
  static void SetActivationListener(OrvaneActivationListener listener);
  static void SetAttributionListener(OrvaneAttributionListener listener);
  static void SetDeeplinkListener(OrvaneDeeplinkResponseListener listener);
  static auto& ActivationListener() { return OrvaneInternalComponent::GetInstance()->ActivationListener; }
  static auto& AttributionListener() { return OrvaneInternalComponent::GetInstance()->AttributionListener; }
  static auto& DeeplinkListener() { return OrvaneInternalComponent::GetInstance()->DeeplinkListener; }

  /// "Orvane::Class::message", whatever the level.
  static void Log(std::string_view className, std::string_view message);
  /// Of the binding's own log, which begins at `Info`.
  static void SetLogLevel(KQLogLevel level);
  /// "Orvane: message", unless the level is above `Info`.
  static void LogDebug(std::string_view message);
};

}  // namespace Velmora::Orvane
