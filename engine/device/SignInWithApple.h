#pragma once
#include <functional>
#include <string>

namespace Velmora {

/// Who has signed in, as Apple tells it.
struct SignInWithAppleUser {
  std::string identityToken, id, firstName, lastName, email;
  /// What the game's server knows him by; Apple leaves it empty.
  std::string fallbackToken;
};

/// How a sign-in with Apple has ended.
struct SignInWithAppleLoginResponse {
  enum class LoginResult { Unknown, Cancelled, Error, Success };
  LoginResult result = LoginResult::Unknown;
  SignInWithAppleUser user;
  std::string error;
};

enum class CredentialState { Revoked, Authorized, NotFound };

/// Apple's sign-in as a phone offers it. In this form there is none.
class ISignInWithApple {
 public:
  virtual ~ISignInWithApple() = default;

  virtual bool IsSignInWithAppleSupported() const { return false; }
  virtual void Login(std::function<void(SignInWithAppleLoginResponse)> answer) {
    answer({.result = SignInWithAppleLoginResponse::LoginResult::Error,
            .error = "Sign in with Apple is unavailable on this device."});
  }
  /// `answer` is dropped when the state can't be told, which says nothing against the user.
  virtual void GetCredentialsState(const std::string& userId, std::function<void(CredentialState)> answer) {}
  virtual void RegisterCredentialsRevokedCallback(std::function<void()> revoked) {}
};

}  // namespace Velmora
