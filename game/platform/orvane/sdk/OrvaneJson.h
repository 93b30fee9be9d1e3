#pragma once
// The forms in which values cross to the platform service's library and back: texts, numbers and flags, and
// JSON for everything else. Reading never throws; what can't be used is none, or an error that quotes it.
#include "engine/device/NativeRuntime.h"
#include "engine/value/json/Json.h"
#include "game/platform/orvane/sdk/OrvaneModels.h"

namespace Velmora::Orvane {

/// Whole seconds since 1970, by the face of its clock.
NativeValue ConvertToCRepresentation(DateTime time);
NativeValue ConvertToCRepresentation(KQGender gender);
NativeValue ConvertToCRepresentation(KQAdvertisementAdsType type);
NativeValue ConvertToCRepresentation(KQEnvironment environment);
NativeValue ConvertToCRepresentation(KQLogLevel level);
NativeValue ConvertToCRepresentation(KQAutoLoginOptions options);
NativeValue ConvertToCRepresentation(KQUserIdentityType type);
NativeValue ConvertToCRepresentation(KQSupportedServices service);
/// {"integer": 5}
NativeValue ConvertToCRepresentation(std::optional<int> number);
/// {"long": 5}
NativeValue ConvertToCRepresentation(std::optional<std::int64_t> number);
/// {"double": 5.0}
NativeValue ConvertToCRepresentation(std::optional<double> number);
NativeValue ConvertToCRepresentation(const TextMap& texts);
NativeValue ConvertToCRepresentation(const FeatureFlags& flags);
NativeValue ConvertToCRepresentation(const Json& values);
NativeValue ConvertToCRepresentation(const KQActivationOptions& options);
NativeValue ConvertToCRepresentation(const KQUserIdentityCredentials& credentials);
NativeValue ConvertToCRepresentation(const KQPurchase& purchase);
NativeValue ConvertToCRepresentation(const KQPackageManagementVersionModel& version);
NativeValue ConvertToCRepresentation(const std::optional<KQMaxMediationConfiguration>& configuration);
NativeValue Serialize(const KQCustomerSupportConfiguration& configuration);

inline bool IsNone(const NativeValue& value) { return std::holds_alternative<std::monostate>(value); }
inline std::string ParseText(const NativeValue& text) { return NativeAs<std::string>(text); }
inline bool ParseFlag(const NativeValue& flag) { return NativeAs<bool>(flag); }
KQEnvironment ParseEnvironment(const NativeValue& code);
KQLogLevel ParseLogLevel(const NativeValue& code);
KQGender ParseGender(const NativeValue& code);
KQAutoLoginOptions ParseAutoLoginOptions(const NativeValue& code);
/// From a number, or its text.
std::optional<KQUserIdentityType> ParseUserIdentityType(const NativeValue& code);

/// 1970 for a count beyond the calendar.
DateTime ParseUtcDateTime(std::int64_t milliseconds);
std::optional<DateTime> ParseUtcDateTimeObject(const NativeValue& json);
std::optional<std::int64_t> ParseLong(const NativeValue& json);
std::optional<int> ParseInteger(const NativeValue& json);
std::optional<double> ParseDouble(const NativeValue& json);
std::optional<std::string> ParseString(const NativeValue& json);

// Any thread may call these three.
/// None for what is no object.
Json ParseJsonString(const NativeValue& json);
TextMap ToStringsDictionary(const NativeValue& json);
/// The same, with its keys in small letters.
TextMap ParseDeeplink(const NativeValue& json);

std::optional<KQUserIdentityCredentials> ParseUserIdentityCredentials(const NativeValue& json);
std::optional<KQCouponDataModel> ParseCouponDataModel(const NativeValue& json);
std::optional<KQAttributionResult> ParseAttributionResults(const NativeValue& json);
std::optional<KQPackageManagementVersionModel> ParsePackageManagementVersionModel(const NativeValue& json);
std::optional<KQMaxMediationReward> ParseKQMaxMediationReward(const NativeValue& json);

KQError ParseGeneralError(const NativeValue& json);
KQComplexError ParseComplexError(const NativeValue& json);
KQAuthenticationError ParseAuthenticationError(const NativeValue& json);
/// "{}" is no error.
std::optional<KQCouponError> ParseCouponError(const NativeValue& json);
KQAttributionError ParseAttributionError(const NativeValue& json);

}  // namespace Velmora::Orvane
