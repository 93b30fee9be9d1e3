/*
 * Checks the clock arithmetic and the request flow of the timed bonuses against scripted HTTP
 * answers. The fixture raises a server time of noon, makes the daily bonus due 15 minutes later,
 * and lets callbacks and event subscribers push words into one diary, so a single string
 * comparison proves what happened and in which order. Reading the diary also empties it. A call on
 * the daily controller comes first, and ServerSays then delivers the answer to its request.
 */
#include "engine/value/json/ModelTable.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/EventManager.h"
#include "game/player/TimedBonusManager.h"
#include "tests/game/net/operations/OperationsTest.h"

namespace Velmora {
namespace {

const DateTime SERVER_NOON(2030, 6, 1, 12, 0, 0, DateTime::Zone::Utc);

class TimedBonusTest : public OperationsTest {
 protected:
  Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
  DailyBonusClientController& daily = bonuses->DailyBonusController();
  const DailyBonusClientController::Success paid = [this](const DailyBonusPrize& prize) {
    diary.push_back(prize.grandTotalChipReward.Text());
  };
  const Callback<> failed = [this] { diary.push_back("failed"); };

  TimedBonusTest() {
    NetworkManager::OnGetServerTime.Raise(SERVER_NOON);
    daily.SetData({.day = 1,
                   .currentDailyBonusGoal = {.swings = 12},
                   .nextDailyBonusAvailable = SERVER_NOON + TimeSpan::FromMinutes(15)});
  }

