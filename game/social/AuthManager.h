#pragma once
#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"
#include "game/social/AuthStore.h"

namespace Velmora {

using AppleAuthToken = AppleLoginInfo;

/// What proves a Facebook identity to the server.
struct FacebookAuthToken {
  std::int64_t userId = 0;
  std::string accessToken;
};

/// Whether the player is logged in with Facebook or Apple, and as whom. It remembers one identity between
/// runs; a log-in that is still under way counts as well.
class AuthManager : public Manager {
 public:
  static Ref<AuthManager> GetInstance() { return Manager::GetInstance<AuthManager>(); }
  void Initialize() override;

  std::optional<AppleAuthToken> GetApple() const;
  std::optional<FacebookAuthToken> GetFacebook() const;
  bool IsAppleLoggedIn() const { return GetApple().has_value(); }
  bool IsFacebookLoggedIn() const;
  bool IsAnyAuthLoggedIn() const { return GetApple() || GetFacebook(); }
  bool IsFacebookLoginAvailable() const { return true; }
  bool IsSignInWithAppleAvailable() const;

  /// The one who has just logged in takes the place of whoever was stored.
  void StoreFacebookLoginInfo();
  void StoreAppleLoginInfo();
  void DeleteFacebook();
  void DeleteApple();
  void PrepAuthToUseApple(const std::string& previewToken);

  /// Forgets an identity that its owner has taken away from the game. None when Apple doesn't tell.
  Task<std::optional<bool>> ValidateApple();
  /// The player goes on without it, at home.
  void ValidateAppleOnResume();
  void AppleCredentialsRevoked() { ValidateAppleOnResume(); }
  /// The server knows the identity no more: both log-ins end, and one log-out is announced.
  void PlayerAuthenticationFatalFailure();

 private:
  void Store(AuthData changed);

  AuthData data;
};

}  // namespace Velmora
