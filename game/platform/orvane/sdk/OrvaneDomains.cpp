#include "game/platform/orvane/sdk/OrvaneDomains.h"

namespace Velmora::Orvane {

NativeRef IAuthentication::ProxyOf(const char* name, const Login& then) {
  return Proxy(name)
      .Pass("onJSONSuccess", then.OnSuccess, ParseUserIdentityCredentials)
      .Pass("onJSONFailure", then.OnFailure, ParseGeneralError)
      .Made();
}

void IAuthentication::Logout(const Outcome<KQAuthenticationError>& then) const {
  Call("logoutJSON", Proxy("ILogoutCallback")
                         .Pass("onJSONSuccess", then.OnSuccess)
                         .Pass("onJSONFailure", then.OnFailure, ParseComplexError)
                         .Made());
}

void ICoupon::SetListener(Callback<Data, Error> didReceiveCoupon) const {
  Call("setListener", Proxy("IKQDomainCouponListener")
                          .Pass("DidReceiveCoupon", didReceiveCoupon, ParseCouponDataModel, ParseCouponError)
                          .Made());
}

void ICoupon::RedeemCoupon(const Outcome<Error, Data>& then) const {
  Call("redeemCoupon", Proxy("ICouponRedeemCouponCallback")
                           .Pass("OnSuccess", then.OnSuccess, ParseCouponDataModel)
                           .Pass("OnFailure", then.OnFailure, ParseCouponError)
                           .Made());
}

void ICustomer::SetCustomAppAttribute(Text key, const Attribute& value) const {
  std::visit(
      [&]<class T>(const T& plain) {
        if constexpr (std::same_as<T, double>) {
          Call("setCustomAppAttributeJSONDouble", key, std::optional(plain));
        } else if constexpr (std::is_arithmetic_v<T>) {
          const char* const box = std::same_as<T, int> ? "java.lang.Integer" : "java.lang.Float";
          Call("setCustomAppAttribute", key, The<NativeRuntime>().New(box, {plain}));
        } else {
          Call("setCustomAppAttribute", key, plain);
        }
      },
      value);
}

std::optional<ICustomer::Attribute> ICustomer::GetCustomAppAttribute(Text key) const {
  const NativeRef value = NativeAs<NativeRef>(Call("getCustomAppAttribute", key));
  const NativeRef itsClass = value ? NativeAs<NativeRef>(value->Call("getClass")) : nullptr;
  const std::string kind = itsClass ? ParseText(itsClass->Call("getSimpleName")) : "";
  if (kind == "String") return ParseText(value->Call("toString"));
  if (kind == "Integer") return NativeAs<int>(value->Call("intValue"));
  if (kind == "Float") return NativeAs<float>(value->Call("floatValue"));
  if (kind == "Double") return NativeAs<double>(value->Call("doubleValue"));
  if (kind == "Date") return ParseUtcDateTime(NativeAs<std::int64_t>(value->Call("getTime")));
  return {};
}

void IIdentity::IdentifyByEmail(Text email, const Outcome<KQError, bool>& then) const {
  Call("identifyByEmail", email,
       Proxy("IIdentityBooleanCallback")
           .Pass("OnSuccess", then.OnSuccess, ParseFlag)
           .Pass("OnFailure", then.OnFailure, ParseGeneralError)
           .Made());
}

NativeRef IIdentity::ProxyOf(const char* name, const Validation& then) {
  return Proxy(name)
      .Pass("OnSuccess", then.OnSuccess, ParseText)
      .Pass("OnFailure", then.OnFailure, ParseGeneralError)
      .Made();
}

void IPackageManagement::GetVersion(Text platform, Text bundleId, Text version, Callback<Version> onSuccess,
                                    Callback<Version, std::string> onFailure) const {
  Call("getVersionJSON", platform, bundleId, version,
       Proxy("IPackageManagementListener")
           .Pass("onJSONSuccess", onSuccess, ParsePackageManagementVersionModel)
           .Pass("onJSONFailure", onFailure, ParsePackageManagementVersionModel, ParseText)
           .Made());
}

}  // namespace Velmora::Orvane
