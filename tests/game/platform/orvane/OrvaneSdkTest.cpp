#include <gmock/gmock.h>

#include "game/platform/orvane/BIEvent.h"
#include "game/platform/orvane/sdk/OrvaneSDK.h"
#include "tests/game/platform/orvane/OrvaneLibrary.h"
#include "tests/support/TestWorld.h"

namespace Velmora::Orvane {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct OrvaneSdkTest : TestWorld {
  OrvaneLibrary& library = OrvaneLibrary::Install();
  const OrvaneSDK& sdk = The<OrvaneSDK>();
  OrvaneSdkTest() { library.Calls(); }
};

TEST_F(OrvaneSdkTest, EachKindOfArgumentArrivesInTheLibrarysForm) {
  const DateTime day(1970, 1, 2);
  const KQPurchase purchase{"sku", "pack", "USD", 1.99};
  const KQUserIdentityCredentials who{
      {{KQUserIdentityType::FacebookID, "a"}, {KQUserIdentityType::Email, "b"}}, day};
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[&] { sdk.Ads.ViewAttempt(); }, "ads.viewAttempt()"},
      {[&] { sdk.Ads.ViewAttempt(KQAdvertisementAdsType(9)); }, "ads.viewAttempt(0)"},
      {[&] { sdk.Ads.ViewComplete({{"a", "b"}}, KQAdvertisementAdsType::Rewarded); },
       R"(ads.viewComplete('{"a":"b"}', 3))"},
      {[&] { sdk.Auth.LoginWithSocial(who, {}); },
       R"(auth.loginJSONWithSocial('{"creationDate":86400,"identities":{"2":"a","6":"b"}}', object))"},
      {[&] { sdk.Customer.SetCity("Corvel"); }, "customer.setCity('Corvel')"},
      {[&] { sdk.Customer.SetGender(KQGender::Unknown); }, "customer.setGender(-1)"},
      {[&] { sdk.Customer.SetBirthDate(DateTime::FromUnix(1.9)); }, "customer.setBirthDate(1L)"},
      {[&] { sdk.Customer.SetLtv12M(4); }, "customer.setLtv12m(4L)"},
      {[&] { sdk.Customer.SetAurelleTier(2); }, "customer.setAurelleTier(2)"},
      {[&] { sdk.Customer.GlobalEmailUnsubscribe(true); }, "customer.globalEmailUnsubscribe(true)"},
      {[&] { sdk.Customer.SetCustomAppAttribute("k", 3); },
       "new Integer(3) customer.setCustomAppAttribute('k', object)"},
      {[&] { sdk.Customer.SetCustomAppAttribute("k", 0.5f); },
       "new Float(0.5f) customer.setCustomAppAttribute('k', object)"},
      {[&] { sdk.Customer.SetCustomAppAttribute("k", 5.0); },
       R"(customer.setCustomAppAttributeJSONDouble('k', '{"double":5.0}'))"},
      {[&] { sdk.Customer.SetCustomAppAttribute("k", day); }, "customer.setCustomAppAttribute('k', 86400L)"},
      {[&] { sdk.ECommerce.Cancel(purchase); }, "eCommerce.cancel('sku', 'pack', 'USD', 1.99d)"},
      {[&] { sdk.ECommerce.Complete(purchase); },
       R"(eCommerce.completeJSON('{"key_sku":"sku","key_bundle":"pack","key_currency_type":"USD","key_amount":1.99,)"
       R"("key_total_count":null,"key_total_mount":null,"key_transactionID":null}'))"},
      {[&] { sdk.Game.CollectDailyBonus(2.5); }, R"(game.collectDailyBonusJSON(2.5d, '{"double":null}'))"},
      {[&] { sdk.Game.MilestoneComplete("m", "a", 7, {}); },
       R"(game.milestoneCompleteJSON('m', 'a', '{"long":7}', '{"long":null}'))"},
      {[&] { sdk.Aurelle.TierUp(3, day); }, "Aurelle.tierUpLong(3L, 86400L)"},
      {[&] { sdk.Identity.ValidateEmail("e", "1", "app", {}); },
       "identity.validateEmail('e', '1', 'app', object)"},
  };
  for (const auto& [operation, call] : cases) {
    operation();
    EXPECT_EQ(library.Calls(), call);
  }
}

