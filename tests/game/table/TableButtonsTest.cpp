/*
 * Plays whole swings with stacked cards and checks what the buttons around the table do: betting,
 * repeating and doubling bets, automatic deals, speed, insurance, help, side bets and seats that
 * unlock. A test usually sits down, bets, names the cards the server is to deal and taps through
 * the swing. It then compares the chips at rest with a sum worked out by hand, or the last message
 * sent with the wagers expected. The order matters: cards must be queued before the tap that deals
 * them, and a finished swing leaves its bets to be repeated by the next deal.
 */
#include "engine/draw/Renderer.h"
#include "engine/input/Touches.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/storage/KeyValueStore.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/SliderDialog.h"
#include "game/events/BlackjackEventManager.h"
#include "game/events/EventManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/dialogs/RulesDialogs.h"
#include "game/table/hands/BJHandController.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

// One seat plays. A_WIN gives it 20 against 17, and A_LOSS 18 against 20. In the third the ace is
// the dealer's hidden card, so no insurance is offered and the swing ends without a move.
constexpr const char *A_WIN = "TS 9H KD 8C", *A_LOSS = "TS KH 8D KC", *DEALER_HAS_BLACKJACK = "TS KH 8D AC";

class TableButtonsTest : public TableTest {
 protected:
  // One number for each seat, counted from the right: "[0,200,0]" is 200 on the middle seat.
  std::string LastWagers() const { return Sent("Deal").back()["Wagers"].Write(); }
};

TEST_F(TableButtonsTest, BetsAreRepeatedDoubledClearedAndMaximised) {
  SitDown();
  EXPECT_FALSE(CanTap("UIBet/Deal"));
  Bet(500);
  Tap("UIBet/Clear");
  EXPECT_EQ(ChipsAtRest(), 5000);
  EXPECT_FALSE(CanTap("UIBet/Deal"));

  Bet(100);
  Play(A_WIN, "Stand");
  ChipsAtRest();
  // The felt is not touched again: this deal repeats the 100, so two wins make 5200.
  Play(A_WIN, "Stand");
  EXPECT_EQ(ChipsAtRest(), 5200);
  // The cards are queued by hand because Bet2x doubles the bets and deals in one tap, without
  // going through Deal.
  server.DealNext(A_WIN);
  Moves("Bet2x Stand");
  EXPECT_EQ(LastWagers(), "[0,200,0]");
  EXPECT_EQ(ChipsAtRest(), 5400);

  Moves("ClearBets BetMax");
  // With three seats each gets a card from the right, then the dealer, and so round again. All
  // three hold 20 against 17 and win 500 each, which takes 5400 to 6900.
  Play("TS TH TD 9H KS KH KD 8C", "Stand Stand Stand");
  EXPECT_EQ(LastWagers(), "[500,500,500]");
  EXPECT_EQ(ChipsAtRest(), 6900);
}

TEST_F(TableButtonsTest, HalfChipsAddUpOnTheMeter) {
  SitDown(Regular(45));
  Tap("BetMax");  // 15 on each seat
  // The first two seats have blackjack and are not asked, so one Stand is enough. Each is paid 15
  // × 1.5 = 22.5, and the third pushes with 18 against 18.
  Play("AS AH TD 9H KS KH 8D 9C", "Stand");
  EXPECT_EQ(ChipsAtRest(), 45 + 2 * 22.5_dec);
  // Now only the first seat has blackjack, and the other two push with 18: 90 + 22.5 = 112.5.
  Play("AS TH TD 9H KS 8H 8D 9C", "Stand Stand");
  EXPECT_EQ(ChipsAtRest(), 112.5_dec);

  server.DealNext("AS TH TD 9H KS 8H 8D 9C");
  Tap("REBET");
  UntilAsked();
  // The three bets take 45 from 112.5 and leave 67.5. The blackjack's 22.5 is added at once, but
  // its stake of 15 is not on the meter yet.
  Seconds(5);
  EXPECT_EQ(TextOf("TOPNAV_ChipMeter"), "90")
      << "67.5 and 22.5, while the other seats are still to be played";
}

TEST_F(TableButtonsTest, ARebetShrinksToWhatIsLeft) {
  SitDown(Regular(130));
  Bet(100);
  Play(A_LOSS, "Stand");
  ChipsAtRest();
  // Only 30 is left after the loss, so the repeated bet of 100 becomes 30, and winning it makes
  // 60.
  Play(A_WIN, "Stand");
  EXPECT_EQ(LastWagers(), "[0,30,0]");
  EXPECT_EQ(ChipsAtRest(), 60);
}

