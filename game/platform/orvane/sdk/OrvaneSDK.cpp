#include "game/platform/orvane/sdk/OrvaneSDK.h"

#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"

namespace Velmora::Orvane {
namespace {

constexpr std::string_view CALLBACK_OBJECT = "OrvaneInternalCallbackObject";

std::string ClassName(std::string_view name) { return std::string(OrvaneSDK::SDKPackage).append(name); }

}  // namespace

OrvaneSDK::OrvaneSDK()
    : library(The<NativeRuntime>().Class(ClassName("OrvaneEngineProxy"))),
      Ads(DomainObject("ads")),
      Attribution(DomainObject("attribution")),
      Auth(DomainObject("auth")),
      Coupon(DomainObject("coupon")),
      Customer(DomainObject("customer")),
      ECommerce(DomainObject("eCommerce")),
      Game(DomainObject("game")),
      Identity(DomainObject("identity")),
      Aurelle(DomainObject("Aurelle")),
      Notifications(DomainObject("notifications")),
      Rewards(DomainObject("rewards")),
      PackageManagement(DomainObject("packageManagement")) {}

void OrvaneSDK::SetListeners(Listeners listeners) const {
  Ref<SceneObject> home = The<Scene>().Find(CALLBACK_OBJECT);
  if (!home) home = NewObject(CALLBACK_OBJECT);
  home->GetOrAdd<OrvaneInternalComponent>()->listeners = std::move(listeners);
  Log("OrvaneInternalSceneObject", "PullStoredEventsIfPossible");
  PullStoredActivationEvents();
}

void OrvaneSDK::ActivateWithOptionsAndStateListener(const KQActivationOptions& options,
                                                    const Listeners& listeners,
                                                    Installation installation) const {
  const NativeRef aboutInstallation =
      Proxy("IInstallationListener")
          .Answer("isNewInstall", [installation](const NativeValues&) { return installation.isNew; })
          .Answer("newInstallDate",
                  [installation](const NativeValues&) { return ToNative(installation.date); })
          .Made();
  const NativeRef activation = Proxy("IActivationStateListener")
                                   .Pass("onSuccess", listeners.activation.OnSuccess)
                                   .Pass("onFailure", listeners.activation.OnFailure, ParseComplexError)
                                   .Made();
  const NativeRef attribution =
      Proxy("IAttributionListener")
          .Pass("onSuccess", listeners.attribution.OnSuccess, ParseAttributionResults)
          .Pass("onFailure", listeners.attribution.OnFailure, ParseAttributionError)
          .Made();
  // The library waits to hear whether the link is taken.
  const NativeRef link =
      Proxy("IDeeplinkResponseListener").Pass("onDeepLink", listeners.deeplink, ParseDeeplink).Made();
  const NativeRef takesLink =
      Proxy("IDeeplinkResponseListener")
          .Answer("onDeepLink",
                  [link, isTaken = bool(listeners.deeplink)](const NativeValues& json) {
                    return link->Call("onDeepLink", json), isTaken;
                  })
          .Made();
  library->Call("activateWithOptionsAndStateListener",
                {ToNative(options), aboutInstallation, activation, attribution, takesLink});
}

void OrvaneInternalComponent::Describe(ClassTable& table) {
  using Self = OrvaneInternalComponent;
  Component::Describe(table);
  table.Operations<&Self::ActivationOnSuccess, &Self::ActivationOnFailure, &Self::AttributionOnSuccess,
                   &Self::AttributionOnFailure, &Self::OnDeeplinkResponse>();
}

void PushMessagingHelper::RetrieveToken(const Callback<std::string>& answer) {
  const NativeRef proxy = Proxy("IPushMessagingActivationCallback")
                              .Pass("OnSuccess", answer, ParseText)
                              .Pass("OnFailure", answer, [](const NativeValue&) { return std::string(); })
                              .Made();
  NativeRuntime& runtime = The<NativeRuntime>();
  if (runtime.Exists()) {
    runtime.New(ClassName("OrvaneEngineProxyPushMessagingHelper"))->Call("retrieveToken", {proxy});
  } else {
    proxy->Call("OnFailure");
  }
}

}  // namespace Velmora::Orvane
