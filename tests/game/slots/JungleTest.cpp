// Both pages of the lost jungle.
#include <algorithm>

#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/hud/Sidebars.h"
#include "game/net/GameServer.h"
#include "game/net/models/Account.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/slots/BonusGameTransition.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/freespins/FreeSpinController.h"
#include "game/slots/machines/rizazed/RizazedSlotsSubView.h"
#include "game/slots/machines/rizazed/RizazedTwoSlotsSubView.h"
#include "game/slots/reels/SlotReel.h"
#include "game/views/HUDItem.h"
#include "tests/game/slots/SlotsTest.h"
#include "tests/support/AnalyticsLines.h"
#include "testserver/areas/slots/Slots.h"

namespace Velmora {
namespace {

// A window lists the five reels, each with its four symbols from the top. X is an egg, here on the
// first, third and fifth reels.
constexpr const char* EGGS = "1X2A 3B4C 5X6D 1A2B 3CX4";
/// Three of a kind on the top line: 125 chips, and three times as much in a free spin.
constexpr const char* TYRANTS = "A123 A456 ABCD 1234 5656";
/// The last reel is wild, and completes nothing.
constexpr const char* STACKED = "1234 56AB CD12 3456 WWWW";

/// The transition loses its class, and the night all its parts.
FrameTask coSpoilTemplates(std::string bundle) {
  // Changes the templates themselves, so copies made from them afterwards lack these parts; it has
  // to finish before the free spins begin. The bundle's name is taken by value so that it outlives
  // the waits.
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const Ref<SceneObject> transition =
      co_await bundles->GetTemplate(bundle, "prefabs/Transitions/BonusTransition");
  Destroy(transition->Get<RizazedBonusGameTransition>());
  const Ref<SceneObject> night =
      co_await bundles->GetTemplate(bundle, "prefabs/Slots/FreeSpinMPF/RizazedFSBG");
  for (const Ref<SceneObject>& part : night->Children()) Destroy(part);
}

class JungleTest : public SlotsTest {
 protected:
  // Free spins run for many seconds, so the waits need more patience here.
  JungleTest() { patienceSeconds = 60; }

