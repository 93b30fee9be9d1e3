#pragma once
// The records that the game and the platform service exchange. `Text` is their form in a log; OrvaneJson.h
// has their forms on the way.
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

using FeatureFlags = std::map<KQFeatureFlag, bool>;

/// What the library is started with.
struct KQActivationOptions {
  static constexpr const char *CdpKey = "KQ_Orvane_CdpKey", *CdpSecret = "KQ_Orvane_CdpSecret";
  static constexpr KQEnvironment DefaultEnvironment = KQEnvironment::AutoDetect;
  static constexpr KQLogLevel DefaultLogLevel = KQLogLevel::Info;
  static constexpr KQAutoLoginOptions DefaultAutoLoginOptions = KQAutoLoginOptions::LastKnown;
  static constexpr KQOperatingSystem DefaultOperatingSystem = KQOperatingSystem::AutoDetect;

  KQEnvironment environment = DefaultEnvironment;
  KQLogLevel logLevel = DefaultLogLevel;
  KQAutoLoginOptions autoLoginType = DefaultAutoLoginOptions;
  KQOperatingSystem operatingSystem = DefaultOperatingSystem;
  std::map<KQSupportedServices, TextMap> serviceCredentials;
  FeatureFlags activeFeatures;

  /// Without the key or the secret it logs an error, and has no credentials.
  static KQActivationOptions Options(const std::string& apiKey, const std::string& secret,
                                     KQEnvironment environment = DefaultEnvironment,
                                     KQLogLevel logLevel = DefaultLogLevel,
                                     KQAutoLoginOptions autoLoginOptions = DefaultAutoLoginOptions);
  static KQActivationOptions Options(const std::string& apiKey, const std::string& secret,
                                     KQLogLevel logLevel) {
    return Options(apiKey, secret, DefaultEnvironment, logLevel);
  }
  static KQActivationOptions Options(const std::string& apiKey, const std::string& secret,
                                     KQAutoLoginOptions autoLoginOptions) {
    return Options(apiKey, secret, DefaultEnvironment, DefaultLogLevel, autoLoginOptions);
  }
  void AddFeatureFlag(KQFeatureFlag flag, bool isActive) { activeFeatures[flag] = isActive; }
  bool CheckFeatureFlag(KQFeatureFlag flag) const {
    return activeFeatures.contains(flag) && activeFeatures.at(flag);
  }
  /// The service is still told of it, as off. Answers whether there was one.
  bool RemoveFeatureFlag(KQFeatureFlag flag);
};

/// Who the player is: at most one identity of each type.
struct KQUserIdentityCredentials {
  using Identity = std::optional<std::string>;
  std::map<KQUserIdentityType, std::string> userIdentities;
  std::optional<DateTime> userCreationDate;

  static KQUserIdentityCredentials NewIdentity(std::optional<DateTime> created = {}) { return {{}, created}; }
  /// None adds nothing, and of two of one type the first stays.
  void AddUserIdentityOfType(KQUserIdentityType type, const Identity& identity);
  /// Answers what it has removed.
  Identity RemoveUserIdentityOfType(KQUserIdentityType type);
  Identity GetEmailAddress() const;
  /// None removes it. Throws `KQInvalidArgumentsException` for what is no address.
  void SetEmailAddress(const Identity& email);
  /// "Email, GuestID": for the log, which must not have the identities themselves.
  std::string Kinds() const;
};

/// A coupon of the service, and what became of it.
struct KQCouponDataModel {
  std::string couponName, couponId;
  /// JSON.
  std::string rewardsInfo;
  bool redemptionSuccessful = false;
  std::string appId, serverPayload;
};

/// The link that has brought the player.
struct KQAttributionResult {
  std::string kitId, link, parametersJsonStr;
  std::string Text() const;
};

/// One released version of the game.
struct KQPackageManagementVersionModel {
  std::string platform, bundleId, versionNumber, releaseNotes, releasedAt, url;
};

/// What the service's support desk is started with.
struct KQCustomerSupportConfiguration {
  std::string domain, appID, language;
  bool enableLogging = false, enableFullPrivacy = false;
  std::vector<std::string> supportTags;
  TextMap supportUserData, customIssueFields;
};

/// Whose ads the service may show.
struct KQMaxMediationConfiguration {
  std::vector<std::string> mediationProviders;
};

/// What a watched ad has earned.
struct KQMaxMediationReward {
  std::optional<std::string> rewardName, rewardAmount;
  std::string Text() const;
};

/// One purchase through the service's own payments.
struct KQPaymentsConfiguration {
  double price = 0;
  std::string currency, userEmail, userPhoneNumber, productDescription, productName, productImageUrl;
  bool footerVisible = false;
  std::string customItemId, customNonce;
};

/// A purchase as the service is told of it.
struct KQPurchase {
  std::string sku, bundleName, currencyType;
  double purchaseAmount = 0;
  std::optional<std::int64_t> totalPurchaseCount;
  std::optional<double> totalPurchaseAmount;
  std::optional<std::string> transactionID;
};

/// An error that is told, never thrown.
struct KQError {
  /// Of a service behind the platform's.
  struct ThirdPartyError {
    struct ErrorInfo {
      std::string code, message;
      std::string Text() const;
    };
    int errorCode = 0;
    std::vector<ErrorInfo> errorInfos;
    std::string Text() const;
  };
  std::string message;
};

/// An error with a code, and perhaps the error of a service behind it.
struct KQComplexError : KQError {
  int errorCode = 0;
  std::optional<ThirdPartyError> thirdPartyError;
  std::string Text() const;
};

/// Why a coupon was not redeemed.
struct KQCouponError : KQComplexError {
  std::string Text() const;
};

/// Of an activation or a log-out.
struct KQAuthenticationError : KQError {
  enum Code {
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
  int errorCode = GeneralError;
  std::optional<ThirdPartyError> thirdPartyError;
  std::string Text() const;
};

/// Why nothing is known of what has brought the player.
struct KQAttributionError : KQError {
  std::string kitId, attributionErrorMessage;
  std::string Text() const;
};

/// What a wrong call throws.
struct KQException : std::runtime_error {
  explicit KQException(const std::string& message = "") : runtime_error(message) {}
};

/// An argument was missing or made no sense.
struct KQInvalidArgumentsException : KQException {
  enum Code { InvalidArgument = 3001, NullValueError = 3002 };
  explicit KQInvalidArgumentsException(const std::string& message = "", Code errorCode = InvalidArgument)
      : KQException(message), errorCode(errorCode) {}
  Code errorCode;
};

}  // namespace Velmora::Orvane
