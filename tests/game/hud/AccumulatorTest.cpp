/*
 * Drives the accumulators of a game's sidebar: a counter with a row of symbols, an icon built from
 * bundle parts, and the loyalty bar. SetUp puts a GameSidebarController on the emptied lobby page,
 * and the helpers add an item to it, fill in its data and slide the sidebar in. The tests then
 * start the item's animations as tasks on the sidebar or the icon, wait for a state to appear, and
 * compare the row, the meter and the tray.
 */
#include "engine/assets/Bundle.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/TemplateLibrary.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/hud/Sidebars.h"
#include "game/hud/accumulators/LoyaltyBarAccumulator.h"
#include "game/hud/accumulators/TextIconAccumulator.h"
#include "game/net/models/Loyalty.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"
#include "tests/support/Balances.h"
#include "tests/support/EmptyLobby.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

class AccumulatorTest : public GameTest {
 protected:
  void SetUp() override {
    Start({.loyalty = 100});
    EmptyLobby(*this);
    const Ref<SubViewController> page = ViewManager::GetInstance()->GetMainView()->GetSubview();
    sidebar = page->Object()->Add<GameSidebarController>();
    sidebar->Initialize(page, -355);
  }

  Ref<TextIconAccumulator> Counter() {
    const auto load = [](const char* path) {
      return AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle("main", path);
    };
    const auto picture = [](const char* name, float scale) {
      const Ref<Sprite> sprite = NewObject(name)->Add<Sprite>();
      sprite->collection = The<Resources>().Asset<SpriteCollection>("art/icons");
      sprite->sprite = name;
      sprite->scale = {scale, scale};
      // The picture is a live object in the scene, so it is moved far away from the page, where it
      // can't show up beside the counter that uses it.
      sprite->Object()->SetLocalY(5000);
      return sprite->Object();
    };
    const auto counter = sidebar->AddSideItem(load("prefabs/accumulator/TextIconAccumulator"), "Counter")
                             ->Get<TextIconAccumulator>();
    counter->Initialize(picture("ticket", 0.8f), {});
    counter->SetOffset({-10, 22, 0});
    counter->SetCountIcon(picture("xp", 0.5f), picture("lock", 0.3f),
                          load("prefabs/accumulator/IconSparkleBurst"));
    counter->Object()->SetLayerBelow(0);
    sidebar->ShowSideBar(true);
    return counter;
  }

  Ref<LoyaltyBarAccumulator> LoyaltyBar(bool isAvailable) {
    sidebar->StartTask(AccumulatorFactory::CreateLoyaltyAccumulator(sidebar));
    // The factory works as a task and the item appears some frames later. Fetching it without this
    // wait could give an empty reference to Setup.
    Until([&] { return bool(sidebar->GetSideItem<LoyaltyBarAccumulator>()); });
    const auto bar = sidebar->GetSideItem<LoyaltyBarAccumulator>();
    // Decimal wraps the 9 before the division, because 9 / 10 in plain integers would be 0. The
    // bar starts at nine tenths and the second gauge at six tenths.
    bar->Setup(Model({.bananaFillPercent = Decimal(9) / 10,
                      .fishbowlFillPercent = Decimal(6) / 10,
                      .bananaLoyaltyFull = 1500}),
               isAvailable);
    sidebar->ShowSideBar(true);
    return bar;
  }

  static LoyaltyBarAccumulator::Model Model(LoyaltyAccumulator model) {
    return std::make_shared<LoyaltyAccumulator>(model);
  }

  static std::string Row(Ref<TextIconAccumulator> counter) {
    std::string row;
    // Inactive icons are included, so the string has its full length even when part of the row is
    // hidden. Two filled symbols out of five read "XX---".
    for (const Ref<CountIcon>& icon : counter->Object()->AllBelow<CountIcon>(Inactive::Include))
      row += icon->IsFilled() ? 'X' : '-';
    return row;
  }

  Ref<GameSidebarController> sidebar;
};

