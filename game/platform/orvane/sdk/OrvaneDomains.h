/*
 * Gives the game typed methods for the areas of the platform service and turns them into calls by
 * name on the library's objects. Each area derives from OrvaneDomainAndroid, which holds the
 * area's object, converts the arguments and makes the call; what comes back is a raw value that
 * the Parse functions make into a C++ type. Operations with callbacks are only declared here. The
 * areas keep no state besides that object. Method names and argument order are plain strings and
 * lists to the compiler, so a mismatch with the library shows only at run time.
 */
#pragma once
// The areas of the platform service. An operation is a row: the library's method, and its arguments in order.
#include "game/platform/orvane/sdk/OrvaneJson.h"
#include "game/platform/orvane/sdk/OrvaneProxy.h"

namespace Velmora::Orvane {

/// Calls an area's object in the library, with each argument in the form that it takes.
class OrvaneDomainAndroid {
 public:
  // A null object is replaced by an empty one, so an area can be built and called even where the
  // library gave nothing for it.
  explicit OrvaneDomainAndroid(NativeRef proxy)
      : DomainProxy(proxy ? std::move(proxy) : std::make_shared<NativeObject>()) {}

 protected:
  using Text = const std::string&;

  // Arguments are converted from left to right and sent in the order they are written, which has
  // to be the order of the library's own parameters.
  template <class... Arguments>
  NativeValue Call(std::string_view method, const Arguments&... arguments) const {
    return DomainProxy->Call(method, {Converted(arguments)...});
  }

 private:
  template <class T>
  static NativeValue Converted(const T& value) {
    // Settled at compile time for each argument type. What a NativeValue can be built from goes
    // through as it is, and the rest needs an overload of ConvertToCRepresentation, or the call
    // won't compile. Giving NativeValue another constructor can silently move a type from the
    // second path to the first.
    if constexpr (std::constructible_from<NativeValue, T>) {
      return value;
    } else {
      return ConvertToCRepresentation(value);
    }
  }

  // Never null, thanks to the constructor, so Call uses it without a check.
  const NativeRef DomainProxy;
};

/// Tells the service of ads that the player meets.
struct IAdvertisement : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  using Type = KQAdvertisementAdsType;
  // The overloads of an ad event share one library method name and differ only in the arguments
  // they send.
  void ViewAttempt() const { Call("viewAttempt"); }
  void ViewAttempt(Type type) const { Call("viewAttempt", type); }
  void ViewComplete() const { Call("viewComplete"); }
  void ViewComplete(Type type) const { Call("viewComplete", type); }
  // The data goes before the type, unlike a plain extension of the overload above.
  void ViewComplete(const TextMap& data, Type type) const { Call("viewComplete", data, type); }
  void ViewComplete(double amount, Text currency, Text mediation, Type type) const {
    Call("viewComplete", amount, currency, mediation, type);
  }
  std::string GetCampaignName() const { return ParseText(Call("getCampaignName")); }
};

/// The ids by which an installation is traced to an ad.
struct IAttribution : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  // These two library methods have no "get" in their names, unlike most getters of the other
  // areas.
  std::string AttributionDeviceIdentifier() const { return ParseText(Call("attributionDeviceIdentifier")); }
  std::string AttributionNetworkID() const { return ParseText(Call("attributionNetworkID")); }
};

/// Logs the player in and out at the service, and joins his identities.
struct IAuthentication : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  using Who = const KQUserIdentityCredentials&;
  using ILoginCallback = Outcome<KQError, std::optional<KQUserIdentityCredentials>>;
  using IModifyCallback = ILoginCallback;
  using IMergeCallback = ILoginCallback;
  using ILogoutCallback = Outcome<KQAuthenticationError>;
  // Success hands over an optional, so the callback has to be ready for a login without readable
  // credentials. The same holds for the other operations here that return credentials.
  void LoginWithSocial(Who who, const ILoginCallback& then) const;
  void LoginWithAnonymousUser(Who who, const ILoginCallback& then) const;
  void LoginWithJwt(Text jwt, const ILoginCallback& then) const;
  // The only operation here whose failure is a KQAuthenticationError; the others report a KQError.
  void Logout(const ILogoutCallback& then) const;
  void Modify(Who who, const IModifyCallback& then) const;
  void MergeAnonymousAccount(Who who, const IMergeCallback& then) const;
};

