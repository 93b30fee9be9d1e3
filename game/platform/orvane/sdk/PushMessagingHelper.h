#pragma once
#include <string>

#include "engine/device/NativeRuntime.h"
#include "engine/tasks/Callback.h"

namespace Velmora::Orvane {

/// Hears whether the device has got a token for push messages.
struct IPushMessagingActivationCallback {
  Callback<std::string /*token*/> OnSuccess;
  Callback<> OnFailure;
};

/// Fetches the token by which notifications find this device.
class PushMessagingHelper {
 public:
  PushMessagingHelper();
  /// The answer comes in a later frame. Without the library it is a failure; a success without a token is
  /// never told.
  void RetrieveToken(const IPushMessagingActivationCallback& callback) const;

 private:
  /// None without the library.
  NativeRef DomainProxy;
};

}  // namespace Velmora::Orvane
