/*
 * Starts the game with a chosen player and checks that the manager singletons report the state
 * handed to Start. Each test calls Start before it asks for a manager, then some change the
 * process, the time zone, the clock or the room to see which values hold and which move.
 */
#include "game/collectibles/CollectibleManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "tests/support/DeviceZone.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

using AfterTheStartTest = GameTest;

TEST_F(AfterTheStartTest, TheGameKnowsThePlayerAndWhatIsOpenToHim) {
  Start({.level = 5, .chips = 1234, .loyalty = 56});
  const auto player = PlayerProgressManager::GetInstance();
  EXPECT_EQ(player->CreditsBalance(), 1234);
  EXPECT_EQ(player->LoyaltyBalance(), 56);
  EXPECT_EQ(player->ExperienceBalance(), 4000);
  EXPECT_EQ(player->currentLevel, 5);
  EXPECT_EQ(player->finalLevel, 30);
  EXPECT_TRUE(player->IsInPromoGroup("sample", "A"));
  EXPECT_EQ(player->unlockedGames, std::vector<std::string>{"SingleDeck"});

  const auto game = BlackjackGameManager::GetInstance();
  EXPECT_TRUE(game->IsSeatLeftUnlocked() && game->IsBoldPlayUnlocked());
  EXPECT_FALSE(game->IsAutoBetUnlocked() || game->IsStripUnlocked());
  EXPECT_TRUE(game->IsAutoBetUnlockedAtLevel(6));
  EXPECT_EQ(game->GetGameUnlockedAtLevel(7), "FreeBet");

  // The code is copied into a string because it has to outlive the relaunch, after which the
  // manager is asked for afresh. It must not be empty, or two missing codes would compare as
  // equal.
  const std::string supportCode = player->accountSupportCode;
  EXPECT_NE(supportCode, "");
  Relaunch();
  EXPECT_EQ(PlayerProgressManager::GetInstance()->accountSupportCode, supportCode);
}

TEST_F(AfterTheStartTest, BonusesFallDueByTheServersClockWhereverTheDeviceIs) {
  const DeviceZone farEast("JST-9");
  Start();
  const auto bonuses = TimedBonusManager::GetInstance();
  EXPECT_NEAR(bonuses->SecondsToHourlyBonus(), 300, 10);
  EXPECT_NEAR(bonuses->GetSecondsUntilDailyBonusIsReady(), 900, 10);
  // The zone jumps from nine hours ahead of UTC to ten behind it. A countdown that read local time
  // would be off by hours, whereas the daily one drops just by the time away: 900 - 301 = 599,
  // within 10 of 600.
  const DeviceZone farWest("HST10");
  Leave(301);
  EXPECT_TRUE(bonuses->CanShowHourlyBonus());
  EXPECT_NEAR(bonuses->GetSecondsUntilDailyBonusIsReady(), 600, 10);
}

TEST_F(AfterTheStartTest, TheJackpotsCountersRun) {
  Start();
  const auto jackpots = BlackjackProgressiveController::GetInstance();
  EXPECT_EQ(jackpots->getMaximumProgressiveValue(), "Rizazed");
  EXPECT_EQ(jackpots->getProgressiveActualValue("Progressive_2"), 5000);
  const std::int64_t shown = jackpots->getProgressiveValue("Progressive_2");
  EXPECT_NEAR(shown, 4000, 200);
  Seconds(1);
  // The displayed value trails the actual 5000 and climbs by about 25 a second, so the check is
  // relative to the reading taken before the wait.
  EXPECT_NEAR(jackpots->getProgressiveValue("Progressive_2"), shown + 25, 5);
}

TEST_F(AfterTheStartTest, TheOpenRoomsSetTheLimits) {
  Start({.rooms = 2});
  const auto rooms = CollectibleManager::GetInstance();
  EXPECT_EQ(rooms->GetRoomMinBet(), 10);
  EXPECT_EQ(rooms->GetRoomMaxBet(), 2500);
  // The extra parentheses keep the macro from splitting the braced list at its commas.
  EXPECT_EQ(rooms->GetRoomChipValues(), (std::vector{10, 100, 500, 1000}));
  EXPECT_EQ(rooms->GetNextUnlockRoomId("SingleDeck"), 3);
  EXPECT_TRUE(rooms->IsRoomUnlocked("SingleDeck", "tarnhold"));
  EXPECT_FALSE(rooms->IsRoomUnlocked("SingleDeck", "carnivelle"));
  EXPECT_FALSE(rooms->IsRoomUnlocked("FreeBet", "corvel"));
  EXPECT_EQ(rooms->GetRoomSideBet(), 0);
  // The side bet reads 0 until a room is current. This is an ASSERT because the last check means
  // nothing if the room was refused.
  ASSERT_TRUE(BlackjackGameManager::GetInstance()->SetCurrentRoomByName("Tarnhold", "SingleDeck"));
  EXPECT_EQ(rooms->GetRoomSideBet(), 10);
}

}  // namespace
}  // namespace Velmora