TEST_F(AccumulatorTest, SymbolsFillTheRowOneStepAfterTheOtherAndAResetWaitsForThem) {
  const auto counter = Counter();
  counter->SetAccumulation(1);
  // Both steps are asked for in the same frame, yet they must run one after the other: the row
  // goes from 1 to 2 within a second, and to 3 only later.
  sidebar->StartTask(counter->Accumulate());
  sidebar->StartTask(counter->Accumulate());
  Seconds(1);
  EXPECT_EQ(Row(counter), "XX---");
  EXPECT_TRUE(counter->IsTrayOpen());
  Picture("accumulator-step");
  // The row alone is not enough to wait for, since the meter and the tray are read next and both
  // settle with the animation. Three symbols of five make 0.6.
  Until([&] { return Row(counter) == "XXX--" && !counter->IsAccumulationAnimationRunning(); });
  EXPECT_FLOAT_EQ(counter->MeterFill(), 0.6f);
  EXPECT_FALSE(counter->IsTrayOpen());

  sidebar->StartTask(counter->AccumulateAll());
  // With all five symbols in, this counter's meter is expected to stop at 0.93 and not at 1. The
  // AccumulatorIcon in the next test does reach 1.
  Until([&] { return counter->MeterFill() == 0.93f; });
  EXPECT_EQ(counter->CurrentAccumulation, 5);
  // Asked for while the filling is still being shown, the reset must not cut it short: the row
  // stays full at first and empties only with the meter.
  counter->ResetAccumulation();
  EXPECT_EQ(Row(counter), "XXXXX");
  Until([&] { return counter->MeterFill() == 0; });
  EXPECT_EQ(Row(counter), "-----");

  counter->SetAccumulation(3);
  counter->Object()->SetActive(false);
  // A reset of a hidden counter has no animation to wait for on screen, but it must still have
  // emptied the row by the time the counter is seen again.
  counter->ResetAccumulation();
  Seconds(1);
  counter->Object()->SetActive(true);
  EXPECT_EQ(Row(counter), "-----");
}

TEST_F(AccumulatorTest, TheSideBarBuildsAnIconWhoseGaugeIsExactAndWhoseLockedTrayStaysShut) {
  const std::string bundle = "_games/rurezozu", folder = "prefabs/Slots/Accumulators/";
  const auto load = [&](const char* name) {
    const auto loading = sidebar->StartTask(
        AssetBundleManager::GetInstance()->GetTemplate(bundle, folder + name, {.forceBundleLoad = true}));
    // The template may be read only from a finished task, so each load is waited for before the
    // next one begins.
    Until([&] { return !loading.IsRunning(); });
    return loading.Value();
  };
  const Ref<SceneObject> filled = load("CountFilled"), empty = load("CountEmpty");
  const auto building = sidebar->StartTask(sidebar->BuildAccumulatorWithBaseAndDecor(
      The<TemplateLibrary>().Template("hud/AccumulatorIcon"), bundle, folder + "FreeSpinAccumulator",
      folder + "MeterEffect"));
  Until([&] { return !building.IsRunning(); });
  const Ref<AccumulatorIcon> icon = sidebar->GetSideItem<AccumulatorIcon>();
  icon->SetOffset({-11, 20, 0});
  icon->SetCountIcon(filled, empty, {});
  icon->SetAccumulation(2);
  sidebar->ShowSideBar(true);
  Tap(icon->Object());
  Seconds(1);
  Picture("accumulator_icon");
  EXPECT_TRUE(icon->IsTrayOpen() && Has("AccumRoundel/Rocket"));

  icon->DisableInteraction(true);
  // The tap left the tray open, and this second gives the lock time to shut it. If it were still
  // open, the wait below would end at once and the check after it would fail.
  Seconds(1);
  const TaskHandle step = icon->StartTask(icon->AccumulateAll());
  // Stops at whichever comes first, so a tray that opens for just a moment during the step is
  // caught too.
  Until([&] { return icon->IsTrayOpen() || !step.IsRunning(); });
  EXPECT_FALSE(icon->IsTrayOpen());
  // Only the first five symbols are compared, so the prefab's row may hold more icons than that.
  EXPECT_TRUE(Row(icon).starts_with("XXXXX"));
  EXPECT_EQ(icon->MeterFill(), 1);
}

