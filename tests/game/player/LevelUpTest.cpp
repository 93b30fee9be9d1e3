/*
 * Plays the player through level-ups and checks what the dialogs show, what the meters read and
 * which unlock events are told. In most table tests ComeNearLevel puts the player just short of a
 * level, the next won hand crosses it, and COLLECT releases the chips and loyalty points to the
 * meters. Announce raises the same event directly, for tests that need no table. The sums rest on
 * one pattern: a table starts with 5,000 chips, a won hand adds the 100 bet, and level N pays 100
 * * N chips and 5 * N points. The later tests cover the next-level dialog and the
 * double-experience bar.
 */
#include <gmock/gmock.h>

#include "game/assets/AssetBundleManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/hud/MeterBuff.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/player/levelup/LevelUpDialogs.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "tests/game/slots/SlotsTest.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/Balances.h"
#include "testserver/Player.h"
#include "testserver/areas/account/Terms.h"

namespace Velmora {
namespace {

// Cards go to player and dealer in turn, player first. A_WIN gives the player T K = 20 against 9 8
// = 17, and A_LOSS gives T 7 = 17 against T 9 = 19, so standing settles either hand.
constexpr std::string_view A_WIN = "TS 9H KD 8C", A_LOSS = "TS TH 7D 9C";

class LevelUpTest : public TableTest {
 protected:
  /// Wins 100 chips with the swing that brings the level.
  void WinUpTo(int level) {
    // The player sits down one level below the target, and ComeNearLevel must run before the hand
    // is dealt. The method returns right after Stand, so the caller meets the dialog while it is
    // still coming up.
    SitDown({.level = level - 1, .levelsUp = true});
    ComeNearLevel(level);
    Bet(100);
    Deal(A_WIN);
    Tap("Stand");
  }

  /// In the lobby, as if an answer had brought it.
  void Announce(int level, int chips) { EventManager::OnLevelUpStart(level, chips, 0, false); }

