#include "game/social/AuthManager.h"

#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/net/SessionPorts.h"
#include "game/net/requests/AuthenticationProvider.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/ui/GuiWidgetManager.h"

namespace Velmora {
namespace {

Ref<FacebookManager> Facebook() { return FacebookManager::GetInstance(); }
Ref<SignInWithAppleManager> Apple() { return SignInWithAppleManager::GetInstance(); }

std::optional<AppleLoginInfo> CurrentAppleUser() {
  const std::optional<SignInWithAppleUser>& user = Apple()->currentAppleUser;
  if (!user) return {};
  return AppleLoginInfo{user->id,        user->identityToken, user->fallbackToken,
                        user->firstName, user->lastName,      user->email};
}

}  // namespace

void AuthManager::Initialize() {
  Store(AuthStore::Load());
  Facebook()->OnLoginFinished.Subscribe(*this, &AuthManager::StoreFacebookLoginInfo);
  Facebook()->OnLogout.Subscribe(*this, &AuthManager::DeleteFacebook);
  Apple()->OnLoginFinished.Subscribe(*this, &AuthManager::StoreAppleLoginInfo);
  Apple()->OnLogout.Subscribe(*this, &AuthManager::DeleteApple);
  SessionPorts& ports = The<SessionPorts>();
  ports.isLoggedInToFacebook = [] { return GetInstance()->IsFacebookLoggedIn(); };
  ports.prepAuthToUseApple = [](const std::string& token) { GetInstance()->PrepAuthToUseApple(token); };
}

std::optional<AppleAuthToken> AuthManager::GetApple() const {
  if (!data.apple) return CurrentAppleUser();
  return data.apple->jwt.empty() && data.apple->fallbackToken.empty() ? std::nullopt : data.apple;
}

std::optional<FacebookAuthToken> AuthManager::GetFacebook() const {
  const std::optional<FacebookUserInfo>& user = Facebook()->CurrentUser();
  const FacebookAuthToken token{data.facebook ? data.facebook->userId
                                : user        ? user->userId
                                              : 0,
                                Facebook()->AccessToken()};
  return token.userId == 0 || token.accessToken.empty() ? std::nullopt : std::optional(token);
}

bool AuthManager::IsFacebookLoggedIn() const {
  return GetFacebook().value_or(FacebookAuthToken()).userId > 0;
}

bool AuthManager::IsSignInWithAppleAvailable() const { return Apple()->IsAvailable(); }

void AuthManager::Store(AuthData changed) {
  data = std::move(changed);
  AuthStore::Save(data);
}

void AuthManager::StoreFacebookLoginInfo() { Store({.facebook = FacebookLoginInfo{Facebook()->UserId()}}); }

void AuthManager::StoreAppleLoginInfo() {
  std::optional<AppleLoginInfo> user = CurrentAppleUser();
  if (!user) return;
  if (user->email.empty()) user->email = JWTUtilities::DecodeJWTPayload(user->jwt)["email"];
  Store({.apple = std::move(user)});
}

void AuthManager::DeleteFacebook() { Store({.apple = data.apple}); }
void AuthManager::DeleteApple() { Store({.facebook = data.facebook}); }

void AuthManager::PrepAuthToUseApple(const std::string& previewToken) {
  if (auto& user = Apple()->currentAppleUser) user->fallbackToken = previewToken;
}

Task<std::optional<bool>> AuthManager::ValidateApple() {
  if (!IsAppleLoggedIn()) co_return false;
  const std::optional<bool> isAuthorized = co_await Apple()->IsAuthorized(GetApple()->userId);
  if (!IsAppleLoggedIn()) co_return false;
  if (isAuthorized == false) DeleteApple();
  co_return isAuthorized;
}

void AuthManager::ValidateAppleOnResume() {
  if (!IsAppleLoggedIn()) return;
  Apple()->DropUser();
  DeleteApple();
  DialogManager::GetInstance()->DismissAllDialogs();
  DeviceAuthenticationProvider::ClearCredentials();
  The<SessionPorts>().accountSync([] {
    GuiWidgetManager::GetInstance()->EnableInput(true);
    EventManager::OnTransitionToHome();
  });
}

void AuthManager::PlayerAuthenticationFatalFailure() {
  const Ref<SocialLogin> refused = GetFacebook() ? Ref<SocialLogin>(Facebook()) : Ref<SocialLogin>(Apple());
  Store({});
  Apple()->DropUser();
  Facebook()->DropUser();
  refused->OnLogout.Raise();
}

}  // namespace Velmora
