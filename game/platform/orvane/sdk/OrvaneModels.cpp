/*
 * Builds activation options, edits a player's identities, and writes rewards, attributions and
 * errors as text for a log. Options and identities live in ordered maps, which hold one entry for
 * each key and are walked in the order of the enum values. The error texts are built from the
 * inside out: each info, then the third party, then the error around it.
 */
#include "game/platform/orvane/sdk/OrvaneModels.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/world/Log.h"
#include "game/platform/orvane/sdk/OrvaneUtilities.h"

namespace Velmora::Orvane {
namespace {

// A template because KQAuthenticationError shares these three members with KQComplexError but not
// the base class.
std::string ErrorText(std::string_view heading, const auto& error) {
  return fmt::format("{} = {} ,\nmessage = {},\nThirdPartyError = {};", heading, error.errorCode,
                     error.message, error.thirdPartyError ? error.thirdPartyError->Text() : "");
}

}  // namespace

KQActivationOptions KQActivationOptions::Options(const std::string& apiKey, const std::string& secret,
                                                 KQEnvironment environment, KQLogLevel logLevel,
                                                 KQAutoLoginOptions autoLoginOptions) {
  // Filled by position, so environment, logLevel and autoLoginType must stay the first three
  // fields.
  KQActivationOptions options{environment, logLevel, autoLoginOptions};
  if (apiKey.empty() || secret.empty()) {
    LogError(
        "Empty attribute: Please provide a valid combination of SDK Key & SDK Secret, Zero length parameters "
        "are invalid");
  } else {
    options.serviceCredentials[KQSupportedServices::Cdp] = {{CdpKey, apiKey}, {CdpSecret, secret}};
  }
  return options;
}

bool KQActivationOptions::RemoveFeatureFlag(KQFeatureFlag flag) {
  if (!activeFeatures.contains(flag)) return false;
  // Kept as false instead of erased, so a second removal also answers true, while CheckFeatureFlag
  // answers false.
  activeFeatures[flag] = false;
  return true;
}

void KQUserIdentityCredentials::AddUserIdentityOfType(KQUserIdentityType type, const Identity& identity) {
  if (identity) userIdentities.emplace(type, *identity);
}

KQUserIdentityCredentials::Identity KQUserIdentityCredentials::RemoveUserIdentityOfType(
    KQUserIdentityType type) {
  // For a type that isn't there, extract gives an empty node, which becomes none.
  const auto removed = userIdentities.extract(type);
  return removed ? Identity(removed.mapped()) : std::nullopt;
}

KQUserIdentityCredentials::Identity KQUserIdentityCredentials::GetEmailAddress() const {
  const auto found = userIdentities.find(KQUserIdentityType::Email);
  return found == userIdentities.end() ? std::nullopt : Identity(found->second);
}

void KQUserIdentityCredentials::SetEmailAddress(const Identity& email) {
  // Checked before anything changes, so a refused address leaves the old one in place.
  if (email && !StringUtilities::IsValidEmail(*email))
    throw KQInvalidArgumentsException("Email address has invalid format!");
  // The old address has to go first: AddUserIdentityOfType doesn't overwrite, so the new one would
  // be lost.
  RemoveUserIdentityOfType(KQUserIdentityType::Email);
  AddUserIdentityOfType(KQUserIdentityType::Email, email);
}

std::string KQUserIdentityCredentials::Kinds() const {
  std::vector<std::string> kinds;
  // Runs by enum value, not by order of adding: GuestID (5) comes before Email (6).
  for (const auto& [kind, identity] : userIdentities) kinds.push_back(NameOf(kind));
  return Join(kinds, ", ");
}

std::string KQAttributionResult::Text() const {
  return fmt::format("KQAttributionResult: kitID = {} ,\nlink = {},\nparametersJsonStr = {};", kitId, link,
                     parametersJsonStr);
}

std::string KQMaxMediationReward::Text() const {
  return fmt::format("Reward: {{ name: {}, amount: {} }}", rewardName.value_or("is null"),
                     rewardAmount.value_or("is null"));
}

std::string KQError::ThirdPartyError::ErrorInfo::Text() const {
  return fmt::format("errorInfo = [code : {}, message : {}]", code, message);
}

std::string KQError::ThirdPartyError::Text() const {
  std::vector<std::string> infos;
  for (const ErrorInfo& info : errorInfos) infos.push_back(info.Text());
  return fmt::format("ThirdPartyError: code = {} ,\nlistOfError = [{}]", errorCode, Join(infos, ","));
}

std::string KQComplexError::Text() const { return ErrorText("KQComplexError: error code", *this); }
// Text isn't virtual, so through a KQComplexError reference a coupon error gets the heading of the
// base.
std::string KQCouponError::Text() const { return ErrorText("KQCouponError: error code", *this); }
std::string KQAuthenticationError::Text() const { return ErrorText("KQAuthenticationError: code", *this); }

// Leaves out the inherited message, which has to be logged separately.
std::string KQAttributionError::Text() const {
  return fmt::format("KQAttributionError: _kitId = {} ,\n_attributionErrorMessage = {};", kitId,
                     attributionErrorMessage);
}

}  // namespace Velmora::Orvane
