/*
 * Plays for the progressive jackpot at two machines as a player would, by taps and waits, and
 * judges the outcome by texts, colours and chip totals. The player's own wins are rigged at the
 * test server, so the marks have to be queued before the spin that takes them. Wins of other
 * players are mostly raised directly on the controller that Jackpots() returns. The chip totals
 * are plain bookkeeping, stakes off and pot on, and the pot itself grows by a hundredth of the
 * stake: a bet of 600 adds 6 to it.
 */
#include "engine/draw/sprites/Sprite.h"
#include "engine/text/RichText.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/text/Util.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/progressive/meter/JackpotLook.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/jackpot/SlotsProgressiveContainerController.h"
#include "game/slots/jackpot/SlotsProgressiveHelpDialog.h"
#include "game/slots/jackpot/SlotsProgressiveSubsymbol.h"
#include "game/slots/reels/SlotReel.h"
#include "game/slots/reels/SlotSymbolController.h"
#include "game/ui/scrolling/Slider.h"
#include "tests/game/slots/SlotsTest.h"
#include "tests/support/AnalyticsLines.h"
#include "tests/support/ScriptedFacebook.h"
#include "tests/support/SignIn.h"
#include "testserver/areas/slots/SlotPots.h"

namespace Velmora {
namespace {

constexpr const char *RAISE = "Raise your bet to play", *QUALIFIED = "You are playing for the JACKPOT";

Ref<BlackjackProgressiveController> Jackpots() { return BlackjackProgressiveController::GetInstance(); }

class JackpotTest : public SlotsTest {
 protected:
  // Replaces whatever marks were still queued, then spins. The text has one character per reel,
  // the row of its mark or a dash for none: "0-12-" marks the first, third and fourth reels.
  void SpinWithMarks(std::string marks, std::string spin = "Nothing") {
    OnServer<ServerSide::RiggedMarks>().next = {marks};
    Spin(std::move(spin));
  }
  /// He is asked for one after a jackpot.
  void PutOffRating() { Tap("Later"); }
  /// Those on the reels, as they are rigged.
  std::string Marks() const {
    // Starts with a dash per reel and overwrites it where a mark is active, so the result can be
    // compared directly with the rigged text. A marked symbol that has no row comes out as 9,
    // which no test rigs.
    std::string marks(page->slotReels.size(), '-');
    for (std::size_t reel = 0; reel < marks.size(); ++reel) {
      for (const Ref<SlotSymbolController>& symbol : page->slotReels[reel]->Symbols())
        if (symbol->progressiveSymbol->IsActive()) marks[reel] = char('0' + symbol->Row().value_or(9));
    }
    return marks;
  }
};

TEST_F(JackpotTest, ThePlayerIsShownHowToQualifyAndSeesWhenHeDoes) {
  // Has to be set before Open, because the test waits for the bet panel to be open and then taps
  // its plus buttons directly, without TapInPanel.
  closesPanel = false;
  Open();
  Sees(RAISE);
  Until([&] { return page->popsicle->IsOpen(); });
  Seconds(1);
  Picture("jackpot_dim");
  const std::int64_t first = Jackpots()->getCurrentProgressiveValue();

  // One step up is not enough, the second is: rung 2 is the lowest that qualifies at this machine.
  // The button's colour has to change together with the words.
  Tap("NP-betLinePlusButton");
  EXPECT_EQ(page->spinButton->GetColor(), SpinButton::COLOR_NORMAL);
  Tap("NP-betLinePlusButton");
  Sees(QUALIFIED);
  EXPECT_FALSE(Shows(RAISE));
  EXPECT_EQ(page->spinButton->GetColor(), SlotsProgressiveContainerController::COLOR_JACKPOT);
  Seconds(1);
  Picture("jackpot_bright");
  page->popsicle->SetBetline(9);
  Sees("You are at the highest bet");
  UntilGone(QUALIFIED);
  EXPECT_GT(Jackpots()->getCurrentProgressiveValue(), first);
  // Waits for a figure one above the present value, which the meter reaches by counting on while
  // nobody spins.
  Sees(Util::formatNumber(Jackpots()->getCurrentProgressiveValue() + 1));
}

TEST_F(JackpotTest, ItsLettersShineOnlyWhileTheBetQualifies) {
  Open();
  // Returning to 0 matters: it shows that the letters also go dark again after they have been lit.
  for (const int rung : {0, 9, 0}) {
    page->popsicle->SetBetline(rung);
    Seconds(1);
    for (const auto& letter : Find("progressiveContainer/Letters")->AllBelow<Sprite>())
      EXPECT_EQ(letter->color == Color::White(), rung == 9) << letter->Object()->name;
  }
}

TEST_F(JackpotTest, SomebodyElsesWinLeavesItsLettersAsTheyWere) {
  Open();
  // After two seconds the letters have settled; after a tenth they are still changing when the win
  // arrives. In the second round the bet goes from 9 down to 0 and up again, so both directions
  // are interrupted.
  for (const float secondsAfterTheBet : {2.f, 0.1f}) {
    for (const int rung : {0, 9}) {
      page->popsicle->SetBetline(rung);
      Seconds(secondsAfterTheBet);
      Jackpots()->RemoteWin.Raise({std::nullopt, 999});
      Seconds(0.5);  // they may still be changing
      const auto letters = Find("progressiveContainer/Letters")->AllBelow<Sprite>();
      // The announcement runs its course within this time, and the letters are compared on each
      // frame, so even a short flicker fails.
      for (const double end = RealTime() + 15; RealTime() < end; Frames())
        for (const auto& letter : letters) ASSERT_EQ(letter->color == Color::White(), rung == 9);
      if (rung == 9) continue;  // those that shine go on pulsing
      for (const auto& letter : letters) EXPECT_EQ(letter->Object()->LocalScale().x, 1);
    }
  }
}

TEST_F(JackpotTest, AWarningThatCutsIntoADismissalCanBeDismissedItself) {
  Open();
  for (const int rung : {2, 0, 0, 3}) {
    // The dismissal is still running when the new bet arrives a tenth of a second later. The rungs
    // cover a change in both directions and the same warning twice in a row; exactly one of the
    // two messages may be left standing.
    Jackpots()->hideProgressiveContainerElements();
    Seconds(0.1);
    page->popsicle->SetBetline(rung);
    Seconds(0.5);
    EXPECT_EQ(Shows(QUALIFIED), rung >= 2);
    EXPECT_EQ(Shows(RAISE), rung < 2);
  }
  // The spin dismisses the last message. A dismissal left over from the loop must not keep that
  // from working.
  Tap("SpinButton");
  Seconds(0.4);
  EXPECT_FALSE(Shows(QUALIFIED));
}

TEST_F(JackpotTest, BackAtTheSameMachineWithoutAMenuBetweenTheMeterIsQuiet) {
  Open();
  // Set only after the first Open, so that Enter doesn't close the panel itself and the check
  // below tells whether it opened.
  closesPanel = false;
  Enter();
  Seconds(1);
  EXPECT_FALSE(page->popsicle->IsOpen());
  EXPECT_FALSE(Shows(RAISE));
  // The meter still knows that the bet is too low; it merely doesn't say so.
  EXPECT_EQ(Find<ProgressiveContainerController>()->State(), ProgressiveMeterState::eStateNonqualifying);
}

TEST_F(JackpotTest, FiveMarksWinThePotWhichReachesTheMeterWhenItIsCollected) {
  Open();
  page->popsicle->SetBetline(2);
  // Three marks win nothing. The bet at rung 2 is 600, so 5,000 becomes 4,400.
  SpinWithMarks("0-12-");
  EXPECT_EQ(Marks(), "0-12-");
  EXPECT_EQ(ChipsAtRest(), 4400);

  const AnalyticsLines analytics(Listener());
  SpinWithMarks("01210");
  Seconds(0.8);
  Picture("jackpot_marks");
  // Two bets of 600 have each added 6 to a pot of 15,000. The marks on the reels show the same sum
  // as the meter.
  Sees("15,012");
  for (const auto& mark : page->Object()->AllBelow<SlotsProgressiveSubsymbol>())
    EXPECT_EQ(mark->progressiveText->text, "15,012");
  Seconds(1.5);
  Picture("jackpot_won");
  // Until COLLECT is tapped the chip meter shows just the stake taken off, 4,400 - 600 = 3,800.
  // Afterwards the pot is added: 3,800 + 15,012 = 18,812.
  EXPECT_TRUE(Shows("3,800"));
  EXPECT_FALSE(CanTap("SpinButton"));
  Tap("COLLECT");
  PutOffRating();
  EXPECT_EQ(ChipsAtRest(), 18'812);

  // The next comes at once, and together with a win on the lines.
  SpinWithMarks("22222", "HUGE");
  Tap("COLLECT");
  // The total isn't compared here; the call serves to let the chips settle before the help is
  // opened.
  ChipsAtRest();
  Tap("JackpotHelpButton");
  Find<SlotsProgressiveHelpDialog>();
  analytics.ExpectOnce({{"ProgressivesWinEvent", "v: 15012"}, {"ProgressiveHelp", "st3: Rurezozu"}});
}

TEST_F(JackpotTest, WhereTheMachineStaysFreeTheNextSpinCollectsAndTheEndIsToldOnce) {
  Open("Rizazed", Regular(100'000));
  page->popsicle->SetBetline(6);
  int ends = 0;
  // Counts the ends. The eight seconds further down leave time for a second one to be noticed.
  Jackpots()->WinCelebrationComplete.Subscribe(Listener(), [&] { ++ends; });
  SpinWithMarks("01230");
  Seconds(0.7);
  Picture("jackpot_jungle");
  // This spin is paid for as well as collecting the pot: 100,000 - 20,000 + 500,200 - 20,000 =
  // 560,200.
  Tap("SpinButton");
  PutOffRating();
  Seconds(8);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(Shows("COLLECT"));
  EXPECT_EQ(ChipsAtRest(), 560'200);
}

TEST_F(JackpotTest, NeitherTheBackKeyNorTheMenuLeadsAwayFromIt) {
  Open("Rizazed", Regular(100'000));
  page->popsicle->SetBetline(6);
  SpinWithMarks("01230");
  Tap("SettingsElement/SettingsButton");
  Until([&] { return CanTap("COLLECT"); });
  // Neither this key nor the settings tapped during the spin may take the win away: COLLECT must
  // still be there to tap three seconds later.
  Back();
  Seconds(3);
  Tap("COLLECT");
}

TEST_F(JackpotTest, AJackpotIsPaidOnceWhenTheGameIsKilledInItsSpin) {
  Open();
  page->popsicle->SetBetline(2);
  // Tapped without waiting for the result, so the game ends after the server has the spin and
  // before the win is shown. 5,000 - 600 + 15,006 = 19,406; a second payment would add another
  // pot.
  OnServer<ServerSide::RiggedMarks>().next = {"11111"};
  Tap("SpinButton");
  Seconds(0.5);
  Restart();
  Enter();
  EXPECT_EQ(ChipsAtRest(), 19'406);
}

TEST_F(JackpotTest, AutoSpinStopsAtAJackpotWhoseBannerHasTheArtOfItsLevel) {
  Open();
  Listener().StartTask(JackpotLook::coLoadArt("Rurezozu"));
  page->popsicle->SetBetline(2);
  // One entry per spin: the first automatic spin finds no marks and the second wins. 5,000 - 1,200
  // + 15,012 = 18,812, so a third spin would show as a further stake gone.
  OnServer<ServerSide::RiggedMarks>().next = {"-----", "11111"};
  TapInPanel("NP-autoSpinButton");
  Sees("COLLECT");
  Seconds(1);
  Picture("jackpot_level_art");
  EXPECT_EQ(Find<Sprite>("Banner/J")->OwnMaterial()->texture,
            Jackpots()->progressiveGameData->jackpotLevel->JTex);
  Tap("COLLECT");
  PutOffRating();
  EXPECT_EQ(ChipsAtRest(), 18'812);
}

TEST_F(JackpotTest, AStrangersWinIsAnnouncedAfterTheSpinThatTellsOfIt) {
  Open();
  TapInPanel("NP-autoSpinButton");
  patienceSeconds = 120;
  Sees("GUEST WON 15.0K");
  // Limits the wait in spins: at 150 chips each, 22 spins without a win leave 1,700.
  EXPECT_GE(server.Chips(), 5000 - 22 * 150);
}

TEST_F(JackpotTest, OtherWinnersAreAnnouncedOneAfterTheOther) {
  Open();
  SignIn(*this);
  Enter();
  // Both are raised at once, so the second has to wait its turn. An id becomes a first name with
  // an initial, no id becomes a guest, and 12,345 is shortened to 12.3K while 999 stays whole.
  Jackpots()->RemoteWin.Raise({201, 12'345});
  Jackpots()->RemoteWin.Raise({std::nullopt, 999});
  Sees("ANSA V. WON 12.3K");
  Seconds(1);
  Picture("jackpot_remote");
  Sees("WE HAVE A WINNER");
  Seconds(1);
  Picture("jackpot_remote_back");
  Sees("GUEST WON 999");
  UntilGone("GUEST WON");
  // When the queue is empty the meter's usual text must be back.
  EXPECT_TRUE(Find<ProgressiveContainerController>()->textObject->Object()->IsActive());
}

TEST_F(JackpotTest, NothingShinesThroughItsWindowWhenThatTurnsOver) {
  Open();
  Jackpots()->RemoteWin.Raise({std::nullopt, 999});
  Sees("WE HAVE A WINNER!");
  for (const auto& part : Find("Window/WinnerLine")->AllBelow<Renderer>()) {
    // A part scaled to zero width counts as unseen, like one that is switched off. Whatever is
    // left has to be drawn from one side only.
    const bool isSeen = part->IsActive() && part->Object()->WorldScale().x != 0;
    EXPECT_TRUE(part->oneSided || !isSeen) << part->Object()->Path() << " shines through";
  }
}

TEST_F(JackpotTest, AWinnersNameIsPlainTextAndIsNotWaitedForLong) {
  struct SlowFacebook : ScriptedFacebook {
    // Requests for 56 are kept here and get no answer, while the others are answered from the
    // script.
    std::vector<Done> unanswered;
    void Graph(const GraphRequest& request, Done done) override {
      request.path.starts_with("/56") ? unanswered.push_back(done) : ScriptedFacebook::Graph(request, done);
    }
  };
  // Looked up anew at each use, because the object behind it is replaced in beforeFirstScene. The
  // cast is unchecked and relies on a ScriptedFacebook being provided.
  const auto facebook = []() -> ScriptedFacebook& {
    return static_cast<ScriptedFacebook&>(The<FacebookSdk>());
  };
  beforeFirstScene = [&] {
    World::Get().Provide<FacebookSdk>(std::make_unique<SlowFacebook>());
    facebook().token.reset();
  };
  Open();
  facebook().token = {"secret", "7"};
  // In the raw string the escape reaches the JSON parser, which turns it into a control character.
  // That character must vanish from the line, while the tag stays as ordinary letters.
  facebook().answers["/55"] = R"({"id": "55", "name": "<b>Al\u0007 Ott"})";

  Jackpots()->RemoteWin.Raise({56, 500});
  Jackpots()->RemoteWin.Raise({55, 999});
  const Ref<RichText> line = Find<ProgressiveContainerController>()->WinnerDataElement->Get<RichText>();
  // Five seconds are still within the wait for the first name. After it the winner is announced as
  // a guest, and the second win follows.
  Seconds(5);
  EXPECT_FALSE(Shows("WON"));
  Sees("GUEST WON 500");
  Sees("WON 999");
  EXPECT_EQ(line->text, "<B>AL O. WON 999");
  EXPECT_FALSE(line->markup);
}

TEST_F(JackpotTest, TheMeterMakesWayWhenItIsAskedTo) {
  Open();
  Sees(RAISE);
  Until([&] { return CanTap("JackpotHelpButton"); });
  Jackpots()->hideProgressiveContainer();
  Seconds(0.5);
  EXPECT_FALSE(CanTap("JackpotHelpButton"));
  Jackpots()->showProgressiveContainer();
  Until([&] { return CanTap("JackpotHelpButton"); });
}

TEST_F(JackpotTest, FewerWinnersThanTheHelpHasRoomForStayWhereTheyAre) {
  Open();
  ProgressiveDataModelElement jackpot;
  // The win of 0 gets no card, which leaves two.
  jackpot.winEvents = {{std::nullopt, 500}, {std::nullopt, 0}, {std::nullopt, 700}};
  DialogManager::GetInstance()->ShowDialogInAssetBundle<SlotsProgressiveHelpDialog>(
      "main", "prefabs/Dialogs/Meta/ProgressivePlatform/ProgressiveHelpDialog",
      [&](Ref<SlotsProgressiveHelpDialog> help) { help->SetupDialog(jackpot); });
  const Ref<SlotsProgressiveHelpDialog> help = Find<SlotsProgressiveHelpDialog>();
  Seconds(1);
  EXPECT_EQ(help->cards.size(), 2);
  // Dragged either way, the row has to be back at its start, within one unit.
  for (const float pixels : {-300.f, 300.f}) {
    Drag("WinnersSlider", {pixels, 0});
    Seconds(0.5);
    EXPECT_NEAR(help->slider->GetUIPos().x, 0, 1) << pixels;
  }
}

TEST_F(JackpotTest, TheHelpRaisesTheBetUntilItQualifiesAndItsWinnersSlideNoFurtherThanTheLast) {
  Open("Rizazed");
  SignIn(*this);
  Enter();
  Tap("JackpotHelpButton");
  const Ref<SlotsProgressiveHelpDialog> help = Find<SlotsProgressiveHelpDialog>();
  Sees("20,000 or more");
  EXPECT_EQ(help->step2ButtonText->text, "200");
  Until([&] { return help->step2ButtonEffectActive->IsActiveInScene(); });
  EXPECT_EQ(help->step1Text->text, "500");
  Seconds(0.5);
  Picture("jackpot_help");

  ASSERT_EQ(help->cards.size(), 4);
  // The drags build on one another. The first is too short and falls back to 0, the second would
  // go far past the end and stops at -420, the third can't move it further, and the last brings it
  // back.
  for (const auto& [way, restsAt] : {std::pair{-170.f, 0.f}, {-850, -420}, {-320, -420}, {320, 0}}) {
    Drag("WinnersSlider", Pixels({way, 0}));
    Seconds(0.5);
    EXPECT_NEAR(help->slider->GetUIPos().x, restsAt, 1) << way;
  }
  Sees("Land a jackpot frame");
  Picture("jackpot_help_marks");
  // The demonstration starts over: the bet in it has gone from 200 to 500 and reads 200 again.
  Until([&] { return help->helpSection1GO->IsActive() && help->step1Text->text == "200"; });
  Tap("CloseButton");
  Spin();
}

}  // namespace
}  // namespace Velmora