/// The service's coupons.
struct ICoupon : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  using Data = std::optional<KQCouponDataModel>;
  using Error = std::optional<KQCouponError>;
  using ICouponRedeemCouponCallback = Outcome<Error, Data>;
  struct IKQDomainCouponListener {
    // Both parameters are optional, so the receiver has to check which of them is filled before
    // using it.
    Callback<Data, Error> didReceiveCoupon;
  };
  /// It hears of every coupon from now on.
  void SetListener(const IKQDomainCouponListener& listener) const;
  // Asks at once, without a listener, and is empty if no coupon can be read from the answer.
  Data GetCoupon() const { return ParseCouponDataModel(Call("getCouponString")); }
  void RedeemCoupon(const ICouponRedeemCouponCallback& then) const;
};

/// `GetName()` and `SetName(value)`, by the library's "getName" or "getNameJSON", and "setName".
#define ORVANE_PROPERTY(Name, Type, Parse, getter, setter) \
  auto Get##Name() const { return Parse(Call(getter)); }   \
  void Set##Name(Type value) const { Call(setter, value); }
// The name is pasted into both method names, so its spelling must match the library's:
// ORVANE_TEXT(City) makes GetCity, which calls "getCity", and SetCity, which calls "setCity".
#define ORVANE_TEXT(Name) ORVANE_PROPERTY(Name, Text, ParseText, "get" #Name, "set" #Name)
// Only the getter's name takes the "JSON" ending: with Level, GetLevel calls "getLevelJSON" and
// reads the answer by ParseLong, while SetLevel calls "setLevel".
#define ORVANE_WRAPPED(Name, Type, Parse) ORVANE_PROPERTY(Name, Type, Parse, "get" #Name "JSON", "set" #Name)

