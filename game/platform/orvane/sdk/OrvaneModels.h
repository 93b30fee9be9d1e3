#pragma once
// The records that the game and the platform service exchange. OrvaneJson.h has their forms on the way.
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/value/DateTime.h"
#include "engine/value/NamedEnum.h"

namespace Velmora::Orvane {

using TextMap = std::map<std::string, std::string>;

NAMED_ENUM(KQAdvertisementAdsType, NA, Banner, Interstitial, Rewarded, Offerwall, Native);
NAMED_ENUM(KQAutoLoginOptions, NewUser, LastKnown);
NAMED_ENUM(KQEnvironment, AutoDetect, Development, Production);
NAMED_ENUM(KQFeatureFlag, Marketing = 1, Events, AdNetwork, UseCdpProxy);
NAMED_ENUM(KQGender, Male, Female, Unknown);
NAMED_ENUM(KQLogLevel, Verbose, Debug, Info, Warning, Error, Assert, None = 2147483647);
NAMED_ENUM(KQOperatingSystem, AutoDetect, Android, FireOS, IOS, WebGL);
NAMED_ENUM(KQSupportedServices, Cdp, Attributes, Marketing);
NAMED_ENUM(KQUserIdentityType, FacebookID = 2, AppleID, GoogleID, GuestID, Email, PhoneNumber, PlayerID,
           IOSAdvertiserID, VelmoraID, SupportCode);

struct KQActivationOptions {
  static constexpr const char *CdpKey = "KQ_Orvane_CdpKey", *CdpSecret = "KQ_Orvane_CdpSecret";

  KQEnvironment environment = KQEnvironment::AutoDetect;
  KQLogLevel logLevel = KQLogLevel::Info;
  KQAutoLoginOptions autoLoginType = KQAutoLoginOptions::LastKnown;
  KQOperatingSystem operatingSystem = KQOperatingSystem::AutoDetect;
  std::map<KQSupportedServices, TextMap> serviceCredentials;
  std::map<KQFeatureFlag, bool> activeFeatures;

  /// Without one of the two it logs an error, and has no credentials.
  static KQActivationOptions Options(const std::string& appKey, const std::string& appSecret);
  bool CheckFeatureFlag(KQFeatureFlag flag) const {
    return activeFeatures.contains(flag) && activeFeatures.at(flag);
  }
  /// The service is still told of it, as off. Answers whether there was one.
  bool RemoveFeatureFlag(KQFeatureFlag flag);
};

bool IsValidEmail(std::string_view email);

struct KQInvalidArgumentsException : std::invalid_argument {
  enum Code { InvalidArgument = 3001, NullValueError = 3002 };
  using invalid_argument::invalid_argument;
  Code errorCode = InvalidArgument;
};

struct KQUserIdentityCredentials {
  std::map<KQUserIdentityType, std::string> userIdentities;
  std::optional<DateTime> userCreationDate;

  /// None removes it. Throws `KQInvalidArgumentsException` for what is no address.
  void SetEmailAddress(const std::optional<std::string>& email);
  /// "Email, GuestID": for the log, which must not have the identities themselves.
  std::string Kinds() const;
};

struct KQCouponDataModel {
  std::string couponName, couponId;
  /// JSON.
  std::string rewardsInfo;
  bool redemptionSuccessful = false;
  std::string appId, serverPayload;
};

struct KQAttributionResult {
  std::string kitId, link, parametersJsonStr;
};

struct KQPackageManagementVersionModel {
  std::string platform, bundleId, versionNumber, releaseNotes, releasedAt, url;
};

struct KQCustomerSupportConfiguration {
  std::string domain, appID, language;
  bool enableLogging = false, enableFullPrivacy = false;
  std::vector<std::string> supportTags;
  TextMap supportUserData, customIssueFields;
};

struct KQMaxMediationConfiguration {
  std::vector<std::string> mediationProviders;
};

struct KQMaxMediationReward {
  std::string rewardName, rewardAmount;
};

struct KQPaymentsConfiguration {
  double price = 0;
  std::string currency, userEmail, userPhoneNumber, productDescription, productName, productImageUrl;
  bool footerVisible = false;
  std::string customItemId, customNonce;
};

struct KQPurchase {
  std::string sku, bundleName, currencyType;
  double purchaseAmount = 0;
  std::optional<std::int64_t> totalPurchaseCount;
  std::optional<double> totalPurchaseAmount;
  std::optional<std::string> transactionID;
};

// ---- Errors, which are told and never thrown

struct KQError {
  std::string message;
};

struct KQComplexError : KQError {
  /// Of a service behind the platform's.
  struct ThirdPartyError {
    struct ErrorInfo {
      std::string code, message;
    };
    int errorCode = 0;
    std::vector<ErrorInfo> errorInfos;
  };
  int errorCode = 0;
  std::optional<ThirdPartyError> thirdPartyError;

  std::string Text() const;
};
using KQCouponError = KQComplexError;
using KQAuthenticationError = KQComplexError;

/// What `errorCode` is in an error of activation or log-out.
enum AuthenticationErrorCode {
  ThirdPartyGeneral = -1001,
  ThirdPartyUnknown = -1002,
  ThirdPartyActivation = -1003,
  GeneralError = 1001,
  ActivationError,
  UserNotLoggedIn,
  UserNotMatchingExpectedType,
  MissingCredentials = 2001,
  InvalidCredentials,
  InvalidCredentialsCombination,
};

struct KQAttributionError : KQError {
  std::string kitId, attributionErrorMessage;
};

}  // namespace Velmora::Orvane