  /// It brings 100 chips, and the other page.
  void RedeemLava() {
    // The other page appears after the restart, and the half second lets the request reach the
    // server first. The page is built anew, so references to the old one are of no use afterwards.
    GameServer::GetInstance()->Coupon_Redeem("LAVA").Send();
    Seconds(0.5);
    Restart();
    Enter();
  }
  void OpenSecondPage() {
    // The coupon's 100 chips bring the account to 5,000, the same start as on the first page.
    Open("Rizazed", Regular(4900));
    RedeemLava();
    Find<RizazedTwoSlotsSubView>();
  }
  /// Spins, and tells for each reel whether it was waited for and hit (H), failed (F), or not at all (-).
  std::string Suspense(std::string window) {
    Rig({std::move(window)});
    Tap("SpinButton");
    std::string marks = "-----";
    // First the last reel has to be seen moving. Otherwise the second wait would find it at rest
    // and end before anything happened.
    Until([&] { return page->slotReels.back()->IsSpinning(); });
    Until([&] {
      for (std::size_t reel = 0; reel < marks.size(); ++reel) {
        // State 0 is skipped, so a mark stays when the reel's state is reset later; 1 gives F and
        // 2 gives H. The states have to be read while the reels turn.
        if (const int state = int(page->slotReels[reel]->anticipationState)) marks[reel] = "-FH"[state];
      }
      return !page->slotReels.back()->IsSpinning();
    });
    return marks;
  }
  /// The server has no dice; the page takes its sixth low symbol for them.
  void TakeSixForDice() { *std::ranges::find(page->symbolsAtIndexPosition, "Minor6") = "DiceBonus"; }
};

TEST_F(JungleTest, FortyLinesPayOnFourRowsAndTwoEggsKeepThePlayerWaiting) {
  Open("Rizazed");
  EXPECT_TRUE(Hears("rizazed_audio_theme"));
  Spin("WA1X B2C3 4D5W 6XAB C3WD");
  ChipsAtRest();
  Picture("jungle_day");
  const Decimal before = server.Chips();
  Spin(TYRANTS);
  EXPECT_EQ(Window(), TYRANTS);
  // A bet of 200 is taken and 125 paid, so the winning spin still costs 75 chips.
  EXPECT_EQ(ChipsAtRest(), before - 200 + 125);
  EXPECT_FALSE(Hears("spin_loop"));
  // Lines are told by their number, and the one along the top row is number 2.
  Sees("Line 2 Pays: 125");
  Seconds(0.6);
  Picture("jungle_line");

  // Two eggs on one reel count once.
  EXPECT_EQ(Suspense("XX12 3456 ABCD 1234 56AB"), "-----");
  // Eggs on the first two reels make the other three worth waiting for, and all of them fail. With
  // EGGS the second egg falls on the third reel, so the wait begins at the fourth, which fails,
  // and the fifth hits.
  EXPECT_EQ(Suspense("X123 X456 ABCD 1234 56AB"), "--FFF");
  EXPECT_EQ(Suspense(EGGS), "---FH");
}

TEST_F(JungleTest, ThreeEggsBringTheNightAndAfterItTheDayComesBack) {
  Open("Rizazed");
  // The first window brings five free spins, and the last, which falls on the fifth of them,
  // brings five more. That makes 1 + 5 + 5 = 11 spins sent.
  Rig({EGGS, TYRANTS, STACKED, "Nothing", "Nothing", EGGS});
  Tap("SpinButton");
  Find("BlockingPanel");
  Seconds(0.3);
  Picture("jungle_eggs");
  Sees("DINO FREE SPIN");
  Sees("5 FREE SPINS!");
  Until([&] { return Has("RizazedFSBG"); });
  Picture("jungle_into_night");
  // The second spin sent is the first free one. By then the day's scenery, the bet panel and the
  // transition have to be gone.
  UntilSent(2);
  EXPECT_FALSE(Has("RizazedMPFBG") || Has("Popsicle") || Has("BonusTransition"));
  Seconds(0.9);
  EXPECT_TRUE(Shows("EXTRA WILDS PER SPIN") && Has("BlurredSymbols5") && Hears("spin_loop_freespins"));
  EXPECT_EQ(page->GetSpinController<FreeSpinController>()->GetFreeSpinPayoutValue(), "EXTRA WILDS PER SPIN");
  Picture("jungle_night");
  UntilSent(3);
  // The request for the stacked spin has just gone out, so the wilds can't be there yet; they
  // follow with its result.
  EXPECT_FALSE(Has("StackedWilds"));
  Find("StackedWilds");
  EXPECT_FALSE(Has("BlurredSymbols5"));
  Seconds(0.8);
  Picture("jungle_stacked");
  Sees("MORE FREE SPINS");
  Sees("375 CHIPS");
  Sees("YOU WIN 375");
  Until([&] { return Has("RizazedMPFBG"); });
  Picture("jungle_into_day");
  UntilGone("FreeSpinTransition");
  // Measures how long the player is kept from spinning once the transition is gone.
  const double day = GameTime();
  Until([&] { return CanTap("SpinButton"); });
  EXPECT_LT(GameTime() - day, 1);
  // Free spins cost nothing: 5,000 - 200 + 3 x 125 = 5,175.
  EXPECT_EQ(ChipsAtRest(), 5175);
  EXPECT_EQ(Sent("spin").size(), 11);
  EXPECT_FALSE(Has("RizazedFSBG") || Has("FreeSpinTransition"));

  Spin(TYRANTS);
  ChipsAtRest();
  Seconds(5);
  Picture("jungle_day_again");
  // Five seconds after the first win by day no line is being told, while the second win has to
  // tell one.
  EXPECT_FALSE(Shows("Pays:"));
  Spin(TYRANTS);
  Sees("Pays:");
}

TEST_F(JungleTest, AWinAtNightIsAPlainOneToTheAnalystsWhateverTheBet) {
  Open("Rizazed", Regular(100'000));
  page->popsicle->SetBetline(6);
  const AnalyticsLines analytics(Listener());
  Rig({EGGS, TYRANTS});
  Tap("SpinButton");
  UntilSent(3);
  // Rung 6 stakes 20,000, a hundred times the usual 200, so the tripled win is 375 x 100 = 37,500.
  // The paid spin is reported as one that plays for the jackpot, but the win in the free spin is
  // not.
  analytics.ExpectOnce({{"SpinManualProgreessive", "v: 20000"}, {"ReelWin", "v: 37500"}});
}

TEST_F(JungleTest, KilledAtNightItOpensAtNight) {
  Open("Rizazed");
  Rig({EGGS, TYRANTS, "Nothing", TYRANTS});
  Tap("SpinButton");
  // The third spin sent is the second free one, so the first win of 375 lies before the restart
  // and the other after it. Both must be in the total: 5,000 - 200 + 750 = 5,550.
  UntilSent(3);
  Restart();
  Enter();
  EXPECT_TRUE(Has("RizazedFSBG"));
  Sees("EXTRA WILDS PER SPIN");
  EXPECT_FALSE(Has("FreeSpinTransition") || Has("Popsicle"));
  Seconds(0.9);
  Picture("jungle_resumed");
  EXPECT_FALSE(Has("HelpButton"));
  Sees("750 CHIPS");
  EXPECT_EQ(ChipsAtRest(), 5550);
}

TEST_F(JungleTest, WithoutTransitionAndSceneryAutoSpinGoesThroughFreeSpinsAndOn) {
  Open("Rizazed");
  // Started before the spin, so that the transition and the night are copied from the spoilt
  // templates. Without them the free spins still have to run and pay.
  page->StartTask(coSpoilTemplates(page->Bundle()));
  Destroy(page->mpf);
  Rig({EGGS, TYRANTS});
  TapInPanel("NP-autoSpinButton");
  Sees("375 CHIPS");
  EXPECT_FALSE(Has("FreeSpinMsg"));
  // One paid spin, five free ones and then the seventh, which shows that the automatic spins have
  // resumed. Two stakes and one win give 5,000 - 400 + 375 = 4,975.
  UntilSent(7);
  Sees("AUTO");
  EXPECT_EQ(TextOf("SpinButton"), "AUTO | SPIN | 200");
  Tap("SpinButton");
  EXPECT_EQ(ChipsAtRest(), 4975);
}

/// Free spins have interrupted them. Until they go on he can leave, and on the second page he can also spin.
TEST_F(JungleTest, AutoSpinEndsForGoodWhenThePlayerLeavesOrSpinsByHandAfterFreeSpins) {
  Open("Rizazed", Regular(400'000));
  for (const bool spinsByHand : {false, true}) {
    if (spinsByHand) RedeemLava();
    Rig({EGGS});
    TapInPanel("NP-autoSpinButton");
    Sees("FREE SPIN TOTAL");
    if (spinsByHand) {
      // The panel returns before the automatic spins go on, and in that gap the player bets the
      // maximum, which spins at once.
      Until([&] { return !page->popsicle->IsLocked() && page->popsicle->Object()->IsActiveInScene(); });
      TapInPanel("NP-betMaxButton");
      ChipsAtRest();
    }
    Tap("BackButton");
    // The reference becomes empty when the page is destroyed. Spins are counted from here on, so
    // that one sent after the return is noticed.
    Until([&] { return !page; });
    const std::size_t before = Sent("spin").size();
    Enter();
    Seconds(8);
    EXPECT_EQ(Sent("spin").size(), before) << spinsByHand;
  }
}

/// Three eggs; the other account's session begins while the reels stop.
TEST_F(JungleTest, TheDinosaurGoesWithAPageThatIsLeftDuringTheSpin) {
  Open("Rizazed");
  // Two moments at which the page is left, one earlier and one later in the same sequence.
  for (const float seconds : {3.2f, 5.f}) {
    Rig({EGGS});
    Tap("SpinButton");
    Seconds(seconds);
    EventManager::OnTransitionToHome();
    Until([&] { return !page; });
    Tap("NavSlots");
    // The transition must not outlive its page. The free spins are still owed by the server and
    // are played after the return.
    EXPECT_FALSE(Has("FreeSpinTransition"));
    Enter();
    Sees("FREE SPIN TOTAL");
    ChipsAtRest();
  }
}

TEST_F(JungleTest, OnlyTheSecondPageIsHeldByAJackpotAndTheCouponLeadsBackToTheFirst) {
  OpenSecondPage();
  for (const bool isFirstPage : {false, true}) {
    if (isFirstPage) RedeemLava();
    EXPECT_EQ(bool(page->Object()->Get<RizazedSlotsSubView>()), isFirstPage);
    // This presenter takes the win and does nothing with it, so nothing ends the celebration. That
    // leaves the second page's spin button blocked while the first page's stays usable.
    BlackjackProgressiveController::GetInstance()->winPresenter = {Listener(), [](std::int64_t) {}};
    RigJackpot(9);
    Spin();
    Seconds(1);
    EXPECT_EQ(CanTap("SpinButton"), isFirstPage);
  }
}

TEST_F(JungleTest, TheSecondPageBurnsForFreeSpinsAlsoAfterARestart) {
  OpenSecondPage();
  Seconds(3);
  Picture("lava_day");
  const Ref<HUDItem> item = page->metaSideBarController->AddSideItem(NewObject("Item"))->Get<HUDItem>();
  item->Show();
  Rig({EGGS, TYRANTS, STACKED});
  Tap("SpinButton");
  UntilSent(2);
  // For the free spins the second page hides its side items and the beetle along with the bet
  // panel, and it has no transition.
  EXPECT_FALSE(item->isShown() || Has("LavaBeetle") || Has("Popsicle") || Has("FreeSpinTransition"));
  EXPECT_TRUE(Hears("FreespinFireLoop"));
  Find("StackedWilds");
  Seconds(0.8);
  Picture("lava_fire");
  Sees("375 CHIPS");
  EXPECT_EQ(ChipsAtRest(), 5175);
  EXPECT_TRUE(item->isShown());
  EXPECT_FALSE(Hears("FreespinFireLoop") || Has("FreeSpinMsg"));
  Find("LavaBeetle");

  Rig({EGGS, TYRANTS});
  Tap("SpinButton");
  // The first round sent six spins, so the eighth is the first free one of the second round. The
  // restart must not lose its win: 5,175 - 200 + 375 = 5,350.
  UntilSent(8);
  Restart();
  Enter();
  Sees("EXTRA WILDS PER SPIN");
  Sees("375 CHIPS");
  EXPECT_EQ(ChipsAtRest(), 5350);
}

TEST_F(JungleTest, OnTheSecondPageOnlyTheLastReelIsWaitedForOnAccountOfDice) {
  OpenSecondPage();
  // Changes the symbol table of the present page, so it has to come after OpenSecondPage, whose
  // restart builds that page.
  TakeSixForDice();
  // Dice on the first two reels make just the last one worth waiting for. An egg and a dice don't
  // add up, so the next window waits for nothing. In the third, two eggs keep reels three to five
  // waiting, and the last hits through the third dice.
  EXPECT_EQ(Suspense("6123 645A BCD1 2345 ABCD"), "----F");
  EXPECT_EQ(Suspense("X123 645A BCD1 2345 ABCD"), "-----");
  EXPECT_EQ(Suspense("X623 X45A BCD6 2345 ABC6"), "--FFH");
  EXPECT_TRUE(Hears("bonusSymbol03"));
}

TEST_F(JungleTest, TheDiceGameHasNoPageAndThePlayerStaysAtTheMachine) {
  OpenSecondPage();
  Spin("X123 645A BCD1 2345 ABCD");
  ChipsAtRest();
  ExpectError("[Rizazed_DiceBonus] has no page");
  const auto dice = std::make_shared<DiceBonusTriggeredComponent>("Rizazed");
  // The result is built by hand as a copy of the last one, which therefore needs a spin before it.
  // The copy leaves the page's own state as it was.
  dice->bonusState = Json::Object();
  const auto result = std::make_shared<SlotsModels::SpinResult>(*page->metaData->slotsState.lastSpinResult);
  result->bonusComponents = {dice};
  const TaskHandle launch = page->StartTask(page->spinCompleteHandler->HandleBonusEvents(result));
  Seconds(0.5);
  EXPECT_FALSE(Has("PaylineBoxRizazed") || Hears("freespinTriggered"));
  Until([&] { return launch.HasFinished(); });
  Spin();
  // Two spins at 200 without a win: the dice game neither paid nor cost anything.
  EXPECT_EQ(ChipsAtRest(), 4600);
}

}  // namespace
}  // namespace Velmora