TEST_F(AccumulatorTest, ATrayClosesForAWagerAndWorksAgainAfterItWasHiddenHalfOpen) {
  const auto counter = Counter();
  Tap("Counter");
  // Hidden right after the tap, while the tray is still on its way. The half-finished opening must
  // not leave a state that swallows the next tap.
  counter->Object()->SetActive(false);
  counter->Object()->SetActive(true);
  Tap("Counter");
  Until([&] { return counter->IsTrayOpen(); });
  EventManager::WagerStart.Raise();
  Until([&] { return !counter->IsTrayOpen(); });
}

TEST_F(AccumulatorTest, AFullLoyaltyBarSendsItsPointsToTheMeter) {
  const auto bar = LoyaltyBar(true);
  Tap("LoyaltyAccumulator");
  Seconds(0.6);
  Sees("Next award: 1,500 points");
  Picture("accumulator-loyalty");
  // The player began with 100 points, so with these 50 the meter has to end at 150.
  Grant(0, 50);
  // A fill of 9 / 4 is 2.25, which means two full bars and a quarter. The bar drops the whole
  // rounds and rests at 0.25, while the coin shows its 1 / 2 directly.
  sidebar->StartTask(bar->HandleLoyaltyAccumulation(Model({.bananaFillPercent = Decimal(9) / 4,
                                                           .fishbowlFillPercent = Decimal(1) / 2,
                                                           .bananaLoyaltyFull = 70,
                                                           .bananaRolledOver = true,
                                                           .fishbowlRolledOver = true,
                                                           .loyaltyAwarded = 50}),
                                                    true));
  Until([&] { return TextOf("TOPNAV_LoyaltyMeter") == "150"; });
  Until([&] { return Find<AccumulatorCoin>()->CoinFill() == 0.5f; });
  EXPECT_FLOAT_EQ(bar->BarFill(), 0.25f);
  EXPECT_FALSE(bar->IsTrayOpen());
}

TEST_F(AccumulatorTest, ALockedLoyaltyBarExplainsItselfAndNeverOpens) {
  const auto bar = LoyaltyBar(false);
  Tap("LoyaltyAccumulator");
  Sees("More loyalty points in");
  Seconds(0.5);
  Picture("accumulator-locked");
  // The bubble with the waiting time is narrower than 732; the one that offers the daily bonus, in
  // the last test, is wider.
  EXPECT_LT(Find<Sprite>("Bubble/Background")->size.x, 732);
  EXPECT_FALSE(bar->IsTrayOpen());
  UntilGone("More loyalty points in");
  // The same tap that only explained the lock must now open the tray, without the bar being built
  // again.
  bar->SetLoyaltyAvailability(true);
  Tap("LoyaltyAccumulator");
  Until([&] { return bar->IsTrayOpen(); });
  EXPECT_FALSE(Shows("More loyalty points in"));
}

TEST_F(AccumulatorTest, ALockedLoyaltyBarLeadsToADailyBonusThatIsDue) {
  // A whole day away, 86,400 seconds, makes the daily bonus due. It has to pass before the tap,
  // which chooses between the waiting time and the bonus button.
  Leave(24 * 3600);
  LoyaltyBar(false);
  Tap("LoyaltyAccumulator");
  Seconds(0.5);
  Picture("accumulator-bonus-due");
  EXPECT_GT(Find<Sprite>("Bubble/Background")->size.x, 732);
  EXPECT_FALSE(Shows("More loyalty points in"));
  Tap("LoyaltyAccumulator/DailyBonusButton");
  Sees("CHECK IT OUT");
}

}  // namespace
}  // namespace Velmora
