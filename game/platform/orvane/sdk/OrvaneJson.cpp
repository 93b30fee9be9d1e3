/*
 * Turns enums, dates, options and purchases into numbers or JSON text for the library, and reads
 * its answers back into records and errors. Reading starts at ParseJsonString, which lets only
 * objects through. Record parsers go there by way of RecordIn, which logs why there is no record,
 * while error parsers put the unreadable text into the error itself. Small helpers then turn
 * single members into texts, codes, flags and dates. Several enums cross under numbers other than
 * their own, so each writer has to stay in step with its reader.
 */
#include "game/platform/orvane/sdk/OrvaneJson.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/value/json/JsonType.h"
#include "engine/world/Log.h"

namespace Velmora::Orvane {
namespace {

const DateTime EPOCH = DateTime::FromUnix(0);
constexpr const char* INVALID_JSON = "Invalid Json file, json: ";

// The division cuts towards zero, so a second and a half before 1970 gives -1, not -2.
std::int64_t SecondsOf(DateTime time) { return (time - EPOCH).Ticks() / TimeSpan::TICKS_PER_SECOND; }

// Gives the enum value only if the enum names it. For KQEnvironment, which names 0 to 2, a code of
// 7 gives `other`.
template <class E>
E KnownOr(int code, E other) {
  return std::ranges::count(AllOf<E>(), E(code)) ? E(code) : other;
}

/// Says in the log why there is none. What may hold somebody's identities isn't quoted.
Json RecordIn(const NativeValue& json, std::string_view whenAbsent, std::string_view whenInvalid,
              bool quotes = true) {
  // A list or a bare number is valid JSON but no object, so it comes back without a value and is
  // logged as invalid.
  const Json record = ParseJsonString(json);
  if (ParseText(json).empty()) {
    LogError(whenAbsent);
  } else if (!record.HasValue()) {
    LogError(quotes ? fmt::format("{} Json: {}", whenInvalid, ParseText(json)) : std::string(whenInvalid));
  }
  return record;
}

// Works only for types whose overload stores an int. For another, such as KQSupportedServices with
// its text, std::get throws std::bad_variant_access.
int NumberOf(auto value) { return std::get<int>(ConvertToCRepresentation(value)); }

// Opens the one-member object in which a single value travels, such as {"long": 5}. None is
// logged, but the lookup still runs.
Json Wrapped(const NativeValue& json, std::string_view key) {
  if (IsNone(json)) LogError("passed json are NULL!");
  return ParseJsonString(json)[key];
}

// Lists and objects are written out as JSON again, so a nested value survives in a field that
// holds plain text.
std::string TextOf(const Json& json) {
  if (json.Is(Json::Kind::Flag)) return FlagText(json.Text() == "true");
  return json.Is(Json::Kind::List) || json.Is(Json::Kind::Object) ? json.Write() : std::string(json.Text());
}

// Unlike TextOf, this keeps the JSON form of a plain text too, with its quotes. An absent value
// gives an empty text.
std::string JsonOf(const Json& json) { return json.HasValue() ? json.Write() : ""; }
// A missing or unreadable code is 0, so callers can't tell it from a real 0.
int CodeOf(const Json& json) { return ParseWhole(json.Text()).value_or(0); }
// Takes "true" in any case and any whole number but 0: "TRUE" and 1 are true, "false" and 0 are
// not.
bool FlagOf(const Json& json) { return EqualIgnoringCase(json.Text(), "true") || CodeOf(json) != 0; }

// What is no whole number gives none, but a count outside the calendar gives 1970, by way of
// ParseUtcDateTime.
std::optional<DateTime> DateOf(const Json& seconds) {
  constexpr std::int64_t BEYOND_ALL_DATES = 1'000'000'000'000;
  const std::optional<std::int64_t> whole = ParseLongWhole(seconds.Text());
  if (!whole) return {};
  // The clamp has to come before the multiplication. At most 10^12 seconds become 10^15
  // milliseconds, which fits 64 bits, while an unclamped 10^16 would overflow.
  return ParseUtcDateTime(std::clamp(*whole, -BEYOND_ALL_DATES, BEYOND_ALL_DATES) * 1000);
}

}  // namespace

NativeValue ConvertToCRepresentation(DateTime time) { return SecondsOf(time); }
// Unknown is 2 in the enum but crosses as -1, as does any value without a name. ParseGender turns
// -1 back into Unknown.
NativeValue ConvertToCRepresentation(KQGender gender) {
  return gender == KQGender::Male || gender == KQGender::Female ? int(gender) : -1;
}
NativeValue ConvertToCRepresentation(KQAdvertisementAdsType type) {
  return int(KnownOr(int(type), KQAdvertisementAdsType::NA));
}
// Goes through the reader, so a value the enum doesn't name leaves as AutoDetect.
NativeValue ConvertToCRepresentation(KQEnvironment environment) {
  return int(ParseEnvironment(int(environment)));
}
NativeValue ConvertToCRepresentation(KQLogLevel level) { return int(ParseLogLevel(int(level))); }
// The numbers are the reverse of the enum's own, where NewUser is 0 and LastKnown is 1. A plain
// cast would swap the two; ParseAutoLoginOptions undoes the same mapping.
NativeValue ConvertToCRepresentation(KQAutoLoginOptions options) {
  return options == KQAutoLoginOptions::NewUser ? 1 : 0;
}
// -1 stands for a type the enum doesn't name.
NativeValue ConvertToCRepresentation(KQUserIdentityType type) {
  return ParseUserIdentityType(int(type)) ? int(type) : -1;
}
NativeValue ConvertToCRepresentation(KQSupportedServices service) {
  // Must keep the order of KQSupportedServices, whose value is the index. The cast to std::size_t
  // makes a negative value huge, so one comparison guards both ends.
  constexpr const char* NAMES[] = {"CDP", "Attributes", "Marketing"};
  return std::size_t(service) < std::size(NAMES) ? NAMES[int(service)] : "General";
}

NativeValue ConvertToCRepresentation(std::optional<int> number) {
  return Json::Object({{"integer", ToJson(number)}}).Write();
}
NativeValue ConvertToCRepresentation(std::optional<std::int64_t> number) {
  return Json::Object({{"long", ToJson(number)}}).Write();
}
NativeValue ConvertToCRepresentation(std::optional<double> number) {
  return Json::Object({{"double", ToJson(number)}}).Write();
}
NativeValue ConvertToCRepresentation(const TextMap& texts) { return ToJson(texts).Write(); }
NativeValue ConvertToCRepresentation(const Json& values) { return values.Write(); }

// Flags that are off are written as false rather than left out.
// KQActivationOptions::RemoveFeatureFlag relies on this.
NativeValue ConvertToCRepresentation(const FeatureFlags& flags) {
  Json json = Json::Object();
  for (const auto& [flag, isActive] : flags) json.Set(NameOf(flag), isActive);
  return json.Write();
}

NativeValue ConvertToCRepresentation(const KQActivationOptions& options) {
  Json json = Json::Object();
  for (const auto& [service, credentials] : options.serviceCredentials) {
    Json& slot = json.Slot(ParseText(ConvertToCRepresentation(service)));
    // Services without a name of their own all share the slot "General". The map runs in ascending
    // order, so of the values 7 and 8 the credentials of 7 stay.
    if (!slot.HasValue()) slot = ToJson(credentials);
  }
  json.Set("environment", NumberOf(options.environment));
  json.Set("loginType", NumberOf(options.autoLoginType));
  json.Set("logLevel", NumberOf(options.logLevel));
  // The flags go in as a text that itself holds JSON, not as a nested object, so the receiver has
  // to parse them a second time.
  json.Set("featureFlags", ParseText(ConvertToCRepresentation(options.activeFeatures)));
  return json.Write();
}

NativeValue ConvertToCRepresentation(const KQUserIdentityCredentials& credentials) {
  Json json = Json::Object(), identities = Json::Object();
  // Without a creation date the key is left out altogether.
  if (credentials.userCreationDate) json.Set("creationDate", SecondsOf(*credentials.userCreationDate));
  // Each identity is keyed by the number of its type as text, so an Email is under "6". This is
  // one object, whereas ParseUserIdentityCredentials reads a list of one-member objects.
  for (const auto& [kind, identity] : credentials.userIdentities)
    identities.Set(std::to_string(NumberOf(kind)), identity);
  json.Set("identities", identities);
  return json.Write();
}

NativeValue ConvertToCRepresentation(const KQPurchase& purchase) {
  return Json::Object({{"key_sku", purchase.sku},
                       {"key_bundle", purchase.bundleName},
                       {"key_currency_type", purchase.currencyType},
                       {"key_amount", purchase.purchaseAmount},
                       {"key_total_count", ToJson(purchase.totalPurchaseCount)},
                       {"key_total_mount", ToJson(purchase.totalPurchaseAmount)},
                       {"key_transactionID", ToJson(purchase.transactionID)}})
      .Write();
}

NativeValue ConvertToCRepresentation(const KQPackageManagementVersionModel& version) {
  return Json::Object({{"platform", version.platform},
                       {"bundleId", version.bundleId},
                       {"versionNumber", version.versionNumber},
                       {"releaseNotes", version.releaseNotes},
                       {"releasedAt", version.releasedAt},
                       {"url", version.url}})
      .Write();
}

NativeValue Serialize(const KQCustomerSupportConfiguration& configuration) {
  return Json::Object({{"domain", configuration.domain},
                       {"appId", configuration.appID},
                       {"language", configuration.language},
                       {"enableLogging", configuration.enableLogging},
                       {"enableFullPrivacy", configuration.enableFullPrivacy},
                       {"supportTags", ToJson(configuration.supportTags)},
                       {"supportUserData", ToJson(configuration.supportUserData)},
                       {"customIssueFields", ToJson(configuration.customIssueFields)}})
      .Write();
}

NativeValue ConvertToCRepresentation(const std::optional<KQMaxMediationConfiguration>& configuration) {
  // No configuration is still an object, only without "providerList".
  if (!configuration) return "{}";
  return Json::Object({{"providerList", ToJson(configuration->mediationProviders)}}).Write();
}

KQEnvironment ParseEnvironment(const NativeValue& code) {
  return KnownOr(NativeAs<int>(code), KQEnvironment::AutoDetect);
}
// None is settled before the number is read, so it is Info whatever NativeAs would make of it. A 0
// would mean Verbose.
KQLogLevel ParseLogLevel(const NativeValue& code) {
  return IsNone(code) ? KQLogLevel::Info : KnownOr(NativeAs<int>(code), KQLogLevel::Info);
}
KQGender ParseGender(const NativeValue& code) {
  return IsNone(code) ? KQGender::Unknown : KnownOr(NativeAs<int>(code), KQGender::Unknown);
}
// Only 1 means a new user; every other number is LastKnown.
KQAutoLoginOptions ParseAutoLoginOptions(const NativeValue& code) {
  return NativeAs<int>(code) == 1 ? KQAutoLoginOptions::NewUser : KQAutoLoginOptions::LastKnown;
}
std::optional<KQUserIdentityType> ParseUserIdentityType(const NativeValue& code) {
  // The text is tried first, then the number, so "6" and 6 both give Email. The named types run
  // from 2 to 11; 1 or 12 gives none.
  const auto type = KQUserIdentityType(ParseWhole(ParseText(code)).value_or(NativeAs<int>(code)));
  return std::ranges::count(AllOf<KQUserIdentityType>(), type) ? std::optional(type) : std::nullopt;
}

DateTime ParseUtcDateTime(std::int64_t milliseconds) {
  // The limits are the distances from 1970 to both ends of the calendar, in milliseconds. Checking
  // before the sum below also keeps its multiplication from overflowing, since the limits were
  // divided by the same factor.
  if (milliseconds < -EPOCH.Ticks() / TimeSpan::TICKS_PER_MILLISECOND ||
      milliseconds > (DateTime::Latest() - EPOCH).Ticks() / TimeSpan::TICKS_PER_MILLISECOND) {
    LogError(fmt::format("Unexpected value to convert, value : {}! Exception: no such date", milliseconds));
    // The caller can't tell this from a real 0; only the log shows the difference.
    return EPOCH;
  }
  return EPOCH + TimeSpan(milliseconds * TimeSpan::TICKS_PER_MILLISECOND);
}

std::optional<DateTime> ParseUtcDateTimeObject(const NativeValue& json) {
  if (IsNone(json)) LogLine("Passed jsonDate are NULL!");
  // The member counts seconds, not milliseconds: {"date": 86400} is 2 January 1970.
  return DateOf(ParseJsonString(json)["date"]);
}

// The number is read from the member's text, so {"long": "5"} counts like {"long": 5}.
std::optional<std::int64_t> ParseLong(const NativeValue& json) {
  return ParseLongWhole(Wrapped(json, "long").Text());
}
std::optional<int> ParseInteger(const NativeValue& json) {
  return ParseWhole(Wrapped(json, "integer").Text());
}

std::optional<double> ParseDouble(const NativeValue& json) {
  const Json number = Wrapped(json, "double");
  // Only a number written with a point is taken: {"double": 5.0} gives 5, while 5, 1e3 and the
  // quoted "5.0" give none.
  const bool hasPoint = number.Is(Json::Kind::Number) && number.Text().find('.') != std::string_view::npos;
  return hasPoint ? std::optional(As<double>(number)) : std::nullopt;
}

std::optional<std::string> ParseString(const NativeValue& json) {
  const Json text = Wrapped(json, "string");
  return text.HasValue() ? std::optional(TextOf(text)) : std::nullopt;
}

Json ParseJsonString(const NativeValue& json) {
  // Callers look members up by key, so anything but an object is replaced by an empty Json here,
  // once for all of them.
  const Json parsed = Json::ParseOrNone(ParseText(json));
  return parsed.Is(Json::Kind::Object) ? parsed : Json();
}

TextMap ToStringsDictionary(const NativeValue& json) {
  const Json values = ParseJsonString(json);
  TextMap texts;
  for (const auto [key, value] : values.Members()) texts.emplace(key, TextOf(value));
  return texts;
}

TextMap ParseDeeplink(const NativeValue& json) {
  TextMap link;
  // Keys that differ only in case fall together, and emplace keeps the first. Capitals sort before
  // small letters, so with "Id" and "id" the value of "Id" stays.
  for (const auto& [key, text] : ToStringsDictionary(json)) link.emplace(ToLower(key), text);
  return link;
}

std::optional<KQUserIdentityCredentials> ParseUserIdentityCredentials(const NativeValue& json) {
  // The last argument keeps the JSON out of the log, as it may hold identities.
  const Json record = RecordIn(json, "passed credentials are NULL!",
                               "Passed KQUserIdentityCredentials as json is invalid.", false);
  if (!record.HasValue()) return {};
  KQUserIdentityCredentials credentials{.userCreationDate = DateOf(record["creationDate"])};
  for (const Json& entry : record["identities"].Items()) {
    // An entry must have a member before the next line may dereference begin().
    if (!entry.Is(Json::Kind::Object) || entry.Size() == 0) continue;
    // Only the first member of an entry is read, as in [{"6": "a"}, {"5": "b"}], which gives an
    // Email and a GuestID.
    const auto [code, identity] = *entry.Members().begin();
    const std::optional<KQUserIdentityType> type = ParseUserIdentityType(std::string(code));
    // Unknown types are skipped without spoiling the rest. If a type comes twice,
    // AddUserIdentityOfType keeps the first.
    if (type && identity.HasValue()) credentials.AddUserIdentityOfType(*type, TextOf(identity));
  }
  return credentials;
}

std::optional<KQCouponDataModel> ParseCouponDataModel(const NativeValue& json) {
  const Json coupon =
      RecordIn(json, "passed coupon is NULL!", "Passed KQCouponDataModel as json is invalid.");
  if (!coupon.HasValue()) return {};
  return KQCouponDataModel{.couponName = TextOf(coupon["couponName"]),
                           .couponId = TextOf(coupon["couponId"]),
                           .rewardsInfo = JsonOf(coupon["rewardsInfo"]),
                           .redemptionSuccessful = FlagOf(coupon["redemptionSuccessful"]),
                           .appId = TextOf(coupon["appId"]),
                           .serverPayload = TextOf(coupon["payload"])};
}

std::optional<KQAttributionResult> ParseAttributionResults(const NativeValue& json) {
  constexpr const char* INVALID = "Passed KQAttributionResult as json is invalid.";
  // One sentence serves for both absent and invalid JSON, but only for the invalid is the text
  // quoted after it.
  const Json result = RecordIn(json, INVALID, INVALID);
  if (!result.HasValue()) return {};
  return KQAttributionResult{TextOf(result["kitId"]), TextOf(result["link"]), JsonOf(result["parameters"])};
}

std::optional<KQPackageManagementVersionModel> ParsePackageManagementVersionModel(const NativeValue& json) {
  const Json version = RecordIn(json, "Passed PackageManagementVersionModel is NULL!",
                                "Passed PackageManagementVersionModel as Json is invalid.");
  if (!version.HasValue()) return {};
  // The values are matched by position, so their order must follow the fields of the struct.
  return KQPackageManagementVersionModel{TextOf(version["platform"]),      TextOf(version["bundleId"]),
                                         TextOf(version["versionNumber"]), TextOf(version["releaseNotes"]),
                                         TextOf(version["releasedAt"]),    TextOf(version["url"])};
}

std::optional<KQMaxMediationReward> ParseKQMaxMediationReward(const NativeValue& json) {
  const Json reward =
      RecordIn(json, "Error passed jsonReward is NULL!", "Passed KQMaxMediationReward as json is invalid.");
  if (!reward.HasValue()) return {};
  // Both fields are set even if a key is missing, since TextOf returns a text and not none.
  return KQMaxMediationReward{TextOf(reward["rewardName"]), TextOf(reward["rewardAmount"])};
}

KQError ParseGeneralError(const NativeValue& json) {
  const Json error = ParseJsonString(json);
  // Unreadable JSON becomes the message itself, so the caller gets an error in either case.
  return {error.HasValue() ? TextOf(error["message"]) : INVALID_JSON + ParseText(json)};
}

KQComplexError ParseComplexError(const NativeValue& json) {
  const Json record = ParseJsonString(json);
  KQComplexError error{ParseGeneralError(json), CodeOf(record["code"])};
  const Json& thirdParty = record["thirdParty"];
  // The third party counts only if it has "info"; its code alone isn't enough.
  if (!thirdParty["info"].HasValue()) return error;
  error.thirdPartyError = {.errorCode = CodeOf(thirdParty["code"])};
  for (const Json& info : thirdParty["info"].Items()) {
    // The user info is joined straight onto the message, with no separator.
    error.thirdPartyError->errorInfos.push_back(
        {TextOf(info["code"]), TextOf(info["message"]) + TextOf(info["userInfo"])});
  }
  return error;
}

KQAuthenticationError ParseAuthenticationError(const NativeValue& json) {
  const KQComplexError error = ParseComplexError(json);
  // KQAuthenticationError doesn't derive from KQComplexError. The first value fills only the
  // KQError base, that is the message, and the other two are copied by hand. The code replaces the
  // default GeneralError, even with 0.
  return {error, error.errorCode, error.thirdPartyError};
}

std::optional<KQCouponError> ParseCouponError(const NativeValue& json) {
  // The comparison is exact. Any other text, an empty one too, is made into an error.
  if (IsNone(json) || ParseText(json) == "{}") return {};
  return KQCouponError{ParseComplexError(json)};
}

KQAttributionError ParseAttributionError(const NativeValue& json) {
  const Json error = ParseJsonString(json);
  // The notice and the raw text go into the two fields that KQAttributionError::Text prints.
  if (!error.HasValue()) return {{}, "Invalid Json file", ParseText(json)};
  return {{TextOf(error["message"])}, TextOf(error["kitId"]), TextOf(error["attributionErrorMessage"])};
}

}  // namespace Velmora::Orvane
