/*
 * Lists, for the account models, the fields that a ModelTable reads and writes, so that requests
 * and answers can be turned to and from JSON. Answers that extend another one call the base's
 * Describe first and then add their own fields.
 */
#include "game/net/models/Account.h"

#include "engine/value/json/ModelTable.h"

namespace Velmora {

void ErrorResponse::Describe(ModelTable& table) {
  MODEL_FIELDS(table, message, sessionAcquiredElsewhere, upgradeRequired);
}

void StartupErrorResponse::Describe(ModelTable& table) {
  // Without this call the table would lack the base's fields, such as upgradeRequired, though the
  // struct has them.
  ErrorResponse::Describe(table);
  MODEL_FIELDS(table, shouldCreateNewAccount);
}

void DeviceAccountCredentials::Describe(ModelTable& table) { MODEL_FIELDS(table, id, password); }

void CouponRedemption::Describe(ModelTable& table) {
  MODEL_FIELDS(table, balance, kontagentST1, kontagentST2, kontagentST3, kontagentTrackingCode,
               kontagentType);
}

void CouponRedemptionErrorResponse::Describe(ModelTable& table) {
  MODEL_FIELDS(table, alreadyRedeemed, couponExpired, couponLimitReached, couponUnknown, applicationMismatch);
}

void CredentialsRequest::Describe(ModelTable& table) {
  MODEL_FIELDS(table, facebookAccessToken, emailAddress, password, migrationStrategy);
}

void AppleCredentialsRequest::Describe(ModelTable& table) {
  MODEL_FIELDS(table, previewAppleToken, migrationStrategy, firstName, lastName);
}

void CredentialsPreview::GameProgress::Describe(ModelTable& table) { MODEL_FIELDS(table, balances, level); }

void CredentialsPreview::Describe(ModelTable& table) {
  MODEL_FIELDS(table, anyAccountsAssociated, canAssociateAdditionalAccounts, anonymousProgress,
               facebookProgress, progress, previewAppleToken, playerFirstName, playerLastName, playerEmail);
}

void CredentialsResponse::Describe(ModelTable& table) { MODEL_FIELDS(table, creditsAwarded, loyaltyAwarded); }

void AppleCredentialsResponse::Describe(ModelTable& table) {
  CredentialsResponse::Describe(table);
  // The key is written out because its capitals, "AFToken", don't follow from the member's name,
  // afToken.
  table.Field("AFToken", afToken);
}

}  // namespace Velmora
