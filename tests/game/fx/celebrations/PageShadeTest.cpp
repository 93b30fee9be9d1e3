#include "engine/storage/KeyValueStore.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/ui/PageShade.h"
#include "game/table/hands/BJHandController.h"
#include "game/ui/scrolling/Slider.h"
#include "game/views/ViewManager.h"
#include "tests/game/player/bonuses/BonusTest.h"

namespace Velmora {
namespace {

struct PageShadeTest : BonusTest {
  /// Taps, swipes and presses the back key all over the page, for as long as the shade hides it.
  void PlayBlindly() {
    const std::string page = ViewManager::GetInstance()->GetTopViewName();
    const Ref<Slider> slider = Has("HomeView") ? Find<Slider>("HomeView") : nullptr;
    const float slid = slider ? slider->GetUIPos().x : 0;
    Find<PageShade>();
    const double end = RealTime() + 3.4;
    for (int i = 0; RealTime() < end; ++i) {
      TapAt({float(90 + 137 * i % 1100), float(60 + 97 * i % 600)});
      if (i % 4 == 0) Back();
      if (i % 10 == 0) Drag({900, 360}, {500, 360}, 0.1f);
    }
    Seconds(3);
    EXPECT_EQ(ViewManager::GetInstance()->GetTopViewName(), page);
    EXPECT_FALSE(DialogManager::GetInstance()->IsDialogVisible());
    if (slider) EXPECT_EQ(slider->GetUIPos().x, slid);
  }
  void Buy() {
    for (const char* button : {"TOPNAV_BTN_Buy", "$1.99", "StandInSheet/Buy"}) Tap(button);
    PlayBlindly();
  }
};

TEST_F(PageShadeTest, NothingBehindThankYouTakesATapOrTheKey) {
  SitDown();
  Bet(100);
  Buy();
  EXPECT_EQ(table->handController->GetTotalWager(), 100);
  for (const char* game : {"", "Rurezozu", "VideoPoker", "Strip"}) {
    SCOPED_TRACE(game);
    Start(Regular());
    The<KeyValueStore>().SetInteger("seen", 1);  // or the map greets him
    if (game == std::string("Strip"))
      EventManager::OnTransitionToStrip();
    else if (*game)
      EventManager::OnTransitionToGame(game, {}, ViewTransitionType::GAME, false);
    Until([&] { return CanTap("TOPNAV_BTN_Buy"); });
    Buy();
  }
}

TEST_F(PageShadeTest, NothingBehindARewardDoes) {
  hasAds = true;
  Start(WithBonuses());
  StopLoyaltyTimer();
  Tap("HourlyBonus");
  PlayBlindly();
  for (const char* button : {"VideoAd", "VideoBonusDialog/OKButton"}) Tap(button);
  PlayBlindly();
}

/// It stops the game's time, and with it the celebration below.
TEST_F(PageShadeTest, WhatOpensOverItCanBeAnswered) {
  Start(WithBonuses());
  Tap("HourlyBonus");
  const Ref<PageShade> shade = Find<PageShade>();
  for (const bool byKey : {true, false}) {
    DialogManager::GetInstance()->ShowDialog({.title = "TITLE", .message = "Text"});
    Seconds(10);
    ASSERT_TRUE(shade);
    byKey ? Back() : Tap("OKButton");
    UntilGone("TITLE");
  }
}

}  // namespace
}  // namespace Velmora
