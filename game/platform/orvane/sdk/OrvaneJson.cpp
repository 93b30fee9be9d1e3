#include "game/platform/orvane/sdk/OrvaneJson.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/value/JsonType.h"
#include "engine/value/Text.h"
#include "engine/world/Log.h"

namespace Velmora::Orvane {
namespace {

const DateTime EPOCH = DateTime::FromUnix(0);
constexpr const char* INVALID_JSON = "Invalid Json file, json: ";

std::int64_t SecondsOf(DateTime time) { return (time - EPOCH).Ticks() / TimeSpan::TICKS_PER_SECOND; }

template <class E>
E KnownOr(int code, E other) {
  return std::ranges::count(AllOf<E>(), E(code)) ? E(code) : other;
}

const char* NameOnTheWay(KQSupportedServices service) {
  constexpr const char* NAMES[] = {"CDP", "Attributes", "Marketing"};
  return std::size_t(service) < std::size(NAMES) ? NAMES[int(service)] : "General";
}

bool IsNone(const NativeValue& value) { return std::holds_alternative<std::monostate>(value); }

Json ObjectIn(const NativeValue& json) {
  const Json parsed = Json::ParseOrNone(ParseText(json));
  return parsed.Is(Json::Kind::Object) ? parsed : Json();
}

/// Says in the log why there is none.
Json RecordIn(const NativeValue& json, std::string_view className, std::string_view whenAbsent) {
  const Json record = ObjectIn(json);
  if (ParseText(json).empty()) {
    LogError(whenAbsent);
  } else if (!record.HasValue()) {
    LogError(fmt::format("Passed {} as json is invalid.", className));
  }
  return record;
}

Json Wrapped(const NativeValue& json, std::string_view key) {
  if (IsNone(json)) LogError("passed json are NULL!");
  return ObjectIn(json)[key];
}

std::string TextOf(const Json& json) {
  if (json.Is(Json::Kind::Flag)) return json.Text() == "true" ? "True" : "False";
  return json.Is(Json::Kind::List) || json.Is(Json::Kind::Object) ? json.Write() : std::string(json.Text());
}

std::string JsonOf(const Json& json) { return json.HasValue() ? json.Write() : ""; }
int CodeOf(const Json& json) { return ParseWhole(json.Text()).value_or(0); }

std::optional<DateTime> DateOf(const Json& seconds) {
  constexpr std::int64_t BEYOND_ALL_DATES = 1'000'000'000'000;
  const std::optional<std::int64_t> whole = ParseLongWhole(seconds.Text());
  if (!whole) return {};
  return ParseUtcDateTime(std::clamp(*whole, -BEYOND_ALL_DATES, BEYOND_ALL_DATES) * 1000);
}

}  // namespace

// ---- There

NativeValue ToNative(DateTime time) { return SecondsOf(time); }
NativeValue ToNative(KQGender gender) {
  return gender == KQGender::Male || gender == KQGender::Female ? int(gender) : -1;
}
NativeValue ToNative(KQAdvertisementAdsType type) {
  return int(KnownOr(int(type), KQAdvertisementAdsType::NA));
}
NativeValue ToNative(std::optional<std::int64_t> number) {
  return Json::Object({{"long", ToJson(number)}}).Write();
}
NativeValue ToNative(std::optional<double> number) {
  return Json::Object({{"double", ToJson(number)}}).Write();
}
NativeValue ToNative(const TextMap& texts) { return ToJson(texts).Write(); }

NativeValue ToNative(const KQActivationOptions& options) {
  Json json = Json::Object(), flags = Json::Object();
  for (const auto& [service, credentials] : options.serviceCredentials)
    json.Set(NameOnTheWay(service), ToJson(credentials));
  for (const auto& [flag, isActive] : options.activeFeatures) flags.Set(NameOf(flag), isActive);
  json.Set("environment", int(KnownOr(int(options.environment), KQEnvironment::AutoDetect)));
  json.Set("loginType", options.autoLoginType == KQAutoLoginOptions::NewUser ? 1 : 0);
  json.Set("logLevel", int(KnownOr(int(options.logLevel), KQLogLevel::Info)));
  json.Set("featureFlags", flags.Write());
  return json.Write();
}

NativeValue ToNative(const KQUserIdentityCredentials& credentials) {
  Json json = Json::Object(), identities = Json::Object();
  if (credentials.userCreationDate) json.Set("creationDate", SecondsOf(*credentials.userCreationDate));
  for (const auto& [kind, identity] : credentials.userIdentities)
    identities.Set(std::to_string(int(kind)), identity);
  json.Set("identities", identities);
  return json.Write();
}

NativeValue ToNative(const KQPurchase& purchase) {
  return Json::Object({{"key_sku", purchase.sku},
                       {"key_bundle", purchase.bundleName},
                       {"key_currency_type", purchase.currencyType},
                       {"key_amount", purchase.purchaseAmount},
                       {"key_total_count", ToJson(purchase.totalPurchaseCount)},
                       {"key_total_mount", ToJson(purchase.totalPurchaseAmount)},
                       {"key_transactionID", ToJson(purchase.transactionID)}})
      .Write();
}

NativeValue ToNative(const KQPackageManagementVersionModel& version) {
  return Json::Object({{"platform", version.platform},
                       {"bundleId", version.bundleId},
                       {"versionNumber", version.versionNumber},
                       {"releaseNotes", version.releaseNotes},
                       {"releasedAt", version.releasedAt},
                       {"url", version.url}})
      .Write();
}

NativeValue ToNative(const KQCustomerSupportConfiguration& configuration) {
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

NativeValue ToNative(const KQMaxMediationConfiguration& configuration) {
  return Json::Object({{"providerList", ToJson(configuration.mediationProviders)}}).Write();
}

// ---- And back

KQEnvironment ParseEnvironment(const NativeValue& code) {
  return KnownOr(NativeAs<int>(code), KQEnvironment::AutoDetect);
}
KQLogLevel ParseLogLevel(const NativeValue& code) {
  return IsNone(code) ? KQLogLevel::Info : KnownOr(NativeAs<int>(code), KQLogLevel::Info);
}
KQGender ParseGender(const NativeValue& code) {
  return IsNone(code) ? KQGender::Unknown : KnownOr(NativeAs<int>(code), KQGender::Unknown);
}

DateTime ParseUtcDateTime(std::int64_t milliseconds) {
  constexpr std::int64_t TICKS_PER_MILLISECOND = TimeSpan::TICKS_PER_SECOND / 1000;
  if (milliseconds < -EPOCH.Ticks() / TICKS_PER_MILLISECOND ||
      milliseconds > (DateTime::Latest() - EPOCH).Ticks() / TICKS_PER_MILLISECOND) {
    LogError(fmt::format("Unexpected value to convert, value : {}! Exception: no such date", milliseconds));
    return EPOCH;
  }
  return EPOCH + TimeSpan(milliseconds * TICKS_PER_MILLISECOND);
}

std::optional<DateTime> ParseUtcDateTimeObject(const NativeValue& json) {
  if (IsNone(json)) LogLine("Passed jsonDate are NULL!");
  return DateOf(ObjectIn(json)["date"]);
}

std::optional<std::int64_t> ParseLong(const NativeValue& json) {
  return ParseLongWhole(Wrapped(json, "long").Text());
}
std::optional<int> ParseInteger(const NativeValue& json) {
  return ParseWhole(Wrapped(json, "integer").Text());
}

std::optional<double> ParseDouble(const NativeValue& json) {
  const Json number = Wrapped(json, "double");
  return number.Is(Json::Kind::Number) ? std::optional(As<double>(number)) : std::nullopt;
}

TextMap ParseDeeplink(const NativeValue& json) {
  const Json link = ObjectIn(json);
  TextMap texts;
  for (const auto [key, value] : link.Members()) texts.emplace(ToLower(key), TextOf(value));
  return texts;
}

std::optional<KQUserIdentityCredentials> ParseUserIdentityCredentials(const NativeValue& json) {
  const Json record = RecordIn(json, "KQUserIdentityCredentials", "passed credentials are NULL!");
  if (!record.HasValue()) return {};
  KQUserIdentityCredentials credentials{.userCreationDate = DateOf(record["creationDate"])};
  for (const Json& entry : record["identities"].Items()) {
    for (const KQUserIdentityType kind : AllOf<KQUserIdentityType>()) {
      const Json& identity = entry[std::to_string(int(kind))];
      if (identity.HasValue()) credentials.userIdentities.emplace(kind, identity.Text());
    }
  }
  return credentials;
}

std::optional<KQCouponDataModel> ParseCouponDataModel(const NativeValue& json) {
  const Json coupon = RecordIn(json, "KQCouponDataModel", "passed coupon is NULL!");
  if (!coupon.HasValue()) return {};
  return KQCouponDataModel{
      .couponName = TextOf(coupon["couponName"]),
      .couponId = TextOf(coupon["couponId"]),
      .rewardsInfo = JsonOf(coupon["rewardsInfo"]),
      .redemptionSuccessful = EqualIgnoringCase(coupon["redemptionSuccessful"].Text(), "true"),
      .appId = TextOf(coupon["appId"]),
      .serverPayload = TextOf(coupon["payload"])};
}

std::optional<KQAttributionResult> ParseAttributionResults(const NativeValue& json) {
  const Json result = RecordIn(json, "KQAttributionResult", "Passed KQAttributionResult as json is invalid.");
  if (!result.HasValue()) return {};
  return KQAttributionResult{TextOf(result["kitId"]), TextOf(result["link"]), JsonOf(result["parameters"])};
}

std::optional<KQPackageManagementVersionModel> ParsePackageManagementVersionModel(const NativeValue& json) {
  const Json version =
      RecordIn(json, "PackageManagementVersionModel", "Passed PackageManagementVersionModel is NULL!");
  if (!version.HasValue()) return {};
  return KQPackageManagementVersionModel{TextOf(version["platform"]),      TextOf(version["bundleId"]),
                                         TextOf(version["versionNumber"]), TextOf(version["releaseNotes"]),
                                         TextOf(version["releasedAt"]),    TextOf(version["url"])};
}

std::optional<KQMaxMediationReward> ParseKQMaxMediationReward(const NativeValue& json) {
  const Json reward = RecordIn(json, "KQMaxMediationReward", "Error passed jsonReward is NULL!");
  if (!reward.HasValue()) return {};
  return KQMaxMediationReward{TextOf(reward["rewardName"]), TextOf(reward["rewardAmount"])};
}

KQError ParseGeneralError(const NativeValue& json) {
  const Json error = ObjectIn(json);
  return {error.HasValue() ? TextOf(error["message"]) : INVALID_JSON + ParseText(json)};
}

KQComplexError ParseComplexError(const NativeValue& json) {
  const Json record = ObjectIn(json);
  KQComplexError error{ParseGeneralError(json), CodeOf(record["code"])};
  const Json& thirdParty = record["thirdParty"];
  if (!thirdParty["info"].HasValue()) return error;
  error.thirdPartyError = {.errorCode = CodeOf(thirdParty["code"])};
  for (const Json& info : thirdParty["info"].Items()) {
    error.thirdPartyError->errorInfos.push_back(
        {TextOf(info["code"]), TextOf(info["message"]) + TextOf(info["userInfo"])});
  }
  return error;
}

std::optional<KQCouponError> ParseCouponError(const NativeValue& json) {
  if (IsNone(json) || ParseText(json) == "{}") return {};
  return ParseComplexError(json);
}

KQAttributionError ParseAttributionError(const NativeValue& json) {
  const Json error = ObjectIn(json);
  if (!error.HasValue()) return {{}, "Invalid Json file", ParseText(json)};
  return {{TextOf(error["message"])}, TextOf(error["kitId"]), TextOf(error["attributionErrorMessage"])};
}

}  // namespace Velmora::Orvane
