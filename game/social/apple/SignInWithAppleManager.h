#pragma once
#include <map>
#include <optional>
#include <string_view>

#include "engine/device/SignInWithApple.h"
#include "engine/tasks/FrameTask.h"
#include "game/social/SocialLogin.h"

namespace Velmora {

/// The log-in with Apple. It knows the user only in the run in which he has signed in; `AuthManager` keeps
/// him.
class SignInWithAppleManager : public SocialLogin {
 public:
  static Ref<SignInWithAppleManager> GetInstance() { return Manager::GetInstance<SignInWithAppleManager>(); }

  Event<> CredentialsRevoked;
  std::optional<SignInWithAppleUser> currentAppleUser;

  void Initialize() override;
  bool IsAvailable() const;
  void Login() override;
  void Logout() override;
  void DropUser() override { currentAppleUser.reset(); }
  /// Whether he still lets the game use his identity; none when Apple doesn't tell.
  Task<std::optional<bool>> IsAuthorized(std::string userId);

 private:
  void LoginCallback(const SignInWithAppleLoginResponse& response);
};

/// An Apple log-in in short. What is kept between runs is `AppleLoginInfo`. The game doesn't use it yet.
struct SignInWithAppleLoginInfo {
  static constexpr int FileVersion = 1;
  std::string AppleJWT, AFToken;
  bool LoggedIn = false;
  int Version = FileVersion;
};

/// Reads what an identity token claims.
struct JWTUtilities {
  using Claims = std::map<std::string, std::string>;
  /// The signature isn't checked, so they are good for showing and prefilling only. Empty for what is no
  /// token.
  static Claims DecodeJWTPayload(std::string_view token);
};

}  // namespace Velmora
