/*
 * Drives the SDK against the scripted OrvaneLibrary and checks both directions. Going out, each
 * operation must become the exact native call, with arguments of the right kind; coming back,
 * answers, messages and listener calls must be parsed and reach the caller's callbacks. The
 * fixture puts the library into the World first and then lets the Android initializer register its
 * bridge. Callbacks that report a result wait for Frames, while questions that the library needs
 * answered return at once. Parsers give nothing, or a fixed fallback, for input they cannot read,
 * and some of them also log it.
 */
#include <gmock/gmock.h>

#include "engine/world/Log.h"
#include "game/platform/orvane/sdk/OrvaneSDK.h"
#include "game/platform/orvane/sdk/OrvaneUtilities.h"
#include "game/platform/orvane/sdk/PushMessagingHelper.h"
#include "tests/game/platform/orvane/OrvaneLibrary.h"
#include "tests/support/TestWorld.h"

namespace Velmora::Orvane {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using SDK = OrvaneSDK;

/// An operation, and what comes of it.
using Row = std::pair<std::function<void()>, const char*>;
// The operation is wrapped in a lambda and runs only when the row is called. It captures by
// reference, so the locals it names must outlive the table.
#define ROW(operation, outcome) {[&] { SDK::operation; }, outcome}

// Sets up a registered Android bridge over a fresh library. The library is a member initializer,
// so it is in the World before the constructor body runs Init. `lines` collects what the log sink
// hears, and `heard` is for the tests' own callbacks.
struct OrvaneSdkTest : TestWorld {
  OrvaneLibrary& library = OrvaneLibrary::Install();
  std::vector<std::string> heard, lines;
  OrvaneSdkTest() {
    The<LogSink>().listener = [this](LogKind, std::string_view line) { lines.emplace_back(line); };
    OrvaneBridgeAndroidInitializer::Init();
    // Throws away what Init itself called, so a test's first look at the record shows only its own
    // calls.
    library.Calls();
  }
};

// Calls() empties the record after each row, so the expected text is the whole of what one
// operation does, extra calls included. The getters have no answer set here; what they make of one
// is checked further down.
TEST_F(OrvaneSdkTest, EachOperationCallsItsMethodWithArgumentsInTheLibrarysForm) {
  // One day after the epoch, which is 86400 seconds in the expected calls.
  const DateTime day(1970, 1, 2);
  const KQPurchase purchase{"sku", "pack", "USD", 1.99};
  const KQUserIdentityCredentials who{
      {{KQUserIdentityType::FacebookID, "a"}, {KQUserIdentityType::Email, "b"}}, day};
  const TextMap texts{{"a", "b"}};
  constexpr auto REWARDED = KQAdvertisementAdsType::Rewarded;
  // Some rows show a conversion. An advertisement type of 9 is unknown and goes out as 0.
  // FromUnix(1.9) is cut to 1L, not rounded to 2. Empty credentials still write their
  // "identities", but no creation date. A count or number that is left out goes as a null inside
  // its JSON, as in '{"double":null}'. An int or float attribute takes two calls, since it is
  // first boxed in a new Integer or Float, whereas text and dates are passed directly.
  const Row cases[] = {
      ROW(ActivateWithStoredSettings(), "activateWithStoredSettings()"),
      ROW(PullStoredActivationEvents(), "pullStoredActivationEvents()"),
      ROW(PostLifeCycleOnPauseEvent(), "postLifeCycleOnPauseEvent()"),
      ROW(PostLifeCycleOnResumeEvent(), "postLifeCycleOnResumeEvent()"),
      ROW(RequestAdvertisingIdentifierUpdate(), "requestAdvertisingIdentifierUpdate()"),
      ROW(Reset(), "reset()"),
      ROW(Version(), "getVersion()"),
      ROW(Ads().ViewAttempt(), "ads.viewAttempt()"),
      ROW(Ads().ViewAttempt(KQAdvertisementAdsType(9)), "ads.viewAttempt(0)"),
      ROW(Ads().ViewComplete(), "ads.viewComplete()"),
      ROW(Ads().ViewComplete(REWARDED), "ads.viewComplete(3)"),
      ROW(Ads().ViewComplete(texts, REWARDED), R"(ads.viewComplete('{"a":"b"}', 3))"),
      ROW(Ads().ViewComplete(0.5, "USD", "m", REWARDED), "ads.viewComplete(0.5d, 'USD', 'm', 3)"),
      ROW(Ads().GetCampaignName(), "ads.getCampaignName()"),
      ROW(Attribution().AttributionDeviceIdentifier(), "attribution.attributionDeviceIdentifier()"),
      ROW(Attribution().AttributionNetworkID(), "attribution.attributionNetworkID()"),
      ROW(Auth().LoginWithSocial(who, {}),
          R"(auth.loginJSONWithSocial('{"creationDate":86400,"identities":{"2":"a","6":"b"}}', JSONLoginCallback))"),
      ROW(Auth().LoginWithAnonymousUser({}, {}),
          R"(auth.loginJSONWithAnonymous('{"identities":{}}', JSONLoginCallback))"),
      ROW(Auth().LoginWithJwt("j", {}), "auth.loginJSONWithJWT('j', JSONLoginCallback)"),
      ROW(Auth().Logout({}), "auth.logoutJSON(JSONLogoutCallback)"),
      ROW(Auth().Modify({}, {}), R"(auth.modifyJSON('{"identities":{}}', JSONModifyCallback))"),
      ROW(Auth().MergeAnonymousAccount({}, {}), R"(auth.mergeJSON('{"identities":{}}', JSONMergeCallback))"),
      ROW(Coupon().SetListener({}), "coupon.setListener(CouponListener)"),
      ROW(Coupon().RedeemCoupon({}), "coupon.redeemCoupon(RedeemCouponCallback)"),
      ROW(Customer().SetCity("Corvel"), "customer.setCity('Corvel')"),
      ROW(Customer().GetKQHostEmail(), "customer.getKQHostEmail()"),
      ROW(Customer().SetMobilePhoneNumber("1", "2", "3"), "customer.setMobilePhoneNumber('1', '2', '3')"),
      ROW(Customer().GetMobilePhoneNumber(), "customer.getMobilePhoneNumber()"),
      ROW(Customer().GetCurrencyType(), "customer.getCurrencyType()"),
      ROW(Customer().IsLoggedIn(), "customer.isLoggedIn()"),
      ROW(Customer().IsAnonymous(), "customer.isAnonymous()"),
      ROW(Customer().SetGender(KQGender::Unknown), "customer.setGender(-1)"),
      ROW(Customer().SetBirthDate(DateTime::FromUnix(1.9)), "customer.setBirthDate(1L)"),
      ROW(Customer().SetLtv12M(4), "customer.setLtv12m(4L)"),
      ROW(Customer().GetLtv12M(), "customer.getLtv12mJSON()"),
      ROW(Customer().SetLtv18M(4), "customer.setLtv18m(4L)"),
      ROW(Customer().SetLpBalance(4), "customer.setLPBalance(4d)"),
      ROW(Customer().SetAurelleTier(2), "customer.setAurelleTier(2)"),
      ROW(Customer().SetLastPurchaseAmount(2, "USD"), "customer.setLastPurchaseAmount(2d, 'USD')"),
      ROW(Customer().GetLastPurchaseAmount(), "customer.getLastPurchaseAmountJSON()"),
      ROW(Customer().SetTotalPurchaseAmount(2, "USD"), "customer.setTotalPurchaseAmount(2d, 'USD')"),
      ROW(Customer().GetTotalPurchaseAmount(), "customer.getTotalPurchaseAmountJSON()"),
      ROW(Customer().GlobalEmailUnsubscribe(true), "customer.globalEmailUnsubscribe(true)"),
      ROW(Customer().RateApp(5), "customer.rateApp(5)"),
      ROW(Customer().SetCustomAppAttribute("k", "v"), "customer.setCustomAppAttribute('k', 'v')"),
      ROW(Customer().SetCustomAppAttribute("k", 5.0),
          R"(customer.setCustomAppAttributeJSONDouble('k', '{"double":5.0}'))"),
      ROW(Customer().SetCustomAppAttribute("k", day), "customer.setCustomAppAttribute('k', 86400L)"),
      ROW(Customer().RemoveCustomAppAttribute("k"), "customer.removeCustomAppAttribute('k')"),
      ROW(Customer().SetCustomAppAttribute("k", 3),
          "new Integer(3) customer.setCustomAppAttribute('k', object)"),
      ROW(Customer().SetCustomAppAttribute("k", 0.5f),
          "new Float(0.5f) customer.setCustomAppAttribute('k', object)"),
      ROW(ECommerce().Attempt(purchase), "eCommerce.attempt('sku', 'pack', 'USD', 1.99d)"),
      ROW(ECommerce().Cancel(purchase), "eCommerce.cancel('sku', 'pack', 'USD', 1.99d)"),
      ROW(ECommerce().PurchaseFail(purchase), "eCommerce.purchaseFail('sku', 'pack', 'USD', 1.99d)"),
      ROW(ECommerce().StoreView("s"), "eCommerce.storeView('s')"),
      ROW(ECommerce().Complete(purchase),
          R"(eCommerce.completeJSON('{"key_sku":"sku","key_bundle":"pack","key_currency_type":"USD","key_amount":1.99,)"
          R"("key_total_count":null,"key_total_mount":null,"key_transactionID":null}'))"),
      ROW(Game().FirstScreenLoad(), "game.firstScreenLoad()"),
      ROW(Game().FirstScreenLoad("s"), "game.firstScreenLoad('s')"),
      ROW(Game().Startup("s"), "game.startup('s')"),
      ROW(Game().FinishedGuide(), "game.finishedGuide()"),
      ROW(Game().CollectDailyBonus(2.5), R"(game.collectDailyBonusJSON(2.5d, '{"double":null}'))"),
      ROW(Game().CollectTimeReward(2.5, 3), R"(game.collectTimeRewardJSON(2.5d, '{"double":3.0}'))"),
      ROW(Game().NoBalance("g", "a"), "game.noBalance('g', 'a')"),
      ROW(Game().Play("g", "a"), "game.play('g', 'a')"),
      ROW(Game().MilestoneComplete("m", "a", 7, {}),
          R"(game.milestoneCompleteJSON('m', 'a', '{"long":7}', '{"long":null}'))"),
      ROW(Game().LogEvent("e", texts), R"(game.logEventJSON('e', '{"a":"b"}'))"),
      ROW(Game().LogEventFull("e", texts), R"(game.logEventFullJSON('e', '{"a":"b"}'))"),
      ROW(Game().SetOrvaneEngineVersion("1"), "game.setOrvaneEngineVersion('1')"),
      ROW(Game().SetGameSessionId("1"), "game.setGameSessionId('1')"),
      ROW(Identity().IdentifyByEmail("e", {}),
          "identity.identifyByEmail('e', IdentifyByEmailBooleanCallback)"),
      ROW(Identity().ValidateEmail("e", "1", "app", {}),
          "identity.validateEmail('e', '1', 'app', ValidateEmailStringCallback)"),
      ROW(Identity().ValidateIdentity({}), "identity.validateIdentity(ValidateIdentityStringCallback)"),
      ROW(Aurelle().TierUp(3, day), "Aurelle.tierUpLong(3L, 86400L)"),
      ROW(Notifications().Deactivate(), "notifications.deactivate()"),
      ROW(Rewards().Purchase("p", 1, 2, "r"), "rewards.purchase('p', 1d, 2d, 'r')"),
      ROW(Rewards().PortalView(), "rewards.portalView()"),
      ROW(PackageManagement().GetVersion("p", "b", "v", {}),
          "packageManagement.getVersionJSON('p', 'b', 'v', JSONPackageManagementCallback)"),
  };
  for (const auto& [operation, call] : cases) {
    operation();
    EXPECT_EQ(library.Calls(), call);
  }
}

// Each overload sets one option, and the other must keep its default: LastKnown for the login,
// Info for the log level.
TEST_F(OrvaneSdkTest, OptionsThatAreNotGivenHaveTheirDefaults) {
  const auto quiet = KQActivationOptions::Options("key", "secret", KQLogLevel::Error);
  const auto fresh = KQActivationOptions::Options("key", "secret", KQAutoLoginOptions::NewUser);
  EXPECT_EQ(std::pair(quiet.logLevel, quiet.autoLoginType),
            std::pair(KQLogLevel::Error, KQAutoLoginOptions::LastKnown));
  EXPECT_EQ(std::pair(fresh.logLevel, fresh.autoLoginType),
            std::pair(KQLogLevel::Info, KQAutoLoginOptions::NewUser));
}

// These areas have no native side in this build. A call to one leaves a log line with its class
// and method, Activate answers false, and the library hears nothing.
TEST_F(OrvaneSdkTest, AnAreaThatIsNotBuiltInOnlyLogs) {
  const Row cases[] = {
      ROW(CustomerSupport().ShowFaq(), "CustomerSupport::ShowFaq"),
      ROW(CustomerSupport().SetDelegate({}), "CustomerSupport::SetDelegate"),
      ROW(Payments().CompletePurchase("receipt"), "Payments::CompletePurchase"),
      ROW(CrossPromo().SetDelegate({}), "CrossPromo::SetDelegate"),
      ROW(MaxMediation().SetListener({}), "MaxMediation::SetListener"),
  };
  for (const auto& [operation, line] : cases) {
    operation();
    // Only the last line is compared, so lines logged earlier do not matter.
    EXPECT_EQ(lines.back(), std::string("Orvane::OrvaneDomainStub") + line);
  }
  EXPECT_FALSE(SDK::CustomerSupport().Activate({}) || SDK::CrossPromo().Activate() ||
               SDK::Payments().Activate("p", 1, KQEnvironment::Production, {}));
  // The record was not emptied in between, so this covers the whole test.
  EXPECT_EQ(library.Calls(), "");
}

// A second bridge is refused while one is registered. To change platform, the old one has to be
// taken out with SetBridge(nullptr) before Init runs again.
TEST_F(OrvaneSdkTest, TheFirstBridgeStaysAndAnEditorHasTheNullOne) {
  // The fixture has already registered the Android bridge, and the message names that one, not the
  // newcomer.
  EXPECT_THAT([] { SDK::RegisterBridge(std::make_unique<OrvaneBridgeNull>()); },
              testing::ThrowsMessage<std::logic_error>(
                  "Bridge has already been initialized as Orvane.ClientPlatform.OrvaneBridgeAndroid."));
  // The refused null bridge has not taken over: the answer still comes from the library.
  library.answers["isInitialized"] = true;
  EXPECT_TRUE(SDK::IsInitialized());

  // Init throws while a bridge is registered, so the slot is emptied first. The platform must be
  // changed before Init too, as Init chooses the bridge by it.
  SDK::SetBridge(nullptr);
  The<DeviceFacts>().platform = Platform::Editor;
  EXPECT_TRUE(Utilities::IsPlatformEditorAndAndroid() && !Utilities::IsPlatformEditorAndIOS());
  // Drops the isInitialized call from above, so that the last check concerns the null bridge
  // alone.
  library.Calls();
  OrvaneBridgeAndroidInitializer::Init();
  SDK::Game().LevelUp(2);
  // The library would still answer true here; false shows that it is not asked.
  EXPECT_FALSE(SDK::IsInitialized());
  PushMessagingHelper().RetrieveToken({.OnFailure = [&] { heard.push_back("no token"); }});
  // Even the null bridge does not fail inside RetrieveToken. The callback comes with the next
  // frame, as it would from a real one.
  EXPECT_THAT(heard, testing::IsEmpty());
  Frames();
  EXPECT_THAT(heard, ElementsAre("no token"));
  EXPECT_EQ(library.Calls(), "");
}

// Stored events are pulled once the activation, attribution and deeplink listeners are all set,
// since events pulled earlier could find no one to hear them. After that, setting one of them
// again pulls again.
TEST_F(OrvaneSdkTest, WhatIsKeptIsPulledWhenAllThreeListenAndAgainWithEachNewListener) {
  SDK::SetActivationListener({.OnActivationFailure = [&](auto error) { heard.push_back(error.message); }});
  SDK::SetAttributionListener({});
  // Comes before the deeplink listener is set: it reaches no one and causes no pull.
  library.Send("OnDeeplinkResponse", "{}");
  EXPECT_EQ(library.Calls(), "");
  // The third listener completes the set and starts the first pull.
  SDK::SetDeeplinkListener({[&](TextMap link) { heard.push_back(link["coupon"]); }});
  EXPECT_EQ(library.Calls(), "pullStoredActivationEvents()");
  SDK::SetAttributionListener({});
  EXPECT_EQ(library.Calls(), "pullStoredActivationEvents()");

  // No handler for success was given, which must do no harm. The failure after it is no JSON, so
  // its text is quoted in the error's message. The link's "Coupon" is found under "coupon".
  library.Send("ActivationOnSuccess", "{}");
  library.Send("ActivationOnFailure", "oops");
  library.Send("OnDeeplinkResponse", R"({"Coupon": "X"})");
  EXPECT_THAT(heard, ElementsAre("Invalid Json file, json: oops", "X"));
  EXPECT_THAT(log, testing::IsEmpty());
}

// The library answers on a thread of its own, yet callbacks must run on the main thread. So
// nothing is heard until Frames, and then the answers come in the order in which they were given.
// A null answer reaches no callback, and an answer without a callback is only logged.
TEST_F(OrvaneSdkTest, EachAnswerReachesItsCallbackOnTheMainThreadUnlessItIsNone) {
  // Takes its text by value and so serves directly as the token's OnSuccess as well.
  const auto hear = [&](std::string text) { heard.push_back(text); };
  SDK::Auth().Modify({}, {.OnSuccess = [&](auto who) { hear(*who->GetEmailAddress()); }});
  SDK::Auth().Logout({.OnFailure = [&](auto error) { hear(std::to_string(error.errorCode)); }});
  SDK::Identity().IdentifyByEmail("e", {.OnSuccess = [&](bool isKnown) { hear(isKnown ? "known" : ""); }});
  SDK::Identity().ValidateIdentity({.OnFailure = [&](auto error) { hear(error.message); }});
  SDK::PackageManagement().GetVersion("", "", "",
                                      {.OnFailure = [&](auto app, auto why) { hear(app->url + why); }});
  PushMessagingHelper().RetrieveToken({.OnSuccess = hear});
  library.CallBack("auth.modifyJSON", "onJSONSuccess", {R"({"identities": [{"6": "a@b"}]})"});
  library.CallBack("auth.logoutJSON", "onJSONFailure", {R"({"code": 1003})"});
  library.CallBack("identity.identifyByEmail", "OnSuccess", {true});
  library.CallBack("identity.validateIdentity", "OnFailure", {R"({"message": "no"})"});
  library.CallBack("packageManagement.getVersionJSON", "onJSONFailure", {R"({"url": "u"})", " old"});
  // A null answer for a callback that was not given: it adds no line to the frame's log below.
  library.CallBack("packageManagement.getVersionJSON", "onJSONSuccess", {NativeValue()});
  // Here the callback was given, and the null token still must not reach it.
  library.CallBack("OrvaneEngineProxyPushMessagingHelper.retrieveToken", "OnSuccess", {NativeValue()});
  // Logout was given only OnFailure, so this success ends up as the log line expected below.
  library.CallBack("auth.logoutJSON", "onJSONSuccess");
  // Forgets the lines logged so far; only those written during the frame are compared.
  lines.clear();
  EXPECT_THAT(heard, testing::IsEmpty());
  Frames();
  EXPECT_THAT(heard, ElementsAre("a@b", "1003", "known", "no", "u old"));
  EXPECT_THAT(lines,
              ElementsAre("Orvane::WrapperLogoutCallback::ILogoutCallback.OnSuccess is not provided by "
                          "the user. Please provide it to get all the information.."));
}

// Covers the conversions between the SDK's types and the native form, first outward, then back,
// and last the input that cannot be read.
TEST_F(OrvaneSdkTest, EachFormIsWrittenAndReadBack) {
  // Values outside an enum fall back to a fixed one: log level 9 becomes 2, environment 7 becomes
  // 0, identity type 1 becomes -1 and service 5 becomes "General". A missing number is written as
  // a null under its kind, but a missing mediation configuration as an empty object.
  const std::pair<NativeValue, NativeValue> written[] = {
      {ConvertToCRepresentation(KQLogLevel(9)), 2},
      {ConvertToCRepresentation(KQLogLevel::None), 2147483647},
      {ConvertToCRepresentation(KQEnvironment(7)), 0},
      {ConvertToCRepresentation(KQAutoLoginOptions::NewUser), 1},
      {ConvertToCRepresentation(KQUserIdentityType(1)), -1},
      {ConvertToCRepresentation(KQSupportedServices(5)), "General"},
      {ConvertToCRepresentation(std::optional<int>()), R"({"integer":null})"},
      {ConvertToCRepresentation(std::optional<KQMaxMediationConfiguration>()), "{}"},
      {ConvertToCRepresentation(KQMaxMediationConfiguration{{"a"}}), R"({"providerList":["a"]})"},
      {Serialize({"d", "a", "en", true, false, {"t"}, {{"k", "v"}}}),
       R"({"domain":"d","appId":"a","language":"en","enableLogging":true,"enableFullPrivacy":false,)"
       R"("supportTags":["t"],"supportUserData":{"k":"v"},"customIssueFields":{}})"},
  };
  // Native values are equal only if their kinds match too, so a 64-bit 2 would not pass for the
  // int 2.
  for (const auto& [form, expected] : written) EXPECT_EQ(form, expected);

  // Goes out, back and out again. The six texts differ, so a field that is lost on the way or read
  // into another's place changes the result.
  const NativeValue version =
      ConvertToCRepresentation(KQPackageManagementVersionModel{"1", "2", "3", "4", "5", "6"});
  EXPECT_EQ(ConvertToCRepresentation(*ParsePackageManagementVersionModel(version)), version);
  // The decimal point matters: 5.0 is written with it and read back, while a plain 5 under
  // "double" is not taken for a double.
  EXPECT_EQ(ParseDouble(ConvertToCRepresentation(std::optional(5.0))), 5);
  EXPECT_EQ(ParseDouble(R"({"double": 5})"), std::nullopt);
  EXPECT_EQ(ParseString(R"({"string": "s"})"), "s");
  EXPECT_EQ(ParseString(R"({"string": null})"), std::nullopt);
  EXPECT_EQ(ParseAutoLoginOptions(1), KQAutoLoginOptions::NewUser);
  // An identity type may come as text or as a number; 12 is beyond the known ones and gives none.
  EXPECT_EQ(ParseUserIdentityType("11"), KQUserIdentityType::SupportCode);
  EXPECT_EQ(ParseUserIdentityType(12), std::nullopt);
  // Values become text, and a boolean gets a capital letter: false turns into "False".
  EXPECT_EQ(ToStringsDictionary(ConvertToCRepresentation(Json::Object({{"A", 1}, {"b", false}}))),
            (TextMap{{"A", "1"}, {"b", "False"}}));
  // A flag may also come as a number, 1 counting as true.
  EXPECT_TRUE(ParseCouponDataModel(R"({"redemptionSuccessful": 1})")->redemptionSuccessful);
  EXPECT_EQ(ParseKQMaxMediationReward(R"({"rewardName": "n", "rewardAmount": 5})")->Text(),
            "Reward: { name: n, amount: 5 }");
  EXPECT_EQ(ParseAttributionResults(R"({"kitId": "68", "parameters": {"a": 1}})")->Text(),
            "KQAttributionResult: kitID = 68 ,\nlink = ,\nparametersJsonStr = {\"a\":1};");
  // Nothing has been logged up to here, so the values that gave none above did so silently.
  EXPECT_THAT(log, testing::IsEmpty());

  // Each parser must give nothing for the next to be tried, and each leaves one log line, four in
  // all. The broken attribution JSON is quoted in its line, but the credentials are not, since
  // they may hold a person's address.
  EXPECT_FALSE(ParseKQMaxMediationReward("") || ParseAttributionResults("[") || ParseString({}) ||
               ParseUserIdentityCredentials("mara@example.com"));
  EXPECT_THAT(log, ElementsAre(HasSubstr("jsonReward is NULL"), HasSubstr("invalid. Json: ["),
                               HasSubstr("passed json are NULL!"), testing::Not(HasSubstr("mara"))));
}

// Sets raw answers in the library and reads them through the SDK's getters. An answer of the wrong
// form gives a default for an enum and none for an optional value, without a log line.
TEST_F(OrvaneSdkTest, AnswersAreReadAndThoseOfTheWrongFormAreNone) {
  // std::map::merge does not overwrite: a key that is already among the answers would keep its old
  // value.
  library.answers.merge(std::map<std::string, NativeValue>{
      {"getLogLevel", 9},
      {"getEnvironment", 2},
      {"customer.getGenderInt", 7},
      {"customer.getBirthDateJSON", R"({"date": 86400})"},
      {"customer.getCreationTimeJSON", R"({"date": 1.5})"},
      {"customer.getLevelJSON", R"({"long": 5000000000})"},
      {"customer.getLtv18mJSON", R"({"long": null})"},
      {"customer.getAurelleTierJSON", R"({"integer": "4"})"},
      {"customer.getLPBalanceJSON", R"({"double": 5.5})"},
      {"customer.getMainCurrencyBalanceJSON", "[1"},
      {"getCurrentUserCredentials", R"({"identities": [{"2": "a"}, {"99": "b"}, {"6": null}, 7]})"}});
  // Level 9 and gender 7 are unknown and fall back to Info and Unknown, while 2 is a valid
  // environment.
  EXPECT_EQ(SDK::LogLevel(), KQLogLevel::Info);
  EXPECT_EQ(SDK::Environment(), KQEnvironment::Production);
  EXPECT_EQ(SDK::Customer().GetGender(), KQGender::Unknown);
  EXPECT_EQ(SDK::Customer().GetBirthDate(), DateTime(1970, 1, 2));
  // A date must be whole seconds, so 1.5 gives none.
  EXPECT_EQ(SDK::Customer().GetCreationTime(), std::nullopt);
  // Five billion does not fit into 32 bits, so the level has to stay a 64-bit number throughout.
  EXPECT_EQ(SDK::Customer().GetLevel(), 5'000'000'000);
  EXPECT_EQ(SDK::Customer().GetLtv18M(), std::nullopt);
  // The tier came as the text "4" and is still read as a number.
  EXPECT_EQ(SDK::Customer().GetAurelleTier(), 4);
  EXPECT_EQ(SDK::Customer().GetLpBalance(), 5.5);
  EXPECT_EQ(SDK::Customer().GetMainCurrencyBalance(), std::nullopt);
  // Of the four entries only the first counts: 99 is no known type, the address under 6 is null,
  // and 7 is not an object.
  EXPECT_EQ(SDK::CurrentUserCredentials()->Kinds(), "FacebookID");
  EXPECT_THAT(log, testing::IsEmpty());

  // The number is whole but far beyond the dates that DateTime can hold. The result is the epoch
  // with a log line, not none.
  EXPECT_EQ(ParseUtcDateTimeObject(R"({"date": 9000000000000000000})"), DateTime(1970, 1, 1));
  EXPECT_FALSE(ParseCouponDataModel("[]"));
  // No answer is set for the coupon, so the getter receives an empty value, logs it and returns
  // none.
  EXPECT_FALSE(SDK::Coupon().GetCoupon());
  EXPECT_THAT(log, ElementsAre(HasSubstr("Unexpected value"), HasSubstr("json is invalid"),
                               HasSubstr("coupon is NULL")));
}

// A custom attribute comes back as a native object, and its class name decides which method reads
// the value.
TEST_F(OrvaneSdkTest, ACustomAttributeIsReadByItsClass) {
  // The getter is led from object to object: the attribute is "it", its getClass gives "class",
  // and that one's getSimpleName is set in the loop. getTime counts milliseconds, so 86,400,000 is
  // one day after the epoch.
  library.answers.merge(
      std::map<std::string, NativeValue>{{"customer.getCustomAppAttribute", library.Object("it")},
                                         {"it.getClass", library.Object("class")},
                                         {"it.getTime", std::int64_t(86'400'000)},
                                         {"it.floatValue", 0.5f}});
  // "Long" is a class that is not read, so it gives none although the object exists.
  const std::pair<const char*, std::optional<ICustomer::Attribute>> cases[] = {
      {"Date", DateTime(1970, 1, 2)}, {"Float", 0.5f}, {"Long", std::nullopt}};
  for (const auto& [name, value] : cases) {
    library.answers["class.getSimpleName"] = name;
    EXPECT_EQ(SDK::Customer().GetCustomAppAttribute("k"), value) << name;
  }
}

// An error from the library must survive parsing with its third-party causes. Text that is no JSON
// is kept too, so that the reason is not lost.
TEST_F(OrvaneSdkTest, ErrorsKeepTheirCausesAndQuoteWhatIsNoJson) {
  // The userInfo is appended to the message without a separator: "Bad" and " input" make "Bad
  // input".
  const KQComplexError error = ParseComplexError(
      R"({"message": "No", "code": 4008, "thirdParty": {"code": 3, "info": [{"code": "E1", "message": "Bad", "userInfo": " input"}]}})");
  EXPECT_EQ(
      error.Text(),
      "KQComplexError: error code = 4008 ,\nmessage = No,\nThirdPartyError = ThirdPartyError: code = 3 ,\n"
      "listOfError = [errorInfo = [code : E1, message : Bad input]];");
  // A cause that is not an object is left out, and the rest of the error still stands.
  EXPECT_FALSE(ParseComplexError(R"({"thirdParty": 5})").thirdPartyError);
  EXPECT_EQ(ParseComplexError("oops").message, "Invalid Json file, json: oops");
  // The attribution error puts the fixed words into its kitId and keeps the raw text in its
  // message, as the last check shows.
  EXPECT_EQ(ParseAttributionError("oops").kitId, "Invalid Json file");
  // An empty object means that there is no coupon error, whereas unreadable text does make one,
  // with code 0.
  EXPECT_FALSE(ParseCouponError("{}"));
  EXPECT_THAT(ParseCouponError("oops")->Text(), testing::StartsWith("KQCouponError: error code = 0"));
  EXPECT_EQ(KQAuthenticationError().Text(),
            "KQAuthenticationError: code = 1001 ,\nmessage = ,\nThirdPartyError = ;");
  EXPECT_THAT(ParseAttributionError("oops").Text(), testing::EndsWith("_attributionErrorMessage = oops;"));
}

// Activation hands four listeners to the library in one call. Results such as onFailure wait for
// the main thread's next frame, but newInstallDate, isNewInstall and onDeepLink return a value
// that the library waits for, so they are answered on its own thread.
TEST_F(OrvaneSdkTest, AnActivationIsAnsweredOnTheMainThreadAndItsQuestionsAtOnce) {
  KQActivationOptions options = KQActivationOptions::Options("key", "secret", KQEnvironment::Production);
  // Removing a flag does not erase it: it is sent as "Events":false.
  options.AddFeatureFlag(KQFeatureFlag::Events, true);
  options.RemoveFeatureFlag(KQFeatureFlag::Events);
  SDK::ActivateWithOptionsAndStateListener(
      options, {.OnFailure = [&](KQAuthenticationError error) { heard.push_back(error.message); }}, {},
      {.NewInstallDate = [] { return DateTime(1970, 1, 2); }},
      {[](TextMap link) { return link["coupon"] + link["new"] == "7True"; }});
  // The feature flags are JSON text inside the JSON, hence the escaped quotes. The order of the
  // listeners at the end gives the places used with CallBack below: 0 installation, 1 activation
  // state, 2 attribution, 3 deeplink.
  EXPECT_THAT(
      library.Calls(),
      HasSubstr(
          R"({"CDP":{"KQ_Orvane_CdpKey":"key","KQ_Orvane_CdpSecret":"secret"},)"
          R"("environment":2,"loginType":0,"logLevel":2,"featureFlags":"{\"Events\":false}"}', )"
          "InstallationListener, ActivationStateListener, AttributionListener, DeepLinkResponseListener"));
  const std::string call = "activateWithOptionsAndStateListener";
  // The date goes back as 64-bit seconds: one day is 86400.
  EXPECT_EQ(library.CallBack(call, "newInstallDate"), NativeValue(std::int64_t(86400)));
  // No callback was given for this question, and the answer is then false.
  EXPECT_EQ(library.CallBack(call, "isNewInstall"), NativeValue(false));
  library.CallBack(call, "onSuccess", {}, 1);
  library.CallBack(call, "onFailure", {"oops"}, 1);
  // The link's 7 and true become "7" and "True", and both keys are found in lower case. The
  // handler joins them to "7True" and its result goes straight back to the library.
  EXPECT_EQ(library.CallBack(call, "onDeepLink", {R"({"Coupon": 7, "NEW": true})"}, 3), NativeValue(true));
  // The failure has already been reported by the library, but its callback waits for the frame.
  EXPECT_TRUE(heard.empty());
  Frames(1);
  EXPECT_THAT(heard, ElementsAre("Invalid Json file, json: oops"));
}

// The part before the @ is refused with one character, accepted with two and with 64, and refused
// with 65. Doubled dots and a digit in the ending are refused as well. In the last row that part
// has its full 64 characters, but a domain of 67 follows, and the address fails.
TEST(OrvaneEmailTest, AnAddressNeedsItsFormAndItsLengths) {
  const std::string most(64, 'a');
  const std::pair<std::string, bool> cases[] = {{"a@b.cd", false},
                                                {"ab@c.de", true},
                                                {"a..b@c.de", false},
                                                {"ab@c.d1", false},
                                                {most + "@c.de", true},
                                                {most + "a@c.de", false},
                                                {"a@" + most + "a.de", false},
                                                {most + "@" + most + ".de", false}};
  for (const auto& [address, isValid] : cases)
    EXPECT_EQ(StringUtilities::IsValidEmail(address), isValid) << address;
  // The setter applies the form too and throws instead of keeping a bad address.
  EXPECT_THROW(KQUserIdentityCredentials().SetEmailAddress("a@b"), KQInvalidArgumentsException);
}

}  // namespace
}  // namespace Velmora::Orvane
