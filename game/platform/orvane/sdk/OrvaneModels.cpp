#include "game/platform/orvane/sdk/OrvaneModels.h"

#include <fmt/format.h>
#include <regex>

#include "engine/value/Text.h"
#include "engine/world/Log.h"

namespace Velmora::Orvane {

KQActivationOptions KQActivationOptions::Options(const std::string& appKey, const std::string& appSecret) {
  if (appKey.empty() || appSecret.empty()) {
    LogError(
        "Empty attribute: Please provide a valid combination of SDK Key & SDK Secret, Zero length parameters "
        "are invalid");
    return {};
  }
  return {.serviceCredentials = {{KQSupportedServices::Cdp, {{CdpKey, appKey}, {CdpSecret, appSecret}}}}};
}

bool KQActivationOptions::RemoveFeatureFlag(KQFeatureFlag flag) {
  if (!activeFeatures.contains(flag)) return false;
  activeFeatures[flag] = false;
  return true;
}

bool IsValidEmail(std::string_view email) {
  constexpr std::size_t EmailMinLength = 7, EmailMaxLength = 130, PrefixMaxLength = 64, DomainMaxLength = 64;
  static const std::regex ValidEmailRegex(
      R"(^[a-zA-Z0-9_+-]+(?:\.[a-zA-Z0-9_+-]+)*@(?:[a-zA-Z0-9-]+\.)+[a-zA-Z]{2,21}$)");
  if (email.size() < EmailMinLength || email.size() > EmailMaxLength) return false;
  if (!std::regex_match(email.begin(), email.end(), ValidEmailRegex)) return false;
  const std::size_t at = email.find('@');
  return at <= PrefixMaxLength && email.substr(at + 1).find('.') <= DomainMaxLength;
}

void KQUserIdentityCredentials::SetEmailAddress(const std::optional<std::string>& email) {
  if (email && !IsValidEmail(*email)) throw KQInvalidArgumentsException("Email address has invalid format!");
  userIdentities.erase(KQUserIdentityType::Email);
  if (email) userIdentities[KQUserIdentityType::Email] = *email;
}

std::string KQUserIdentityCredentials::Kinds() const {
  std::vector<std::string> kinds;
  for (const auto& [kind, identity] : userIdentities) kinds.push_back(NameOf(kind));
  return Join(kinds, ", ");
}

std::string KQComplexError::Text() const {
  std::string thirdParty;
  if (thirdPartyError) {
    std::vector<std::string> infos;
    for (const auto& info : thirdPartyError->errorInfos) {
      infos.push_back(fmt::format("errorInfo = [code : {}, message : {}]", info.code, info.message));
    }
    thirdParty = fmt::format("ThirdPartyError: code = {} ,\nlistOfError = [{}]", thirdPartyError->errorCode,
                             Join(infos, ","));
  }
  return fmt::format("error code = {} ,\nmessage = {},\nThirdPartyError = {};", errorCode, message,
                     thirdParty);
}

}  // namespace Velmora::Orvane
