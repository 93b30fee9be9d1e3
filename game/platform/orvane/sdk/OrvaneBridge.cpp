/*
 * Turns the game's listeners into objects that the library can call, and chooses at start-up which
 * bridge is registered with the SDK. Activation converts the options and the four listeners and
 * hands them over in a single call. The installation and deep link listeners have to give an
 * answer back, so they get builders of their own here, while the activation and attribution
 * listeners only receive and go through Wrap. Init has to register a bridge before the SDK is
 * asked for one.
 */
#include "game/platform/orvane/sdk/OrvaneBridge.h"

#include "engine/world/Log.h"
#include "game/platform/orvane/sdk/OrvaneSDK.h"
#include "game/platform/orvane/sdk/OrvaneUtilities.h"

namespace Velmora::Orvane {
namespace {

constexpr ProxyRow INSTALLATION{"BridgeInstallationListenerWrapper", "IInstallationListener",
                                "InstallationListener"};
constexpr ProxyRow ACTIVATION{"BridgeActivationStateListenerWrapper",
                              "IActivationStateListener",
                              "ActivationStateListener",
                              "onSuccess",
                              "onFailure",
                              "."};
constexpr ProxyRow ATTRIBUTION{"BridgeAttributionListenerWrapper", "IAttributionListener",
                               "AttributionListener", "onSuccess", "onFailure"};
constexpr ProxyRow DEEPLINK{"BridgeDeeplinkResponseListener", "IDeeplinkResponseListener",
                            "DeepLinkResponseListener"};

// Each lambda holds its own copy of the listener, so the proxy doesn't depend on the caller's
// object. A function may be left unset: whether it is there is passed along as a bool, beside the
// plain value false or 0.
NativeRef ProxyOf(const OrvaneBridge::IInstallationListener& listener) {
  return Proxy(INSTALLATION)
      .Answer("isNewInstall", "IsNewInstall", bool(listener.IsNewInstall), false,
              [listener](const NativeValue&) { return listener.IsNewInstall(); })
      .Answer("newInstallDate", "NewInstallDate", bool(listener.NewInstallDate), std::int64_t(0),
              [listener](const NativeValue&) { return ConvertToCRepresentation(listener.NewInstallDate()); })
      .Made();
}

NativeRef ProxyOf(const OrvaneBridge::IDeeplinkResponseListener& listener) {
  // This is a reference, but the lambda's capture copies the function itself, so nothing points
  // back into the listener.
  const auto& take = listener.LaunchReceivedDeferredDeeplink;
  return Proxy(DEEPLINK)
      .Answer("onDeepLink", "LaunchReceivedDeferredDeeplink", bool(take), false,
              [take](const NativeValue& json) { return take(ParseDeeplink(json)); })
      .Made();
}

}  // namespace

void OrvaneBridge::ActivateWithOptionsAndStateListener(const KQActivationOptions& options,
                                                       const IActivationStateListener& activation,
                                                       const IInstallationListener& installation,
                                                       const IAttributionListener& attribution,
                                                       const IDeeplinkResponseListener& deeplink) const {
  // The installation proxy goes before the activation proxy here, the reverse of this method's own
  // parameters.
  library->Call(
      "activateWithOptionsAndStateListener",
      {ConvertToCRepresentation(options), ProxyOf(installation),
       Wrap(ACTIVATION, activation, ParseAuthenticationError),
       Wrap(ATTRIBUTION, attribution, ParseAttributionError, ParseAttributionResults), ProxyOf(deeplink)});
}

bool OrvaneBridgeAndroidInitializer::HasLibrary() {
  // The checks stop at the first that fails, so the native runtime is asked for only on Android
  // and outside the editor.
  return !EnvironmentUtilities::IsPlatformEditor() && EnvironmentUtilities::IsPlatformAndroid() &&
         The<NativeRuntime>().Exists();
}

void OrvaneBridgeAndroidInitializer::Init() {
  LogLine("After scene is loaded and game is running, before RegisterBridge");
  if (HasLibrary()) {
    // Constructing this bridge already looks up the library's class and calls it for its areas, so
    // it has to wait until HasLibrary has answered yes.
    OrvaneSDK::RegisterBridge(std::make_unique<OrvaneBridgeAndroid>());
    LogLine("After scene is loaded and game is running, after RegisterBridge");
  } else {
    OrvaneSDK::RegisterBridge(std::make_unique<OrvaneBridgeNull>());
  }
}

}  // namespace Velmora::Orvane