  std::string Meter(std::string_view name) { return TextOf("TOPNAV_" + std::string(name) + "Meter"); }
};

TEST_F(LevelUpTest, ALevelShowsTheCardOfItsGameAndEveryMeterEndsAtWhatTheServerHas) {
  WinUpTo(7);
  std::vector<std::string> games;
  // Subscribed after the hand is won but before the dialog is collected. The single entry expected
  // at the end shows that the unlock is told after this point and not twice.
  BlackjackEventManager::GameUnlocked.Subscribe(Listener(),
                                                [&](const std::string& game) { games.push_back(game); });
  Sees("You've reached level");
  Seconds(0.7);
  Picture("level-reached");
  EXPECT_FALSE(CanTap("COLLECT")) << "or he never hears of it";
  // COLLECT cannot be tapped yet, and Back at this moment must not throw the dialog away: the
  // game's card still has to follow.
  Back();
  Find("LevelUpDialog/FreeBet");
  Seconds(2);
  Picture("level-game");
  EXPECT_EQ(CardsOnTable(), "T K, 9 8") << "the dealer has played";
  EXPECT_EQ(Meter("Chip"), "5,100") << "the win is there, and the level's chips are not";
  EXPECT_FALSE(Has("Never"));
  Tap("COLLECT");
  Seconds(1.2);
  Picture("level-chips");
  // 5,000 + 100 for the hand + 700 for level 7 = 5,800. The Chip meter read 5,100 before COLLECT,
  // so the level's share arrives just with the tap.
  EXPECT_EQ(ChipsAtRest(), 5800);
  EXPECT_EQ(Meter("Loyalty"), "35");
  EXPECT_EQ(Meter("XP"), "3% | 7");
  EXPECT_EQ(games, std::vector<std::string>{"FreeBet"});
}

TEST_F(LevelUpTest, ALevelIsToldOnceWhateverBecomesOfTheRequestThatBringsIt) {
  // Each row damages the same request in another way. The two rows marked true lose the
  // connection, and those put a dialog with an OK button before the player; the other four must
  // recover without his help.
  const struct {
    const char* what;
    Fault fault;
    bool isAskedToRetry = false;
  } MISHAPS[] = {
      {"the answer is lost", {.noAnswer = true}, true}, {"the request is lost", {.noRequest = true}, true},
      {"the answer says nothing", {.body = "{}"}},      {"refused after acting", {.status = 500}},
      {"refused without acting", {.refusal = 500}},     {"the answer is late", {.delaySeconds = 5}},
  };
  SitDown({.level = 13, .levelsUp = true});
  AllowError("AcknowledgeSwingResolution");
  AllowError("The connection was lost");
  Bet(100);
  int level = 13, chips = 5000;
  // The row is taken by value because its fault gets a path below and the table is const.
  for (auto [what, fault, isAskedToRetry] : MISHAPS) {
    SCOPED_TRACE(what);
    ComeNearLevel(++level);
    fault.path = "AcknowledgeSwingResolution";
    server.Fail(fault);
    Play(A_WIN, "Stand");
    if (isAskedToRetry) Tap("InformationDialog/OKButton");
    Sees("You've reached level");
    Tap("COLLECT");
    // The total is carried from row to row, and the macro evaluates its arguments once, so the
    // addition inside it is sound. The first row reaches level 14: 5,000 + 100 + 1,400 = 6,500.
    // The second reaches 15: 6,500 + 100 + 1,500 = 8,100. A reward paid twice or dropped would
    // upset the rows after it too.
    EXPECT_EQ(ChipsAtRest(), chips += 100 + 100 * level);
    EXPECT_TRUE(Meter("XP").ends_with(std::to_string(level)));
    EXPECT_FALSE(Has("LevelUpDialog"));
  }
}

TEST_F(LevelUpTest, ItsPointsFlyToTheirMeterOnce) {
  WinUpTo(14);
  Find("LevelUpDialog");
  Seconds(1.5);
  Picture("level-points");
  EXPECT_THAT(TextOf("LoyaltyAmountText"), testing::EndsWith("70"));
  EXPECT_EQ(Meter("Loyalty"), "0");
  Tap("COLLECT");
  UntilGone("LevelUpDialog");
  Picture("level-points-fly");
  // The dialog is gone but the meter must still read 0. It may change to 5 * 14 = 70 after the
  // chips have come to rest, which is why the final check waits for both.
  EXPECT_EQ(Meter("Loyalty"), "0") << "they are on their way";
  ChipsAtRest();
  Seconds(3);
  EXPECT_EQ(Meter("Loyalty"), "70");
}

TEST_F(LevelUpTest, ACardThatOpensByItsClickActionLeadsToItsGameToo) {
  WinUpTo(13);
  Tap("LevelUpDialog/VideoPoker");
  Sees("Jacks or Better");
  // COLLECT was not tapped, yet the level's chips must be there: 5,000 + 100 + 1,300 = 6,400.
  Until([&] { return CanTap("BetMaxButton") && Meter("Chip") == "6,400"; });
}

TEST_F(LevelUpTest, TheCardLeadsToItsGameAndNoChipIsLostOnTheWay) {
  WinUpTo(7);
  Tap("LevelUpDialog/FreeBet");
  Sees("READY TO PLAY");
  // The first tap on the card turns it to READY TO PLAY, and the second one leaves for the game.
  Tap("LevelUpDialog/FreeBet");
  UntilGone("LevelUpDialog");
  // The old table has to be gone as well, or the meter could be read before the change of view.
  // The chips are 5,000 + 100 + 700.
  Until([&] { return !table && CanTap("BackButton") && Meter("Chip") == "5,800"; });
}

TEST_F(LevelUpTest, TheStripsCardLeadsThereAndBackToATableWithItsMeter) {
  WinUpTo(8);
  int told = 0;
  BlackjackEventManager::StripUnlocked.Subscribe(Listener(), [&] { ++told; });
  Tap("LevelUpDialog/Strip");
  Sees("Challenges all over town");
  Tap("LevelUpDialog/Strip");
  Tap("StripWelcomeDialog/OKButton");
  EXPECT_EQ(Meter("Chip"), "5,900");
  EXPECT_EQ(told, 1);
  Sees("LANTERN ROW #1");
  Tap("Play Now");
  // The table from SitDown was left behind on the way to the Strip, so the fixture's member is
  // pointed at the view that Play Now opened before the next bet.
  table = Find<BlackjackSubView>();
  Bet(100);
  Play(A_WIN, "Stand");
  Find("challengeAccumulator");
  EXPECT_EQ(ChipsAtRest(), 6000);
  EXPECT_FALSE(Shows("The Strip Is Open!"));
}

TEST_F(LevelUpTest, WhoTicksTheBoxLevelsUpWithoutADialogFromThenOn) {
  WinUpTo(16);
  Tap("Never");
  Look("level-never");
  Tap("COLLECT");
  EXPECT_EQ(ChipsAtRest(), 5100 + 1600);
  ComeNearLevel(17);
  Play(A_WIN, "Stand");
  // Level 17 pays 1,700 with no dialog and no COLLECT. The two hands make 5,200, and the points
  // add up to 80 + 85 = 165.
  EXPECT_EQ(ChipsAtRest(), 5200 + 1600 + 1700);
  Until([&] { return Meter("XP").ends_with("17") && Meter("Loyalty") == "165"; });
}

TEST_F(LevelUpTest, EachLevelShowsAndAnnouncesWhatItUnlocks) {
  using Hub = BlackjackEventManager;
  // Level 30 is just the backdrop. The levels under test come from Announce, and the tutorial
  // steps are set by hand for each case.
  Start({.level = 30});
  std::string told;
  for (const auto& [event, name] : {std::pair{&Hub::SeatRightUnlocked, "right "},
                                    {&Hub::SeatLeftUnlocked, "left "},
                                    {&Hub::CollectiblesUnlocked, "cards "},
                                    {&Hub::BoldPlayUnlocked, "bold "},
                                    {&Hub::AutoBetUnlocked, "auto "},
                                    {&Hub::StripUnlocked, "strip "}})
    event->Subscribe(Listener(), [&told, name] { told += name; });
  // The two last columns list the events told after a collected dialog and with dialogs switched
  // off. They differ where a dialog matters: level 3 tells both seats after it but just the left
  // one without, and level 6 tells auto-bet just after it. Level 9 has the Strip step pending too
  // and must stay silent.
  const struct {
    int level;
    std::vector<TutorialStep> untaught;
    const char *shown, *afterDialog, *withoutDialog;
  } CASES[] = {
      {3, {TutorialStep::SeatRight, TutorialStep::SeatLeft}, "YouveReachedLevelText", "right left ", "left "},
      {4, {TutorialStep::Collectibles}, "CollectiblesUnlockAward", "cards ", "cards "},
      {6, {TutorialStep::AutoBet}, "AutoBetUnlockAward", "auto ", ""},
      {8, {TutorialStep::Strip}, "StripUnlockAward/Strip", "strip ", "strip "},
      {9, {TutorialStep::Strip}, "GameUnlockAward/Rizazed", "", ""},
  };
  for (const auto& [level, untaught, shown, afterDialog, withoutDialog] : CASES) {
    SCOPED_TRACE(level);
    const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
    for (const TutorialStep step : untaught)
      tutorials->SetTutorialStepState(step, TutorialStepState::PENDING);
    LEVEL_UP_DIALOGS.Set(true);
    Announce(level, 100);
    Seconds(2.5);
    Find(shown);
    Picture("level-" + std::to_string(level));
    Tap("COLLECT");
    UntilGone("LevelUpDialog");
    // The exchange empties the record as it reads it, so the second half of the case starts clean.
    EXPECT_EQ(std::exchange(told, ""), afterDialog);
    LEVEL_UP_DIALOGS.Set(false);
    Announce(level, 100);
    // An absent dialog proves little right away, so the test allows more time than the 2.5 seconds
    // given above to the one that does appear.
    Seconds(3);
    EXPECT_FALSE(Has("LevelUpDialog"));
    EXPECT_EQ(std::exchange(told, ""), withoutDialog);
    // The steps are marked complete again so that they do not stay pending in the next case.
    for (const TutorialStep step : untaught)
      tutorials->SetTutorialStepState(step, TutorialStepState::COMPLETE);
  }
}

TEST_F(LevelUpTest, WhoClimbsAtOneTableIsTaughtEachNewThingThereAndEndsOnTheStrip) {
  // No bet is placed here: the callers put chips down once and the stake is used again for the
  // following hands. Each call ends with COLLECT, after which the caller deals with the lesson of
  // that level.
  const auto climbTo = [this](int level) {
    ComeNearLevel(level);
    Deal(A_WIN);
    Tap("Stand");
    Tap("COLLECT");
  };
  const auto passShroud = [this] {
    Find("TutorialShroud");
    Seconds(2);
    // The tap goes to a bare point on the screen, not to a named control. Waiting until the shroud
    // is gone keeps the next hand from starting under it.
    TapAt({100, 360});
    UntilGone("TutorialShroud");
  };
  SitDown({.level = 2, .levelsUp = true});
  Bet(100);
  climbTo(3);
  Tap("LET'S PLAY");
  Until([] { return BlackjackTutorialManager::GetInstance()->IsTutorialComplete(TutorialStep::SeatRight); });
  Bet(100, LEFT);
  climbTo(4);
  Tap("GOT IT");
  Find("collectibleAccumulator");
  ChipsAtRest();
  climbTo(5);
  passShroud();
  Find("BoldPlayMeter(Clone)");
  ChipsAtRest();
  climbTo(6);
  Sees("Hold Rebet for Auto-Bet");
  passShroud();
  climbTo(7);
  // Five hands were won, for levels 3 to 7: 5,000 + 500 + 2,500 = 8,000.
  EXPECT_EQ(ChipsAtRest(), 5000 + 5 * 100 + 300 + 400 + 500 + 600 + 700);
  climbTo(8);
  Tap("Let's Go!");
  Find("Challenges/mePin");
}

/// The swing holds the Strip's invitation back, which would lead away before the cards are shown.
TEST_F(LevelUpTest, NewTermsInTheMiddleOfASwingLetNoOtherNewsIntoIt) {
  SitDown({.level = 7, .levelsUp = true});
  Bet(100);
  ComeNearLevel(8);
  server.WithPlayer([](ServerSide::Player& player) { player.State<ServerSide::Terms>().arePending = true; });
  ExpectError("Deal");
  server.Fail({.path = "Deal", .refusal = 401});
  // An ace and a king make a blackjack, so the hand ends without a tap on Stand. The first request
  // for a deal is refused, which brings the terms dialog between the tap and the cards.
  server.DealNext("AS 9H KD 8C");
  Tap("UIBet/Deal");
  Tap("GDPRDialog/OKButton");
  Tap("COLLECT");
  Tap("Let's Go!");
  // The interruption must not make the client report the finished swing twice.
  EXPECT_EQ(Sent("AcknowledgeSwingResolution").size(), 1u);
}

TEST_F(LevelUpTest, TheNextLevelsDialogLeadsToTheRewards) {
  Start({.level = 20});
  Tap("TOPNAV_XPMeter");
  Tap("REWARDS");
  Tap("StandInSheet/Allow");
  EXPECT_FALSE(Has("LevelUpEducationDialog"));
}

TEST_F(LevelUpTest, AGameWithoutACardLeavesTheButtonWorking) {
  Start();
  // Pairs level 7 with a game that has no card data. The lookup logs the expected error, and the
  // dialog has to stay usable without the card.
  BlackjackGameManager::GetInstance()->unlockables.games = {{7}, {"Roulette"}};
  ExpectError("No menu card data found for game name: Roulette");
  Announce(7, 0);
  Sees("You've unlocked");
  Tap("COLLECT");
  UntilGone("LevelUpDialog");
}

TEST_F(LevelUpTest, ADialogThatIsClosedWithoutItsChipsHoldsNothingUp) {
  Start();
  Announce(14, 100);
  BlackjackEventManager::OnLadyLuckBonus(2500);
  const Ref<Dialog> dialog = Find<BlackjackLevelUpDialog>();
  Seconds(1);
  // Closes the dialog in code, so its chips are never collected. The bonus raised behind it must
  // still get its turn.
  dialog->OnClose(true);
  Sees("2,500");
}

TEST_F(LevelUpTest, TheNextDialogWaitsForTheChipsOfTheLevel) {
  Start();
  Announce(14, 100);
  BlackjackEventManager::OnLadyLuckBonus(2500);
  Tap("COLLECT");
  UntilGone("LevelUpDialog");
  Seconds(0.5);
  // The dialog is gone, but for at least half a second the level's chips hold back the next one.
  // The Find below then waits for it to come.
  EXPECT_FALSE(Has("LadyLuckDialog"));
  Find("LadyLuckDialog");
}

/// The answer has come, and its cards are still on their way.
TEST_F(LevelUpTest, ALevelThatIsWonAtPokerIsToldAlsoToWhoLeavesAtOnce) {
  Start({.level = 21, .levelsUp = true});
  BlackjackGameManager::GetInstance()->gameID = "VideoPoker";
  EventManager::OnTransitionToGame("VideoPoker", {}, ViewTransitionType::GAME, false);
  Tap("BettingUI/Deal");
  Seconds(2);
  // Set between the two taps, so it is the answer to the second one that brings level 22. Back
  // follows half a second later, before the cards are shown.
  ComeNearLevel(22);
  Tap("BettingUI/Deal");
  Seconds(0.5);
  Back();
  Tap("LevelUpDialog/OKButton");
  Find("HomeView");
  SettledChips();
  EXPECT_EQ(Meter("XP"), "0% | 22");
}

TEST_F(LevelUpTest, ThreeLossesBringLadyLuckAndHerChips) {
  SitDown({.level = 30, .chips = 1000, .meetsLadyLuck = true});
  Bet(100);
  Play(A_LOSS, "Stand");
  Play(A_LOSS, "Stand");
  Deal(A_LOSS);
  Tap("Stand");
  Sees("Lady Luck");
  Seconds(1);
  Back();
  Picture("lady-luck");
  EXPECT_EQ(Meter("Chip"), "700");
  Tap("COLLECT");
  // Three lost bets take 1,000 down to 700, and the bonus gives the 300 back. Back, pressed
  // earlier while her dialog was up, must not have cost the player those chips.
  EXPECT_EQ(ChipsAtRest(), 1000);
  EXPECT_FALSE(Has("ChipEffect"));
}

TEST_F(SlotsTest, ALevelThatComesWithAWinIsCountedOnce) {
  Open("Rurezozu", {.level = 13, .levelsUp = true});
  ComeNearLevel(14);
  Rig({"HUGE"});
  Tap("SpinButton");
  Tap("LevelUpDialog/OKButton");
  ChipsAtRest();
  Picture("level-slots");
  // 14 and not 15: the win and the level arrive together, and the level must be added once.
  EXPECT_EQ(TextOf("XPIcon"), "14");
}

// One case for the dialog behind the XP meter. The award is that of the level after the current
// one: from level 2 it is 300 chips and 15 points for level 3, from 20 it is 2,100 and 105 for
// level 21. Level 30 has no next level and shows a closing text instead.
struct NextLevel {
  int level;
  const char *text, *shown, *award;
};
struct NextLevelTest : GameTest, testing::WithParamInterface<NextLevel> {};
INSTANTIATE_TEST_SUITE_P(
    , NextLevelTest,
    testing::Values(NextLevel{2, "750 XP to your next level and its rewards", "SeatUnlockAward", "300   15"},
                    NextLevel{4, "1,750 XP to your next level and", "BoldPlayUnlockAward", "500   25"},
                    NextLevel{9, "4,250 XP to your next level and", "GameUnlockAward/Progressive",
                              "1,000   50"},
                    NextLevel{20, "9,750 XP to your next level", "CenterVIPIcon", "2,100   105"},
                    NextLevel{30, "More Levels Coming Soon!", "CenterVIPIcon", ""}));

TEST_P(NextLevelTest, ATapOnTheMeterTellsWhatComes) {
  Start({.level = GetParam().level});
  Tap("TOPNAV_XPMeter");
  Sees(GetParam().text);
  Find(GetParam().shown);
  Sees(GetParam().award);
  Seconds(1.5);
  Picture("next-level-" + std::to_string(GetParam().level));
  Tap("Never");
  // The box in this dialog writes the same setting that decides whether level-up dialogs appear.
  EXPECT_FALSE(LEVEL_UP_DIALOGS.IsOn());
  Back();
  UntilGone("LevelUpEducationDialog");
}

TEST_F(LevelUpTest, TheChipsOfALevelFartherOffStandAlone) {
  Start({.level = 4});
  // Works on a copy and publishes it through the event, so the info held by the manager is not
  // altered behind its back.
  LevelInfo info = *PlayerProgressManager::GetInstance()->levelInfo;
  info.levelUpTeaser = LevelUpTeaser{.level = 25, .advertisedChipAward = 12'500};
  EventManager::OnLevelInfoUpdate(std::make_shared<LevelInfo>(info));
  Tap("TOPNAV_XPMeter");
  Sees("Level 25 pays");
  EXPECT_THAT(TextOf("ChipAmountText"), testing::EndsWith("12,500"));
  Look("next-level-farther");
}

class DoubleExperienceBarTest : public GameTest {
 protected:
  void StartWithBuff(double seconds) {
    Start({.level = 5});
    const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
    Until([&] { return CanTap("TOPNAV_XPMeter"); });
    // The end of the buff is given in server time and must be set before the controller is asked
    // to check, as the check is what brings up the bar.
    bonuses->SetBuffTime(BuffTypes::DoubleXP, bonuses->GetServerTime() + TimeSpan::FromSeconds(seconds));
    BlackjackXPMeterBuffController::Find()->CheckForDoubleXPBuff();
  }
};

TEST_F(DoubleExperienceBarTest, AMeterWithoutOneShowsNothing) {
  StartWithBuff(100);
  const auto bare = NewObject("Meter")->Add<BlackjackXPMeterBuffController>();
  // The buff is running, so it is the missing bar on this bare object that leaves nothing to show.
  // The controller of the real meter must be unaffected.
  bare->ShowBuff();
  EXPECT_FALSE(bare->IsBuffShowing());
  EXPECT_FALSE(bare->GetBuffIcon());
  EXPECT_TRUE(BlackjackXPMeterBuffController::Find()->GetBuffIcon()->IsActiveInScene());
}

TEST_F(DoubleExperienceBarTest, ItCountsDownAndGoes) {
  StartWithBuff(3);
  // The largest unit that fits is shown, rounded down: 183,600 seconds are 51 hours, so 2 Days,
  // and 104,400 are 29 hours, so 1 Day. Below an hour it is minutes and seconds, 245 being 4:05.
  for (const auto& [seconds, text] : {std::pair{183'600, "2 Days"},
                                      {104'400, "1 Day"},
                                      {10'800, "3 Hours"},
                                      {3'600, "1 Hour"},
                                      {245, "4:05 Minutes"}})
    EXPECT_EQ(DoubleXPRewardTimer::TextFor(TimeSpan::FromSeconds(seconds)), text);
  Sees("0:01 Minutes");
  Picture("double-xp");
  Sees("Expired!");
  UntilGone("BarObject");
}

TEST_F(DoubleExperienceBarTest, WhatIsLeftBurstsIntoChipsAndTheBarCanComeAgain) {
  StartWithBuff(300);
  Seconds(0.5);
  // Remembered before the conversion plays, to be compared with the bar's place when it is shown
  // again.
  const Vector3 place = Find("BarObject")->LocalPosition();
  // The chips are added to the balance before the event tells of them, so the meter can end at
  // 5,000 + 1,000.
  Grant(1000);
  EventManager::OnDoubleXPBonusChipsAwarded(1000);
  Seconds(1.3);
  EXPECT_TRUE(Shows("4:59 Minutes"));
  Picture("double-xp-middle");
  Sees("1,000 Chips");
  Seconds(0.6);
  Picture("double-xp-chips");
  UntilGone("BarObject");
  Sees("6,000");

  const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
  EXPECT_FALSE(bonuses->IsBuffActive(BuffTypes::DoubleXP));
  bonuses->SetBuffTime(BuffTypes::DoubleXP, bonuses->GetServerTime() + TimeSpan::FromHours(2.5));
  BlackjackXPMeterBuffController::Find()->ShowBuff();
  Sees("2 Hours");
  Seconds(0.5);
  EXPECT_EQ(Find("BarObject")->LocalPosition(), place);
}

TEST_F(DoubleExperienceBarTest, AConversionWhoseShowCannotBeLoadedStillEndsTheBar) {
  StartWithBuff(300);
  // With a cached bundle no request would be made and the fault would not strike. It is set for
  // ten requests so that repeated attempts fail as well.
  AssetBundleManager::GetInstance()->DeleteAllCachedBundles();
  server.Fail({.path = "dailybonus.bundle", .refusal = 404, .times = 10});
  ExpectError("dailybonus");
  EventManager::OnDoubleXPBonusChipsAwarded(1000);
  UntilGone("BarObject");
}

}  // namespace
}  // namespace Velmora
