/*
 * Works the bet panel of a slot machine by its tab, its text and its buttons, and compares the
 * rung and wager it holds with the chips and the spins that reach the server. Most tests open a
 * machine first and then use the panel that belongs to its page. The chosen rung is kept in the
 * key-value store, which one test overwrites to see how odd values are read back. The last test
 * needs no machine: it feeds the table of default bets by level straight from text.
 */
#include "engine/input/Touches.h"
#include "engine/storage/KeyValueStore.h"
#include "game/events/EventManager.h"
#include "game/slots/betting/DefaultBetsByLevelDataController.h"
#include "game/slots/betting/Popsicle.h"
#include "tests/game/slots/SlotsTest.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using BetPanelTest = SlotsTest;

TEST_F(BetPanelTest, TheBetStepsAlongItsLadderAndIsKept) {
  Open();
  Drag("Popsicle/Message", {0, 80});
  Until([&] { return page->popsicle->IsOpen(); });
  Sees("Play 30 Lines. Press Spin to Play");
  Look("panel_lowest", 0.5);
  // Traced by rungs: minus at the lowest changes nothing, three times plus leads to 3 and minus
  // back to 2. There 30 lines at 20 chips cost 600, and 5,000 chips become 4,400.
  Tap("NP-betLineMinusButton");
  for (int i = 0; i < 3; ++i) Tap("NP-betLinePlusButton");
  Tap("NP-betLineMinusButton");
  EXPECT_EQ(page->GetSpinCost(), 600);
  Spin();
  EXPECT_FALSE(page->popsicle->IsOpen());
  EXPECT_EQ(ChipsAtRest(), 4400);
  Restart();
  Enter();
  EXPECT_EQ(page->GetSpinCost(), 600);
}

TEST_F(BetPanelTest, ItIsPulledOpenAndPushedShutByItsTabAndByItsText) {
  Open();
  // The tab comes round again at the end, to show that a drag by the text leaves it in working
  // order.
  for (const char* handle : {"Popsicle/Grip", "Popsicle/Message", "Popsicle/Grip"}) {
    for (const bool opens : {true, false}) {
      Drag(handle, Pixels({0, opens ? 200.f : -200.f}));
      Seconds(0.5);
      EXPECT_EQ(page->popsicle->IsOpen(), opens) << handle;
      EXPECT_TRUE(CanTap("SpinButton")) << handle;
    }
  }
}

TEST_F(BetPanelTest, OnlyItsTabStandsBeforeTheReels) {
  Open();
  const Vector2 tab = PointOf(Find("Popsicle/Grip"));
  for (const float side : {-400.f, 400.f}) {
    Tap("Popsicle/Grip");
    Until([&] { return page->popsicle->IsOpen(); });
    // The tab has moved with the open panel, so its place is looked up anew. The tap falls level
    // with it but well to one side, where it must shut the panel.
    TapAt(PointOf(Find("Popsicle/Grip")) + Pixels({side, 0}));
    Seconds(0.5);
    EXPECT_FALSE(page->popsicle->IsOpen()) << side;
  }
  // The finger goes down and is never lifted; the spin button has to stay within reach all the
  // same.
  The<Touches>().Press(tab);
  Seconds(1);
  EXPECT_TRUE(CanTap("SpinButton")) << "beside a thumb that rests on the tab";
}

/// "+" comes to where the tab was.
TEST_F(BetPanelTest, OfQuickTapsOnItsTabAllButTheSecondRaiseTheBet) {
  Open();
  const int bet = page->popsicle->BetLineIndex();
  const Vector2 tab = PointOf(Find("Popsicle/Grip"));
  // The first tap opens the panel and the second is swallowed, so the bet is still the old one
  // after both. The third raises it by one and the fourth by two in all.
  for (int taps = 0; taps < 4; ++taps, Seconds(0.2)) {
    TapAt(tab);
    EXPECT_EQ(page->popsicle->BetLineIndex(), bet + std::max(0, taps - 1)) << taps;
  }
}

/// Behind the clouds, where a hasty finger may already be.
TEST_F(BetPanelTest, ItStaysShutWhileItsMachineIsStillBuilt) {
  Start(Regular());
  EventManager::OnTransitionToGame("Rizazed", {}, ViewTransitionType::GAME, false);
  const Ref<Popsicle> panel = Find<Popsicle>();
  // The machine is entered by the bare event, so the panel is caught as soon as it exists; a call
  // to open it then must be ignored.
  panel->PopOpen();
  EXPECT_EQ(panel->GetState(), Popsicle::State::CLOSED);
}

