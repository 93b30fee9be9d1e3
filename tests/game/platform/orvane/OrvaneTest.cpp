/*
 * Plays the whole game against the scripted OrvaneLibrary and checks what the player, the log and
 * the library get to see. The library and its configuration must be in place before the first
 * scene, so the fixture installs them through a hook that the start runs. From there a test
 * activates the service, answers the login, and sends coupons, links or failures as the library
 * would. Listener callbacks take effect only after Frames or a wait for the screen.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/storage/DataFolder.h"
#include "game/framework/DummyLogger.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/platform/orvane/OrvaneCouponManager.h"
#include "game/platform/orvane/OrvaneLogger.h"
#include "game/platform/orvane/OrvaneManager.h"
#include "game/platform/orvane/sdk/OrvaneSDK.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/startup/RootContextView.h"
#include "tests/game/platform/orvane/OrvaneLibrary.h"
#include "tests/support/GameTest.h"
#include "testserver/Player.h"

namespace Velmora {
namespace {

using testing::HasSubstr;
using testing::Not;

struct OrvaneTest : GameTest {
  OrvaneLibrary* library = nullptr;

  // Starts the game with the library present, at level 4 with 1200 chips. `library` is null until
  // the hook has run.
  void StartWithTheService(bool isEnabled = true) {
    beforeFirstScene = [=, this] {
      library = &OrvaneLibrary::Install();
      DataFolders& folders = The<DataFolders>();
      // The shipped folder is pointed at the test's own one, so the configuration written next
      // lands there.
      folders.shipped = folders.own;
      folders.shipped.Write("AppConfig.json", Json::Object({{"OrvaneEnabled", isEnabled},
                                                            {"OrvaneLoggerEnabled", true},
                                                            {"OrvaneSenderId", "77"}})
                                                  .Write());
    };
    Start({.level = 4, .chips = 1200});
  }
  // The login is requested by the activation, so the two must come in this order; CallBack throws
  // if no login listener was handed over.
  void LogIn() {
    StartWithTheService();
    library->Activate();
    library->CallBack("auth.loginJSONWithJWT", "onJSONSuccess", {"{}"});
    Frames();
  }
  // Delivers a coupon as the library does, in two steps: it is announced, then confirmed as
  // redeemed. The amount is text within the JSON.
  void ReceiveCoupon(const std::string& amount) {
    const std::string coupon =
        R"({"rewardsInfo": [{"rewardLabel": "Chips", "rewardProperties": {"amounts": ")" + amount +
        R"("}}]})";
    library->CallBack("coupon.setListener", "DidReceiveCoupon", {coupon, "{}"});
    // The game asks for the redemption during these frames; without them the next call would find
    // no listener.
    Frames();
    library->CallBack("coupon.redeemCoupon", "OnSuccess", {coupon});
  }
  template <class T>
  std::shared_ptr<T> Service(std::string_view name = {}) {
    return Find<RootContextView>()->Services().GetInstance<T>(name);
  }
};

// Starts without the hook, so there is no library. The null bridge counts as registered, which is
// why a second Init throws.
TEST_F(OrvaneTest, WithoutTheLibraryTheBridgeIsTheNullOneAndTheServiceStaysOff) {
  Start();
  EXPECT_THAT(Orvane::OrvaneSDK::Bridge().FullName(), testing::EndsWith("Null"));
  EXPECT_THROW(Orvane::OrvaneBridgeAndroidInitializer::Init(), std::logic_error) << "It is registered";
  EXPECT_FALSE(Service<OrvaneManager>()->IsInitialized());
}

TEST_F(OrvaneTest, WhatFailsIsLoggedAndTheGameGoesOn) {
  // Expected errors are announced before the steps that log them.
  ExpectError("The push token could not be retrieved");
  ExpectError("Activation is failure! 1002 E1:Bad");
  ExpectError("Attribution is failure! 7 lost");
  StartWithTheService();
  library->CallBack("OrvaneEngineProxyPushMessagingHelper.retrieveToken", "OnFailure", {"no"});
  library->Send("ActivationOnFailure",
                R"({"code": 1002, "thirdParty": {"info": [{"code": "E1", "message": "Bad"}]}})");
  library->Send("AttributionOnFailure", R"({"kitId": "7", "attributionErrorMessage": "lost"})");
  library->Activate();
  library->CallBack("auth.loginJSONWithJWT", "onJSONFailure", {R"({"message": "no"})"});
  Frames();
  EXPECT_EQ(Service<OrvaneManager>()->LoginState, OrvaneLoginState::Failure);
  library->Calls();
  // After a failed login the event is still reported as handled, but the library is only asked
  // whether it is initialized.
  EXPECT_TRUE(Service<IQuorLogger>(LoggerName::ORVANE)
                  ->HandleEvent(BIEvent().AddOrvaneEvent("Game.FinishedGuide", {})));
  EXPECT_EQ(library->Calls(), "isInitialized()");
}

// Even when switched off, the listeners are set and stored events pulled, but the activation leads
// to no login.
TEST_F(OrvaneTest, SwitchedOffItOnlyListens) {
  StartWithTheService(false);
  EXPECT_THAT(library->Calls(), testing::EndsWith("pullStoredActivationEvents()"));
  library->Activate();
  EXPECT_THAT(library->Calls(), Not(HasSubstr("auth.login")));
}

// A login asked for too early is held back until the activation, and a second activation does not
// repeat it.
TEST_F(OrvaneTest, ALoginAskedBeforeTheActivationHappensOnceWithTheLastToken) {
  StartWithTheService();
  library->CallBack("OrvaneEngineProxyPushMessagingHelper.retrieveToken", "OnSuccess", {"device"});
  Service<OrvaneManager>()->LoginWithJwt("last");
  Frames();
  // The push token is passed on at once, whereas the login has to wait.
  EXPECT_THAT(library->Calls(),
              AllOf(HasSubstr("notifications.activate('77', 'device')"), Not(HasSubstr("auth.login"))));

  library->Activate();
  EXPECT_THAT(library->Calls(),
              testing::EndsWith(
                  "coupon.setListener(CouponListener) auth.loginJSONWithJWT('last', JSONLoginCallback)"));
  library->Activate();
  EXPECT_THAT(library->Calls(), Not(HasSubstr("auth.login")));

  library->CallBack("auth.loginJSONWithJWT", "onJSONSuccess", {"{}"});
  Frames();
  // A successful login sends the player's data: the 1200 chips and level 4 come from the start of
  // the game.
  EXPECT_THAT(library->Calls(), AllOf(HasSubstr(PlayerProgressManager::GetInstance()->accountSupportCode),
                                      HasSubstr("setMainCurrencyBalance(1200d)"), HasSubstr("setLevel(4L)")));
}

// Two coupons wait at the same time while 200 chips are at stake. Each must show and pay its own
// amount without giving the stake back.
TEST_F(OrvaneTest, TwoCouponsPayTheirOwnAmountsAndLeaveTheBetsAlone) {
  LogIn();
  Stake bet;
  EXPECT_TRUE(PlayerProgressManager::GetInstance()->SpendCredits(200, bet));
  ReceiveCoupon("2500");
  ReceiveCoupon("3000000000");
  // 1200 + 2500 makes 3700, and another 3,000,000,000 makes 3,000,003,700. The second amount is
  // too large for 32 bits.
  for (const auto& [shown, balance] : {std::pair("2,500", 3700ll), {"3,000,000,000", 3'000'003'700}}) {
    Sees(shown);
    // The server's balance does not know of the open bet, so the game must show 200 less: 3500
    // after the first coupon.
    server.WithPlayer([&](auto& player) { player.credits = balance; });
    Tap("CouponRedeemedSuccessfullyDialog/OKButton");
    Until([&] { return PlayerProgressManager::GetInstance()->CreditsBalance() == balance - 200; });
  }
}

// The label counts in either case, so 1000 + 500 gives 1500. The negative amount, the word "ten",
// the loyalty reward and the empty entry add nothing.
TEST_F(OrvaneTest, OnlyWholeAmountsOfChipsCount) {
  ExpectError("Failed to parse");
  ExpectError("Unrecognized rewardLabel: loyalty.");
  Start();
  Json rewards = Json::List({Json::Object()});
  for (const auto& [label, amount] :
       {std::pair("CHIPS", "1000"), {"chips", "500"}, {"chips", "-5"}, {"chips", "ten"}, {"loyalty", "9"}}) {
    rewards.Add(
        Json::Object({{"rewardLabel", label}, {"rewardProperties", Json::Object({{"amounts", amount}})}}));
  }
  EXPECT_EQ(TotalAmount(OrvaneCouponManager::GetRewardInfo(rewards.Write()).items, "Chips"), 1500);
  // An object in place of the list gives no rewards.
  EXPECT_EQ(TotalAmount(OrvaneCouponManager::GetRewardInfo("{}").items, "Chips"), 0);
}

TEST_F(OrvaneTest, ACouponThatFailsSaysWhy) {
  ExpectError("Orvane.didReceiveCoupon");
  LogIn();
  // The coupon itself is empty and the code in the second argument chooses the dialog's title.
  for (const auto& [code, title] : {std::pair(1000, "TOO LATE"), {4008, "UNKNOWN CODE"}}) {
    library->CallBack("coupon.setListener", "DidReceiveCoupon",
                      {"{}", fmt::format(R"({{"code": {}}})", code)});
    Sees(title);
    Seconds(1);
    Picture("orvane_coupon_error");
    // A failed coupon offers nothing to accept, so the dialog is closed by its other button before
    // the next one comes.
    EXPECT_FALSE(Has("OKButton"));
    Tap("CloseButton");
  }
}

// Only what concerns the game is passed on: the campaign of kit 68 but not that of 119, and the
// link that carries a "URL" but not the other.
TEST_F(OrvaneTest, LinksAndCampaignsArePassedOn) {
  StartWithTheService();
  std::string heard;
  Service<OrvaneManager>()->AttributionChangedSignal.Subscribe(
      Listener(), [&](const Json& campaign) { heard += campaign.Write(); });
  NativeBridgeManager::AppLaunchedViaDeeplinkURL.Subscribe(Listener(),
                                                           [&](const std::string& link) { heard += link; });
  library->Send("AttributionOnSuccess", R"({"kitId": "119", "parameters": {"a": 1}})");
  library->Send("AttributionOnSuccess", R"({"kitId": "68", "parameters": {"b": 2}})");
  library->Send("OnDeeplinkResponse", R"({"other": "x"})");
  library->Send("OnDeeplinkResponse", R"({"URL": "welcome"})");
  EXPECT_EQ(heard, R"({"b":2}welcome)");
}

// An event's name chooses the library's method and its parameters are converted for it. If they do
// not fit, nothing is sent.
TEST_F(OrvaneTest, AnEventBecomesOneCallOrIsDropped) {
  LogIn();
  // The amount 5 is written as 5.0, and the expiry date becomes 86400 seconds. The last three are
  // dropped for a missing amount, a level that is no number and a name in the wrong case.
  const struct {
    const char *name, *parameters, *call;
  } cases[] = {
      {"Game.LevelUp", R"({"level": 12})", " game.levelUp(12L)"},
      {"Game.Won", R"({"gameName": "Slots", "winAmount": 5})", R"( game.wonJSON('Slots', '{"double":5.0}'))"},
      {"Aurelle.TierDown", R"({"tier": 1, "expireDate": "1970-01-02T00:00:00Z"})",
       " Aurelle.tierDownLong(1L, 86400L)"},
      {"Game.Won", R"({"gameName": "Slots"})", ""},
      {"Game.LevelUp", R"({"level": "high"})", ""},
      {"game.finishedguide", "{}", ""},
  };
  const auto sink = Service<IQuorLogger>(LoggerName::ORVANE);
  for (const auto& [name, parameters, call] : cases) {
    library->Calls();
    // A dropped event counts as handled too.
    EXPECT_TRUE(sink->HandleEvent(BIEvent().AddOrvaneEvent(name, Json::Parse(parameters))));
    // The calls are separated by a space, which is why the expected ones begin with it.
    EXPECT_EQ(library->Calls(), std::string("isInitialized()") + call);
  }
  bool isSent = false;
  // An event without Orvane content is not handled, yet its completion callback still runs, so a
  // caller waiting for it goes on.
  EXPECT_FALSE(sink->HandleEvent({}, [&] { isSent = true; }));
  EXPECT_TRUE(isSent);
}

}  // namespace
}  // namespace Velmora
