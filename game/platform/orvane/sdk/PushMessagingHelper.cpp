/*
 * Asks the library for a push token and brings the answer back through a proxy. Without the
 * library the same proxy is told of a failure, so both cases reach the caller by one path.
 */
#include "game/platform/orvane/sdk/PushMessagingHelper.h"

#include "engine/world/Log.h"
#include "game/platform/orvane/sdk/OrvaneBridge.h"

namespace Velmora::Orvane {

PushMessagingHelper::PushMessagingHelper() {
  if (OrvaneBridgeAndroidInitializer::HasLibrary())
    DomainProxy = The<NativeRuntime>().New(SDKPackage + "OrvaneEngineProxyPushMessagingHelper");
}

void PushMessagingHelper::RetrieveToken(const IPushMessagingActivationCallback& callback) const {
  constexpr ProxyRow ROW{"CallbackWrapper", "IPushMessagingActivationCallback", "ActivationCallback"};
  // `IgnoreNone` wraps what `Success` has added, so it must come after it.
  const NativeRef wrapper = Proxy(ROW)
                                .Success(callback.OnSuccess, ParseText)
                                .IgnoreNone(ROW.onSuccess)
                                .Failure(callback.OnFailure)
                                .Made();
  LogLine("RegisterForPushNotification::RetrieveToken::before");
  DomainProxy ? DomainProxy->Call("retrieveToken", {wrapper}) : wrapper->Call(ROW.onFailure);
  // Says only that the request has gone out, not that it was answered.
  LogLine("RegisterForPushNotification::RetrieveToken::after");
}

}  // namespace Velmora::Orvane
