/*
 * Checks the progressive table: its side bet, the pot it can win, the counter that shows the pot
 * and the celebration that follows a win. The rounds are dealt from named cards, so each payout
 * can be added up by hand from a main bet of 100 and a side bet of 50. Other tests feed the
 * counter directly with pots and watch its window frame by frame. Restarts in the middle of a
 * round check that a side bet already won is paid once and no more.
 */
#include <gmock/gmock.h>

#include "engine/motion/ParticleSystem.h"
#include "engine/text/RichText.h"
#include "game/assets/AssetBundleManager.h"
#include "game/net/models/games/BlackjackTables.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/progressive/meter/ProgressiveWinCelebration.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/variants/progressive/ProgressiveJackpotCounter.h"
#include "game/table/variants/progressive/ProgressiveJackpotEffectController.h"
#include "game/table/variants/progressive/ProgressiveSubView.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "tests/game/table/TableTest.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

class ProgressiveTableTest : public TableTest {
 public:
  void SitDown(std::string room = "corvel") { TableTest::SitDown(Regular(5000, 2), room, "Progressive"); }
  void BetWithSideBet(int seat = MIDDLE) {
    Bet(100, seat);
    TapSideBet(seat);
  }
  Ref<ProgressiveJackpotCounter> Counter() const { return table.As<ProgressiveSubView>()->JackpotCounter; }
  Decimal Number() const { return Counter()->RollUp->DisplayedValue(); }
  // This hands the counter a pot without going through the server, so a test can choose the order
  // and timing of the news.
  void TellCounter(Decimal pot) { Counter()->UpdateCounter({.balance = {pot}}); }
  int CountOf(std::string_view name) const {
    return int(std::ranges::count(table->Object()->AllBelow<Renderer>(), name,
                                  [](auto picture) { return picture->Object()->name; }));
  }

  /// What comes to rest in the counter's window in so many seconds; "#" is a number. It never moves back
  /// while it shows.
  std::vector<std::string> Watch(float seconds) {
    const Ref<RichText> text = Counter()->CounterText;
    std::vector<std::string> shown;
    float before = text->Object()->LocalPosition().x;
    // Each step is 0.05 seconds, hence 20 of them to a second.
    for (int frame = 0; frame < seconds * 20; ++frame) {
      Seconds(0.05);
      const float x = text->Object()->LocalPosition().x;
      // A text may only move to the right; a step back of more than 700 is let pass as the jump to
      // the far side, from where the next text comes in.
      EXPECT_TRUE(x >= before || before - x > 700) << "from " << before << " to " << x;
      // The exchange yields the last position and stores the new one. Only two readings of 0 in a
      // row count as rest, so a text that merely slides through the middle is not listed.
      const bool rests = std::exchange(before, x) == 0 && x == 0;
      // A running number changes from frame to frame; as "#" it stays one entry, since equal
      // neighbours are listed once.
      const std::string words = std::isdigit(text->text[0]) ? "#" : text->text;
      if (rests && (shown.empty() || shown.back() != words)) shown.push_back(words);
    }
    return shown;
  }
};

TEST_F(ProgressiveTableTest, ItsLobbyCardLeadsToATableWhoseCounterGoesOnFromTheRoomsCard) {
  Start(Regular());
  WalkIn("Progressive", "corvel");
  const std::int64_t onCard =
      BlackjackProgressiveController::GetInstance()->getProgressiveValue("Progressive_1");
  // The number keeps running on the way from the lobby to the table, so it may differ from the
  // card by up to 30.
  EXPECT_NEAR(Number().ToInt64(), onCard, 30);
  Seconds(1.5);
  Picture("progressive_intro");
  UntilGone("ProgressiveJackpotLogo");
  EXPECT_EQ(Counter()->Object()->Parent()->name, "Meter");
  Bet(100);
  Seconds(1);
  Picture("progressive_hint");
  Tap("UIHelp/Help");
  Sees("Jackpot 21");
  Seconds(1);
  Picture("progressive_rules");
}

TEST_F(ProgressiveTableTest, TwentyOneWinsTheSideBetAndAnythingElseLosesIt) {
  SitDown();
  BetWithSideBet(MIDDLE);
  BetWithSideBet(LEFT);
  BetWithSideBet(RIGHT);
  // Cards go to the right, middle and left seats, then the dealer. The right seat stands on 19,
  // the middle draws a ten to 5 and 6 for 21, and the left has ace and king; the dealer stays at
  // 17.
  Deal("TS 5S AS 9H 9D 6D KD 8C TC");
  Sees("NEW BET!");
  Seconds(0.8);
  Picture("progressive_new_bet");
  Moves("Stand Hit");
  // The left seat's blackjack brings 150 and its side bet 200, the middle wins 100 and 200, and
  // the right wins 100 but loses its 50.
  EXPECT_EQ(ChipsAtRest(), 5000 + (150 + 200) + (100 + 200) + (100 - 50));
  EXPECT_EQ(table->handController->players[MIDDLE]->chipStackSide->Worth(), 250);
  EXPECT_EQ(table->handController->players[RIGHT]->chipStackSide->Worth(), 0);
  EXPECT_EQ(CountOf("Crown"), 2);
  EXPECT_EQ(CountOf("ProgressiveAce(Clone)"), 1);
  Picture("progressive_won");
  Tap("ClearBets");
  Seconds(1);
  EXPECT_EQ(CountOf("Crown"), 0);
}

