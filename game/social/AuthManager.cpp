/*
 * Keeps the player's identity in one AuthData record and saves it through Store at each change.
 * The Facebook and Apple managers supply users and tokens, which are compared with that record or
 * copied into it. An identity that is still being linked is stored but doesn't count as logged in
 * until LinkConfirmed. Dropping Apple's tokens keeps the identity, so that the player can be asked
 * to sign in again.
 */
#include "game/social/AuthManager.h"

#include "game/net/SessionPorts.h"
#include "game/net/requests/AuthenticationProvider.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/facebook/FacebookManager.h"

namespace Velmora {
namespace {

Ref<FacebookManager> Facebook() { return FacebookManager::GetInstance(); }
Ref<SignInWithAppleManager> Apple() { return SignInWithAppleManager::GetInstance(); }

// Apple gives the address only at the first authorization; after that it is taken from the
// identity token's payload.
AppleLoginInfo ToKeep(const SignInWithAppleUser& user) {
  return {
      .userId = user.id,
      .jwt = user.identityToken,
      .fallbackToken = user.fallbackToken,
      .firstName = user.firstName,
      .lastName = user.lastName,
      .email = user.email.empty() ? JWTUtilities::DecodeJWTPayload(user.identityToken)["email"] : user.email};
}

}  // namespace

void AuthManager::Initialize() {
  // Saving straight after loading moves tokens that an older record still holds in plain text into
  // the protected store.
  Store(AuthStore::Load());
  SessionPorts& ports = The<SessionPorts>();
  ports.isLoggedInToFacebook = [] { return GetInstance()->IsFacebookLoggedIn(); };
  ports.prepAuthToUseApple = [](const std::string& token) { GetInstance()->PrepAuthToUseApple(token); };
}

bool AuthManager::IsSignInWithAppleAvailable() const { return Apple()->IsAvailable(); }

Ref<SocialLogin> AuthManager::LoginOf(SocialService service) {
  if (service == SocialService::Facebook) return Facebook();
  return Apple();
}

std::optional<SocialService> AuthManager::Identity() const {
  // Facebook goes first if an old record holds both identities.
  if (data.facebook) return SocialService::Facebook;
  return data.apple ? std::optional(SocialService::Apple) : std::nullopt;
}

std::optional<AppleAuthToken> AuthManager::GetApple() const {
  // One of the two tokens is enough. After DropAppleTokens there is none, though Identity still
  // names Apple.
  const bool hasToken = data.apple && !(data.apple->jwt.empty() && data.apple->fallbackToken.empty());
  return hasToken ? data.apple : std::nullopt;
}

std::optional<FacebookAuthToken> AuthManager::GetFacebook() const {
  const FacebookAuthToken token{Facebook()->UserId(), Facebook()->AccessToken()};
  // The token belongs to whoever is logged in at Facebook now, so it is handed out only if that is
  // the stored user.
  const bool hasToken = IsSamePerson(SocialService::Facebook) && !token.accessToken.empty();
  return hasToken ? std::optional(token) : std::nullopt;
}

bool AuthManager::IsSamePerson(SocialService service) const {
  if (service == SocialService::Facebook)
    return data.facebook && data.facebook->userId == Facebook()->UserId();
  const auto& user = Apple()->currentAppleUser;
  return data.apple && user && data.apple->userId == user->id;
}

void AuthManager::Store(AuthData changed) {
  data = std::move(changed);
  AuthStore::Save(data);
}

// Each call builds a new record, so storing one identity removes the other. Without a current
// Apple user nothing changes.
void AuthManager::StoreLoginInfo(SocialService service, bool isLinking) {
  if (service == SocialService::Facebook)
    return Store({.facebook = FacebookLoginInfo{Facebook()->UserId()}, .isLinking = isLinking});
  if (const auto& user = Apple()->currentAppleUser) Store({.apple = ToKeep(*user), .isLinking = isLinking});
}

void AuthManager::LinkConfirmed() {
  if (!data.isLinking) return;
  // First, so that a run which ends in between still asks for the identity.
  DeviceAuthenticationProvider::ClearCredentials();
  data.isLinking = false;
  Store(data);
}

void AuthManager::Forget() {
  Store({});
  Apple()->DropUser();
  Facebook()->DropUser();
}

void AuthManager::PrepAuthToUseApple(const std::string& previewToken) {
  // StoreLoginInfo later copies this token from the user into the record. Without a user it is
  // dropped.
  if (auto& user = Apple()->currentAppleUser) user->fallbackToken = previewToken;
}

Task<std::optional<bool>> AuthManager::ValidateApple() {
  if (!IsAppleLoggedIn()) co_return false;
  const std::optional<bool> isAuthorized = co_await Apple()->IsAuthorized(data.apple->userId);
  // The identity may have changed during the wait; without this second check DropAppleTokens could
  // reach into an empty data.apple.
  if (!IsAppleLoggedIn()) co_return false;
  // An empty optional doesn't equal false, so the tokens stay when Apple gives no answer.
  if (isAuthorized == false) DropAppleTokens();
  co_return isAuthorized;
}

void AuthManager::ValidateAppleOnResume() {
  if (!IsAppleLoggedIn()) return;
  DropAppleTokens();
  SignInNeeded.Raise();
}

void AuthManager::DropAppleTokens() {
  data.apple->jwt = data.apple->fallbackToken = "";
  Store(data);
}

}  // namespace Velmora
