#pragma once
#include <optional>
#include <string>

#include "engine/value/NamedEnum.h"
#include "game/net/models/Balances.h"

namespace Velmora {

/// Why the server refuses a request.
struct ErrorResponse {
  std::string message;
  /// The account is being played on another device now.
  bool sessionAcquiredElsewhere = false;
  /// This version of the game is too old.
  bool upgradeRequired = false;
  void Describe(ModelTable& table);
};

/// Why the server refuses to begin a session.
struct StartupErrorResponse : ErrorResponse {
  /// The device's account is unknown there.
  bool shouldCreateNewAccount = false;
  void Describe(ModelTable& table);
};

/// What a device is given when it registers.
struct DeviceAccountCredentials {
  std::string id, password;
  void Describe(ModelTable& table);
};

/// What a coupon has paid.
struct CouponRedemption {
  Balances balance;
  /// For analytics.
  std::string kontagentST1, kontagentST2, kontagentST3, kontagentTrackingCode, kontagentType;
  void Describe(ModelTable& table);
};

/// Why the server refuses a coupon.
struct CouponRedemptionErrorResponse {
  bool alreadyRedeemed = false, couponExpired = false, couponLimitReached = false, couponUnknown = false;
  bool applicationMismatch = false;
  void Describe(ModelTable& table);
};

/// What becomes of the progress that the device's account has.
NAMED_ENUM(MigrationStrategy, MigrateNone, MigrateAll, MigrateOnlyLoyalty);

/// What has come of the wish to give the device's account to a social identity.
enum class Association {
  Made,
  Refused,
  Unknown,     ///< the answer is lost: only a new session tells
  HasAccount,  ///< the identity has one already, so the player must choose
};

/// Asks that a social identity become the device account's.
struct CredentialsRequest {
  std::optional<std::string> facebookAccessToken, emailAddress, password;
  MigrationStrategy migrationStrategy = MigrationStrategy::MigrateNone;
  void Describe(ModelTable& table);
};

/// The same for an Apple identity.
struct AppleCredentialsRequest {
  /// From the preview.
  std::string previewAppleToken;
  MigrationStrategy migrationStrategy = MigrationStrategy::MigrateNone;
  std::string firstName, lastName;
  void Describe(ModelTable& table);
};

/// What an association would join.
struct CredentialsPreview {
  struct GameProgress {
    Balances balances;
    int level = 0;
    void Describe(ModelTable& table);
  };

  bool anyAccountsAssociated = false, canAssociateAdditionalAccounts = false;
  /// Of the device's account, and of the social identity's.
  std::optional<GameProgress> anonymousProgress, facebookProgress, progress;
  std::string previewAppleToken;
  std::string playerFirstName, playerLastName, playerEmail;
  void Describe(ModelTable& table);
};

/// What the first association earns.
struct CredentialsResponse {
  Decimal creditsAwarded, loyaltyAwarded;
  void Describe(ModelTable& table);
};

/// The answer for an Apple identity, with the token by which the server knows it from now on.
struct AppleCredentialsResponse : CredentialsResponse {
  std::string afToken;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