TEST_F(ProgressiveTableTest, TheMeterMakesWayForTheCardsAndComesBackForTheBets) {
  SitDown();
  const Ref<SceneObject> meter = Find("ChipTray/Meter");
  const Vector3 whileBetting = meter->WorldPosition();
  for (const int seat : {RIGHT, MIDDLE, LEFT}) BetWithSideBet(seat);
  // The right seat's 19 beats the dealer's 18. The two pairs of eights split into hands of 18 that
  // push, so just 100 is won while all three side bets are lost.
  Deal("TS 8S 8C AH 9D 8H 8D 7C TH TC KH KC");
  UntilAsked();
  Seconds(4);
  Picture("progressive_insurance");
  Moves("InsureDone Stand Split");
  UntilAsked();
  Picture("progressive_turn");
  EXPECT_LT(meter->WorldPosition().y, Find("BetCircleMiddle")->WorldPosition().y);
  Moves("Stand Stand Split");
  UntilAsked();
  Picture("progressive_turn_left");
  Moves("Stand Stand");
  EXPECT_EQ(ChipsAtRest(), 5000 + 100 - 3 * 50);
  Tap("ClearBets");
  Until([&] { return meter->WorldPosition() == whileBetting; });
}

TEST_F(ProgressiveTableTest, InAnotherRoomASideBetWonBeforeAKillIsPaidOnceAndWearsNoCrown) {
  SitDown("tarnhold");
  BetWithSideBet(MIDDLE);
  Bet(100, LEFT);
  Play("5S TS 9H 6D 9D 8C TC", "Hit");
  UntilAsked();
  Restart();
  Enter();
  Seconds(3);
  Picture("progressive_recovered");
  Moves("Stand");
  // The middle hand and the left one win 100 each, and the side bet won before the restart adds
  // its 200 a single time.
  EXPECT_EQ(ChipsAtRest(), 5000 + 100 + 200 + 100);
  EXPECT_EQ(CountOf("Crown"), 0);
}

TEST_F(ProgressiveTableTest, FourCardsOf21WinThePotWhoseCelebrationEndsWithATapOrAfter20Seconds) {
  SitDown();
  BetWithSideBet();
  Decimal chips = 5000;
  for (const bool taps : {true, false}) {
    Play("5S 9H 6D 8C 2S 8S", "Hit Hit");
    const Ref<ProgressiveWinCelebration> celebration = Find<ProgressiveWinCelebration>();
    // Without a tap the steps add up to 19.4 + 0.1 + 0.7 = 20.2 seconds: the celebration has just
    // passed its 20 and must still be there, playing its exit.
    Seconds(taps ? 3 : 19.4);
    ASSERT_TRUE(celebration);
    EXPECT_THAT(TextOf("ProgressiveWinContainer"), testing::HasSubstr("5,100"));
    if (taps) Picture("progressive_jackpot");
    Back();  // leads nobody away from it
    Seconds(0.1);
    if (taps) TapAt({300, 300});
    Seconds(taps ? 0.2 : 0.7);
    EXPECT_TRUE(celebration) << "it leaves by its own animation";
    if (taps) Tap("RateDialog/BackButton");
    Seconds(ProgressiveWinCelebration::LEAVING_SECONDS);
    EXPECT_FALSE(celebration);
    // The pot comes without the side stake, so a round brings 100 - 50 + 5100 = 5150. The second
    // round pays the same, which shows that the pot began anew after the first.
    chips += 100 - 50 + 5100;
    EXPECT_EQ(ChipsAtRest(), chips);
    if (taps) Look("progressive_after_jackpot", 2);
  }
  EXPECT_EQ(Counter()->RollUp->GetRollupTarget(), 5000);
}

