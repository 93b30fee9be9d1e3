/*
 * Translates the plain codes and numbers of a phone's plug-in into the game's own sign-in answers,
 * and fills in names that Apple no longer sends.
 */
#include "game/social/apple/SignInWithAppleiOSWrapper.h"

#include <fmt/format.h>

namespace Velmora {

void SignInWithAppleiOSWrapper::Login(std::function<void(SignInWithAppleLoginResponse)> answer) {
  AskForLogin([this, answer](PlugInLogin login) { answer(ResponseTo(std::move(login))); });
}

SignInWithAppleLoginResponse SignInWithAppleiOSWrapper::ResponseTo(PlugInLogin login) {
  using enum SignInWithAppleLoginResponse::LoginResult;
  constexpr int CANCELLED = 1001;
  auto& [code, error, user] = login;
  // Checked before the general error, since this code isn't 0 either and would come out as
  // `Error`.
  if (code == CANCELLED) return {Cancelled};
  if (code != 0 || !error.empty())
    return {Error, {}, fmt::format("Error Code: [{}] Error Message: {}", code, error)};
  if (user.identityToken.empty()) return {Error, {}, "Id token missing"};
  if (user.id.empty()) return {Error, {}, "User Id missing"};
  // The first look-up makes an empty entry. If Ann Lee's names come with her first log-in and are
  // empty at the next, the entry fills them in; names that do come replace both parts.
  auto& names = nameCache[user.id];
  if (!user.firstName.empty() || !user.lastName.empty()) names = {user.firstName, user.lastName};
  std::tie(user.firstName, user.lastName) = names;
  return {Success, user};
}

void SignInWithAppleiOSWrapper::GetCredentialsState(const std::string& userId,
                                                    std::function<void(CredentialState)> answer) {
  AskForState(userId, [answer](int state) {
    // A number outside the enum's range isn't cast, and `answer` isn't called for it.
    if (state >= int(CredentialState::Revoked) && state <= int(CredentialState::NotFound))
      answer(CredentialState(state));
  });
}

}  // namespace Velmora
