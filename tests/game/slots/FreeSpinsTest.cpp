// The frontier town's free spins.
#include "engine/storage/KeyValueStore.h"
#include "game/events/EventManager.h"
#include "game/hud/accumulators/TextIconAccumulator.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/spin/SpinCompleteHandler.h"
#include "tests/game/slots/SlotsTest.h"
#include "testserver/areas/slots/SlotBonuses.h"
#include "testserver/areas/slots/Slots.h"

namespace Velmora {
namespace {

// ROCKET moves the meter by one. AT_ONCE differs from it only by the X on the second and third
// reels; it brings five free spins immediately and leaves the meter alone.
constexpr const char *ROCKET = "1A2 3B4 C1D 2F3 4B1", *AT_ONCE = "1A2 3X4 C1X 2F3 4B1";
/// 50 chips, and twice as much in a free spin.
constexpr const char* HORSESHOES = "D12 D34 DAB 4B1 23C";

class FreeSpinsTest : public SlotsTest {
 protected:
  // A batch of free spins plays by itself, one after another, before the awaited text appears, so
  // the waits need a longer limit.
  FreeSpinsTest() { patienceSeconds = 60; }
  int Meter() { return Find<TextIconAccumulator>("FreeSpinAccumulator")->CurrentAccumulation; }
};

TEST_F(FreeSpinsTest, FiveRocketsBringFiveFreeSpinsAndTheMeterOutlastsARestart) {
  Open();
  Spin(ROCKET);
  Seconds(1.45);
  Picture("free_rocket");
  Seconds(1.9);
  Picture("free_meter");
  // With the one before the loop these make four rockets, one short of the free spins. The restart
  // then has to bring back a meter of 4.
  for (int i = 0; i < 3; ++i) Spin(ROCKET);
  ChipsAtRest();
  Restart();
  Enter();
  EXPECT_EQ(Meter(), 4);

  // The fifth rocket comes first and fills the meter; the other five entries are the free spins.
  // Their two horseshoes pay 100 each, which makes the 200 announced at the end.
  Rig({ROCKET, HORSESHOES, "Nothing", ROCKET, "Nothing", HORSESHOES});
  Tap("SpinButton");
  Sees("2X PAYOUTS");
  Seconds(1.2);
  Picture("free_title");
  EXPECT_EQ(Meter(), 5);
  EXPECT_EQ(TextOf("SpinButton"), "FREE | SPINS | 5");
  // Five paid spins and two free ones. The button counts those still to come: 5 less 2.
  UntilSent(7);
  EXPECT_EQ(Sent("spin").back()["FSRT"].Write(), "[4,5]");
  EXPECT_EQ(TextOf("SpinButton"), "FREE | SPINS | 3");
  EXPECT_FALSE(CanTap("SpinButton"));
  UntilReelsRest();
  Picture("free_spin");
  Sees("200 CHIPS");
  Seconds(1.2);
  Picture("free_total");
  EXPECT_EQ(ChipsAtRest(), 5000 - 5 * 150 + 200);
  // The full meter was spent on the batch, and the rocket among the free spins has begun the next
  // one.
  EXPECT_EQ(Meter(), 1);
  EXPECT_EQ(Sent("spin").size(), 10);
}

TEST_F(FreeSpinsTest, BonusSymbolsSwellOverTheFrame) {
  Open();
  Rig({"1A2 X34 C1X 2F3 4B1"});
  Tap("SpinButton");
  Find("BlockingPanel");
  Look("bonus_swelling", 0.2);
  ASSERT_EQ(All("SwellingSymbol").size(), 3);
  // Caught a moment after the reels stop, while the symbols are enlarged; shortly afterwards none
  // may be left on the page.
  EXPECT_GT(Find("SwellingSymbol")->LocalScale().x, 1.4f);
  Seconds(0.3);
  EXPECT_FALSE(Has("SwellingSymbol"));
}

TEST_F(FreeSpinsTest, MoreAreWonOnTheLastOneAndAutoSpinGoesOnAfterThem) {
  Open();
  // The sixth entry is the last of the first five free spins, and it wins five more. The
  // horseshoes are the first of the new batch.
  Rig({AT_ONCE, "Nothing", "Nothing", "Nothing", "Nothing", AT_ONCE, HORSESHOES});
  TapInPanel("NP-autoSpinButton");
  Find("BlockingPanel");
  Look("free_announced", 0.9);
  Sees("MORE FREE SPINS");
  EXPECT_TRUE(Shows("+ 5"));
  Seconds(1.2);
  Picture("free_more");
  UntilSent(7);
  EXPECT_EQ(Sent("spin").back()["FSRT"].Write(), "[5,5,5]");
  Sees("100 CHIPS");
  // One paid spin and twice five free ones make 11, so the twelfth is the auto spin going on. Two
  // stakes and a win of 100 leave 4,800.
  UntilSent(12);
  EXPECT_EQ(TextOf("SpinButton"), "AUTO | SPIN | 150");
  Tap("SpinButton");
  EXPECT_EQ(ChipsAtRest(), 4800);
  EXPECT_EQ(Meter(), 0);
}

TEST_F(FreeSpinsTest, KilledInABatchItGoesOnWithWhatWasWon) {
  Open();
  Rig({AT_ONCE, HORSESHOES, HORSESHOES, HORSESHOES});
  Tap("SpinButton");
  // One paid spin and two free ones, so three remain after the restart. The total of 300 must
  // include the horseshoes won before it.
  UntilSent(3);
  Restart();
  Enter();
  EXPECT_FALSE(CanTap("SpinButton"));
  Sees("FREE SPIN BONUS");
  EXPECT_EQ(TextOf("SpinButton"), "FREE | SPINS | 3");
  Sees("300 CHIPS");
  EXPECT_EQ(ChipsAtRest(), 5150);
  Spin();
  EXPECT_EQ(ChipsAtRest(), 5000);
}

TEST_F(FreeSpinsTest, ResumedAfterABetAtAnotherMachineTheyAreCelebratedByTheirOwn) {
  Open("Rurezozu", Regular(500'000));
  page->popsicle->SetBetline(4);
  Rig({AT_ONCE, "Nothing", "SMALL"});
  Tap("SpinButton");
  UntilSent(2);
  Restart();
  // Stands for a lower bet made at another machine. It has to be written before entering, when the
  // stored bet is read. The win must still be measured by the bet that won the free spins.
  The<KeyValueStore>().SetInteger(Popsicle::LASTBETKEY, 0);
  Enter();
  // Waits for whichever celebration comes, so that a wrong one fails the check at once and not
  // after a long wait.
  Until([&] {
    return Has("ChipWinSmall") || Has("ChipWinMedium") || Has("ChipWinHuge") || Has("ChipWinEPIC");
  });
  EXPECT_TRUE(Has("ChipWinSmall"));
}

TEST_F(FreeSpinsTest, WhicheverAnswerIsLostEachFreeSpinIsPlayedOnce) {
  Open();
  ExpectError("Internet may not be reachable");
  ExpectError("The connection was lost");
  // The one that wins them, a win, a rocket, a lost request, and the last.
  Rig({AT_ONCE, HORSESHOES, ROCKET, HORSESHOES, "Nothing", HORSESHOES});
  // The paid spin and its five free ones. Only the first needs a tap; the others start by
  // themselves.
  for (int spin = 0; spin < 6; ++spin) {
    // In the fourth round the request never reaches the server, in the others only the answer is
    // lost. Sending again must play the spin in the one case and must not play it twice in the
    // other; three wins and one rocket at the end show both.
    server.Fail({.path = "spin", .noRequest = spin == 3, .noAnswer = spin != 3});
    if (spin == 0) Tap("SpinButton");
    Tap("OKButton");
    UntilReelsRest();
  }
  Sees("300 CHIPS");
  EXPECT_EQ(ChipsAtRest(), 5150);
  EXPECT_EQ(Meter(), 1);
}

TEST_F(FreeSpinsTest, AJackpotOnAFreeSpinIsCelebratedBeforeTheNext) {
  Open();
  Rig({AT_ONCE});
  Tap("SpinButton");
  Sees("FREE SPIN BONUS");
  // Set only once the batch has begun, so the jackpot falls on a free spin.
  RigJackpot(9000);
  Sees("COLLECT");
  Seconds(3);
  // The paid spin and the first free one. The batch must stand still until the player has
  // collected: 5,000 less 150, plus 9,000.
  EXPECT_EQ(Sent("spin").size(), 2);
  Tap("COLLECT");
  EXPECT_EQ(ChipsAtRest(), 13'850);
  EXPECT_EQ(Sent("spin").size(), 6);
}

TEST_F(FreeSpinsTest, AllArePlayedWhenOneSpinHasWonThemInTwoPackages) {
  Open();
  const auto package = [](int spins) {
    return Json::List({Json::Object({{"NumFreeSpins", spins}, {"RequiredWager", 5}})});
  };
  Decimal chips = 5000;
  for (const int collected : {1, 2}) {
    // The hook stays in place for the second round, so each copy keeps its own flag and acts once.
    // It captures by value because it outlives the turn of the loop that made it.
    OnServer<ServerSide::SlotHooks>().spun.Add(
        [=, isTold = false](auto&, ServerSide::SlotSpin& spin) mutable {
          if (std::exchange(isTold, true)) return;
          spin.events.Set("FreeSpinsTriggeredFromAccumulated", package(collected));
          // The two packages always add up to five, as 1 and 4, then as 2 and 3. With the paid
          // spin that is six requests a round.
          spin.events.Set("FreeSpinsTriggeredInstant", package(5 - collected));
        });
    const std::size_t before = Sent("spin").size();
    Rig({AT_ONCE});
    Tap("SpinButton");
    Sees("FREE SPIN TOTAL");
    EXPECT_EQ(ChipsAtRest(), chips -= 150);
    EXPECT_EQ(Sent("spin").size(), before + 6);
  }
}

TEST_F(FreeSpinsTest, ThoseWonTogetherWithABonusGameWaitUntilThePlayerIsBack) {
  Open();
  OnServer<ServerSide::RiggedSlotBonuses>().doorsInOrder = true;
  // The server's own rules never bring both.
  OnServer<ServerSide::SlotHooks>().spun.Add([](auto& call, ServerSide::SlotSpin& spin) {
    // Telling the hooks again runs this one too. The bonus game has been set by then, and that
    // ends the recursion.
    if (!spin.instantFreeSpins || spin.bonusGame) return;
    spin.bonusGame = 'P';
    call.casino.template The<ServerSide::SlotHooks>().spun.Tell(call, spin);
  });
  Spin(AT_ONCE);
  Tap("Card0");
  Tap("Card1");
  Sees("BONUS COMPLETE!");
  // The free spins are won but none has been sent while the bonus game is on the screen.
  EXPECT_EQ(Sent("spin").size(), 1);
  page = Find<SlotsSubView>();
  Sees("FREE SPIN TOTAL");
  EXPECT_EQ(ChipsAtRest(), 4850 + 1500);
  EXPECT_EQ(Sent("spin").size(), 6);
}

TEST_F(FreeSpinsTest, AnEmptyPackageOrABonusGameWithoutAPageLeavesTheMachinePlayable) {
  Open();
  // The answer announces a package of no spins. It is closed with a total of 0, and only the stake
  // is gone.
  server.Fail({.path = "spin", .body = R"({"Common": {}, "ReelIndex": [],
      "ReelsBySymbolIndex": [[1,2,3],[4,5,6],[7,8,1],[2,3,4],[5,6,7]],
      "ReelSpinEvents": [{"FreeSpinsTriggeredFromAccumulated": [{"NumFreeSpins": 0, "RequiredWager": 5}]}]})"});
  Spin();
  Sees("0 CHIPS");
  EXPECT_EQ(ChipsAtRest(), 4850);

  ExpectError("[Rurezozu_RingBonus] has no page");
  const auto ring = std::make_shared<RingBonusTriggeredComponent>("Rurezozu");
  ring->bonusState = Json::Object();
  // Works on a copy, so that the machine's own last result stays as it was.
  const auto result = std::make_shared<SlotsModels::SpinResult>(*page->metaData->slotsState.lastSpinResult);
  result->bonusComponents = {ring};
  const TaskHandle launch = page->StartTask(page->spinCompleteHandler->HandleBonusEvents(result));
  // The task must come to an end though there is nowhere to go; if it hung, the spin after it
  // could not be played.
  Until([&] { return launch.HasFinished(); });
  Spin();
  EXPECT_EQ(ChipsAtRest(), 4700);
}

}  // namespace
}  // namespace Velmora