TEST_F(OrvaneSdkTest, AnswersAreReadAndThoseOfTheWrongFormAreNone) {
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
  EXPECT_EQ(sdk.LogLevel(), KQLogLevel::Info);
  EXPECT_EQ(sdk.Environment(), KQEnvironment::Production);
  EXPECT_EQ(sdk.Customer.GetGender(), KQGender::Unknown);
  EXPECT_EQ(sdk.Customer.GetBirthDate(), DateTime(1970, 1, 2));
  EXPECT_EQ(sdk.Customer.GetCreationTime(), std::nullopt);
  EXPECT_EQ(sdk.Customer.GetLevel(), 5'000'000'000);
  EXPECT_EQ(sdk.Customer.GetLtv18M(), std::nullopt);
  EXPECT_EQ(sdk.Customer.GetAurelleTier(), 4);
  EXPECT_EQ(sdk.Customer.GetLpBalance(), 5.5);
  EXPECT_EQ(sdk.Customer.GetMainCurrencyBalance(), std::nullopt);
  EXPECT_EQ(sdk.CurrentUserCredentials()->Kinds(), "FacebookID");
  EXPECT_THAT(log, testing::IsEmpty());

  EXPECT_EQ(ParseUtcDateTimeObject(R"({"date": 9000000000000000000})"), DateTime(1970, 1, 1));
  EXPECT_FALSE(ParseCouponDataModel("[]"));
  EXPECT_FALSE(sdk.Coupon.GetCoupon());
  EXPECT_THAT(log, ElementsAre(HasSubstr("Unexpected value"), HasSubstr("json is invalid"),
                               HasSubstr("coupon is NULL")));
}

TEST_F(OrvaneSdkTest, ACustomAttributeIsReadByItsClass) {
  library.answers.merge(
      std::map<std::string, NativeValue>{{"customer.getCustomAppAttribute", library.Object("it")},
                                         {"it.getClass", library.Object("class")},
                                         {"it.getTime", std::int64_t(86'400'000)},
                                         {"it.floatValue", 0.5f}});
  const std::pair<const char*, std::optional<ICustomer::Attribute>> cases[] = {
      {"Date", DateTime(1970, 1, 2)}, {"Float", 0.5f}, {"Long", std::nullopt}};
  for (const auto& [name, value] : cases) {
    library.answers["class.getSimpleName"] = name;
    EXPECT_EQ(sdk.Customer.GetCustomAppAttribute("k"), value) << name;
  }
}

TEST_F(OrvaneSdkTest, ErrorsKeepTheirCausesAndQuoteWhatIsNoJson) {
  const KQComplexError error = ParseComplexError(
      R"({"message": "No", "code": 4008, "thirdParty": {"code": 3, "info": [{"code": "E1", "message": "Bad", "userInfo": " input"}]}})");
  EXPECT_EQ(error.Text(),
            "error code = 4008 ,\nmessage = No,\nThirdPartyError = ThirdPartyError: code = 3 ,\n"
            "listOfError = [errorInfo = [code : E1, message : Bad input]];");
  EXPECT_FALSE(ParseComplexError(R"({"thirdParty": 5})").thirdPartyError);
  EXPECT_EQ(ParseComplexError("oops").message, "Invalid Json file, json: oops");
  EXPECT_EQ(ParseAttributionError("oops").kitId, "Invalid Json file");
  EXPECT_FALSE(ParseCouponError("{}"));
}

TEST_F(OrvaneSdkTest, AnActivationIsAnsweredOnTheMainThreadAndItsQuestionsAtOnce) {
  KQActivationOptions options = KQActivationOptions::Options("key", "secret");
  options.environment = KQEnvironment::Production;
  options.activeFeatures[KQFeatureFlag::Events] = true;
  options.RemoveFeatureFlag(KQFeatureFlag::Events);
  std::vector<std::string> heard;
  sdk.ActivateWithOptionsAndStateListener(
      options,
      {.activation = {.OnFailure = [&](KQAuthenticationError error) { heard.push_back(error.message); }},
       .deeplink = [&](TextMap link) { heard.push_back(link["coupon"] + link["new"]); }},
      {true, DateTime(1970, 1, 2)});
  EXPECT_THAT(
      library.Calls(),
      HasSubstr(R"({"CDP":{"KQ_Orvane_CdpKey":"key","KQ_Orvane_CdpSecret":"secret"},)"
                R"("environment":2,"loginType":0,"logLevel":2,"featureFlags":"{\"Events\":false}"})"));
  const std::string call = "activateWithOptionsAndStateListener";
  EXPECT_EQ(library.CallBack(call, "newInstallDate"), NativeValue(std::int64_t(86400)));
  library.CallBack(call, "onSuccess", {}, 1);
  library.CallBack(call, "onFailure", {"oops"}, 1);
  EXPECT_EQ(library.CallBack(call, "onDeepLink", {R"({"Coupon": 7, "NEW": true})"}, 3), NativeValue(true));
  EXPECT_TRUE(heard.empty());
  Frames(1);
  EXPECT_THAT(heard, ElementsAre("Invalid Json file, json: oops", "7True"));
}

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
  for (const auto& [address, isValid] : cases) EXPECT_EQ(IsValidEmail(address), isValid) << address;
  EXPECT_THROW(KQUserIdentityCredentials().SetEmailAddress("a@b"), KQInvalidArgumentsException);
}

TEST(BIEventTest, WhatIsAbsentIsNeitherWrittenNorMerged) {
  BIEventDetails details;
  details.Set("ChipsUp", 50)
      .Set("GameName", "Slots")
      .Merge(BIEventDetails().Set("ChipsUp", 100).Set("GameName", nullptr));
  details.AddBoosterPair("a", "1");
  EXPECT_THROW(details.Set("Chips", 1), std::invalid_argument);
  EXPECT_EQ(
      (BIEventBaseData{.EventGroup = BIEventBaseData::COUPON, .EventDetails = details.Fields()}).ToJson(),
      R"({"ServerTimeMS":0,"RealTime":0,"AppBuild":0,"BalancePremium":0,"VIPValue":0,"EventGroup":"c",)"
      R"("EventDetails":{"ChipsUp":100,"GameName":"Slots","BoosterAwarded":[{"BoosterId":"a","Amount":"1"}]}})");
}

}  // namespace
}  // namespace Velmora::Orvane
