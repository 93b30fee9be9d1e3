/*
 * Tests the bar of meters and buttons around the pages: which elements a page has, and how chips,
 * loyalty and experience reach their meters. A win raises the balance at once but stays off the
 * meter until its claim is made, so the tests vary the order of Grant or Tell, AddChipClaim,
 * OnClaimChips and a refresh, and read the text through Settled when the roll has ended. Others
 * cover the locked Strip, the bonus buttons and the store's place in the choreography queue.
 */
#include "engine/text/RichText.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/net/models/Balances.h"
#include "game/net/models/Levels.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/ProgressBarController.h"
#include "tests/game/views/TracedPages.h"
#include "tests/support/Balances.h"

namespace Velmora {
namespace {

class HudTest : public TracedPagesTest {
 protected:
  static Ref<PlayerProgressManager> Player() { return PlayerProgressManager::GetInstance(); }

  void StartWithMeters(Newcomer player) {
    StartAtHome(std::move(player));
    // Lets the bar finish sliding in, so that neither a picture nor a tap meets it on the way.
    Seconds(2.1);
  }
  /// After every roll has ended.
  std::string Settled(std::string_view meter) {
    Seconds(2);
    return TextOf(meter);
  }
  /// As an answer of the server brings them, which tells no meter.
  static int Win(std::int64_t chips) {
    // The balance grows here, while the claim records the chips as still under way. Passing the
    // returned id to OnClaimChips is what makes the meter count them.
    Grant(chips);
    return View()->AddChipClaim(chips);
  }
  static void SetLevelRange(int begin, int end) {
    // The level is replaced by a changed copy, so whoever still holds the old LevelInfo keeps its
    // old range.
    const auto level = std::make_shared<LevelInfo>(*Player()->levelInfo);
    level->experienceBegin = begin;
    level->experienceEnd = end;
    Player()->levelInfo = level;
  }
};

TEST_F(HudTest, EachPageHasTheElementsThatItWants) {
  using enum HUDElementType;
  StartAtHome({.level = 3, .chips = 1'250'400, .hasBonusesDue = true});
  // Has to be set before the page is entered, since the elements are chosen on the way in.
  Script().hidden["SingleDeckSubView"] = {PromoBanner, HourlyBonus, VideoAdsBonus, DailyBonus};
  // Left while the bar is still on its way in.
  Seconds(0.5);
  Play("SingleDeck");
  Reaches("SingleDeckSubView");
  Seconds(3);
  for (const char* button : {"BackButton", "SettingsButton", "TOPNAV_BTN_Buy", "TOPNAV_XPMeter"})
    EXPECT_TRUE(CanTap(button)) << button;
  for (const char* button : {"NavSlots", "DailyBonus", "HourlyBonus"}) EXPECT_FALSE(CanTap(button)) << button;
  // A locked view takes taps away from buttons that could be tapped a moment ago. It is unlocked
  // again because the way home needs BackButton.
  EventManager::OnLockView();
  EXPECT_FALSE(CanTap("BackButton") || CanTap("TOPNAV_BTN_Buy"));
  EventManager::OnUnlockView();

  Tap("BackButton");
  Reaches("HomeView");
  Seconds(3);
  EXPECT_FALSE(CanTap("BackButton") || CanTap("VideoAd"));
  EXPECT_TRUE(CanTap("DailyBonus") && CanTap("HourlyBonus"));
  Sees("1,250,400");

  for (const auto& [button, page] : {std::pair("NavSlots", "SlotsView"),
                                     {"NavRewards", "RewardsView"},
                                     {"NavMoreGames", "CrossPromoView"},
                                     {"NavBlackjack", "HomeView"}}) {
    Tap(button);
    Reaches(page);
  }
}

TEST_F(HudTest, ATrillionChipsStayBetweenTheIconAndThePlus) {
  StartWithMeters({.chips = 1'000'000'000'000});
  Sees("1,000,000,000,000");
  Picture("hud_trillion");
  // Thirteen digits and four commas must fit: the text's right edge lies left of the button, and
  // its left edge lies right of the chip.
  const Bounds amount = Find<RichText>("TOPNAV_ChipMeter/Text")->WorldBounds();
  EXPECT_LT(amount.Max().x, Find<Renderer>("TOPNAV_BTN_Buy/Base")->WorldBounds().Min().x);
  EXPECT_GT(amount.Min().x, Find<Renderer>("ChipIcon/Chip")->WorldBounds().Max().x);
}

TEST_F(HudTest, TheLockedStripTellsWhenItOpens) {
  StartWithMeters({.level = 3, .chips = 1'250'400, .hasBonusesDue = true});
  Tap("StripQuest");
  Sees("The Strip opens at level 8");
  EXPECT_FALSE(Pages()->IsTransitioning());
  Seconds(0.5);
  Picture("hud");
  UntilGone("The Strip opens");
}

TEST_F(HudTest, ABonusButtonShowsItsStage) {
  StartWithMeters({.hasBonusesDue = true});
  const auto hourly = Find<ButtonHUDElementController>("HourlyBonus");
  const auto video = Find<ButtonHUDElementController>("VideoAd");
  // The two buttons swap roles. Show(true) brings a button with its glow and Show(false) one
  // without it, but both can be tapped; a hidden one can't.
  hourly->Hide();
  video->Show(true);
  Seconds(1.1);
  EXPECT_TRUE(video->IsShowing() && Has("VideoAd/Glow") && CanTap("VideoAd") && !CanTap("HourlyBonus"));
  Picture("hud_video");
  video->Hide();
  hourly->Show(false);
  Seconds(1.1);
  EXPECT_TRUE(!video->IsShowing() && !Has("HourlyBonus/Glow") && CanTap("HourlyBonus"));
}

TEST_F(HudTest, ChipsAreCountedWhenTheyArriveAndOnlyOnce) {
  StartWithMeters({.chips = 1000});
  const int first = Win(500), second = Win(5'000'000'000);
  EXPECT_EQ(Settled("TOPNAV_ChipMeter"), "1,000");
  EventManager::OnClaimChips(second, true);
  // Announced before the second call with the same id, which must log this error and leave the
  // meter at 1,000 + 5,000,000,000.
  ExpectError(fmt::format("Claimed a invalid id: {}", second));
  EventManager::OnClaimChips(second, true);
  EXPECT_EQ(Settled("TOPNAV_ChipMeter"), "5,000,001,000");
  Picture("hud_rich");

  // A bet shows the balance, which has the first win in it already.
  Stake stake;
  Player()->SpendCredits(100, stake);
  // The bet has already put 1,000 + 500 + 5,000,000,000 - 100 on the meter. Counting the first win
  // now would show its 500 twice.
  EventManager::OnClaimChips(first, false);
  EXPECT_EQ(Settled("TOPNAV_ChipMeter"), "5,000,001,400");

  Win(10);
  Win(20);
  // The id 0 stands for all claims still open, here 10 and 20.
  EventManager::OnClaimChips(0, false);
  EXPECT_EQ(Settled("TOPNAV_ChipMeter"), "5,000,001,430");
  EventManager::OnSpendChips(30);
  // Read without waiting, because spending doesn't roll the meter down.
  EXPECT_EQ(TextOf("TOPNAV_ChipMeter"), "5,000,001,400");
}

TEST_F(HudTest, WhatNeverArrivedIsShownOnTheNextPage) {
  StartWithMeters({.chips = 1000});
  Grant(500, 70);
  // Neither id is kept, so these claims can't be made one by one. The next page must show the
  // balance itself.
  View()->AddChipClaim(500);
  View()->AddLoyaltyClaim(70);
  Tap("NavSlots");
  Reaches("SlotsView");
  EXPECT_EQ(Settled("TOPNAV_ChipMeter"), "1,500");
  EXPECT_EQ(TextOf("TOPNAV_LoyaltyMeter"), "70");
}

TEST_F(HudTest, TheExperienceMeterShowsWholePercentsOfTheLevel) {
  const struct {
    int begin, end, experience, percent;
  } cases[] = {{1000, 2000, 1500, 50},
               {1000, 2000, 1996, 99},
               {1000, 2000, 999, 0},
               {1000, 2000, 2500, 100},
               {1000, 1000, 1000, 100}};
  StartWithMeters({.level = 3});
  for (const auto& [begin, end, experience, percent] : cases) {
    SetLevelRange(begin, end);
    Tell({.experience = experience});
    View()->UpdateMainViewHUDItems();
    EXPECT_EQ(Settled("TOPNAV_XPMeter"), std::to_string(percent) + "% | 3");
    // The bar follows the whole percent too: 0.99 for the second case, not 0.996.
    EXPECT_FLOAT_EQ(Find<ProgressBarController>("TOPNAV_XPMeter")->PercentProgress(), float(percent) / 100);
  }
}

TEST_F(HudTest, AnExperienceClaimRollsToThePercentageNotByItsPoints) {
  StartWithMeters({.level = 3});
  SetLevelRange(1000, 3000);
  Tell({.experience = 1500});
  View()->UpdateMainViewHUDItems();
  // 500 of the level's 2000 points are 25 percent. Adding the claim's 500 on top would give 50.
  EventManager::OnClaimXp(View()->AddXpClaim(500));
  EXPECT_EQ(Settled("TOPNAV_XPMeter"), "25% | 3");
  // 1300 of 2000 points are 65 percent, and the meter gets there without a refresh or a claim. The
  // picture catches it midway.
  Tell({.experience = 2300});
  Seconds(0.3);
  Picture("hud_experience");
  EXPECT_EQ(Settled("TOPNAV_XPMeter"), "65% | 3");
}

TEST_F(HudTest, AStoreThatWasDroppedFromTheQueueCanBeAskedForAgain) {
  StartWithMeters({});
  // Holds the queue for ten minutes, so the store stays waiting and a second request is turned
  // away. Leaving the page drops the first one, which must also clear the way for a new request.
  ChoreographyManager::GetInstance()->AddSequence(After(RealSeconds(600), [] {}));
  const TaskHandle launch = View()->DisplayStore("Test");
  Frames(5);
  EXPECT_TRUE(launch.IsRunning());
  EXPECT_FALSE(View()->DisplayStore("Twice").IsRunning());
  Tap("NavSlots");
  Reaches("SlotsView");
  EXPECT_FALSE(launch.IsRunning());
  EXPECT_TRUE(View()->DisplayStore("Again").IsRunning());
}

TEST_F(HudTest, AClaimThatIsMadeAfterTheMeterWasSetAddsNothing) {
  StartWithMeters({.chips = 1000});
  Grant(500, 70);
  // The refresh already shows 1,500. Claims made after it must not lift the meter to 2,000.
  View()->UpdateMainViewHUDItems();
  EventManager::OnClaimChips(View()->AddChipClaim(500), false);
  EventManager::OnClaimLoyalty(View()->AddLoyaltyClaim(70));
  EXPECT_EQ(Settled("TOPNAV_ChipMeter"), "1,500");
  EXPECT_EQ(TextOf("TOPNAV_LoyaltyMeter"), "70");
}

TEST_F(HudTest, WhatNobodyLetsFlyIsShownAllTheSame) {
  StartWithMeters({.chips = 1000});
  Tell({.credits = 1500, .loyalty = 25});
  EXPECT_EQ(Settled("TOPNAV_LoyaltyMeter"), "0");
  // Nothing is shown after 2 seconds without a claim, but the meter must have caught up by the 9
  // seconds that 2, 5 and 2 add up to.
  Seconds(5);
  EXPECT_EQ(Settled("TOPNAV_LoyaltyMeter"), "25");
  EXPECT_EQ(TextOf("TOPNAV_ChipMeter"), "1,500");
}

TEST_F(HudTest, TheChipIconJumpsOnlyWhenChipsCome) {
  StartWithMeters({.chips = 1000});
  for (const int chips : {1000, 1500}) {
    Tell({.credits = chips});
    EventManager::OnUpdateChipDisplay(true, false);
    Seconds(0.1);
    // Measured 0.1 seconds in, while a jump still has the icon enlarged. The first round tells the
    // old balance again and must leave it at rest.
    EXPECT_EQ(View()->chipsBezierTarget->LocalScale().x > 1.05f, chips > 1000) << chips;
  }
}

TEST_F(HudTest, ALowerBalanceIsShownAtOnce) {
  StartWithMeters({.chips = 1000});
  Tell({.credits = 400});
  // Only a gain waits for its chips to arrive; a loss is read here without a pause.
  EXPECT_EQ(TextOf("TOPNAV_ChipMeter"), "400");
}

}  // namespace
}  // namespace Velmora