TEST_F(TableButtonsTest, TwoPressesInOneFrameAreOneMove) {
  SitDown();
  Bet(100);
  server.DealNext("5S 9H 6D 8C 9S");
  // The table's methods are called directly so that no frame passes between the presses. The seat
  // has 11, doubles to 20 and beats 17, which pays 200. A second Deal or DoubleDown, or the Hit,
  // would raise the count of messages above two.
  table->Deal();
  table->Deal();
  UntilAsked();
  table->DoubleDown();
  table->DoubleDown();
  table->Hit();
  EXPECT_EQ(ChipsAtRest(), 5200);
  EXPECT_EQ(Sent("Deal").size() + Sent("DoubleDown").size() + Sent("Hit").size(), 2);
}

TEST_F(TableButtonsTest, HoldingRebetDealsUntilLadyLuckComes) {
  SitDown({.level = 30, .chips = 1000, .meetsLadyLuck = true});
  Bet(100);
  Play(A_LOSS, "Stand");
  ChipsAtRest();
  // Two more losses are queued, one for each swing that the held button starts. Both need a Stand
  // of their own.
  server.DealNext(A_LOSS);
  server.DealNext(A_LOSS);
  The<Touches>().Press(PointOf(Find("UIEnd/Bet")));
  Seconds(1.2);
  The<Touches>().Release();
  UntilAsked();
  Picture("table_autobet");
  Moves("Stand Stand COLLECT");
  Until([&] { return table->isGameEnded; });
  EXPECT_EQ(table->AutoBetCount, 0);
  // Three swings lose 100 each, and COLLECT gives the 300 back.
  EXPECT_EQ(ChipsAtRest(), 1000 - 300 + 300);
}

TEST_F(TableButtonsTest, AutomaticDealsRestUnderWhatCoversTheTableAndGoOnAfterIt) {
  SitDown({.level = 30, .hasBonusesDue = true});
  Bet(100);
  // Each swing ends by itself, so nothing but the cover can hold up the next deal. The test uses 1
  // + 2 × 2 = 5 of the eight.
  for (int swing = 0; swing < 8; ++swing) server.DealNext(DEALER_HAS_BLACKJACK);
  Deal();
  const struct {
    std::function<void()> open, close;
  } covers[] = {
      {[] { TimedBonusManager::GetInstance()->ShowDailyBonusOverlay(); }, [&] { Back(); }},
      {[] { ViewManager::GetInstance()->GetMainView()->ToggleSettingsPanel(); },
       [&] { Tap("MT_TOPNAV_SettingsPanel/AlphaMask"); }},
  };
  for (const auto& cover : covers) {
    ChipsAtRest();
    const std::size_t before = Sent("Deal").size();
    const auto hold = [&](float seconds) {
      Until([&] { return CanTap("UIEnd/Bet"); });
      The<Touches>().Press(PointOf(Find("UIEnd/Bet")));
      Seconds(seconds);
    };
    // Half a second is too short to start automatic deals. The cover opens while the finger is
    // still down, and the two seconds that follow must not complete the hold.
    hold(0.5);
    cover.open();
    Seconds(2);
    The<Touches>().Cancel();
    EXPECT_EQ(Sent("Deal").size(), before);
    cover.close();

    // This hold is long enough. One deal goes out, the cover stops the next for ten seconds, and
    // closing it lets exactly one more follow.
    hold(1.2);
    The<Touches>().Release();
    Until([&] { return Sent("Deal").size() == before + 1; });
    cover.open();
    Seconds(10);
    EXPECT_EQ(Sent("Deal").size(), before + 1);
    cover.close();
    Until([&] { return Sent("Deal").size() == before + 2; });
    // Ends the automatic deals, so that the next cover starts from a table that deals only when
    // asked.
    table->AutoBetCount = 0;
  }
}

TEST_F(TableButtonsTest, TheSpeedGoesRoundAndIsRemembered) {
  SitDown();
  Bet(10);
  Deal(A_WIN);
  // A button bears the name of the present speed, and a tap moves on to the next: TURBO, CASUAL,
  // FAST and back to TURBO. Finding FAST after the restart shows that the choice was stored.
  Moves("TURBO CASUAL");
  Sees("FAST");
  Restart();
  Enter();
  Moves("FAST");
  Sees("TURBO");
}

