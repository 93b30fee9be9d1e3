/*
 * Brings the sign-in state into scenes. AuthBoolDataSource answers a yes-or-no question by asking
 * AuthManager, while AuthEventListenerInvoker passes events on to the responses in its fields.
 * Start, failure and cancellation come from each service's own log-in; being logged in or out
 * comes from EventManager.
 */
#include "game/social/LoginBinders.h"

#include "engine/scene/ClassTable.h"
#include "game/events/EventManager.h"
#include "game/social/AuthManager.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/facebook/FacebookManager.h"

namespace Velmora {

void AuthBoolDataSource::Describe(ClassTable& table) {
  SolvantaBoolDataSource::Describe(table);
  table.Fields<&AuthBoolDataSource::AuthType, &AuthBoolDataSource::AuthInformation>();
}

bool AuthBoolDataSource::Fact() const {
  using enum AuthBoolDataSourceType;
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  // Only Apple can be unavailable; for Facebook and Any the answer is true without asking.
  if (AuthInformation == AuthBoolDataSourceInformation::Available)
    return AuthType != Apple || auth->IsSignInWithAppleAvailable();
  // While an account is being linked all three of these answers are false, because AuthManager
  // doesn't count it as logged in yet.
  if (AuthType == Any) return auth->IsAnyAuthLoggedIn();
  return AuthType == Apple ? auth->IsAppleLoggedIn() : auth->IsFacebookLoggedIn();
}

void AuthEventListenerInvoker::Describe(ClassTable& table) {
  using Self = AuthEventListenerInvoker;
  Component::Describe(table);
  table.Fields<&Self::FacebookLoggedInResponse, &Self::FacebookLoggedOutResponse,
               &Self::FacebookLoginStartResponse, &Self::FacebookLoginFailedResponse,
               &Self::FacebookLoginCancelledResponse, &Self::AppleLoggedInResponse,
               &Self::AppleLoggedOutResponse, &Self::AppleLoginStartResponse, &Self::AppleLoginFailedResponse,
               &Self::AppleLoginCancelledResponse>();
}

void AuthEventListenerInvoker::Awake() {
  Component::Awake();
  // The inner capture refers to the component's member, not to the parameter, so it stays valid
  // after passOn returns, for as long as the component lives.
  const auto passOn = [this](auto& event, SceneEvent& response) {
    event.Subscribe(*this, [&response] { response.Raise(); });
  };
  // Both are held as SocialLogin, whose three events are the same for either service.
  const Ref<SocialLogin> facebook = FacebookManager::GetInstance(),
                         apple = SignInWithAppleManager::GetInstance();
  passOn(facebook->OnLoginStart, FacebookLoginStartResponse);
  passOn(facebook->OnLoginFailed, FacebookLoginFailedResponse);
  passOn(facebook->OnLoginCancelled, FacebookLoginCancelledResponse);
  passOn(apple->OnLoginStart, AppleLoginStartResponse);
  passOn(apple->OnLoginFailed, AppleLoginFailedResponse);
  passOn(apple->OnLoginCancelled, AppleLoginCancelledResponse);
  // One event reports both directions: true raises the logged-in response, false the logged-out
  // one.
  EventManager::FacebookLoginChange.Subscribe(
      *this, [this](bool isIn) { (isIn ? FacebookLoggedInResponse : FacebookLoggedOutResponse).Raise(); });
  EventManager::AppleLoginChange.Subscribe(
      *this, [this](bool isIn) { (isIn ? AppleLoggedInResponse : AppleLoggedOutResponse).Raise(); });
}

}  // namespace Velmora