  void ServerSays(std::string json) {
    Answer({ScriptedHttp::Success(std::move(json))});
    Frames(3);
  }
  // Takes a box as far as the server's answer; the pick then still waits for its confirmation. An
  // `upgrade` above `chips` is what makes an upgrade possible: with 1500 for both, asking for one
  // fails.
  void Pick(int chips, int upgrade) {
    daily.SelectDailyBonusPrize(paid, failed);
    ServerSays(
        Json::Object(
            {{"BaseChipReward", chips}, {"GrandTotalChipReward", chips}, {"UpgradeBaseChipAmount", upgrade}})
            .Write());
  }
};

TEST_F(TimedBonusTest, TheServersClockIgnoresTheDevicesAndRunsOnWhileTheDeviceSleeps) {
  // 15:00 at +02:00 is 13:00 UTC, an hour after SERVER_NOON, so one second later 3599 seconds are
  // left.
  bonuses->SetHourlyBonus(*DateTime::Parse("2030-06-01T15:00:00+02:00"));
  EventManager::OnDoubleXPBuffUntil(SERVER_NOON + TimeSpan::FromMinutes(10));
  world.deviceClock = [] { return DateTime(2040, 1, 1).Ticks(); };
  Seconds(1);
  EXPECT_NEAR(bonuses->SecondsToHourlyBonus(), 3599, 0.02);
  EXPECT_NEAR(daily.GetSecondsUntilDailyBonus(), 899, 0.02);
  EXPECT_NEAR(bonuses->SecondsUntilBuffExpires(BuffTypes::DoubleXP), 599, 0.02);

  constexpr BuffTypes NO_BUFF{1};
  // Its end lies two hours ahead, but for this value that must have no effect.
  bonuses->SetBuffTime(NO_BUFF, SERVER_NOON + TimeSpan::FromHours(2));
  EXPECT_FALSE(bonuses->IsBuffActive(NO_BUFF));

  // Time slept through adds to the second already passed: 3601 seconds lie beyond the ends at
  // 3600, 900 and 600, and what is left stops at 0 instead of going negative.
  world.clock.skippedTime += 3600;
  EXPECT_TRUE(bonuses->CanShowHourlyBonus());
  EXPECT_EQ(daily.GetSecondsUntilDailyBonus(), 0);
  EXPECT_FALSE(bonuses->IsBuffActive(BuffTypes::DoubleXP));
  EXPECT_EQ(bonuses->SecondsUntilBuffExpires(BuffTypes::DoubleXP), 0);
}

// Due includes the exact moment, while a period excludes both its ends. This needs now to equal
// SERVER_NOON to the tick, so nothing here may let a frame pass.
TEST_F(TimedBonusTest, ABonusIsDueAtItsMomentAndAPeriodBeginsAfterIt) {
  const TimeSpan tick(1);
  bonuses->SetHourlyBonus(SERVER_NOON);
  EXPECT_TRUE(bonuses->CanShowHourlyBonus());
  EXPECT_FALSE(bonuses->IsBetweenDates(SERVER_NOON, SERVER_NOON + tick));
  EXPECT_FALSE(bonuses->IsBetweenDates(SERVER_NOON - tick, SERVER_NOON));
  EXPECT_TRUE(bonuses->IsBetweenDates(SERVER_NOON - tick, SERVER_NOON + tick));
}

TEST_F(TimedBonusTest, TheOverlayIsAskedForWhenTheQuestIsDoneAndTheBonusDue) {
  ChoreographyManager::GetInstance()->ReleaseChoreographyByPriority();
  TimedBonusManager::DailyBonusViewShow.Subscribe(player, [this] { diary.push_back("show"); });
  const auto report = [this](int hands) {
    EventManager::OnDailyBonusProgressUpdate(std::make_shared<DailyBonusProgress>(hands, hands >= 12));
    Frames(5);
    return Diary();
  };
  // The quest is done, but the 15 minutes are not over. The 900 seconds below end them, and then
  // 11 hands are one too few.
  EXPECT_EQ(report(12), "");
  world.clock.skippedTime += 900;
  EXPECT_EQ(report(11), "");
  EXPECT_EQ(report(12), "show");
}

TEST_F(TimedBonusTest, APickStaysDueUntilItIsConfirmedAndThenTheNextDayBegins) {
  EventManager::DailyBonusComplete.Subscribe(player, [this] { diary.push_back("complete"); });
  Pick(500, 1000);
  // The fixture's 15 minutes have not passed, yet an unconfirmed pick counts as due.
  EXPECT_EQ(daily.GetSecondsUntilDailyBonus(), 0);
  // Held across the confirmation to prove that the next day arrives as a new object and leaves
  // this one at day 1.
  const auto shown = daily.dailyBonusStateData;
  daily.ConfirmDailyBonusPrize(paid, failed);
  ServerSays(R"({"Day": 2, "NextDailyBonusAvailable": "2030-06-02T12:00:00Z"})");
  // The answer names no reward, so the second 500 comes from the pick; the event is raised before
  // the callback.
  EXPECT_EQ(Diary(), "500, complete, 500");
  EXPECT_GT(daily.GetSecondsUntilDailyBonus(), 86'000);
  EXPECT_EQ(shown->day, 1);

  Pick(500, 1000);
  bonuses->VideoAdCompletedSuccessfullyForUpgrade();
  daily.UpgradeDailyBonusPrizeAndConfirm(paid, failed);
  ServerSays(R"({"Day": 3, "NextDailyBonusAvailable": "2030-06-03T12:00:00Z",
                 "LastDailyBonusReward": {"GrandTotalChipReward": 1000}})");
  EXPECT_EQ(Diary(), "500, complete, 1000");
  EXPECT_EQ(The<KeyValueStore>().GetInteger(daily.VIDEO_WATCHED_KEY), 0);
  EXPECT_EQ(Requests(),
            "POST dailybonus/collect, POST dailybonus/finalresult, POST dailybonus/collect, POST "
            "dailybonus/upgrade");
}

TEST_F(TimedBonusTest, WhatMakesNoSenseFailsAtOnceAndIsNotSent) {
  daily.ConfirmDailyBonusPrize(paid, failed);
  daily.UpgradeDailyBonusPrizeAndConfirm(paid, failed);
  Pick(1500, 1500);
  daily.UpgradeDailyBonusPrizeAndConfirm(paid, failed);
  Frames(3);
  EXPECT_EQ(Diary(), "failed, failed, 1500, failed");
  EXPECT_EQ(Requests(), "POST dailybonus/collect");
}

TEST(DailyBonusStateTest, TheOtherBoxesAreNumberedAroundThePick) {
  DailyBonusState day({.currentDailyBonusGoal = {.swings = 12, .goalProgress = 12}});
  // Sorted, the prizes are 10, 20 and 30; the picked 20 has level 4, so its neighbours get 3 and
  // 5.
  day.PrizeSelected({.potentialPrizeValues = {30, 10, 20}, .baseChipReward = 20, .prizeLevel = 4});
  EXPECT_EQ(day.potentialNextDailyBonusReward.baseChipReward, 20);
  EXPECT_EQ(day.GetOtherPrizes(), (std::vector<OtherDailyBonusPrize>{{10, 3}, {30, 5}}));
  // 5 lies below both prizes, so they are numbered 1 and 2.
  day.PrizeSelected({.potentialPrizeValues = {30, 10}, .baseChipReward = 5});
  EXPECT_EQ(day.GetOtherPrizes(), (std::vector<OtherDailyBonusPrize>{{10, 1}, {30, 2}}));
}

}  // namespace
}  // namespace Velmora