TEST_F(TableButtonsTest, InsuranceIsOfferedAsThePlayerHasChosen) {
  // In both the dealer shows an ace and hides a king. If insurance is not offered, the swing is
  // therefore over at once and UntilAsked still returns.
  constexpr const char *NINETEEN = "TS AH 9D KC", *BLACKJACK = "AS AH KD KC";
  const std::tuple<InsuranceOption, const char*, bool> CASES[] = {
      {InsuranceOption::Always, NINETEEN, true},
      {InsuranceOption::BlackjackOnly, BLACKJACK, true},
      {InsuranceOption::BlackjackOnly, NINETEEN, false},
      {InsuranceOption::Never, BLACKJACK, false}};
  SitDown();
  Bet(10);
  for (const auto& [option, cards, isOffered] : CASES) {
    The<KeyValueStore>().SetInteger(INSURANCE_OPTION_KEY, int(option));
    Deal(cards);
    UntilAsked();
    ASSERT_EQ(CanTap("InsureDone"), isOffered) << NameOf(option) << ' ' << cards;
    if (isOffered) Tap("SKIP");
    ChipsAtRest();
    EXPECT_EQ(Sent("Insurance").back()["InsuranceAccepted"].Write(), "[false,false,false]");
  }
}

TEST_F(TableButtonsTest, TheRulesHandTheScreenBackToTheDialogThatGaveWayToThem) {
  SitDown();
  // The copy is switched off before it awakes, so it can only appear when the closing rules bring
  // it back as their restartDialog.
  const auto hide = [](Ref<SceneObject> copy) { copy->SetActive(false); };
  const auto help =
      Copy(The<TemplateLibrary>().Template("Bundles/main/prefabs/Dialogs/HelpDialog"), {.beforeAwake = hide});
  Tap("UIHelp/Help");
  Find<SliderDialog>()->restartDialog = help->Get<Dialog>();
  Tap("CloseButton");
  Sees("Support Code");
}

TEST_F(TableButtonsTest, TheGeneralHelpGivesWayToTheRules) {
  SitDown();
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main", "prefabs/Dialogs/BlackjackHelpDialog");
  Seconds(1);
  Picture("table_help");
  Tap("RULES");
  Sees("BEAT THE DEALER");
  UntilGone("BlackjackHelpDialog");
  Seconds(1);
  Find<BlackjackRulesDialog>()->CloseTarget();
  // The bet needs a free felt, so it also shows that neither dialog is left lying over the table.
  Bet(100);
  EXPECT_FALSE(DialogManager::GetInstance()->IsDialogVisible());
}

TEST_F(TableButtonsTest, HelpTurnsThePagesOfTheRulesAndExplainsInsurance) {
  SitDown();
  Tap("UIHelp/Help");
  Sees("BEAT THE DEALER");
  EXPECT_FALSE(Has("LeftButton"));
  for (const std::string page : {"1", "2", "3"}) {
    Seconds(0.6);
    Picture("rules_" + page);
    Tap("RightButton");
  }
  Seconds(0.6);
  Picture("rules_4");
  EXPECT_FALSE(Has("RightButton"));
  // Dragging to the right turns back a page. On the last page there is no RightButton, so its
  // return tells that the page has turned: 40 is too little, 120 is enough.
  Drag("NP-frame", {40, 0});
  Seconds(0.6);
  EXPECT_FALSE(Has("RightButton")) << "too short a drag";
  Drag("NP-frame", {120, 0});
  Find("RightButton");
  Tap("CloseButton");
  UntilGone("BlackjackRulesDialog");

  Bet(100);
  Deal("TS AH 9D KC");
  UntilAsked();
  Picture("table_insurance");
  Tap("UIHelp/Help");
  Sees("THE DEALER SHOWS AN ACE");
  Seconds(0.6);
  Picture("rules_insurance");
}

TEST_F(TableButtonsTest, ALogInThatFailsUnlocksTheViewWhileTheTableIsShown) {
  SitDown();
  int unlocks = 0;
  const ScopedSubscription counting = EventManager::UnlockView.Subscribe(Listener(), [&] { ++unlocks; });
  GuiWidgetManager::GetInstance()->EnableInput(false);
  SignInWithAppleManager::GetInstance()->OnLoginFailed.Raise("no");
  EXPECT_TRUE(GuiWidgetManager::GetInstance()->IsInputEnabled());
  // Takes the count of the first failure and sets it back to zero for the second. Once the table
  // is told that its view goes away, exactly one unlock must be missing: the table's own.
  const int whileShown = std::exchange(unlocks, 0);
  table->OnViewWillDisappear();
  SignInWithAppleManager::GetInstance()->OnLoginFailed.Raise("no");
  EXPECT_EQ(unlocks, whileShown - 1) << "the sign-in has an unlock of its own";
}

