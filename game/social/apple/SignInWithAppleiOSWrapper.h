#pragma once
#include <map>

#include "engine/device/SignInWithApple.h"

namespace Velmora {

/// Makes the game's sign-in of what a phone's own plug-in answers. A build for such a phone derives from it,
/// and gives that to the World.
class SignInWithAppleiOSWrapper : public ISignInWithApple {
 public:
  bool IsSignInWithAppleSupported() const override { return true; }
  void Login(std::function<void(SignInWithAppleLoginResponse)> answer) override;
  void GetCredentialsState(const std::string& userId, std::function<void(CredentialState)> answer) override;

 protected:
  struct PlugInLogin {
    int errorCode = 0;
    std::string error;
    SignInWithAppleUser user;
  };
  virtual void AskForLogin(std::function<void(PlugInLogin)> answer) = 0;
  virtual void AskForState(const std::string& userId, std::function<void(int state)> answer) = 0;

 private:
  SignInWithAppleLoginResponse ResponseTo(PlugInLogin login);

  /// Apple tells a user's names only the first time.
  std::map<std::string, std::pair<std::string, std::string>> nameCache;
};

}  // namespace Velmora