/// What the service is told about the player.
struct ICustomer : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  // A getter returns whatever its parser returns, which need not be the type that the setter
  // takes. Properties whose library names don't follow from their own, such as Ltv12M with
  // "getLtv12mJSON" and "setLtv12m", spell both names out through ORVANE_PROPERTY.
  ORVANE_TEXT(FirstName)
  ORVANE_TEXT(LastName)
  ORVANE_TEXT(City)
  ORVANE_TEXT(State)
  ORVANE_TEXT(Country)
  ORVANE_TEXT(ZipCode)
  ORVANE_TEXT(AppVersion)
  ORVANE_TEXT(AppSegmentationLabel)
  ORVANE_TEXT(KQHostEmail)
  ORVANE_TEXT(KQSupportCode)
  ORVANE_WRAPPED(BirthDate, DateTime, ParseUtcDateTimeObject)
  ORVANE_WRAPPED(CreationTime, DateTime, ParseUtcDateTimeObject)
  ORVANE_WRAPPED(LastPurchaseDate, DateTime, ParseUtcDateTimeObject)
  ORVANE_WRAPPED(Level, std::int64_t, ParseLong)
  ORVANE_WRAPPED(TotalPurchaseCount, std::int64_t, ParseLong)
  ORVANE_WRAPPED(LtvRetarget, std::int64_t, ParseLong)
  ORVANE_WRAPPED(MainCurrencyBalance, double, ParseDouble)
  ORVANE_WRAPPED(AurelleTier, int, ParseInteger)
  ORVANE_PROPERTY(Gender, KQGender, ParseGender, "getGenderInt", "setGender")
  ORVANE_PROPERTY(Ltv12M, std::int64_t, ParseLong, "getLtv12mJSON", "setLtv12m")
  ORVANE_PROPERTY(Ltv18M, std::int64_t, ParseLong, "getLtv18mJSON", "setLtv18m")
  ORVANE_PROPERTY(LpBalance, double, ParseDouble, "getLPBalanceJSON", "setLPBalance")

  std::string GetMobilePhoneNumber() const { return ParseText(Call("getMobilePhoneNumber")); }
  // The number is set in three parts but read back as a single text.
  void SetMobilePhoneNumber(Text country, Text area, Text number) const {
    Call("setMobilePhoneNumber", country, area, number);
  }
  auto GetLastPurchaseAmount() const { return ParseDouble(Call("getLastPurchaseAmountJSON")); }
  // The currency makes a second argument, which the property macros have no room for. The getter
  // gives back the amount alone, and so does that of the total.
  void SetLastPurchaseAmount(double amount, Text currency) const {
    Call("setLastPurchaseAmount", amount, currency);
  }
  auto GetTotalPurchaseAmount() const { return ParseDouble(Call("getTotalPurchaseAmountJSON")); }
  void SetTotalPurchaseAmount(double amount, Text currency) const {
    Call("setTotalPurchaseAmount", amount, currency);
  }
  std::string GetCustomerGuestId() const { return ParseText(Call("getCustomerGuestId")); }
  std::string GetPlayerNetworkId() const { return ParseText(Call("getPlayerNetworkId")); }
  std::string GetCurrencyType() const { return ParseText(Call("getCurrencyType")); }
  bool IsLoggedIn() const { return ParseFlag(Call("isLoggedIn")); }
  bool IsAnonymous() const { return ParseFlag(Call("isAnonymous")); }
  void GlobalEmailUnsubscribe(bool shouldUnsubscribe) const {
    Call("globalEmailUnsubscribe", shouldUnsubscribe);
  }
  void RateApp(int rate) const { Call("rateApp", rate); }

  using Attribute = std::variant<std::string, int, float, double, DateTime>;
  // The alternative held matters as well as the number: an int, a float and a double reach the
  // library in different ways, so 1 and 1.0 are not stored alike.
  void SetCustomAppAttribute(Text key, const Attribute& value) const;
  // Empty if there is no value under the key, or if its class is none of the five that Attribute
  // can hold.
  std::optional<Attribute> GetCustomAppAttribute(Text key) const;
  void RemoveCustomAppAttribute(Text key) const { Call("removeCustomAppAttribute", key); }
};

#undef ORVANE_WRAPPED
#undef ORVANE_TEXT
#undef ORVANE_PROPERTY

/// Tells the service of each step of a purchase.
struct IECommerce : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  void Attempt(const KQPurchase& purchase) const { Tell("attempt", purchase); }
  void Cancel(const KQPurchase& purchase) const { Tell("cancel", purchase); }
  void PurchaseFail(const KQPurchase& purchase) const { Tell("purchaseFail", purchase); }
  // The finished purchase is sent whole, while the three other steps send only the four fields
  // picked in Tell.
  void Complete(const KQPurchase& purchase) const { Call("completeJSON", purchase); }
  void StoreView(Text storeName) const { Call("storeView", storeName); }

 private:
  void Tell(const char* method, const KQPurchase& purchase) const {
    // The four fields must stay in this order. Any other field of the purchase is not sent for
    // these steps.
    Call(method, purchase.sku, purchase.bundleName, purchase.currencyType, purchase.purchaseAmount);
  }
};