TEST_F(TableButtonsTest, AnotherRoomsSideBetHasRulesOfItsOwn) {
  SitDown(Regular(5000, 3), "carnivelle");
  Tap("SideBetHelp");
  Sees("the dealer busts");
  EXPECT_TRUE(Find("Suit")->Get<Renderer>()) << "the cards' own drawings fill the placeholders";
  EXPECT_TRUE(Has("roomLogo"));
  Seconds(0.6);
  Picture("rules_sidebet_bust");
}

TEST_F(TableButtonsTest, WhoCannotFetchTheRulesOfASideBetReadsThoseOfTheGame) {
  // Set up before sitting down, and for many times over, so that neither an early fetch nor a
  // repeated one gets the bundle.
  server.Fail({.path = "_sidebets/_singledeck/carnivelle.bundle", .noRequest = true, .times = 100});
  ExpectError("_help/_sidebets/_singledeck/carnivelle");
  SitDown(Regular(5000, 3), "carnivelle");
  Tap("SideBetHelp");
  Find<BlackjackRulesDialog>();
}

TEST_F(TableButtonsTest, ASideBetHasItsRulesAndPaysOnce) {
  SitDown(Regular(5000, 2), "tarnhold");
  Tap("SideBetHelp");
  Sees("the same rank");
  Seconds(0.6);
  Picture("rules_sidebet");
  Tap("CloseButton");
  UntilGone("SidebetRulesDialog");
  Bet(100);
  TapSideBet();
  Deal("TS 9H TD 8C");
  UntilAsked();
  Picture("table_sidebet");
  Moves("Stand");
  // The pair of tens wins the side bet's 150, and 20 against 17 wins the 100. Paying the side bet
  // again at the end of the swing would show here.
  EXPECT_EQ(ChipsAtRest(), 5000 + 100 + 150);
}

TEST_F(TableButtonsTest, SeatsThatUnlockAreOpenedAfterTheSwing) {
  SitDown({.level = 2, .levelsUp = true});
  Seconds(2);
  EXPECT_FALSE(Has("BetMax"));
  Picture("table_newcomer");
  // The left seat is still locked at level 2, so this chip must not count: the wagers below hold
  // only the middle one.
  Bet(100, LEFT);
  Bet(100);
  Play(A_WIN, "Stand");
  EXPECT_EQ(LastWagers(), "[0,100,0]");
  ChipsAtRest();

  ComeNearLevel(3);
  Play(A_WIN, "Stand");
  Tap("COLLECT");
  Sees("three hands");
  Seconds(0.6);
  Picture("seat_unlock_dialog");
  Tap("OKButton");
  Seconds(1.3);
  Picture("seat_unlock");
  ChipsAtRest();
  // Bet waits for bet mode, to which the table returns after the unlocking. The middle seat's old
  // 100 is gone by then, so only the left seat has a wager.
  Bet(100, LEFT);
  Play(A_WIN, "Stand");
  EXPECT_EQ(LastWagers(), "[0,0,100]");
  ChipsAtRest();
}

TEST_F(TableButtonsTest, ManySwingsLeaveNoMoreObjectsThanAFew) {
  // Between them the swings go through insurance, a split, a double, a blackjack, a bust, a
  // dealer's blackjack, a win and a push, so the objects of many different effects come and go.
  const std::pair<const char*, const char*> ROUND[] = {
      {"TC 8S AH 9D 8D 2C 6S KS 3S 9S 4H", "InsureButton InsureDone Stand Split Hit Double"},
      {"AC TS 9H KD 6D 8C 9S", "Hit"},
      {"TC TS AH 9D TD KC", "InsureButton InsureDone"},
      {"TC 9S 9H TD TH TS", "Stand Stand"}};
  const auto playRounds = [&](int rounds) {
    for (int i = 0; i < rounds; ++i) {
      for (const auto& [cards, moves] : ROUND) {
        Play(cards, moves);
        ChipsAtRest();
      }
    }
  };
  SitDown(Regular(50000, 2), "tarnhold");
  Bet(100, RIGHT);
  Bet(10);
  TapSideBet();
  playRounds(2);
  // Two rounds come first, so that what is made once and then kept is already counted. After that,
  // a single object left behind by each round would add six.
  const int afterAFew = ObjectsAtRest();
  playRounds(6);
  EXPECT_EQ(ObjectsAtRest(), afterAFew);
}

}  // namespace
}  // namespace Velmora