TEST_F(BetPanelTest, AStoredBetIsHeldToTheLadder) {
  Open("Rurezozu", Regular(2000));
  // A stored -1 gives rung 2, but any lower number is not treated like it: -7 gives the lowest
  // rung. 12 lies beyond the ladder and is brought down to 9. The corrected rung is also written
  // back.
  for (const auto& [stored, rung] : {std::pair{-1, 2}, {-7, 0}, {4, 4}, {12, 9}}) {
    The<KeyValueStore>().SetInteger("LastBet", stored);
    page->popsicle->RestoreBetline();
    EXPECT_EQ(page->popsicle->BetLineIndex(), rung) << stored;
    EXPECT_EQ(The<KeyValueStore>().GetInteger("LastBet"), rung);
  }
  // The last case left the panel on the top rung, so plus has nowhere to go and the wager stays at
  // 4,000.
  TapInPanel("NP-betLinePlusButton");
  EXPECT_EQ(page->popsicle->GetWagerPerLine(), 4000);
  Look("panel_highest", 1);
  // From 4,000 a line the bet drops to 50. On 30 lines that is 1,500, which the player's 2,000
  // chips can pay.
  page->popsicle->ReduceBet(30);
  EXPECT_EQ(page->popsicle->GetWagerPerLine(), 50);
}

TEST_F(BetPanelTest, BetMaxSpinsAtOnceAndNothingChangesTheBetOfASpinUnderWay) {
  Open("Rurezozu", Regular(500'000));
  TapInPanel("NP-betMaxButton");
  const Ref<Popsicle> panel = page->popsicle;
  // The handlers are called directly, past any disabled button, and each must refuse while the
  // reels turn.
  panel->OnBetLineMinus();
  panel->OnBetMax();
  panel->OnAutoSpin();
  Tap("Popsicle/Grip");
  Seconds(0.5);
  EXPECT_FALSE(panel->IsOpen());
  EXPECT_EQ(panel->GetWagerPerLine(), 4000);
  // 30 lines at 4,000 cost 120,000, taken once from 500,000.
  EXPECT_EQ(ChipsAtRest(), 380'000);
  EXPECT_EQ(Sent("spin").size(), 1);
}

TEST_F(BetPanelTest, ASpinThatCostsTooMuchBringsAnOfferAndTheMachineStaysThePlayers) {
  Open();
  TapInPanel("NP-betMaxButton");
  Tap("LowFundsDialogV2/CloseButton");
  EXPECT_EQ(ChipsAtRest(), 5000);
  EXPECT_TRUE(Sent("spin").empty());
  UntilGone("LowFundsDialogV2");
  Seconds(0.5);
  // The refused spin has left the bet on the top rung and the panel unlocked, so one step down
  // leads from 4,000 to 2,000.
  TapInPanel("NP-betLineMinusButton");
  EXPECT_EQ(page->popsicle->GetWagerPerLine(), 2000);
}

using DefaultBetsTest = TestWorld;

TEST_F(DefaultBetsTest, TheHighestRungOfTheLevelsLeftBehindCountsAndABrokenFileGivesTheLowest) {
  // The entries are out of order on purpose. A level must be passed, not just reached: level 10
  // still has rung 1, level 11 has 3. At 16 the entry for 15 offers only 2, so the higher 3 from
  // before stands.
  const auto bets = MakeOwned<DefaultBetsByLevelDataController>();
  bets->Read(R"([{"MinLevel": 20, "LineBetIndex": 5}, {"MinLevel": 1, "LineBetIndex": 1},
                 {"MinLevel": 10, "LineBetIndex": 3}, {"MinLevel": 15, "LineBetIndex": 2}])");
  for (const auto& [level, rung] : {std::pair{1, 0}, {10, 1}, {11, 3}, {16, 3}, {21, 5}})
    EXPECT_EQ(bets->GetDefaultLineBetIndexForLevel(level), rung) << level;

  // Text that breaks off also discards the table read before it: level 21 falls from 5 to 0, and
  // one line is logged.
  bets->Read(R"([{"MinLevel": )");
  EXPECT_EQ(bets->GetDefaultLineBetIndexForLevel(21), 0);
  EXPECT_EQ(log.size(), 1);
}

}  // namespace
}  // namespace Velmora
