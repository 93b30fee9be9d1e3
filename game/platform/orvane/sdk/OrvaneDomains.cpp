/*
 * Carries out the area operations that need more than a plain call: those that hand the library a
 * callback, and the custom attributes, whose values can be of several types. For a callback, a row
 * names the library's interface and methods, and the parsers beside it turn the raw answer into
 * the game's models before the game's function gets it. The finished proxy travels as the last
 * argument of the library call. Results therefore come through the callback and not from the
 * method itself.
 */
#include "game/platform/orvane/sdk/OrvaneDomains.h"

namespace Velmora::Orvane {
namespace {

// The login, logout, modify, merge and version rows share these two method names. The other rows
// leave those fields at their defaults.
constexpr const char *JSON_SUCCESS = "onJSONSuccess", *JSON_FAILURE = "onJSONFailure";
// clang-format off
constexpr ProxyRow
    LOGIN{"WrapperLoginCallback", "ILoginCallback", "JSONLoginCallback", JSON_SUCCESS, JSON_FAILURE},
    LOGOUT{"WrapperLogoutCallback", "ILogoutCallback", "JSONLogoutCallback", JSON_SUCCESS, JSON_FAILURE},
    MODIFY{"WrapperModifyCallback", "IModifyCallback", "JSONModifyCallback", JSON_SUCCESS, JSON_FAILURE},
    MERGE{"WrapperMergeCallback", "IMergeCallback", "JSONMergeCallback", JSON_SUCCESS, JSON_FAILURE},
    COUPON{"BridgeIKQDomainCouponListenerWrapper", "IKQDomainCouponListener", "CouponListener"},
    REDEEM{"BridgeCouponRedeemCallbackWrapper", "ICouponRedeemCouponCallback", "RedeemCouponCallback"},
    IDENTIFY{"BridgeIdentityCallbackWrapper", "IIdentityBooleanCallback", "IdentifyByEmailBooleanCallback"},
    EMAIL{"BridgeValidateCallbackWrapper", "IIdentityValidateEmailCallback", "ValidateEmailStringCallback"},
    IDENTITY{"BridgeValidateIdentityCallbackWrapper", "IIdentityValidateIdentityCallback",
             "ValidateIdentityStringCallback"},
    VERSION{"WrapperDomainPackageManagementListener",
            "IPackageManagementListener<KQPackageManagementVersionModel, string>",
            "JSONPackageManagementCallback", JSON_SUCCESS, JSON_FAILURE};
// clang-format on

NativeRef WithCredentials(const ProxyRow& row, const IAuthentication::ILoginCallback& then) {
  // The error parser comes first and the result parser second, in the order of the types in
  // ILoginCallback. Modify and merge can use this too, because their callback types are the same
  // one.
  return Wrap(row, then, ParseGeneralError, ParseUserIdentityCredentials);
}

}  // namespace

void IAuthentication::LoginWithSocial(Who who, const ILoginCallback& then) const {
  Call("loginJSONWithSocial", who, WithCredentials(LOGIN, then));
}
void IAuthentication::LoginWithAnonymousUser(Who who, const ILoginCallback& then) const {
  Call("loginJSONWithAnonymous", who, WithCredentials(LOGIN, then));
}
void IAuthentication::LoginWithJwt(Text jwt, const ILoginCallback& then) const {
  Call("loginJSONWithJWT", jwt, WithCredentials(LOGIN, then));
}
void IAuthentication::Logout(const ILogoutCallback& then) const {
  // A logout brings no result, so there is a parser for the error alone.
  Call("logoutJSON", Wrap(LOGOUT, then, ParseAuthenticationError));
}
void IAuthentication::Modify(Who who, const IModifyCallback& then) const {
  Call("modifyJSON", who, WithCredentials(MODIFY, then));
}
void IAuthentication::MergeAnonymousAccount(Who who, const IMergeCallback& then) const {
  Call("mergeJSON", who, WithCredentials(MERGE, then));
}

void ICoupon::SetListener(const IKQDomainCouponListener& listener) const {
  // Coupon and error arrive together in one method, so this goes through Pass with two parsers,
  // and not through a success and a failure method. The one name serves for both of the names that
  // Pass takes.
  constexpr const char* METHOD = "DidReceiveCoupon";
  Call("setListener",
       Proxy(COUPON)
           .Pass(METHOD, METHOD, listener.didReceiveCoupon, ParseCouponDataModel, ParseCouponError)
           .Made());
}
void ICoupon::RedeemCoupon(const ICouponRedeemCouponCallback& then) const {
  Call("redeemCoupon", Wrap(REDEEM, then, ParseCouponError, ParseCouponDataModel));
}

void ICustomer::SetCustomAppAttribute(Text key, const Attribute& value) const {
  // The type held by the variant decides at compile time which library method is called and in
  // what form. A new alternative in Attribute has to be given its place in these branches and in
  // GetCustomAppAttribute.
  std::visit(
      [&]<class T>(const T& plain) {
        // A double has a library method of its own and goes there as an optional, so it must be
        // caught before the arithmetic branch, which would box it as a Float.
        if constexpr (std::same_as<T, double>) {
          Call("setCustomAppAttributeJSONDouble", key, std::optional(plain));
        } else if constexpr (std::is_arithmetic_v<T>) {
          // Only int and float get this far. The number is put into a Java object: 5 becomes a
          // java.lang.Integer and 2.5f a java.lang.Float. Any other arithmetic type added to
          // Attribute would also end up as a Float.
          const char* const box = std::same_as<T, int> ? "java.lang.Integer" : "java.lang.Float";
          Call("setCustomAppAttribute", key, The<NativeRuntime>().New(box, {plain}));
        } else {
          // Text and dates come here, and Call brings them into the library's form.
          Call("setCustomAppAttribute", key, plain);
        }
      },
      value);
}

std::optional<ICustomer::Attribute> ICustomer::GetCustomAppAttribute(Text key) const {
  const NativeRef value = NativeAs<NativeRef>(Call("getCustomAppAttribute", key));
  // The library returns a bare object, so its Java class name tells how to read it. With no value,
  // or no class, the name stays empty, no comparison matches and the result is empty.
  const NativeRef itsClass = value ? NativeAs<NativeRef>(value->Call("getClass")) : nullptr;
  const std::string kind = itsClass ? ParseText(itsClass->Call("getSimpleName")) : "";
  if (kind == "String") return ParseText(value->Call("toString"));
  if (kind == "Integer") return NativeAs<int>(value->Call("intValue"));
  if (kind == "Float") return NativeAs<float>(value->Call("floatValue"));
  if (kind == "Double") return NativeAs<double>(value->Call("doubleValue"));
  // Java's getTime counts milliseconds since the start of 1970 in UTC, which fits only a 64-bit
  // integer.
  if (kind == "Date") return ParseUtcDateTime(NativeAs<std::int64_t>(value->Call("getTime")));
  // A value of some other class, such as a Long, is reported just like a missing one.
  return {};
}

void IIdentity::IdentifyByEmail(Text email, const IIdentityBooleanCallback& then) const {
  Call("identifyByEmail", email, Wrap(IDENTIFY, then, ParseGeneralError, ParseFlag));
}
void IIdentity::ValidateEmail(Text email, Text otp, Text appID,
                              const IIdentityValidateEmailCallback& then) const {
  Call("validateEmail", email, otp, appID, Wrap(EMAIL, then, ParseGeneralError, ParseText));
}
void IIdentity::ValidateIdentity(const IIdentityValidateIdentityCallback& then) const {
  Call("validateIdentity", Wrap(IDENTITY, then, ParseGeneralError, ParseText));
}

void IPackageManagement::GetVersion(Text platform, Text bundleId, Text version,
                                    const IPackageManagementListener& listener) const {
  // Built step by step and not by Wrap, since a failure brings two values: a version, which may be
  // empty, and the error's text. Its parsers stand in the order of OnFailure's parameters.
  Call("getVersionJSON", platform, bundleId, version,
       Proxy(VERSION)
           .Success(listener.OnSuccess, ParsePackageManagementVersionModel)
           .Failure(listener.OnFailure, ParsePackageManagementVersionModel, ParseText)
           .IgnoreNone(JSON_SUCCESS)
           .IgnoreNone(JSON_FAILURE)
           .Made());
}

}  // namespace Velmora::Orvane
