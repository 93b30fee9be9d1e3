#pragma once
// The forms in which values cross to the platform service's library and back: texts, numbers and flags, and
// JSON for everything else. Reading never throws; what can't be used is none, or an error that quotes it.
#include "engine/device/NativeRuntime.h"
#include "game/platform/orvane/sdk/OrvaneModels.h"

namespace Velmora::Orvane {

// ---- There

/// Whole seconds since 1970, by the face of its clock.
NativeValue ToNative(DateTime time);
NativeValue ToNative(KQGender gender);
NativeValue ToNative(KQAdvertisementAdsType type);
/// {"long": 5}
NativeValue ToNative(std::optional<std::int64_t> number);
/// {"double": 5.0}
NativeValue ToNative(std::optional<double> number);
NativeValue ToNative(const TextMap& texts);
NativeValue ToNative(const KQActivationOptions& options);
NativeValue ToNative(const KQUserIdentityCredentials& credentials);
NativeValue ToNative(const KQPurchase& purchase);
NativeValue ToNative(const KQPackageManagementVersionModel& version);
NativeValue ToNative(const KQCustomerSupportConfiguration& configuration);
NativeValue ToNative(const KQMaxMediationConfiguration& configuration);

// ---- And back

inline std::string ParseText(const NativeValue& text) { return NativeAs<std::string>(text); }
inline bool ParseFlag(const NativeValue& flag) { return NativeAs<bool>(flag); }
KQEnvironment ParseEnvironment(const NativeValue& code);
KQLogLevel ParseLogLevel(const NativeValue& code);
KQGender ParseGender(const NativeValue& code);

/// 1970 for a count beyond the calendar.
DateTime ParseUtcDateTime(std::int64_t milliseconds);
std::optional<DateTime> ParseUtcDateTimeObject(const NativeValue& json);
std::optional<std::int64_t> ParseLong(const NativeValue& json);
std::optional<int> ParseInteger(const NativeValue& json);
std::optional<double> ParseDouble(const NativeValue& json);
/// With its keys in small letters. Any thread may call this one.
TextMap ParseDeeplink(const NativeValue& json);

std::optional<KQUserIdentityCredentials> ParseUserIdentityCredentials(const NativeValue& json);
std::optional<KQCouponDataModel> ParseCouponDataModel(const NativeValue& json);
std::optional<KQAttributionResult> ParseAttributionResults(const NativeValue& json);
std::optional<KQPackageManagementVersionModel> ParsePackageManagementVersionModel(const NativeValue& json);
std::optional<KQMaxMediationReward> ParseKQMaxMediationReward(const NativeValue& json);

KQError ParseGeneralError(const NativeValue& json);
KQComplexError ParseComplexError(const NativeValue& json);
/// "{}" is no error.
std::optional<KQCouponError> ParseCouponError(const NativeValue& json);
KQAttributionError ParseAttributionError(const NativeValue& json);

}  // namespace Velmora::Orvane
