// Paid spins, from the press to the last line.
#include "engine/value/json/ModelTable.h"
#include "game/events/SlotsEventManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/reels/PayLine.h"
#include "game/slots/reels/SlotReel.h"
#include "game/slots/reels/SlotSymbolController.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/game/slots/SlotsTest.h"
#include "tests/support/AnalyticsLines.h"
#include "tests/support/CountObjects.h"
#include "testserver/Player.h"
#include "testserver/areas/account/DoubleExperience.h"
#include "testserver/areas/slots/Slots.h"

namespace Velmora {
namespace {

/// The top row pays 50.
constexpr const char* ONE_LINE = "D12 D34 DAB 4B1 23C";

/// "00 10": reel and row of each symbol that stands out.
std::string Lit(Ref<SlotsSubView> page) {
  // A symbol stands out when it has been moved in front of the others, to a negative z. The order
  // is by reel and then by row, which the expected strings have to follow.
  std::string lit;
  for (int reel = 0; reel < 5; ++reel) {
    for (int row = 0; row < 3; ++row) {
      if (page->slotReels[reel]->getSymbolByLocation(row)->LocalPosition().z < 0)
        lit += (lit.empty() ? "" : " ") + std::to_string(reel) + std::to_string(row);
    }
  }
  return lit;
}

TEST_F(SlotsTest, FromTheLobbyToASpinAndBack) {
  Start(Regular());
  std::vector<std::string> left;
  EventManager::GameExit.Subscribe(Listener(), [&](const std::string& game) { left.push_back(game); });
  Tap("NavSlots");
  Tap("Rurezozu");
  // The machine may open by itself or only report that it is ready, and in the second case it
  // takes another tap. `page` is set by hand here because this test doesn't go through `Enter`.
  Until([&] { return Shows("READY TO PLAY") || Has("RurezozuSubView"); });
  if (!Has("RurezozuSubView")) Tap("Rurezozu");
  page = Find<SlotsSubView>();
  Until([&] { return page->isViewActive; });
  Seconds(1.4);
  Picture("slots_arriving");
  Spin("SMALL");
  // `Open` would have stored the lowest bet. With `Start` alone the machine picks the bet: 20 on
  // each of 30 lines makes 600.
  EXPECT_EQ(Sent("spin").back()["CLP"].Write(), "[600,30,20]") << "the bet of a player above level 20";
  ChipsAtRest();

  Tap("BackButton");
  Until([&] { return !page; });
  Find("SlotsView");
  EXPECT_EQ(left, std::vector<std::string>{"Rurezozu"});
}

TEST_F(SlotsTest, TheLinesOfAWinAreTracedInTurnAndEachLightsItsOwnSymbols) {
  Open();
  Picture("slots_open");
  Rig({"D1C D2C W3C 4BC 23A"});
  Tap("SpinButton");
  Sees("Good Luck...");
  Seconds(0.9);
  Picture("slots_spinning");
  UntilReelsRest();
  EXPECT_EQ(Window(), "D1C D2C W3C 4BC 23A");
  Seconds(0.5);
  Picture("slots_all_lines");

  // The fourth entry repeats the first, which shows that the cycle starts over after its last
  // line.
  const std::pair<const char*, const char*> CYCLE[] = {{"Line 2 Pays: 50", "00 10 20"},
                                                       {"Line 3 Pays: 300", "02 12 22 32"},
                                                       {"Line 21 Pays: 300", "02 12 20 32"},
                                                       {"Line 2 Pays: 50", "00 10 20"}};
  for (const auto& [message, symbols] : CYCLE) {
    Sees(std::string("Total Win: 650   ") + message);
    Seconds(0.8);
    EXPECT_EQ(Lit(page), symbols) << message;
    EXPECT_EQ(page->reelWindow->AllBelow<PayLine>().size(), 1);
  }
  Picture("slots_line");
  EXPECT_EQ(ChipsAtRest(), 5500);

  Spin();
  EXPECT_EQ(Lit(page), "");
  EXPECT_FALSE(Has("BlockingPanel"));
}

// The stops are seconds after `SpinStart`. An answer that is there in time lets the reels stop
// from second 1 on, 0.3 apart; one that comes after 2 seconds moves the whole row to 2.1. In the
// last case the second reel brings two X, and the fourth reel stops 2.3 seconds after the third
// instead of 0.3.
TEST_F(SlotsTest, ReelsStopInTurnAfterASecondOrAsSoonAsALateAnswerIsThere) {
  const struct {
    const char* window;
    float delay;
    std::array<double, 5> stops;
  } CASES[] = {
      {"1A2 3B4 C1D 2A3 4B1", 0, {1, 1.3, 1.6, 1.9, 2.2}},
      {"1A2 3B4 C1D 2A3 4B1", 2, {2.1, 2.4, 2.7, 3, 3.3}},
      {"1A2 3XX C1D 2A3 4B1", 0, {1, 1.3, 1.6, 3.9, 4.2}},  // the fourth is waited for
  };
  Open();
  std::string story;
  double start = 0;
  EventManager::LockView.Subscribe(Listener(), [&] { story += "lock "; });
  // This event is the zero point of the times below, so it notes the time as well as its word.
  SlotsEventManager::SpinStart.Subscribe(Listener(), [&] { story += "start ", start = GameTime(); });
  EventManager::WagerStart.Subscribe(Listener(), [&] { story += "wager "; });
  SlotsEventManager::SpinButtonPressed.Subscribe(Listener(), [&] { story += "pressed "; });
  EventManager::UnlockView.Subscribe(Listener(), [&] { story += "unlock "; });
  SlotsEventManager::SpinComplete.Subscribe(Listener(), [&] { story += "complete "; });
  EventManager::WagerComplete.Subscribe(Listener(), [&] { story += "settled"; });

  for (const auto& [window, delay, stops] : CASES) {
    story.clear();
    Rig({window});
    server.Fail({.path = "spin", .delaySeconds = delay});
    Tap("SpinButton");
    Seconds(0.5);
    for (int reel = 0; reel < 5; ++reel) {
      Until([&] { return !page->slotReels[reel]->IsSpinning(); });
      // A reel still counts as spinning while it comes to rest, about 0.48 seconds beyond its stop
      // in the table. The reels are awaited from left to right, so one that rested before its left
      // neighbour would be timed too late.
      EXPECT_NEAR(GameTime() - start, stops[reel] + 0.48, 0.12) << window << ", reel " << reel;
      if (reel == 2) Picture("slots_anticipation");
    }
    ChipsAtRest();
    Frames(2);
    EXPECT_EQ(story, "lock start wager pressed unlock complete settled");
  }
}

TEST_F(SlotsTest, TheReelsMakeRoomForTheSideBarsWhenTheWindowGetsNarrower) {
  Open();
  const auto scale = [this] { return page->reelWindow->Parent()->LocalScale().x; };
  const auto scaleAfter = [&](float seconds) { return Seconds(seconds), scale(); };
  const float wide = scaleAfter(5);
  // A tenth of a second after the resize the scale must already be the final one: the same
  // machine, entered afresh and given 5 seconds, has to arrive at an equal value. The lambda reads
  // `page` through the fixture and so follows `Enter` to the new page.
  Resize(1024, 768);
  const float narrow = scaleAfter(0.1f);
  EXPECT_LT(narrow, wide);
  Enter();
  EXPECT_FLOAT_EQ(scaleAfter(5), narrow);
}

TEST_F(SlotsTest, WinsAreCelebratedByTheirSize) {
  Open();
  for (const auto& [size, text] : {std::pair{"SMALL", "ChipWinSmall"},
                                   {"MEDIUM", "ChipWinMedium"},
                                   {"HUGE", "ChipWinHuge"},
                                   {"EPIC", "ChipWinEPIC"}}) {
    Spin(size);
    Find(text);
    Seconds(0.9);
    Picture(std::string("slots_win_") + size);
    ChipsAtRest();
  }
}

TEST_F(SlotsTest, AnEpicWinMakesRoomForItsLines) {
  Open();
  Spin("EPIC");
  Find("ChipWinEPIC");
  Sees("Pays:");
  // The celebration has to be gone by the time the first single line is announced.
  EXPECT_FALSE(Has("ChipWinEPIC"));
}

// The expected levels fit whole numbers: the win divided by 100 against each bound divided by 30.
// 329 then counts as 10, so 999 (9) is still SMALL and 1000 (10) is already MEDIUM. Likewise
// 19,999 gives 199, below the 200 of HUGE, and 20,000 reaches it and becomes EPIC. A win beyond
// the highest bound keeps the highest level, and an empty table gives an empty name.
TEST(WinLevelTest, IsThatOfTheLowestBoundAboveTheWin) {
  const SlotsModels::WinCelebrationThresholds SIZES{
      {{6000, "HUGE"}, {329, "SMALL"}, {300, "OTHER"}, {30000, "EPIC"}, {1500, "MEDIUM"}}};
  const std::pair<std::int64_t, const char*> CASES[] = {
      {999, "SMALL"}, {1000, "MEDIUM"}, {19'999, "HUGE"}, {20'000, "EPIC"}, {9'000'000'000, "EPIC"}};
  for (const auto& [win, level] : CASES) EXPECT_EQ(SlotsSubView::WinLevel(SIZES, win, 100, 30), level) << win;
  EXPECT_EQ(SlotsSubView::WinLevel({}, 5, 100, 30), "");
}

TEST_F(SlotsTest, APressCutsACelebrationShortAndNoChipIsLostOrShownTwice) {
  Open();
  // `Spin` returns as soon as the last reel rests, so each further press falls into the
  // celebration of the win before it.
  for (const char* size : {"EPIC", "MEDIUM", "HUGE", "SMALL"}) Spin(size);
  EXPECT_FALSE(Has("ChipWinEPIC"));
  ChipsAtRest();
  EXPECT_EQ(Sent("spin").size(), 4);
}

TEST_F(SlotsTest, ANewLevelIsShownBeforeTheReelsStop) {
  Open("Rurezozu", {.level = 13, .levelsUp = true});
  ComeNearLevel(14);
  Rig({"SMALL"});
  Tap("SpinButton");
  Sees("COLLECT");
  // Without a dialog the first reel would have come to rest after about a second and a half, so 3
  // seconds show that it is being held.
  Seconds(3);
  EXPECT_TRUE(page->slotReels[0]->IsSpinning());
  Tap("COLLECT");
  UntilReelsRest();
  Seconds(5);
  ChipsAtRest();
}

TEST_F(SlotsTest, TheReelsRunOnWhileDoubleExperienceIsTurnedIntoChipsUnlessItsBarHasGoneMeanwhile) {
  Open("Rurezozu", {.level = 19, .chips = 5000, .levelsUp = true});
  const auto secondsLeft = [] {
    return TimedBonusManager::GetInstance()->SecondsUntilBuffExpires(BuffTypes::DoubleXP);
  };
  for (const bool hasBar : {true, false}) {
    // Both rounds start from the same state: level 19 and 20 seconds of double experience. It is
    // set at the server before the restart, so that the game begins its new session with it.
    const DateTime end = TimedBonusManager::GetInstance()->GetServerTime() + TimeSpan::FromSeconds(20);
    server.WithPlayer([&](auto& player) {
      // The next spin brings the level that turns what is left into chips.
      player.level = 19;
      player.template State<ServerSide::DoubleExperience>().until = end;
    });
    ComeNearLevel(20);
    Restart();
    Enter();
    // With the bar, play goes on at once. Without it, the spin waits until less than a second is
    // left, and the answer, 1.5 seconds late, then finds the time run out.
    Until([&] { return hasBar || secondsLeft() < 1; });
    server.Fail({.path = "spin", .delaySeconds = 1.5});
    Tap("SpinButton");
    Tap("LevelUpDialog/OKButton");
    if (hasBar) {
      Sees("100 Chips");
      EXPECT_TRUE(page->slotReels[0]->IsSpinning());
    }
    ChipsAtRest();
  }
}

TEST_F(SlotsTest, AnExpandedWildIsLitInItsMiddleAndOfASymbolsSuitsOnlyTheWinningOne) {
  Open();
  // The answer is given a winning suit by hand, since the rigged window has none. The two suit
  // objects are likewise hung below the symbol that the first reel has come to rest on, so they
  // can be made only after the spin.
  OnServer<ServerSide::SlotHooks>().spun.Add([](ServerSide::Call&, ServerSide::SlotSpin& spin) {
    spin.answer.Set("PaylineWins", Json::Parse(R"([{"S": [{"Suit": ["Hearts"]}]}])"));
  });
  Spin(ONE_LINE);
  const Ref<SceneObject> first = page->slotReels[0]->getSymbolByLocation(0);
  const Ref<SceneObject> suits = NewObject("Suit", first->Get<SlotSymbolController>()->GetActiveSymbol());
  for (const char* suit : {"Clubs", "Hearts"}) NewObject(suit, suits);
  page->slotReels[1]->isExpandedWild = true;

  Sees("Pays: 50");
  Seconds(0.8);
  // The line runs through the top row, but on the second reel, marked as an expanded wild, row 1
  // is lit in place of row 0.
  EXPECT_EQ(Lit(page), "00 11 20");
  EXPECT_TRUE(Has("Suit/Hearts") && !Has("Suit/Clubs"));
  page->KillPaylineCycle();
  EXPECT_FALSE(suits->IsActive());
}

TEST_F(SlotsTest, TheAnalystsHearOfEachSpinThatHasBegunAndOfItsWin) {
  // 900 chips pay for one manual and one automatic spin: 900 - 150 + 50 = 800, and at the raised
  // bet of 600 only 200 remain. The low funds dialog then ends the automatic spins, so each line
  // can be expected exactly once.
  Open("Rurezozu", Regular(900));
  const AnalyticsLines analytics(Listener());
  Spin(ONE_LINE);
  page->popsicle->SetBetline(2);
  TapInPanel("NP-autoSpinButton");
  Find("LowFundsDialogV2");
  analytics.ExpectOnce({{"SpinManual", "st2: Rurezozu.*v: 150"},
                        {"ReelWin", "v: 50"},
                        {"SpinAutoSelect", "st3: auto2147483647.*v: 600"},
                        {"SpinAutoProgressive", "v: 600"}});
}

TEST_F(SlotsTest, AJackpotHoldsTheMachineUntilItIsCollectedUnlessNobodyCelebratesIt) {
  Open();
  const Ref<BlackjackProgressiveController> jackpot = BlackjackProgressiveController::GetInstance();
  // With no presenter the jackpot is simply paid: 5000 - 150 + 9000 = 13,850.
  jackpot->winPresenter = {};
  RigJackpot(9000);
  Spin();
  EXPECT_EQ(ChipsAtRest(), 13'850);

  // This presenter takes the win and does nothing, so the machine stays locked until the test
  // itself raises the event that ends the celebration. The sum of 22,700 is 13,850 - 150 + 9000,
  // which leaves room for one automatic spin and no second.
  jackpot->winPresenter = {Listener(), [](std::int64_t) {}};
  RigJackpot(9000);
  TapInPanel("NP-autoSpinButton");
  Seconds(10);
  EXPECT_FALSE(CanTap("SpinButton"));
  jackpot->WinCelebrationComplete.Raise();
  EXPECT_EQ(ChipsAtRest(), 22'700);
}

TEST_F(SlotsTest, AutoSpinGoesOnUntilTheButtonIsPressedAndTheLastWinReachesTheMeter) {
  Open();
  Rig({"SMALL", "Nothing", "MEDIUM"});
  TapInPanel("NP-autoSpinButton");
  // The press comes while the third spin is under way. That spin is still played out and its win
  // shown, but no fourth is sent.
  Until([&] { return Sent("spin").size() == 3; });
  EXPECT_FALSE(page->popsicle->IsOpen());
  EXPECT_EQ(TextOf("SpinButton"), "AUTO | SPIN | 150");
  Seconds(1.2);
  Picture("slots_auto");
  Tap("SpinButton");
  ChipsAtRest();
  Sees("Pays:");
  EXPECT_EQ(Sent("spin").size(), 3);
  EXPECT_FALSE(Shows("AUTO"));
}

TEST_F(SlotsTest, AfterAutomaticSpinsThePanelNoLongerWishesGoodLuck) {
  Open();
  for (const double stopsAfter : {1.2, 3.0}) {  // in a spin, and between two
    TapInPanel("NP-autoSpinButton");
    Seconds(stopsAfter);
    Tap("SpinButton");
    ChipsAtRest();
    Seconds(1);
    EXPECT_FALSE(Shows("Good Luck"));
  }
}

TEST_F(SlotsTest, AutoSpinEndsWithTheChipsAndDoesNotBeginWithoutThem) {
  // 449 is one chip short of three bets of 150, so two spins are played and 149 remain. The second
  // round starts automatic spins again with too little: both offers come back, and the count of
  // sent spins stays at 2.
  Open("Rurezozu", Regular(449));
  TapInPanel("NP-autoSpinButton");
  for (int offer = 0; offer < 2; ++offer) {
    Tap("LowFundsDialogV2/CloseButton");
    Tap("FreeChipDialog/CloseButton");
    EXPECT_EQ(ChipsAtRest(), 149);
    EXPECT_EQ(Sent("spin").size(), 2);
    if (offer == 0) TapInPanel("NP-autoSpinButton");
  }
  EXPECT_FALSE(Has("LowFundsDialogV2"));
}

TEST_F(SlotsTest, AutoSpinRestsUnderWhatCoversTheMachineAndGoesOnAfterIt) {
  Open("Rurezozu", {.level = 30, .hasBonusesDue = true});
  TapInPanel("NP-autoSpinButton");
  UntilSent(1);
  TimedBonusManager::GetInstance()->ShowDailyBonusOverlay();
  Find("BJ_FT__DBO_Dialog");
  // An automatic spin takes only a few seconds, so 20 without a new request show that it rests and
  // isn't merely slow.
  Seconds(20);
  EXPECT_EQ(Sent("spin").size(), 1u);
  Back();
  UntilSent(2);
  ViewManager::GetInstance()->GetMainView()->ToggleSettingsPanel();
  Seconds(20);
  EXPECT_EQ(Sent("spin").size(), 2u);
  Tap("MT_TOPNAV_SettingsPanel/AlphaMask");
  UntilSent(3);
  Tap("SpinButton");
  ChipsAtRest();
}

TEST_F(SlotsTest, WithARequestOrItsAnswerLostASpinIsPlayedAndPaidOnce) {
  Open();
  ExpectError("Internet may not be reachable");
  ExpectError("The connection was lost");
  Decimal chips = 5000;
  // Either the request is lost and the server knows nothing of the spin, or only the answer is
  // lost and the spin has been played. In both cases the bet of 150 and the win of 50 must count
  // once, which makes 100 less. The rigged window is there for one spin only, so a second one
  // played by mistake would bring nothing and cost another 150.
  for (const bool hasServerActed : {true, false, true}) {
    Rig({ONE_LINE});
    server.Fail({.path = "spin", .noRequest = !hasServerActed, .noAnswer = hasServerActed});
    Tap("SpinButton");
    Tap("OKButton");
    UntilReelsRest();
    EXPECT_EQ(Window(), ONE_LINE);
    Sees("Total Win: 50");
    Seconds(3);
    EXPECT_EQ(ChipsAtRest(), chips -= 100);
    Spin();
    EXPECT_EQ(ChipsAtRest(), chips -= 150);
  }
}

TEST_F(SlotsTest, ALevelAStarAndAJackpotAreNotLostWithTheAnswerNorShownAsAWinOfTheReels) {
  Open("Rurezozu", {.level = 13, .stars = {1}, .playsChallenges = true, .levelsUp = true});
  ComeNearLevel(14);
  ExpectError("Internet may not be reachable");
  ExpectError("The connection was lost");
  server.Fail({.path = "spin", .noAnswer = true});
  Rig({ONE_LINE});
  RigJackpot(9000);
  Tap("SpinButton");
  Tap("OKButton");
  Tap("LevelUpDialog/OKButton");
  Tap("COLLECT");
  Tap("StripChallengeDialogV2/CloseButton");
  // The reels' own win stays at 50, apart from the jackpot of 9,000, which is announced and
  // collected after it.
  Sees("Total Win: 50");
  Sees("9,000");
  Tap("COLLECT");
  ChipsAtRest();
  // The server had played the spin before its answer was lost, so the game recovers the result
  // without asking for another.
  EXPECT_EQ(Sent("spin").size(), 1u);
}

TEST_F(SlotsTest, ChipsThatWereBoughtBeforeASpinWasLostAreNoWinOfIt) {
  Open();
  // The purchase doubles the balance to 10,000 shortly before the request is lost. Taken for part
  // of the spin's outcome, those chips would show up as a win.
  for (const char* button : {"TOPNAV_BTN_Buy", "$1.99", "StandInSheet/Buy"}) Tap(button);
  Find("SuccessfulChipPurchaseEffect");
  UntilGone("SuccessfulChipPurchaseEffect");
  ExpectError("Internet may not be reachable");
  ExpectError("The connection was lost");
  server.Fail({.path = "spin", .noRequest = true});
  Tap("SpinButton");
  Tap("OKButton");
  UntilReelsRest();
  EXPECT_EQ(ChipsAtRest(), 10'000 - 150);
  // The lost request is counted too: this is that one and its repetition.
  EXPECT_EQ(Sent("spin").size(), 2u);
  EXPECT_FALSE(Shows("Total Win"));
}

TEST_F(SlotsTest, KilledInASpinThePlayerFindsItsSymbolsAndItsWin) {
  Open();
  Rig({"D1C D2C W3C 4BC 23A"});
  Tap("SpinButton");
  Seconds(0.5);
  Restart();
  Enter();
  // The restart cuts the spin off half a second after the press, before a reel has stopped. The
  // window and the 5500 chips must therefore come from what the server kept.
  EXPECT_EQ(Window(), "D1C D2C W3C 4BC 23A");
  EXPECT_EQ(ChipsAtRest(), 5500);
}

TEST_F(SlotsTest, AnAnswerThatTheMachineCannotShowRestartsTheSession) {
  Open();
  ExpectError("reels or lines that the machine doesn't have");
  // The body has one reel instead of five, and a symbol number that the machine lacks. It replaces
  // only the answer: the server has played the spin and taken its bet, hence 4850 at the end.
  server.Fail(
      {.path = "spin", .body = R"({"Common": {}, "ReelIndex": [], "ReelsBySymbolIndex": [[0, 1, 99]]})"});
  Tap("SpinButton");
  Sees("CONNECTION ERROR");
  Tap("OKButton");
  Until([&] { return !page; });
  Seconds(5);
  Enter();
  EXPECT_EQ(ChipsAtRest(), 4850);
}

// With 13 symbols the numbers 0 to 12 fit, and a machine of five reels needs five lists of three.
// Wins come in groups of three numbers: the first may be 0 to 29, and for the last 31 fits and 32
// doesn't. Each case that fails breaks a single rule, so it tells which check is gone.
TEST(SpinResultTest, FitsOnlyWithWholeReelsAndLinesOfTheMachine) {
  const std::string FOUR = "[0,1,2],[0,1,2],[0,1,2],[0,1,2]";
  const struct {
    std::string reels, wins;
    bool fits;
  } CASES[] = {
      {FOUR + ",[0,1,12]", "29,5,31", true}, {FOUR, "", false},
      {FOUR + ",[0,1]", "", false},          {FOUR + ",[0,1,13]", "", false},
      {FOUR + ",[0,1,-1]", "", false},       {FOUR + ",[0,1,2]", "30,5,7", false},
      {FOUR + ",[0,1,2]", "-1,5,7", false},  {FOUR + ",[0,1,2]", "0,5,32", false},
      {FOUR + ",[0,1,2]", "0,5,7,1", false},
  };
  for (const auto& [reels, wins, fits] : CASES) {
    const auto result = As<SlotsModels::SpinResult>(
        Json::Parse(R"({"ReelIndex": [], "ReelsBySymbolIndex": [)" + reels + R"(], "PLW": [)" + wins + "]}"));
    EXPECT_EQ(result.Fits(*RurezozuGameModels::MetaData().machine, 13), fits) << reels << " " << wins;
  }
}

TEST_F(SlotsTest, ManySpinsLeaveNoMoreObjectsThanAFewAndLeavingInAWinLeavesNone) {
  Open("Rurezozu", Regular(100'000));
  const auto objectsAfter = [&](int rounds) {
    for (int round = 0; round < rounds; ++round) {
      for (const char* spin : {"EPIC", "Symbol", "SMALL", "Nothing"}) Spin(spin);
    }
    Seconds(10);
    return CountObjects();
  };
  // The first round is the measure, since it may leave objects that later rounds use again. Three
  // more rounds must not add one.
  const int afterAFew = objectsAfter(1);
  EXPECT_EQ(objectsAfter(3), afterAFew);

  Spin("EPIC");
  Seconds(1);
  Tap("BackButton");
  Until([&] { return !page; });
  Seconds(5);
  Enter();
  // No round is played here; the call just waits until everything has settled and counts.
  EXPECT_EQ(objectsAfter(0), afterAFew);
  ChipsAtRest();
}

}  // namespace
}  // namespace Velmora