TEST_F(ProgressiveTableTest, APotOfBillionsIsPaidToTheChip) {
  SitDown();
  // Six billion does not fit into 32 bits, so an amount narrowed anywhere on its way would show in
  // the text or in the final balance.
  OnServer<ServerSide::TableHooks>().dealing.Add([](auto&, auto&, auto& bets) { bets.pot = 6'000'000'000; });
  BetWithSideBet();
  Play("5S 9H 6D 8C 2S 8S", "Hit Hit");
  Sees("6,000,000,000");
  TapAt({300, 300});
  Tap("RateDialog/BackButton");
  EXPECT_EQ(ChipsAtRest(), 6'000'005'050);
}

TEST_F(ProgressiveTableTest, AJackpotWonJustBeforeAKillIsCelebratedOnReturnAndPaidOnce) {
  SitDown();
  BetWithSideBet(MIDDLE);
  Bet(100, LEFT);
  Play("5S TS 9H 6D 9D 8C 2S 8S", "Hit Hit");
  Find<ProgressiveWinCelebration>();
  Restart();
  Enter();
  Find<ProgressiveWinCelebration>();
  Seconds(1.5);
  Picture("progressive_jackpot_recovered");
  TapAt({300, 300});
  Seconds(2);
  EXPECT_FALSE(Has("RateDialog")) << "his left hand is still to be played";
  Moves("Stand");
  Tap("RateDialog/BackButton");
  // Both hands win 100, and the pot won before the restart is added once.
  EXPECT_EQ(ChipsAtRest(), 5000 + 200 - 50 + 5100);
}

TEST_F(ProgressiveTableTest, WhenThePotGoesToSomebodyElseTheCounterSaysSoAndBeginsAnew) {
  SitDown();
  Bet(10);
  // The test server gives it away with the twentieth deal.
  for (int swing = 0; swing < 20; ++swing) Deal("AS 9H KD 7C");
  Sees("JACKPOT WON");
  Seconds(4);
  // The lower bound of 4250 is 85 percent of 5000, just as 850'000 in the next test is 85 percent
  // of a million.
  EXPECT_TRUE(Number() >= 4250 && Number() <= 4560) << Number().Text();
  EXPECT_FALSE(Has("ProgressiveWinContainer"));
  EXPECT_EQ(ChipsAtRest(), 5000 + 20 * 15);
}

TEST_F(ProgressiveTableTest, TheCountersNewsComeOneAtATimeAndTheNumberComesBack) {
  SitDown();
  TellCounter(0);
  TellCounter(5000);
  EXPECT_THAT(Watch(1), ElementsAre("#")) << "no pot, and the same pot";

  TellCounter(2'000'000);
  // One second is not enough for the first news to pass, so the next two pots arrive while it is
  // still showing. The drop to a million waits its turn; the small rise after it brings no news of
  // its own and only moves the target.
  Seconds(1);
  TellCounter(1'000'000);
  TellCounter(1'000'100);
  EXPECT_THAT(Watch(9), ElementsAre("NEW BET!", "JACKPOT WON", "#"));
  EXPECT_TRUE(Number() >= 850'000 && Number() <= 912'000) << Number().Text();
  EXPECT_EQ(Counter()->RollUp->GetRollupTarget(), 1'000'100);
}

TEST_F(ProgressiveTableTest, TheCounterSlowsDownBeforeThePotAndNeverFallsBack) {
  SitDown();
  Counter()->SetCounterStartValue(0, 1'000'000);
  Counter()->RollUp->SetLerpTargetTime(150);
  Decimal before;
  // The 32 steps of 5 seconds make 160, ten more than the 150 set above, and even then the number
  // must be rising and below the pot.
  for (int step = 0; step < 32; ++step) {
    Seconds(5);
    EXPECT_GT(Number(), std::exchange(before, Number()));
  }
  EXPECT_LT(Number(), 1'000'000);
}

TEST_F(ProgressiveTableTest, ACounterThatWaitsOrJumpsStandsStillForTenSecondsAndMore) {
  SitDown();
  Counter()->SetCounterStartValue(0, 1'000'000);
  for (const bool jumps : {false, true}) {
    Counter()->StartTask(jumps ? Counter()->coJump() : Counter()->coWait());
    const Decimal before = Number();
    Seconds(9.9);
    EXPECT_EQ(Number(), before);
    if (jumps) Sees("NEW BET!");
    Until([&] { return Number() > before; });
  }
}

TEST_F(ProgressiveTableTest, TheFullScreenEffectRaisesTheAmountAndLetsItsChipsRunOut) {
  SitDown();
  const auto loading = table->StartTask(AssetBundleManager::GetInstance()->GetTemplate(
      "_games/progressive", "prefabs/Effects/ProgressiveJackpotEffect"));
  // The template is loaded by a task, and its value can be copied only when that has finished.
  Until([&] { return loading.HasFinished(); });
  const auto effect =
      Copy(loading.Value(), {.parent = table->Object()})->Get<ProgressiveJackpotEffectController>();
  effect->StartTask(effect->Initialize(5'000'000'000));
  Sees("5,000,000,000");
  Picture("progressive_effect");
  effect->StartTask(effect->EndEffect());
  Seconds(3);
  EXPECT_FALSE(Has("Gobos"));
  EXPECT_EQ(Find("JackpotWinText")->LocalPosition().y, -900);
  // Ending the effect must stop new particles and also let those in flight die out, so after three
  // seconds each system is empty.
  for (const auto& system : effect->Object()->AllBelow<ParticleSystem>())
    EXPECT_TRUE(system->particles.empty());
}

}  // namespace
}  // namespace Velmora
