/*
 * Plays whole swings at a table to see how bold moves drive the meter: the glow on a button, the
 * needle, the discharge with its payment and the sparks. DoubleBoldly raises the meter by winning
 * doubles, and the tests then read the needle's angle or the chips. ChipsAtRest ends a swing
 * before the next one is dealt.
 */
#include "game/events/BlackjackEventManager.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/controllers/BoldPlayMeter.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/HandMarker.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

// Cards go to the player and the dealer in turn: 5 + 6 = 11 against 9 + 8 = 17. The last card
// makes a double 20, which wins; a stand on 11 loses.
constexpr const char* ELEVEN_THAT_WINS = "5S 9H 6D 8C 9S";

class BoldPlayTest : public TableTest {
 protected:
  float NeedleDegrees() const { return table->uiController->boldPlayMeter->Needle->LocalAngles().z; }
  void DoubleBoldly(int times) {
    for (int i = 0; i < times; ++i) {
      Play(ELEVEN_THAT_WINS, "Double");
      ChipsAtRest();
    }
  }
};

TEST_F(BoldPlayTest, OnlyBoldMovesGlowAndTheNeedleIsFoundWhereItWas) {
  SitDown();
  Bet(10);
  Deal("TS 9H 9D 8C");
  UntilAsked();
  EXPECT_FALSE(Has("BoldAction/Glow"));
  Moves("Stand");
  ChipsAtRest();
  Deal(ELEVEN_THAT_WINS);
  UntilAsked();
  EXPECT_TRUE(Has("Double/Glow"));
  Picture("bold_glow");
  Moves("Double");
  ChipsAtRest();
  DoubleBoldly(1);
  EXPECT_NEAR(NeedleDegrees(), 31.65, 0.01);

  Tap("BoldPlayMeter(Clone)");
  Sees("A full meter pays");
  Seconds(0.6);
  Picture("bold_education");
  Restart();
  Enter();
  EXPECT_NEAR(NeedleDegrees(), 31.65, 0.01);
}

TEST_F(BoldPlayTest, TheMetersAtTheSidesAreAwayWheneverHeBets) {
  SitDown();
  for (const bool isFirst : {true, false}) {
    // The first pass sees the table as he finds it; the second has to clear the bets left from the
    // swing before it.
    if (!isFirst) {
      Tap("ClearBets");
      Until([&] { return table->isBetMode; });
    }
    Seconds(4);
    Picture(isFirst ? "first_bets" : "later_bets");
    for (const char* meter : {"BoldPlayMeter(Clone)", "challengeAccumulator", "collectibleAccumulator"})
      EXPECT_FALSE(CanTap(meter)) << meter;
    Bet(10);
    Play(ELEVEN_THAT_WINS, "Stand");
    ChipsAtRest();
    EXPECT_TRUE(CanTap("BoldPlayMeter(Clone)"));
  }
}

TEST_F(BoldPlayTest, ADischargePaysOnceThoughABetSetsTheMeterMeanwhile) {
  SitDown();
  Bet(10);
  DoubleBoldly(3);
  int discharges = 0;
  BlackjackEventManager::BoldPlayDischargeEnd.Subscribe(Listener(), [&] { ++discharges; });
  // The split fills the meter; the double, bold as well, is paid for while it discharges.
  Play("8S 9H 8D 8C 3S 9S TS", "Split Double");
  // The discharge is still running here and holds the game, so its end has not been counted yet.
  ASSERT_EQ(discharges, 0);
  EXPECT_TRUE(table->IsGamePaused());
  Seconds(0.6);
  Picture("bold_discharge");
  UntilAsked();
  Seconds(6);
  EXPECT_EQ(discharges, 1);
  EXPECT_FALSE(table->IsGamePaused());
  // Three doubles won 3 * 20 = 60 before this swing. Bet, split and double have now taken 3 * 10,
  // and the discharge has paid its 500 once.
  EXPECT_EQ(ViewManager::GetInstance()->GetMainView()->chipsRollUp->DisplayedValue(), 5060 - 30 + 500);
  EXPECT_NEAR(NeedleDegrees(), BoldPlayMeter::PercentageToDegrees(25), 0.01);
  Moves("Stand");
  // Both hands win: 20 for the doubled one and 10 for the other.
  EXPECT_EQ(ChipsAtRest(), 5060 + 30 + 500);
}

TEST_F(BoldPlayTest, AMarkerThatIsNamedThrowsSparks) {
  SitDown();
  Bet(10);
  Deal(ELEVEN_THAT_WINS);
  UntilAsked();
  const Ref<SceneObject> marker = table->handController->players[MIDDLE]->GetActionHandMarker()->Object();
  table->uiController->boldPlayMeter->PercentageTo(40, false, marker, 0);
  EXPECT_EQ(Find("BoldMoveBurst")->Parent(), marker);
  Seconds(0.35);
  Picture("bold_marker");
  UntilGone("BoldMoveBurst");
}

}  // namespace
}  // namespace Velmora
