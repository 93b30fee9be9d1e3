#pragma once
#include "game/net/requests/AuthenticationProvider.h"

namespace Velmora {

/// Begins a session under the player's Facebook or Apple identity. It never registers an account.
class SocialNetworkAuthenticationProvider : public IAuthenticationProvider {
 public:
  SocialNetworkAuthenticationProvider();
  /// None for a guest. While nobody knows whether his account has been linked, the device is tried first: the
  /// server takes the account from it as it gives it to the identity.
  static std::shared_ptr<IAuthenticationProvider> CreateRegistered();

  bool HasCredentials() const override;
  void AddHeaders(HttpHeaders& headers) const override;
  void ClearSavedCredentials() override;
  void PlayerAuthenticated() override;
  void PlayerAuthenticationFailed() override;
};

}  // namespace Velmora
