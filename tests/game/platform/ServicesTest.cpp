/*
 * Runs the whole game with its outside services (push messages, support desk, crash reports,
 * sign-in) and checks what passes between them and the player. A test first sets what must exist
 * before the first scene, such as a launch link or a noting push service, then starts the game,
 * acts through the screen or raises a service's event, and waits for the effect. Results are read
 * from the player, the test server, the screen or the files that the services write.
 */
#include <gmock/gmock.h>
#include <thread>

#include "engine/device/CrashReports.h"
#include "engine/device/FacebookSdk.h"
#include "engine/device/RecordService.h"
#include "engine/device/SignInWithApple.h"
#include "engine/device/SupportDesk.h"
#include "engine/storage/DataFolder.h"
#include "engine/value/Text.h"
#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/platform/services/CrashReportManager.h"
#include "game/platform/services/NotificationManager.h"
#include "game/platform/services/SupportDeskManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/standins/ServiceStandIns.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/SignIn.h"
#include "testserver/Player.h"

namespace Velmora {
namespace {

using testing::HasSubstr;
using testing::Not;

// Keeps the latest value of each attribute, so a test sees where the player stands now and not how
// often it was told.
struct NotingPushService : PushService {
  std::map<std::string, std::variant<double, std::string>> attributes;
  int routes = 0;
  void SetAttribute(const std::string& name, const std::variant<double, std::string>& value) override {
    attributes[name] = value;
  }
  void RegisterRoute(const std::string&, const std::string&, const std::string&,
                     std::function<void(Texts)>) override {
    ++routes;
  }
  // Throws if the attribute was never set or holds text, so a test should not ask before the game
  // has told it.
  double Number(const char* name) const { return std::get<double>(attributes.at(name)); }
};

struct ServicesTest : TableTest {
  // A file that does not exist reads as empty, so tests can wait for it to appear. At most 1 << 20
  // bytes are read.
  static std::string File(std::string_view name) {
    return The<DataFolders>().own.Read(name, 1 << 20).value_or("");
  }
  static Ref<PlayerProgressManager> Player() { return PlayerProgressManager::GetInstance(); }
  // Has to be called before the game starts. OpenBy and NoteAttributes both assign
  // beforeFirstScene, so the later of the two replaces the earlier.
  void OpenBy(std::string link) {
    beforeFirstScene = [link] { The<LaunchLink>().text = link; };
  }
  void NoteAttributes() {
    beforeFirstScene = [] { World::Get().Provide<PushService>(std::make_unique<NotingPushService>()); };
  }
  // The cast is unchecked: it holds only in a test that called NoteAttributes before starting.
  static NotingPushService& Push() { return static_cast<NotingPushService&>(The<PushService>()); }
};

TEST_F(ServicesTest, ACouponLinkPaysOnceThoughItComesBeforeTheStartIsOver) {
  OpenBy("/coupons/CHIPS");
  Start();
  Tap("CouponRedeemedSuccessfullyDialog/OKButton");
  Until([&] { return Player()->CreditsBalance() > 5000; });
  // An hour away and ten more seconds give the link every chance to be used again. Comparing with
  // the server's chips also catches a payment shown only on the client.
  Leave(3600);
  Seconds(10);
  EXPECT_EQ(Player()->CreditsBalance(), server.Chips());
  EXPECT_FALSE(Has("OKButton")) << "It was redeemed again";
}

TEST_F(ServicesTest, ALinkThatIsNotThePushServicesComesByTheBridge) {
  OpenBy("coupon/CHIPS");
  Start();
  Find("CouponRedeemedSuccessfullyDialog");
}

TEST_F(ServicesTest, ATriggerLinkWaitsForTheFirstPage) {
  int triggered = 0;
  OpenBy("/trigger/Somewhere");
  // Launch instead of Start leaves time to add the listener before the first page is there. The
  // trigger counts only while HomeView is up, so one that comes too early leaves the count at 0.
  Launch();
  PromoManager::GetInstance()->ads.AddListener(Listener(), [&](const std::string& location) {
    triggered += location == "Somewhere" && Has("HomeView");
    return TaskHandle();
  });
  Find("BlackjackMenu");
  Seconds(5);
  EXPECT_EQ(triggered, 1);
}

// The second claim must replace the notification of the first, even though the game has been
// restarted in between.
TEST_F(ServicesTest, ABonusHasOneNotificationAlsoAfterARestart) {
  Start({.level = 5, .hasBonusesDue = true});
  Tap("HourlyBonus");
  Until([] { return !File("notifications.json").empty(); });
  Leave(24 * 3600);
  Restart();
  const std::string first = File("notifications.json");
  Tap("HourlyBonus");
  // The file is not empty this time, so the test waits for it to change.
  Until([&] { return File("notifications.json") != first; });
  Seconds(1);
  const Json kept = Json::Parse(File("notifications.json"));
  ASSERT_EQ(kept.Size(), 1u);
  const Json& notification = (*kept.Members().begin()).value;
  EXPECT_EQ(notification["message"].Text(), "Free chips are waiting for you!");
  // The first notification was due about a day ago, so a time more than four minutes ahead shows
  // that the new one was kept.
  EXPECT_GT(DateTime::Parse(notification["due"].Text()), UtcNow() + TimeSpan::FromMinutes(4));
}

TEST_F(ServicesTest, ThePushServiceKnowsHowThePlayerStands) {
  NoteAttributes();
  // The balance passes through a float, which cannot hold 16777217 and rounds it to 16777216,
  // hence the expected 1 << 24.
  Start({.level = 30, .chips = (1 << 24) + 1});
  EXPECT_EQ(Push().Number("chip_balance"), 1 << 24);
  EXPECT_FALSE(Push().attributes.contains("days_since_last_purchase"));
  SignIn(*this);
  // 71 hours are 2 days and 23 hours; whole days are told, so 2 and not 3.
  EventManager::OnPurchaseHistoryUpdate(5, UtcNow() - TimeSpan::FromHours(71));
  Enter();
  EXPECT_EQ(std::get<std::string>(Push().attributes["facebook_login"]), "True");
  EXPECT_EQ(Push().Number("days_since_last_purchase"), 2);
  EXPECT_EQ(std::get<std::string>(Push().attributes["last_game"]), "SingleDeck");
  EXPECT_EQ(Push().routes, 2);
}

TEST_F(ServicesTest, ThePushServiceHearsWhatThePlayerHasThoughAnAnswerLeavesItOut) {
  NoteAttributes();
  Start({.level = 3, .chips = 1000});
  Leave(61);
  Until([&] { return !Sent("claimloyaltyversion2").empty(); });
  // Time for the claim's answer to arrive. If a balance it leaves out were taken as zero, the two
  // numbers below would show it.
  Seconds(3);
  EXPECT_EQ(Push().Number("chip_balance"), 1000);
  EXPECT_EQ(Push().Number("loyalty_balance"), double(Player()->LoyaltyBalance()));
}

TEST_F(ServicesTest, WhatThePlayerHasSpentIsToldInDollarsHoweverTheServersYesGetsThrough) {
  NoteAttributes();
  Start({.level = 3, .chips = 1000});
  ExpectError("purchase/google");
  ExpectError("Error validating purchase receipt");
  float dollars = 0;
  // The first round buys undisturbed. In the second the server's answer to the purchase is lost,
  // and the 1.99 must still be counted, and counted once: 1.99, then 3.98.
  for (const Fault& fault : {Fault(), Fault{.path = "purchase/google", .noAnswer = true}}) {
    if (!fault.path.empty()) server.Fail(fault);
    for (const char* step : {"TOPNAV_BTN_Buy", "$1.99", "StandInSheet/Buy"}) Tap(step);
    dollars += 1.99f;
    Until([&] { return Push().Number("life_time_spend") >= dollars; });
    EXPECT_FLOAT_EQ(float(Push().Number("life_time_spend")), dollars);
    Seconds(5);
  }
  // The player's own sum is a decimal and is compared exactly, unlike the float that the push
  // service gets.
  EXPECT_EQ(Player()->lifeTimeSpend, 3.98_dec);
  Restart();
  EXPECT_EQ(Player()->lifeTimeSpend, 3.98_dec) << "as the server has it";
}

TEST_F(ServicesTest, ARewardLinkShowsItsChipsOrWhyThereAreNone) {
  Start({.level = 30});
  // The event merely tells the client of a reward, so the chips are given on the server by hand.
  server.WithPlayer([](auto& player) { player.credits += 700; });
  The<PushService>().reward.Raise(PushRewardStatus::GrantReward, {{"credits", "700"}, {"gems", "3"}});
  // An amount that is no whole number adds nothing: the balance ends at 5000 + 700 = 5700.
  The<PushService>().reward.Raise(PushRewardStatus::GrantReward, {{"credits", "1.5"}});
  The<PushService>().reward.Raise(PushRewardStatus::TooManyClicks, {});
  Sees("700");
  Tap("CouponRedeemedSuccessfullyDialog/OKButton");
  Sees("MISSED OUT");
  Until([] { return Player()->CreditsBalance() == 5700; });
}

TEST_F(ServicesTest, TheSupportDeskKnowsThePlayerByHisCodeAndHisName) {
  Start({.level = 30});
  SupportDeskManager::GetInstance()->InitializeFAQ();
  Sees("Support code " + Player()->accountSupportCode + " (AnonymousUser)");
  Sees("clientversion=1.0.0.1 [LOCAL]");
  Picture("support_desk");
  Tap("StandInSheet/Close");
  EXPECT_THAT(SupportDeskManager::PopulateTagsData(),
              testing::ElementsAre("anon", "non_mon", "new_player", "googleplay"));
  SignIn(*this);
  SupportDeskManager::GetInstance()->InitializeFAQ();
  Sees("(Mara Quill)");
}

TEST_F(ServicesTest, TheDesksMessagesAreLoggedWithoutWhatThePlayerWrote) {
  Start();
  SupportDeskManager::GetInstance();
  // The lines are logged under this filter; without it the report would lack them.
  KQLog::ActivateFilter(KQLog::LogFilter::PLAYER);
  The<SupportDesk>().message.Raise("userRepliedToConversation", "my card number");
  The<SupportDesk>().message.Raise("didReceiveNotificationCount", "2");
  The<SupportDesk>().message.Raise("displayAttachmentFile", "CONTENT://a");
  // A report carries the latest log lines into reports.log, which is read next.
  The<CrashReports>().Report("");
  EXPECT_THAT(File("reports.log"), AllOf(HasSubstr("The user replied"), Not(HasSubstr("my card number")),
                                         HasSubstr("async count : 2"), HasSubstr("Uri : CONTENT://a")));
}

TEST_F(ServicesTest, TheCrashReportsAnswerFromAnotherThreadAndAreUsedOnTheMainOne) {
  struct Slow : ReportFile {
    // Holds the answer back until the test calls it. It is filled when the game asks during Start,
    // so the thread must come after that.
    std::function<void(Status)> answer;
    void CheckDependencies(std::function<void(Status)> given) override { answer = given; }
  };
  beforeFirstScene = [] { World::Get().Provide<CrashReports>(std::make_unique<Slow>()); };
  Start();
  // After join the answer has surely been given, so "not yet initialized" is no matter of luck:
  // the manager leaves the rest to the main thread, which does it in the next frames.
  std::thread(static_cast<Slow&>(The<CrashReports>()).answer, CrashReports::Status::Available).join();
  EXPECT_FALSE(CrashReportManager::GetInstance()->Initialized());
  Frames();
  EXPECT_TRUE(CrashReportManager::GetInstance()->Initialized());
}

// Each tag begins exactly at its limit, and the spend is not rounded first: 499.995 is still below
// 500.
TEST(SupportTagsTest, EverySpendHasItsTag) {
  const std::pair<Decimal, const char*> cases[] = {
      {0, "non_mon"},         {0.01_dec, "c_mon"}, {499.995_dec, "c_mon"}, {500, "b_mon"},
      {1999.99_dec, "b_mon"}, {2000, "a_mon"},     {5000, "vip"}};
  for (const auto& [spend, tag] : cases)
    EXPECT_EQ(SupportDeskManager::DetermineMonetizeLevelTag(spend), tag) << spend.Text();
}

TEST_F(ServicesTest, AnUncaughtErrorIsReportedWithTheLastLinesAndNoSecret) {
  ExpectError("no such table");
  Start({.level = 30});
  SignIn(*this);
  EXPECT_EQ(File("reports.log"), "");
  // The error is thrown inside an event's callback. It must end up in the report and not reach the
  // caller, or the test would stop at the next line.
  EventManager::WagerStart.Subscribe(Listener(), [] { throw std::runtime_error("no such table"); });
  EventManager::OnWagerStart();
  const std::string report = File("reports.log");
  EXPECT_THAT(report, AllOf(HasSubstr("no such table"), HasSubstr("user: " + Player()->accountSupportCode),
                            HasSubstr("AppInitComplete")));
  // These are known after SignIn: the player's name, the end of the mail address and the sign-in
  // token. The token exists only then, so the order matters.
  for (const std::string& secret :
       {std::string("Mara"), std::string("example.com"), The<FacebookSdk>().CurrentToken()->text}) {
    EXPECT_THAT(report, Not(HasSubstr(secret)));
  }
}

TEST_F(ServicesTest, TheGamePlaysWithoutAnyOfTheServices) {
  beforeFirstScene = [] {
    // Asking for the services here, before the first scene, settles that the plain ones are used
    // throughout the game.
    The<CrashReports>(), The<PushService>(), The<SupportDesk>(), The<FacebookSdk>(), The<ISignInWithApple>();
  };
  SitDown();
  SupportDeskManager::GetInstance()->InitializeFAQ();
  Sees("unavailable");
  Look("support_closed");
  Tap("InformationDialog/OKButton");
  UntilGone("InformationDialog");
  // Finishing a bonus normally leads to a notification; here it must pass quietly, and a round
  // must still be playable afterwards.
  EventManager::OnHourlyBonusComplete();
  Bet(100);
  Play("TS 9H KD 8C", "Stand");
  EXPECT_EQ(ChipsAtRest(), server.Chips());
  EXPECT_FALSE(NotificationManager::GetInstance()->ArePushNotificationsActive());
}

}  // namespace
}  // namespace Velmora
