#pragma once
#include "game/platform/orvane/sdk/OrvaneDomains.h"
#include "game/platform/orvane/sdk/OrvaneOptionalDomains.h"

namespace Velmora::Orvane {

/// In which the library's classes are found.
inline const std::string SDKPackage = "com.velmora.orvane.";

/// The way to the platform service's library, which lives in the phone's own runtime.
class OrvaneBridge {
  const NativeRef library;

 public:
  using IActivationStateListener = Outcome<KQAuthenticationError>;
  using IAttributionListener = Outcome<KQAttributionError, std::optional<KQAttributionResult>>;
  // The library waits for what these two answer, so they are asked on its thread.
  struct IInstallationListener {
    std::function<bool()> IsNewInstall;
    std::function<DateTime()> NewInstallDate;
  };
  struct IDeeplinkResponseListener {
    /// The keys are in small letters. Answers whether the link is taken.
    std::function<bool(TextMap)> LaunchReceivedDeferredDeeplink;
  };

  virtual ~OrvaneBridge() = default;
  virtual std::string_view FullName() const = 0;

  const IAdvertisement Ads{Area("ads")};
  const IAttribution Attribution{Area("attribution")};
  const IAuthentication Auth{Area("auth")};
  const ICoupon Coupon{Area("coupon")};
  const ICustomer Customer{Area("customer")};
  const IECommerce ECommerce{Area("eCommerce")};
  const IGaming Game{Area("game")};
  const IIdentity Identity{Area("identity")};
  const IAurelle Aurelle{Area("Aurelle")};
  const INotifications Notifications{Area("notifications")};
  const IRewards Rewards{Area("rewards")};
  const IPackageManagement PackageManagement{Area("packageManagement")};
  const ICustomerSupport CustomerSupport;
  const IPayments Payments;
  const ICrossPromo CrossPromo;
  const IMaxMediation MaxMediation;

  std::optional<KQUserIdentityCredentials> GetCurrentUserCredentials() const {
    return ParseUserIdentityCredentials(library->Call("getCurrentUserCredentials"));
  }
  KQEnvironment GetEnvironment() const { return ParseEnvironment(library->Call("getEnvironment")); }
  KQLogLevel GetLogLevel() const { return ParseLogLevel(library->Call("getLogLevel")); }
  std::string GetVersion() const { return ParseText(library->Call("getVersion")); }
  bool GetIsInitialized() const { return ParseFlag(library->Call("isInitialized")); }

  void ActivateWithOptionsAndStateListener(const KQActivationOptions& options,
                                           const IActivationStateListener& activation,
                                           const IInstallationListener& installation,
                                           const IAttributionListener& attribution,
                                           const IDeeplinkResponseListener& deeplink) const;
  void ActivateWithStoredSettings() const { library->Call("activateWithStoredSettings"); }
  void PullStoredActivationEvents() const { library->Call("pullStoredActivationEvents"); }
  void PostLifeCycleOnPauseEvent() const { library->Call("postLifeCycleOnPauseEvent"); }
  void PostLifeCycleOnResumeEvent() const { library->Call("postLifeCycleOnResumeEvent"); }
  void RequestAdvertisingIdentifierUpdate() const { library->Call("requestAdvertisingIdentifierUpdate"); }
  void Reset() const { library->Call("reset"); }

 protected:
  explicit OrvaneBridge(NativeRef library) : library(std::move(library)) {}

 private:
  NativeRef Area(std::string_view name) const { return NativeAs<NativeRef>(library->Call(name)); }
};

/// The bridge to the library on an Android phone.
class OrvaneBridgeAndroid : public OrvaneBridge {
 public:
  OrvaneBridgeAndroid() : OrvaneBridge(The<NativeRuntime>().Class(SDKPackage + "OrvaneEngineProxy")) {}
  std::string_view FullName() const override { return "Orvane.ClientPlatform.OrvaneBridgeAndroid"; }
};

/// Where there is no library: it is never initialized, and ignores all calls.
class OrvaneBridgeNull : public OrvaneBridge {
 public:
  OrvaneBridgeNull() : OrvaneBridge(std::make_shared<NativeObject>()) {}
  std::string_view FullName() const override { return "Orvane.ClientPlatform.OrvaneBridgeNull"; }
};

/// Chooses the bridge that this device can have.
struct OrvaneBridgeAndroidInitializer {
  /// Whether this device has the library.
  static bool HasLibrary();
  /// Registers the one bridge or the other. Before the first scene, which asks for it as it wakes.
  static void Init();
};

}  // namespace Velmora::Orvane
