/*
 * Runs the log-in with Apple through the device's `ISignInWithApple` and turns its answers into
 * the events of `SocialLogin`. `Login` raises `OnLoginStart`, and the answer then raises one of
 * `OnLoginFailed`, `OnLoginCancelled` or `OnLogin`. `currentAppleUser` is set before `OnLogin` and
 * dropped before `OnLogout`, so listeners find it up to date.
 */
#include "game/social/apple/SignInWithAppleManager.h"

#include "engine/tasks/Answer.h"
#include "engine/tasks/Callback.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/value/json/Json.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void SignInWithAppleManager::Initialize() {
  The<ISignInWithApple>().RegisterCredentialsRevokedCallback(
      Callback<>(*this, [this] { CredentialsRevoked.Raise(); }));
}

bool SignInWithAppleManager::IsAvailable() const {
  return The<ISignInWithApple>().IsSignInWithAppleSupported();
}

void SignInWithAppleManager::Login() {
  OnLoginStart.Raise();
  The<ISignInWithApple>().Login(Callback<SignInWithAppleLoginResponse>(
      *this, [this](const auto& response) { LoginCallback(response); }));
}

void SignInWithAppleManager::LoginCallback(const SignInWithAppleLoginResponse& response) {
  using enum SignInWithAppleLoginResponse::LoginResult;
  if (response.result == Error) return OnLoginFailed.Raise(response.error);
  // Whatever is neither an error nor a success counts as cancelled.
  if (response.result != Success) return OnLoginCancelled.Raise();
  currentAppleUser = response.user;
  OnLogin.Raise();
}

void SignInWithAppleManager::Logout() {
  DropUser();
  OnLogout.Raise();
}

Task<std::optional<bool>> SignInWithAppleManager::IsAuthorized(std::string userId) {
  Answer<std::optional<CredentialState>> coming;
  The<ISignInWithApple>().GetCredentialsState(userId, coming.Callback());
  const std::optional<CredentialState> state = co_await coming;
  // No state stays none, so that a missing answer isn't taken for a withdrawn permission; a state
  // other than `Authorized` gives false.
  co_return state ? std::optional(state == CredentialState::Authorized) : std::nullopt;
}

JWTUtilities::Claims JWTUtilities::DecodeJWTPayload(std::string_view token) {
  const std::vector<std::string_view> pieces = Split(token, ".");
  // A token is header, payload and signature with dots between, so "a.b.c" has its claims in "b".
  // Text with fewer than two pieces is no token and isn't logged, while a second piece that
  // doesn't hold an object is.
  const Json payload = Json::ParseOrNone(pieces.size() < 2 ? "" : FromBase64(pieces[1]).value_or(""));
  if (pieces.size() >= 2 && !payload.Is(Json::Kind::Object))
    KQLog::LogError("The payload of an identity token can't be read");
  Claims claims;
  for (const auto [name, value] : payload.Members()) claims.emplace(name, value.Text());
  return claims;
}

}  // namespace Velmora
