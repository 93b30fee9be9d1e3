/*
 * Watches the hourly bonus in its corner and the loyalty timer in the running game. A press of the
 * hourly bonus sends a spin and then a claim, which pays; a fault in either must neither lose nor
 * double the chips. The loyalty timer needs no press and claims by itself when its minute is full.
 * Time is moved by Leave, or by DueIn, which shifts the due time in the game and not on the
 * server.
 */
#include "engine/storage/KeyValueStore.h"
#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/hud/accumulators/LoyaltyTimerHud.h"
#include "game/player/TimedBonusManager.h"
#include "game/player/bonuses/LowerRightCornerBonusController.h"
#include "game/ui/ProgressBarController.h"
#include "tests/game/player/bonuses/BonusTest.h"
#include "testserver/areas/account/Loyalty.h"

namespace Velmora {
namespace {

struct HourlyBonusTest : BonusTest {
  // Counts from the server's time, which the countdown follows, not from the device's.
  static void DueIn(double seconds) {
    const auto bonuses = TimedBonusManager::GetInstance();
    bonuses->SetHourlyBonus(bonuses->GetServerTime() + TimeSpan::FromSeconds(seconds));
  }
  /// One of the wheel's prizes has come on top of the 5,000 chips.
  void ExpectPaidOnce() {
    Find("SYS_RewardDialog");
    UntilGone("SYS_RewardDialog");
    // The server's balance tells which prize it was; the meters are then held to that sum.
    const Decimal won = server.Chips() - 5000;
    EXPECT_TRUE(won == 250 || won == 500 || won == 1000) << won.Text();
    ExpectSettled(5000 + won);
  }
};

TEST_F(HourlyBonusTest, ItCountsDownShinesPaysAndCountsAgain) {
  Start({.level = 3});
  StopLoyaltyTimer();
  Sees("00:04:5");
  // The daily bonus is not due yet, so the tap brings a hint and no dialog.
  Tap("DailyBonus");
  Sees("Your next gift");
  Seconds(0.5);
  Picture("corners_waiting");
  EXPECT_FALSE(CanTap("HourlyBonus") || Has("HourlyBonusEffect") || Has("BJ_FT__DBO_Dialog"));

  UntilGone("Your next gift");
  // 15 minutes cover both waits, so the two bonuses are due together.
  Leave(900);
  Seconds(2);
  EXPECT_TRUE(Has("HourlyBonus/Pinwheel") && !Has("HourlyBonus/NotReady") && Has("DailyBonus/Due"));
  Picture("corners_due");
  Tap("HourlyBonus");
  // A second press in the same place must not spin again, which the count of spins below proves.
  TapAt(PointOf(Find("HourlyBonus")));
  Seconds(2);
  Picture("hourly_paid");
  EXPECT_EQ(TextOf("TOPNAV_ChipMeter"), "5,000");
  ExpectPaidOnce();
  EXPECT_EQ(Sent("spin").size(), 1);
  EXPECT_EQ(The<KeyValueStore>().GetInteger("FirstHourlyBonusCollected"), 1);
  Restart();
  Sees("00:04:");
}

TEST_F(HourlyBonusTest, ARecoveryOfItsClaimDoesNotMakeItDueAgain) {
  Start(WithBonuses());
  ExpectError("SERVER RESPONSE FAILURE");
  // One refusal, so the claim is sent a second time; what the game reloads in between must not
  // make the bonus due again.
  server.Fail({.path = "hourlybonuswheel/claim", .refusal = 500});
  Tap("HourlyBonus");
  Until([&] { return Sent("hourlybonuswheel/claim").size() == 2; });
  Seconds(1);
  EXPECT_FALSE(TimedBonusManager::GetInstance()->CanShowHourlyBonus());
}

TEST_F(HourlyBonusTest, TheNextOneIsCountedDownAsSoonAsItsTimeIsKnown) {
  Start(WithBonuses());
  float secondsLeft = 0;
  // Read while the event runs, so the next due time has to be set before the event is raised.
  EventManager::HourlyBonusComplete.Subscribe(
      Listener(), [&] { secondsLeft = TimedBonusManager::GetInstance()->SecondsToHourlyBonus(); });
  server.Fail({.path = "hourlybonuswheel/claim", .delaySeconds = 8});
  Tap("HourlyBonus");
  Sees("00:04:5");
  EXPECT_NEAR(secondsLeft, 300, 1) << "for the reminder";
  Find("HourlyBonus/NotReady");
}

TEST_F(HourlyBonusTest, ItIsDueAtZeroButNotWhileTheViewIsLocked) {
  Start({.level = 3});
  Seconds(2);
  // 3725.9 seconds are 1 hour, 2 minutes and 5.9 seconds. Fractions are cut off, so 0.9 already
  // reads as zero while the bonus is not yet due.
  DueIn(3725.9);
  Sees("01:02:05");
  DueIn(0.9);
  Sees("00:00:00");
  EventManager::OnLockView();
  // Unlocking must not enable a button whose time has not come.
  EventManager::OnUnlockView();
  EXPECT_FALSE(CanTap("HourlyBonus"));
  // The bonus comes due while locked: the shine appears, but presses wait for the unlock.
  EventManager::OnLockView();
  Seconds(2);
  EXPECT_TRUE(Has("HourlyBonus/Pinwheel"));
  EXPECT_FALSE(CanTap("HourlyBonus") || CanTap("DailyBonus"));
  EventManager::OnUnlockView();
  EXPECT_TRUE(CanTap("HourlyBonus"));
}

TEST_F(HourlyBonusTest, LostAnswersCostAndGainNothing) {
  Start(WithBonuses());
  server.Fail({.path = "spin", .noAnswer = true});
  // Both requests are carried out and both answers lost, so the claim reaches the server twice and
  // must pay once.
  server.Fail({.path = "wheel/claim", .noAnswer = true});
  Tap("HourlyBonus");
  Tap("OKButton");
  Until([&] { return !Sent("wheel/claim").empty(); });
  Seconds(1);
  Retry();
  ExpectPaidOnce();
  EXPECT_EQ(Sent("wheel/claim").size(), 2);
}

TEST_F(HourlyBonusTest, ASpinThatIsNotClaimedStaysDue) {
  Start(WithBonuses());
  // The spin counts but the claim never arrives, so the restarted game must find the bonus still
  // due.
  server.Fail({.path = "wheel/claim", .noRequest = true});
  Tap("HourlyBonus");
  Until([&] { return !Sent("wheel/claim").empty(); });
  Restart();
  Tap("HourlyBonus");
  ExpectPaidOnce();
}

TEST_F(HourlyBonusTest, AfterARefusedSpinItCanBeCollectedAgain) {
  Start(WithBonuses());
  ExpectError("failure to Collect HourlyBonus");
  server.Fail({.path = "spin", .refusal = 500, .times = 2});
  Tap("HourlyBonus");
  Retry();
  Tap("HourlyBonus");
  ExpectPaidOnce();
}

TEST_F(HourlyBonusTest, APressThatFindsItNoLongerDueLeavesTheButtonAlive) {
  Start(WithBonuses());
  // Called between the press and the spin, it moves the due time 2 seconds ahead in that gap. Its
  // conditions keep it from acting again once the countdown shows or a spin was sent.
  PromoManager::GetInstance()->popups.AddListener(Listener(), [this](const std::string& location) {
    if (location == "HourlyBonusPress" && !Has("HourlyBonus/NotReady") && Sent("spin").empty()) DueIn(2);
    return TaskHandle();
  });
  Tap("HourlyBonus");
  Sees("00:00:01");
  Until([&] { return CanTap("HourlyBonus"); });
  EXPECT_TRUE(Sent("spin").empty());
}

TEST_F(HourlyBonusTest, AVideoHasTheCornerOnlyWhileTheBonusIsNotDue) {
  hasAds = true;
  Start(WithBonuses());
  Seconds(2);
  // Goes there and back, so the change from video to bonus and its reverse are both covered.
  for (const double dueInSeconds : {100, 0, 100}) {
    const bool showsVideo = dueInSeconds > 0;
    DueIn(dueInSeconds);
    Seconds(0.5);
    EXPECT_EQ(CanTap("VideoAd"), showsVideo);
    EXPECT_EQ(CanTap("HourlyBonus"), dueInSeconds == 0);
    // The bonus button is hidden by a scale of zero, so its object can still be found.
    EXPECT_EQ(Find("HourlyBonus/Body")->LocalScale().x == 0, showsVideo);
    if (showsVideo) Picture("corner_video");
  }
}

struct LoyaltyTimerTest : BonusTest {
  std::size_t Claims() const { return Sent("claimloyaltyversion2").size(); }
};

TEST_F(LoyaltyTimerTest, ItFillsAndPaysByItselfUntilTheDaysPointsAreUsedUp) {
  Start({.level = 3});
  // 265 points leave 35 of the day's 300: the first claim pays 25 and the second the remaining 10.
  server.WithPlayer([](auto& player) { player.template State<ServerSide::Loyalty>().earned = 265; });
  Leave(28);
  Seconds(2);
  // 28 seconds away and 2 here make half of the minute.
  EXPECT_NEAR(Find<LoyaltyTimerHud>()->lpBar->PercentProgress(), 0.5, 0.1);
  Picture("loyalty_half");
  Leave(30);
  Find("LoyaltyTimer/Banner");
  Seconds(1);
  EXPECT_EQ(TextOf("LoyaltyTimer/Banner"), "25");
  Picture("loyalty_paid");
  ExpectSettled(5000, 25);

  Leave(61);
  Find("LoyaltyTimer/CheckMark");
  ExpectSettled(5000, 35);
  Leave(600);
  Seconds(2);
  Picture("loyalty_used_up");
  EXPECT_EQ(Claims(), 2);
}

TEST_F(LoyaltyTimerTest, AClaimInVainIsNotRepeatedBeforeItsTime) {
  const struct {
    Fault fault;
    // How long the game holds off after such an answer: a minute after the refusal, or what
    // SecondsRemaining says.
    double seconds;
  } CASES[] = {{{.refusal = 403}, 60}, {{.body = R"({"ClaimSuccess": false, "SecondsRemaining": 30})"}, 30}};
  Start({.level = 3});
  ExpectError("status 403");
  for (auto [fault, seconds] : CASES) {
    fault.path = "claimloyaltyversion2";
    server.Fail(fault);
    const std::size_t before = Claims();
    Leave(65);
    Until([&] { return Claims() > before; });
    // One second before the wait ends there is no new claim, and 2 seconds later there is one.
    Seconds(seconds - 1);
    EXPECT_EQ(Claims(), before + 1);
    Seconds(2);
    EXPECT_EQ(Claims(), before + 2);
  }
}

TEST_F(LoyaltyTimerTest, PointsWhoseAnswerWasLostReachTheMeter) {
  Start({.level = 3});
  server.Fail({.path = "claimloyaltyversion2", .noAnswer = true});
  Leave(60);
  Retry();
  Seconds(1);
  ExpectSettled(5000, 25);
}

TEST_F(LoyaltyTimerTest, PointsThatNobodyCouldTellReachTheMeterLater) {
  Start({.level = 3});
  ExpectError("claimloyaltyversion2");
  ExpectError("balances");
  // The points are booked, but the answer cannot be read and the request for the balances fails
  // too; a later attempt has to bring the 25 points within the 32 seconds.
  server.Fail({.path = "claimloyaltyversion2", .body = "{"});
  server.Fail({.path = "balances", .status = 500});
  Leave(60);
  Until([&] { return Sent("balances").size() == 1; });
  Seconds(32);
  ExpectSettled(5000, 25);
}

}  // namespace
}  // namespace Velmora
