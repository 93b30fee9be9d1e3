/*
 * Checks that a PageShade, shown over "Thank You!" or a reward, keeps touches and the back key
 * from the page behind it. A test opens a page, brings up the shade through a purchase or a bonus,
 * and lets PlayBlindly compare two Page snapshots taken around a storm of input. Other tests press
 * the back key shortly before the shade is looked for, or open a dialog over a reward and expect
 * it to answer.
 */
#include "engine/draw/Camera.h"
#include "engine/input/Touches.h"
#include "engine/storage/KeyValueStore.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/scene/CameraManager.h"
#include "game/slots/betting/Popsicle.h"
#include "game/table/hands/BJHandController.h"
#include "game/ui/PageShade.h"
#include "game/ui/scrolling/Slider.h"
#include "game/views/ViewManager.h"
#include "tests/game/player/bonuses/BonusTest.h"

namespace Velmora {
namespace {

struct PageShadeTest : BonusTest {
  /// All that a finger or the back key could change behind the shade.
  std::string Page() {
    std::string page = ViewManager::GetInstance()->GetTopViewName();
    if (DialogManager::GetInstance()->IsDialogVisible()) page += ", a dialog";
    if (Has("HomeView")) page += fmt::format(", at {}", Find<Slider>("HomeView")->GetUIPos().x);
    if (Has("Strip")) page += fmt::format(", zoomed to {}", CameraManager::GetInstance()->stripCamera->size);
    if (Has("Popsicle") && Find<Popsicle>()->IsOpen()) page += ", its panel open";
    if (table) page += fmt::format(", {} staked", table->handController->GetTotalWager());
    return page;
  }
  /// Taps, swipes and presses the back key everywhere, as long as the shade hides the page.
  void PlayBlindly() {
    // Taken while the shade is already up, so a change that the purchase or bonus itself made
    // belongs to the state that must stay.
    const std::string page = Page();
    const double end = RealTime() + 3.2;
    for (int i = 0; RealTime() < end; ++i) {
      // Both products wrap, so the taps scatter over x 90 to 1189 and y 60 to 659. At i = 9, for
      // example, 1233 % 1100 + 90 gives x 223, and 873 % 600 + 60 gives y 333.
      TapAt({float(90 + 137 * i % 1100), float(60 + 97 * i % 600)});
      The<Touches>().TurnWheel(1);
      if (i % 4 == 0) Back();
      if (i % 10 == 0) Drag({900, 360}, {500, 360}, 0.1f);
    }
    if (Has("Popsicle")) Drag("Popsicle/Grip", Pixels({0, 250}), 0.1f);
    // A touch that got through may need time to move the page or open a dialog, so the second
    // snapshot is taken late.
    Seconds(3);
    EXPECT_EQ(Page(), page);
  }
  void Buy() {
    for (const char* button : {"TOPNAV_BTN_Buy", "$1.99", "StandInSheet/Buy"}) Tap(button);
  }
};

TEST_F(PageShadeTest, NothingBehindThankYouTakesATapOrTheKey) {
  SitDown();
  Bet(100);
  Buy();
  Find<PageShade>();
  PlayBlindly();
  for (const std::string game : {"", "Rurezozu", "VideoPoker", "Strip"}) {
    SCOPED_TRACE(game);
    Start(Regular());
    The<KeyValueStore>().SetInteger("seen", 1);  // or the map greets him
    if (game == "Strip") {
      EventManager::OnTransitionToStrip();
    } else if (!game.empty()) {
      EventManager::OnTransitionToGame(game, {}, ViewTransitionType::GAME, false);
    }
    Buy();
    Find<PageShade>();
    PlayBlindly();
  }
}

TEST_F(PageShadeTest, TheBackKeyJustBeforeThankYouLeadsNowhere) {
  SitDown();
  // Sixteen purchases, with the key pressed from 20 to 35 frames after Buy. The assertion stops at
  // the first delay that costs the player his table.
  for (int frames = 20; frames < 36; ++frames) {
    Buy();
    Frames(frames);
    Back();
    Find<PageShade>();
    Seconds(5);
    ASSERT_TRUE(table) << "after " << frames << " frames";
  }
}

TEST_F(PageShadeTest, NothingBehindARewardTakesATapOrTheKey) {
  hasAds = true;
  Start(WithBonuses());
  StopLoyaltyTimer();
  Tap("HourlyBonus");
  Find<PageShade>();
  PlayBlindly();
  for (const char* button : {"VideoAd", "VideoBonusDialog/OKButton"}) Tap(button);
  Find<PageShade>();
  PlayBlindly();
}

/// One that opens over a reward stops the game's time, and with it the reward. "Thank You!" hides it, and
/// goes on.
TEST_F(PageShadeTest, ADialogCanBeAnsweredAsSoonAsItIsSeen) {
  Start(WithBonuses());
  Tap("HourlyBonus");
  const Ref<PageShade> shade = Find<PageShade>();
  const auto ask = [] { DialogManager::GetInstance()->ShowDialog({.title = "TITLE", .message = "Text"}); };
  for (const bool byKey : {true, false}) {
    ask();
    Seconds(10);
    ASSERT_TRUE(shade);
    byKey ? Back() : Tap("OKButton");
    UntilGone("TITLE");
  }
  UntilGone("SYS_RewardDialog");

  Buy();
  Find<PageShade>();
  ask();
  // One second passes first, then the button is checked frame by frame for as long as the shade
  // exists. It has to answer once the loop has ended.
  for (Seconds(1); Has("Shade"); Frames()) ASSERT_FALSE(CanTap("OKButton"));
  Tap("OKButton");
}

TEST_F(PageShadeTest, TheDailyBonusThatOpensOverARewardAnswers) {
  Start(WithBonuses());
  server.Fail({.path = "spin", .delaySeconds = 0.4});
  Tap("HourlyBonus");
  Tap("DailyBonus");
  Find<PageShade>();
  Tap("CHECK IT OUT");
  EXPECT_TRUE(Has("SYS_RewardDialog"));
  Back();
  // The key may close only the dialog on top, so the reward is looked for again once this one has
  // gone.
  UntilGone("BJ_FT__DBO_Dialog");
  EXPECT_TRUE(Has("SYS_RewardDialog"));
}

}  // namespace
}  // namespace Velmora
