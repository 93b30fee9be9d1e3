/*
 * Sends a player with 5 chips down the roads that lead from an empty purse to the store, the
 * low-funds offer and the free chips, and checks what he is offered, how often, and what he owns
 * in the end. Several tests loop over cases in one run: they set his credits on the server, call
 * Restart so that the game begins with them, and walk the dialogs with TapAll.
 */
#include "engine/value/Text.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/game/table/TableTest.h"
#include "testserver/Casino.h"

namespace Velmora {
namespace {

/// He has 5 chips, with which he can't bet anywhere.
class BrokeTest : public TableTest {
 public:
  // Changes the server's record alone. A game that is already running isn't told, which is why a
  // Restart follows in each loop that uses it.
  void HasOnTheServer(int chips) {
    server.WithPlayer([&](ServerSide::Player& player) { player.credits = chips; });
  }
  // Takes the names to tap in order, separated by "|". After a failure the rest is skipped, so the
  // first step that went wrong is the one to look at.
  void TapAll(std::string_view steps) {
    for (const std::string_view step : Split(steps, "|")) {
      if (!HasFailure()) Tap(step);
    }
  }
  // Looks every tenth of a second, because a dialog that came and went in between would escape a
  // single look at the end.
  void ExpectNoOfferFor(double seconds) {
    for (double passed = 0; passed < seconds && !HasFailure(); passed += 0.1) {
      Seconds(0.1);
      EXPECT_FALSE(Has("LowFundsDialogV2"));
    }
  }
};

TEST_F(BrokeTest, WhateverHeTriesHeGetsFreeChipsAndSeesThemArrive) {
  // Each row holds the taps from entering the game up to the free chips. The last one, COLLECT, is
  // the same for all and stands in the loop.
  const struct {
    const char *game, *steps;
  } ROADS[] = {
      {"SingleDeck", "$19.99|StandInSheet/Cancel|LowFundsDialogV2/CloseButton"},
      {"SingleDeck", "VisitStoreButton|MerchDialog/CloseButton"},
      {"SingleDeck", "VisitStoreButton|$1.99|StandInSheet/Cancel|MerchDialog/CloseButton"},
      {"SingleDeck",
       "LowFundsDialogV2/CloseButton|FreeChipDialog/StoreButton|$1.99|StandInSheet/Cancel|MerchDialog/"
       "CloseButton"},
      {"Rurezozu", "NP-autoSpinButton|$19.99|StandInSheet/Cancel|LowFundsDialogV2/CloseButton"},
      {"VideoPoker", "Deal|$19.99|StandInSheet/Cancel|LowFundsDialogV2/CloseButton"},
  };
  Start(Regular(5));
  for (const auto& [game, steps] : ROADS) {
    SCOPED_TRACE(std::string(game) + ": " + steps);
    HasOnTheServer(5);
    Restart();
    EventManager::OnTransitionToGame(game, {}, ViewTransitionType::GAME, false);
    TapAll(steps);
    Decimal shown;
    // Reads the meter at the moment the way home begins. 1005 there, 5 and the 1000 free ones,
    // means that the count had finished before he was taken away.
    EventManager::TransitionToHome.Subscribe(Listener(), [&] {
      shown = ViewManager::GetInstance()->GetMainView()->chipsRollUp->DisplayedValue();
    });
    Tap("COLLECT");
    Find("HomeView");
    EXPECT_EQ(shown, 1005);
    EXPECT_EQ(SettledChips(), 1005);
  }
}

/// The back key isn't held up by the count.
TEST_F(BrokeTest, WhoLeavesWhileHisFreeChipsAreCountedGoesWhereHeWants) {
  Start(Regular(5));
  for (const double seconds : {0.8, 1.6}) {
    HasOnTheServer(5);
    Restart();
    std::string pages;
    EventManager::SubViewLoaded.Subscribe(Listener(),
                                          [&](auto page) { pages += page->GetSubviewName() + " "; });
    EventManager::OnTransitionToGame("Rurezozu", {}, ViewTransitionType::GAME, false);
    TapAll("NP-autoSpinButton|LowFundsDialogV2/CloseButton|COLLECT");
    Seconds(seconds);
    Back();
    Seconds(8);
    // One name means that no other page was loaded in the 8 seconds after he went back, so the
    // free chips didn't send him anywhere a second time.
    EXPECT_EQ(pages, "Rurezozu Slots ");
    EXPECT_EQ(SettledChips(), 1005);
  }
}

/// The table offers them by itself, a moment after he has sat down.
TEST_F(BrokeTest, WhoAsksForChipsAtOnceIsOfferedThemOnce) {
  Start(Regular(5));
  for (const double seconds : {0.0, 0.7, 1.4}) {
    SCOPED_TRACE(seconds);
    EventManager::OnTransitionToGame("SingleDeck", {}, ViewTransitionType::GAME, false);
    table = Find<BlackjackSubView>();
    Until([&] { return table->isBetMode; });
    Seconds(seconds);
    TapAt(PointOf(Find("EmptyChipsBase")));
    // Closes one offer and one free-chip dialog. He collects nothing and still has 5 chips, so the
    // table would have reason to offer again during the next 5 seconds.
    TapAll("LowFundsDialogV2/CloseButton|FreeChipDialog/CloseButton");
    ExpectNoOfferFor(5);
    Restart();
  }
}

TEST_F(BrokeTest, WhoBuysChipsIsNotOfferedThemAfterwards) {
  SitDown(Regular(5));
  // The list comes 3 seconds late, and the 10 seconds of watching below outlast that, so an offer
  // which had waited for the list would be seen.
  server.Fail({.path = "purchase/bundles", .delaySeconds = 3});
  EventManager::OnRefreshServerProducts();
  TapAll("TOPNAV_BTN_Buy|$1.99|StandInSheet/Buy");
  ExpectNoOfferFor(10);
  EXPECT_EQ(SettledChips(), 5005);
}

TEST_F(BrokeTest, AStoreThatHasNothingToSellGreetsNobodyAndLeadsOnlyTheBrokeToMore) {
  hasPopups = hasStoreBlocker = true;
  ExpectError("purchase/bundles");
  ExpectError("Error getting purchasable products");
  Start(Regular());
  for (const int chips : {5000, 5}) {
    HasOnTheServer(chips);
    server.Fail({.path = "purchase/bundles", .refusal = 503, .times = 3});
    Restart();
    Seconds(5);
    EXPECT_FALSE(Has("MerchDialog") || Shows("STORE ERROR")) << "he has not asked for it";
    Tap("TOPNAV_BTN_Buy");
    Sees("STORE ERROR");
    Tap("OKButton");
    // With 5000 chips the error is the end of it. With 5 he is led on to the free chips, and after
    // either nothing may be left open.
    if (chips == 5) Tap("COLLECT");
    Seconds(3);
    EXPECT_FALSE(DialogManager::GetInstance()->IsDialogVisible());
  }
}

}  // namespace
}  // namespace Velmora
