#pragma once
#include "engine/tasks/FrameTask.h"
#include "game/social/AuthStore.h"
#include "game/social/SocialLogin.h"

namespace Velmora {

using AppleAuthToken = AppleLoginInfo;

/// What proves a Facebook identity to the server.
struct FacebookAuthToken {
  std::int64_t userId = 0;
  std::string accessToken;
};

/// Who is signed in: the identity that the player has agreed to. Nothing else says so. Facebook and Apple
/// only supply its tokens; whoever has logged in there is nobody here until the player has chosen whose
/// account he plays. `SocialLoginAuthenicator` asks him, and changes the identity; each change is kept at
/// once.
class AuthManager : public Manager {
 public:
  static Ref<AuthManager> GetInstance() { return Manager::GetInstance<AuthManager>(); }
  void Initialize() override;

  // Not yet while his account is being linked
  bool IsAppleLoggedIn() const { return data.apple && !data.isLinking; }
  bool IsFacebookLoggedIn() const { return data.facebook && !data.isLinking; }
  bool IsAnyAuthLoggedIn() const { return IsAppleLoggedIn() || IsFacebookLoggedIn(); }
  bool IsFacebookLoginAvailable() const { return true; }
  bool IsSignInWithAppleAvailable() const;
  static Ref<SocialLogin> LoginOf(SocialService service);

  // For who begins a session
  /// None: the player is a guest.
  std::optional<SocialService> Identity() const;
  bool IsLinking() const { return data.isLinking; }
  // Its tokens; none when its service has none any more.
  std::optional<AppleAuthToken> GetApple() const;
  std::optional<FacebookAuthToken> GetFacebook() const;
  /// Whether who has logged in there is the one who is signed in here.
  bool IsSamePerson(SocialService service) const;

  // Changes
  /// The player plays as the one who has just logged in there, or will when his account has been linked.
  void StoreLoginInfo(SocialService service, bool isLinking = false);
  /// The device's account is the identity's now, and the device's password opens it no more.
  void LinkConfirmed();
  /// He is a guest again. The services' own log-ins end, too.
  void Forget();

  /// The server knows the log-in with Apple that is under way by this token.
  void PrepAuthToUseApple(const std::string& previewToken);
  /// Takes an identity's tokens when its owner has taken it away from the game. None when Apple doesn't tell.
  Task<std::optional<bool>> ValidateApple();
  void ValidateAppleOnResume();
  void AppleCredentialsRevoked() { ValidateAppleOnResume(); }

  /// No session can begin under the identity: the player has to sign in again, or to go on as a guest.
  Event<> SignInNeeded;
  /// The server has refused it.
  void PlayerAuthenticationFatalFailure() { SignInNeeded.Raise(); }

 private:
  void Store(AuthData changed);
  void DropAppleTokens();

  AuthData data;
};

}  // namespace Velmora