/// Tells the service of loading, progress and play.
struct IGaming : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  using Count = std::optional<double>;
  using Step = std::optional<std::int64_t>;
  void FirstScreenLoad() const { Call("firstScreenLoad"); }
  void FirstScreenLoad(Text screenName) const { Call("firstScreenLoad", screenName); }
  void Startup(Text screenName) const { Call("startup", screenName); }
  void FinishedGuide() const { Call("finishedGuide"); }
  // A missing count is still sent, as an empty optional, so the library method gets two arguments
  // either way.
  void CollectDailyBonus(double amount, Count count = {}) const {
    Call("collectDailyBonusJSON", amount, count);
  }
  void CollectTimeReward(double amount, Count count = {}) const {
    Call("collectTimeRewardJSON", amount, count);
  }
  void NoBalance(Text gameName, Text actionName) const { Call("noBalance", gameName, actionName); }
  void Play(Text gameName, Text actionName) const { Call("play", gameName, actionName); }
  // The optional is never empty here. It is there for its type, so that Converted treats the
  // amount like the optional counts above and not like a plain double.
  void Won(Text gameName, double winAmount) const { Call("wonJSON", gameName, std::optional(winAmount)); }
  void LevelUp(std::int64_t level) const { Call("levelUp", level); }
  // Goal and value can each be left empty, but they keep their places in the call.
  void MilestoneComplete(Text name, Text actionName, Step goal, Step value) const {
    Call("milestoneCompleteJSON", name, actionName, goal, value);
  }
  void LogEvent(Text name, const TextMap& attributes) const { Call("logEventJSON", name, attributes); }
  void LogEventFull(Text name, const TextMap& attributes) const {
    Call("logEventFullJSON", name, attributes);
  }
  void SetOrvaneEngineVersion(Text version) const { Call("setOrvaneEngineVersion", version); }
  void SetGameSessionId(Text id) const { Call("setGameSessionId", id); }
};

/// Proves that an identity, such as an e-mail address, is the player's.
struct IIdentity : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  using IIdentityBooleanCallback = Outcome<KQError, bool>;
  using IIdentityValidateEmailCallback = Outcome<KQError, std::string>;
  using IIdentityValidateIdentityCallback = IIdentityValidateEmailCallback;
  // Success carries a bool here and a text in the two validations. A false answer is thus a
  // success, apart from the error that a failure brings.
  void IdentifyByEmail(Text email, const IIdentityBooleanCallback& then) const;
  void ValidateEmail(Text email, Text otp, Text appID, const IIdentityValidateEmailCallback& then) const;
  // Takes no address or code, unlike ValidateEmail; its answer comes the same way, as a text.
  void ValidateIdentity(const IIdentityValidateIdentityCallback& then) const;
};

/// The tiers of valued players.
struct IAurelle : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  // The tier is a 64-bit number here, while AurelleTier of ICustomer is an int.
  void TierUp(std::int64_t tier, DateTime expiry) const { Call("tierUpLong", tier, expiry); }
  void TierDown(std::int64_t tier, DateTime expiry) const { Call("tierDownLong", tier, expiry); }
};

/// Switches the service's push messages on and off.
struct INotifications : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  void Activate(Text senderId, Text token) const { Call("activate", senderId, token); }
  void Deactivate() const { Call("deactivate"); }
};

/// Tells the service of visits to the rewards, and of purchases there.
struct IRewards : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  void Purchase(Text partnerName, double lpCost, double lpBalance, Text rewardId) const {
    Call("purchase", partnerName, lpCost, lpBalance, rewardId);
  }
  void PortalView() const { Call("portalView"); }
};

/// Asks the service for the game's released versions.
struct IPackageManagement : OrvaneDomainAndroid {
  using OrvaneDomainAndroid::OrvaneDomainAndroid;
  using Version = std::optional<KQPackageManagementVersionModel>;
  struct IPackageManagementListener {
    Callback<Version> OnSuccess;
    // A failure can carry a version too, but it may be empty, so check it before use.
    Callback<Version, std::string /*error*/> OnFailure;
  };
  void GetVersion(Text platform, Text bundleId, Text version,
                  const IPackageManagementListener& listener) const;
};

}  // namespace Velmora::Orvane
