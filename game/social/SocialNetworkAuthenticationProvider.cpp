/*
 * Gives requests the headers that prove a player's Facebook or Apple identity. The provider keeps
 * no credentials itself: it reads them from `AuthManager` at each call, so a change there shows in
 * the next headers. The outcome goes back the same way, as a confirmed link or a fatal failure.
 */
#include "game/social/SocialNetworkAuthenticationProvider.h"

#include "engine/web/HttpClient.h"
#include "game/framework/KQLog.h"
#include "game/social/AuthManager.h"

namespace Velmora {
namespace {

void Log(const std::string& what) {
  KQLog::LogWithFilter(KQLog::LogFilter::AUTHENTICATION, "SocialNetworkAuthenticationProvider " + what);
}

}  // namespace

SocialNetworkAuthenticationProvider::SocialNetworkAuthenticationProvider() { Log("created!"); }

std::shared_ptr<IAuthenticationProvider> SocialNetworkAuthenticationProvider::CreateRegistered() {
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  if (!auth->Identity()) {
    Log("tried creating registered authentication but neither apple or facebook has any information stored.");
    return nullptr;
  }
  Log("is being created.");
  const auto identity = std::make_shared<SocialNetworkAuthenticationProvider>();
  // While a link is being settled, a registered device goes in front and the identity becomes its
  // `otherwise`. If there is no such device, the identity is used alone.
  const auto device = auth->IsLinking() ? DeviceAuthenticationProvider::CreateRegistered() : nullptr;
  if (!device) return identity;
  device->otherwise = identity;
  return device;
}

bool SocialNetworkAuthenticationProvider::HasCredentials() const {
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  return auth->GetFacebook() || auth->GetApple();
}

void SocialNetworkAuthenticationProvider::AddHeaders(HttpHeaders& headers) const {
  // Facebook comes first: if both identities are stored, the early return keeps Apple's out of the
  // headers.
  if (const auto facebook = AuthManager::GetInstance()->GetFacebook()) {
    headers.Set("Authorization", "Facebook " + facebook->accessToken);
    return Log("is adding auth headers for Facebook: Facebook + accesstoken");
  }
  const auto apple = AuthManager::GetInstance()->GetApple();
  if (!apple) return;
  // The fallback token is preferred to the JWT and travels in a header of its own, without
  // "Authorization". With neither, only the scheme name is sent.
  if (!apple->fallbackToken.empty()) {
    headers.Set("AFToken", apple->fallbackToken);
    Log("is adding auth headers for Apple via AFToken:");
  } else if (!apple->jwt.empty()) {
    headers.Set("Authorization", "Apple " + apple->jwt);
    Log("is adding auth headers for Apple via apple JWT:");
  } else {
    headers.Set("Authorization", "Apple");
    Log("is adding auth headers for Apple but there is no JWT or fallback token!");
  }
}

// Only logs. The identity belongs to `AuthManager` and stays there.
void SocialNetworkAuthenticationProvider::ClearSavedCredentials() { Log("is clearing saved credentials"); }

void SocialNetworkAuthenticationProvider::PlayerAuthenticated() {
  AuthManager::GetInstance()->LinkConfirmed();
}

void SocialNetworkAuthenticationProvider::PlayerAuthenticationFailed() {
  Log("authentication failed :-(");
  AuthManager::GetInstance()->PlayerAuthenticationFatalFailure();
}

}  // namespace Velmora
