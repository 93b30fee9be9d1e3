#pragma once
#include "game/net/requests/AuthenticationProvider.h"

namespace Velmora {

/// Begins a session under the player's Facebook or Apple identity. It never registers an account.
class SocialNetworkAuthenticationProvider : public IAuthenticationProvider {
 public:
  SocialNetworkAuthenticationProvider();
  /// None for a player who has neither.
  static std::shared_ptr<IAuthenticationProvider> CreateRegistered();

  void AddHeaders(HttpHeaders& headers) const override;
  void ClearSavedCredentials() override;
  void PlayerAuthenticationFailed() override;
};

}  // namespace Velmora
