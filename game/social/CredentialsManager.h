#pragma once
#include "game/social/SocialLogin.h"

namespace Velmora {

/// The log-in of no service at all, for where one must be named: nobody is ever logged in with it, and asking
/// it to log in or out leads to nothing. The game doesn't use it yet.
class CredentialsManager : public SocialLogin {
 public:
  static Ref<CredentialsManager> GetInstance() { return Manager::GetInstance<CredentialsManager>(); }

  bool IsLoggedIn() const { return false; }
  void Login() override {}
  void Logout() override {}
  void DropUser() override {}
};

}  // namespace Velmora
