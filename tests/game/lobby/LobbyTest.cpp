/*
 * Plays the lobby as a player would: a test starts the game with a chosen player, waits for a
 * page, then taps, drags or goes back by object name and checks what the page shows. Time moves
 * only as the helpers step it, so waits mark exact points within an animation, a download or a
 * delay. Failures and slow answers are scripted on the server before the step that asks for them.
 * Some tests raise events or set manager state directly to reach situations that taps alone would
 * not produce quickly. Pages come from the view system and are looked up again after each change.
 */
#include <gmock/gmock.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/value/Text.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/lobby/GamesView.h"
#include "game/lobby/HomeView.h"
#include "game/lobby/RoomsView.h"
#include "game/menus/MenuCard.h"
#include "game/net/GameServer.h"
#include "game/net/NetworkManager.h"
#include "game/net/models/Balances.h"
#include "game/player/BlackjackGameManager.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Reaches is for pages that should have settled, LeaveBy for tests that must act while the change
// of page still runs. Swipe works on whichever slider page is found at that moment, so a page has
// to be reached before it is swiped.
class LobbyTest : public GameTest {
 protected:
  /// Until its cards lie still.
  template <class Page>
  Ref<Page> Reaches() {
    const Ref<Page> page = Find<Page>();
    // Callers read world positions and tap cards straight after this, and both would go wrong
    // while the cards are still sliding in.
    Seconds(3);
    return page;
  }
  /// To the left by so many units.
  void Swipe(float units) {
    // The drag starts on the last card of the active page, so that page must hold at least one
    // card. Starting on a card also lets a test check that dragging it isn't taken for a tap.
    const Vector2 from = PointOf(Find<CardSliderView>()->GetActivePageCards().back()->Object());
    // Units are converted to pixels, so the same distance means the same drag at any window size.
    // A positive number moves the finger left, towards later pages; a negative one moves it right.
    Drag(from, from - Pixels({units, 0}));
    Seconds(1);
  }
  /// Until the page begins to go.
  void LeaveBy(const std::string& button) {
    Tap(button);
    // Returns in the middle of the transition, not after it. A test that wants the next page must
    // still wait for it.
    Until([] { return ViewManager::GetInstance()->GetMainController()->IsTransitioning(); });
  }
  // Fetches the game's content first, so that the tap opens the game instead of starting a
  // download.
  void Enter(const std::string& card) {
    Download(card);
    Tap(card);
  }
};

TEST_F(LobbyTest, TheHomePageShowsEachGameWithItsPictureAndTheLevelAtWhichItOpens) {
  // Level 7 lies below the 10 that Progressive asks for, so one start shows both an open game and
  // a locked one. The chips have five digits to bring out the thousands separator.
  Start({.level = 7, .chips = 12345, .loyalty = 678});
  const Ref<HomeView> home = Reaches<HomeView>();
  Picture("home");
  ASSERT_EQ(home->Cards().size(), 6u);
  for (const Ref<MenuCard>& card : home->Cards()) {
    EXPECT_TRUE(card->Object()->Find("Scene")->IsActiveInScene()) << card->CardId();
    EXPECT_FALSE(card->downloadBGSprite->Object()->IsActive()) << card->CardId();
  }
  EXPECT_THAT(TextOf("FreeBet"), HasSubstr("DOWNLOAD NOW"));
  EXPECT_THAT(TextOf("Progressive"), HasSubstr("LOCKED | Opens at level | 10"));
  EXPECT_TRUE(Shows("12,345") && Shows("678") && CanTap("NavSlots"));

  // Counted before the tap, because requests made earlier don't matter here; an equal count
  // afterwards shows that a locked card fetches nothing.
  const std::size_t fetched = Sent("progressive.bundle").size();
  Tap("Progressive");
  Seconds(1);
  // Nothing assigns to this reference again, so it can only turn false if the page went away,
  // which a tap on a locked card must not cause.
  EXPECT_TRUE(home);
  EXPECT_EQ(Sent("progressive.bundle").size(), fetched);

  // Whether the last card is already in view depends on how many cards fit on a page, so the swipe
  // is made only when it is needed.
  if (home->GetActivePageCards().back() != home->Cards().back()) Swipe(400);
  Tap("Strip");
  Sees("KEEP PLAYING TO UNLOCK");
  Seconds(0.5);
  Picture("home-2");
}

TEST_F(LobbyTest, APageTurnsAt150UnitsAndADragIsNoTap) {
  Launch();
  // The size is fixed because the expected positions below rest on three cards to a page.
  Resize(1024, 768);
  const Ref<HomeView> home = Reaches<HomeView>();
  const Ref<SceneObject> first = home->Cards().front()->Object();
  const float start = first->WorldPosition().x;
  int taps = 0;
  // Each card counts into the same number, so a drag that ends as a click on whichever card lies
  // under the finger is noticed at the end.
  for (const Ref<MenuCard>& card : home->Cards()) card->OnClick.Subscribe(Listener(), [&] { ++taps; });

  // Each step starts from the page where the one before ended. Dragging by -400 on page 1 and by
  // 400 on page 2 changes nothing, as there is no page beyond. 149 falls short and 150.1 turns to
  // page 2; -149 and -150.1 repeat the same limit on the way back.
  const struct {
    float drag;
    int page;
  } STEPS[] = {{-400, 1}, {149, 1}, {150.1f, 2}, {400, 2}, {-149, 2}, {-150.1f, 1}};
  for (const auto& [drag, page] : STEPS) {
    Swipe(drag);
    EXPECT_EQ(home->CurrentPage(), page) << drag;
    // A page is three cards of 610 units wide. On page 2 the first card must lie 1 * 3 * 610 =
    // 1830 units left of its start, on page 1 exactly where it began.
    EXPECT_NEAR(first->WorldPosition().x, start - float(page - 1) * 3 * 610, 0.1) << drag;
    // Cards of a page that isn't in front are shrunk to 0.9, and the first card has to regain full
    // size when its page returns.
    EXPECT_FLOAT_EQ(first->LocalScale().x, page == 1 ? 1 : 0.9f) << drag;
    // Once the drag has settled, the figure must be back at its place within the card, with no
    // shift left over.
    EXPECT_NEAR(first->Find("Figure")->LocalPosition().x, 0, 0.1) << drag;
    EXPECT_TRUE(CanTap(page == 1 ? "FreeBet" : "Strip")) << drag;
  }
  EXPECT_EQ(taps, 0);
}

TEST_F(LobbyTest, TheLastOfSeveralPagesIsCentredWithOneCardFaceDown) {
  Launch({.level = 13});
  Resize(1560, 720);
  const Ref<HomeView> home = Reaches<HomeView>();
  Swipe(400);
  const std::vector<Ref<SceneObject>> spares = All("SpareCard");
  ASSERT_EQ(spares.size(), 1u);
  // Equal distances on both sides of zero mean that the row is centred: with the first card at
  // -610, the spare would have to be at 610, give or take one unit.
  EXPECT_NEAR(spares.back()->WorldPosition().x, -home->GetActivePageCards()[0]->Object()->WorldPosition().x,
              1);
  Picture("last-page");
  Tap("SlotsMenu");
  Reaches<SlotsView>();
  // The spare belongs to the home page's last page of cards and must not linger when another view
  // takes over.
  EXPECT_FALSE(Has("SpareCard"));
}

TEST_F(LobbyTest, TheWayBackEndsOnThePageOfCardsThatWasLeft) {
  Start({.level = 13});
  Reaches<HomeView>();
  Swipe(400);
  Tap("SlotsMenu");
  Reaches<SlotsView>();
  Picture("slots");
  Tap("BackButton");
  EXPECT_EQ(Reaches<HomeView>()->CurrentPage(), 2);

  // The games page is opened by event here and is expected on page 2 as well, the page that was in
  // front on the home page.
  EventManager::OnTransitionToMenu("Games", false);
  EXPECT_EQ(Reaches<GamesView>()->CurrentPage(), 2);
  Tap("Strip");
  Sees("Challenges all over town");
  Seconds(1);
  Picture("games");
  Back();
  // Unlike the return from the slots, the way back from the Strip, entered through the games page,
  // ends on page 1.
  EXPECT_EQ(Reaches<HomeView>()->CurrentPage(), 1);

  Back();
  Sees("Are you sure you want to quit");
  Seconds(0.6);
  Picture("quit");
  Tap("NO");
  UntilGone("QUIT?");
  // Answering NO must leave the world running. Only the second round, answered with YES, may raise
  // the quit event.
  EXPECT_FALSE(World::Get().Quits());
  Back();
  bool quits = false;
  EventManager::ApplicationQuit.Subscribe(Listener(), [&] { quits = true; });
  Tap("YES");
  EXPECT_TRUE(quits);
}

TEST_F(LobbyTest, ANewcomersTwoTapsLeadToATableThatIsAlreadyOnTheDevice) {
  Start();
  Tap("BlackjackMenu");
  Reaches<RoomsView>();
  EXPECT_THAT(TextOf("corvel"), testing::AllOf(HasSubstr("5/10"), HasSubstr("10-500")));
  EXPECT_THAT(TextOf("carnivelle"), HasSubstr("WIN ALL COLLECTIBLES | TO UNLOCK"));
  // There is no Download before this tap, so the room has to open from what is already on the
  // device.
  Tap("corvel");
  Until([] { return ViewManager::GetInstance()->GetTopViewName() == "singledeck_corvel"; });
}

TEST_F(LobbyTest, ARoomIsFetchedByOneTapAndEnteredByTheNext) {
  Start({.rooms = 2});
  Tap("BlackjackMenu");
  Reaches<RoomsView>();
  EXPECT_THAT(TextOf("tarnhold"), testing::AllOf(HasSubstr("5/10"), HasSubstr("ROOM AVAILABLE")));
  EXPECT_THAT(TextOf("carnivelle"), testing::ContainsRegex("UNLOCK TO GET.*2,000.*200"));
  Tap("carnivelle");
  Sees("IN THE PREVIOUS ROOM TO UNLOCK");
  EXPECT_TRUE(Sent("_collectibles/_singledeck/carnivelle.bundle").empty());

  // The refusal comes after one second, which leaves time to look at the progress at 0.6 seconds.
  // It strikes once: the Download further down succeeds on the same path.
  server.Fail({.path = "_rooms/tarnhold.bundle", .refusal = 503, .delaySeconds = 1});
  ExpectError("tarnhold");
  Tap("tarnhold");
  Seconds(0.6);
  Picture("rooms-downloading");
  // Takes two digits without a leading zero, thus 10 to 99 percent. A card stuck at 0% or already
  // finished would not match.
  EXPECT_THAT(TextOf("tarnhold"), testing::ContainsRegex("DOWNLOADING . [1-9][0-9]%"));
  EXPECT_GT(Find<Sprite>("tarnhold/Progress")->clip.width, 0.1f);
  Sees("DOWNLOAD FAILED");
  Download("tarnhold");
  EXPECT_THAT(TextOf("tarnhold"), HasSubstr("10-2"));
  Seconds(2);
  Picture("rooms");

  // Kept from before the tap, so that the turning of this very card can be watched.
  const Ref<SceneObject> card = Find("tarnhold");
  Tap(card);
  // The back becomes active partway through the flip; two more frames give a picture of the card
  // in motion.
  Until([&] { return card->Find("Back")->IsActive(); });
  Frames(2);
  Picture("flip");
  Find("RoomLogo");
  Seconds(0.9);
  Picture("room-clouds");
  EXPECT_NE(TextOf("HelpTips"), "");
  Until([] { return ViewManager::GetInstance()->GetTopViewName() == "singledeck_tarnhold"; });
  // The view is named after game and room, while the manager knows the room by its number as text.
  EXPECT_EQ(BlackjackGameManager::GetInstance()->roomId, "2");
  Tap("BackButton");
  Reaches<RoomsView>();
  Back();

  // The game's card now leads straight back to the room.
  Reaches<HomeView>();
  Picture("home-again");
  Tap("PlayLastGame");
  Until([] { return ViewManager::GetInstance()->GetTopViewName() == "singledeck_tarnhold"; });
}

TEST_F(LobbyTest, TheRoomsOfTheProgressiveTableShowTheirPotsAndVisitTheirLocations) {
  Start({.level = 12, .rooms = 2});
  Reaches<HomeView>();
  std::vector<std::string> visited;
  // Listening begins after the home page has been reached, so nothing reported on the way in gets
  // into the list. The empty handle gives the caller no task to wait for.
  PromoManager::GetInstance()->popups.AddListener(Listener(), [&](const std::string& location) {
    visited.push_back(location);
    return TaskHandle();
  });
  Enter("Progressive");
  Reaches<RoomsView>();
  // Accepts 4,000 to 5,999, since the pot need not stand at one exact value.
  EXPECT_THAT(TextOf("tarnhold"), testing::ContainsRegex("JACKPOT . [45],[0-9]{3}"));
  EXPECT_TRUE(Has("corvel/Star"));
  Download("tarnhold");
  Look("rooms-progressive", 2);
  Back();
  Reaches<HomeView>();
  // Other locations are dropped first, because the comparison below takes the whole list in exact
  // order. Entering and leaving the rooms is reported twice, once for the game and once for the
  // room list.
  std::erase_if(visited, [](const std::string& location) { return location.find("Menu") == location.npos; });
  EXPECT_THAT(visited, ElementsAre("LeavingHomeMenu", "ProgressiveMenuEntry", "RoomMenuEntry",
                                   "LeavingProgressiveMenu", "LeavingRoomMenu", "HomeMenuEntry"));

  if (!CanTap("DrelmJack")) Swipe(400);
  Enter("DrelmJack");
  Reaches<RoomsView>();
  Picture("rooms-drelmjack");
}

TEST_F(LobbyTest, WithoutTheContentNetworkThePackagedMenusShowAndNoPictureHoldsACard) {
  // The version is refused once, the card's picture up to 99 times, so that repeated attempts
  // can't bring it after all. The path below _menus concerns only the picture, and the game itself
  // can still be downloaded.
  server.Fail({.path = "version.txt", .refusal = 503});
  server.Fail({.path = "_menus/_games/freebet.bundle", .refusal = 503, .times = 99});
  for (const char* error : {"Version number", "using default", "freebet"}) ExpectError(error);
  Start({.level = 7});
  Reaches<HomeView>();
  Download("FreeBet");
  Picture("home-without-picture");
  EXPECT_TRUE(Has("FreeBet/DownloadBacker") && Shows("Free Bet"));
  Tap("BlackjackMenu");
  EXPECT_EQ(Reaches<RoomsView>()->Cards().size(), 3u);
}

TEST_F(LobbyTest, BackFromAMachineTheRoomsAreStillThoseOfTheTable) {
  Start({.level = 13});
  const Ref<BlackjackGameManager> games = BlackjackGameManager::GetInstance();
  // The event names only the page; which game's rooms appear follows from gameID, so it has to be
  // set first.
  games->gameID = "FreeBet";
  EventManager::OnTransitionToMenu("Rooms", false);
  Reaches<RoomsView>();
  Tap("NavSlots");
  UntilGone("RoomsView");
  Seconds(4);
  // Puts the manager in the state that a visit to a machine would leave behind. Going back must
  // restore FreeBet, or the rooms page would list rooms for the wrong game.
  games->gameID = "VideoPoker";
  Back();
  Reaches<RoomsView>();
  EXPECT_EQ(games->gameID, "FreeBet");
  EXPECT_TRUE(Has("corvel"));
}

TEST_F(LobbyTest, FromTheRoomsOfOneGameAButtonLeadsToThoseOfAnother) {
  Start({.level = 13, .rooms = 3});
  Reaches<HomeView>();
  for (const auto& [game, room] : {std::pair("SingleDeck", "Corvel"), {"DrelmJack", "Alderwick"}}) {
    // Set before the event in each round, for the page takes its rooms from it. The second round
    // goes from one rooms page straight to another.
    BlackjackGameManager::GetInstance()->gameID = game;
    EventManager::OnTransitionToMenu("Rooms", false);
    Sees(room);
    Seconds(4);
  }
  // A single step back must lead home: the change from rooms to rooms leaves no extra stop on the
  // way.
  Back();
  Reaches<HomeView>();
}

TEST_F(LobbyTest, ACardJoinsADownloadThatWasBegunBeforeItsPageCameBack) {
  Start({.level = 7});
  Reaches<HomeView>();
  // Ten seconds outlast the 3 on the slots page and the 3 in Reaches, so the returning card still
  // finds its download running. The 10 seconds after that check carry it past the end.
  server.Fail({.path = "_games/freebet.bundle", .delaySeconds = 10});
  Tap("FreeBet");
  Tap("NavSlots");
  UntilGone("HomeView");
  Seconds(3);
  Back();
  Reaches<HomeView>();
  EXPECT_THAT(TextOf("FreeBet"), HasSubstr("DOWNLOADING"));
  Seconds(10);
  EXPECT_THAT(TextOf("FreeBet"), HasSubstr("READY"));
}

TEST_F(LobbyTest, AFailedLogInUnlocksThePage) {
  Start();
  Reaches<HomeView>();
  // Locks the page and its input as a log-in in progress does, without going through one. The
  // failure must undo both, or the taps below find nothing to press.
  EventManager::OnLockView();
  GuiWidgetManager::GetInstance()->EnableInput(false);
  SignInWithAppleManager::GetInstance()->OnLoginFailed.Raise("Not today");
  Tap("OK");
  Tap("NavSlots");
  Find<SlotsView>();
}

TEST_F(LobbyTest, TheGamesPageMayFlipTheCardThatWasTapped) {
  Start({.level = 30});
  EventManager::OnTransitionToMenu(std::string(BlackJackConfig::VIEW_GAMES), false);
  const Ref<GamesView> games = Reaches<GamesView>();
  games->ShouldSpinCard = true;
  const Ref<SceneObject> card = games->Cards().at(1)->Object();
  Download(games->Cards()[1]->CardId());  // the first would open
  // The closing animation is started directly, so the flip can be watched without a real change of
  // page. The reference is tested in the wait because the card may vanish.
  games->StartTask(games->PlayClosingAnimation());
  Until([&] { return card && card->LocalScale().y > 1.2f; });
}

TEST_F(LobbyTest, ADialogMayComeAfterSomeSecondsOfPlay) {
  Start();
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  Ref<Dialog> dialog;
  view->StartTask(view->coShowDialogWithDelay("main", "prefabs/Dialogs/HelpDialog", 1,
                                              [&](Ref<Dialog> shown) { dialog = shown; }));
  // The delay is one second: at 0.9 there must be no dialog yet, at 0.9 + 0.5 = 1.4 the callback
  // must have delivered it.
  Seconds(0.9);
  EXPECT_FALSE(dialog);
  Seconds(0.5);
  EXPECT_TRUE(dialog);
}

TEST_F(LobbyTest, TheStoreGreetsWhoHasPlayedBeforeOnceInARun) {
  // Has to be set before Launch, as the greeting comes up during the start.
  hasStoreBlocker = true;
  Launch({.level = 3});
  Tap("DialogAnchor/CloseButton");
  Tap("NavSlots");
  UntilGone("HomeView");
  Seconds(4);
  Back();
  Reaches<HomeView>();
  EXPECT_FALSE(Has("CloseButton"));
}

// Wraps the request in a task, so that the test can see whether the caller is still waiting for
// its answer.
FrameTask coAskForBalances() { co_await GameServer::GetInstance()->GetBalances(); }

TEST_F(LobbyTest, NothingThatOpensCoversOrClosesTheOfferToTryAgain) {
  for (const char* error : {"SERVER RESPONSE FAILURE", "no errorCode"}) AllowError(error);
  Start({.level = 3});
  server.Fail({.path = "balances", .noRequest = true});
  const TaskHandle asking = Listener().StartTask(coAskForBalances());
  Sees("NO CONNECTION");
  // The offer must survive this, for the request behind it is still open and would otherwise have
  // no way to go on.
  DialogManager::GetInstance()->DismissAllDialogs();
  Seconds(1);
  DialogManager::GetInstance()->ShowDialog({.title = "ANOTHER"});
  EventManager::OnShowWaitingAlert(true, "Loading Rewards", {});
  Tap("OKButton");
  // The caller gets its answer only through the second attempt, so the end of this task proves
  // that the tap reached the offer beneath the later dialog and alert.
  Until([&] { return !asking.IsRunning(); });
  Sees("ANOTHER");
}

TEST_F(LobbyTest, TheOfferToTryAgainOfASessionThatFailedDoesNotHoldUpTheTerms) {
  for (const char* error : {"SERVER RESPONSE FAILURE", "Authenticated transaction"}) ExpectError(error);
  // The two failures are used up in order: silence brings NO CONNECTION, and the retry meets the
  // 500 that brings CONNECTION ERROR.
  server.Fail({.path = "startup", .noAnswer = true});
  server.Fail({.path = "startup", .refusal = 500});
  Launch({.hasTermsToAccept = true});
  Sees("NO CONNECTION");
  Tap("InformationDialog/OKButton");
  Sees("CONNECTION ERROR");
  Tap("InformationDialog/OKButton");
  Tap("GDPRDialog/OKButton");
  Find("HomeView");
}

TEST_F(LobbyTest, NothingThatWaitsForTheServerCoversTheNewsOfALostSession) {
  Start({.level = 3});
  NetworkManager::FatalFailure();
  Sees("CONNECTION ERROR");
  DialogManager::GetInstance()->ShowDialog({.title = "ANOTHER"});
  EventManager::OnShowWaitingAlert(true, "One moment...", {});
  // Sent without waiting for the answer. Together with the dialog and the alert it makes three
  // things that could push themselves in front of the news.
  GameServer::GetInstance()->GetBalances().Send();
  Seconds(1);
  Tap("InformationDialog/OKButton");
  // The first request came from the start; a second one shows that OK begins a new session.
  Until([&] { return Sent("/index").size() == 2; });
}

TEST_F(LobbyTest, APageThatIsLeftBeginsToGoAtOnce) {
  Start({.level = 3});
  Reaches<HomeView>();
  const Ref<SceneObject> card = Find("BlackjackMenu"), bar = Find("NavSlots");
  const float cardWas = card->WorldPosition().x, barWas = bar->WorldPosition().y;
  Tap("NavSlots");
  Seconds(0.25);
  // A card that is already gone counts as having left. Otherwise a quarter of a second must have
  // moved it over 10 units to the left, and the bar as far down.
  EXPECT_TRUE(!card || card->WorldPosition().x < cardWas - 10);
  EXPECT_LT(bar->WorldPosition().y, barWas - 10);
}

/// Another machine's is larger.
TEST_F(LobbyTest, AMachinesCardTellsItsOwnJackpot) {
  Start({.level = 30});
  // Rurezozu's 900,000 is the highest jackpot in this answer, so a card that showed the highest
  // instead of its own would fail to reach 500,000.
  server.Fail({.path = "slotsprogressives/State", .body = R"({"IsDisabled": false, "BoundLowPercent": 1,
    "BoundHighPercent": 1, "ClientChangeRate": 0, "GameJackpots": [
      {"GameId": "Rurezozu", "Balance": 900000, "MinLineBet": 20, "WinEvents": []},
      {"GameId": "Rizazed", "Balance": 500000, "MinLineBet": 500, "WinEvents": []}]})"});
  Tap("NavBlackjack");
  Seconds(3);
  Tap("NavSlots");
  Until([&] { return Has("Rizazed/Value") && TextOf("Rizazed/Value") == "500,000"; });
}

TEST_F(LobbyTest, AGameIsNewUntilThePlayerHasBeenThere) {
  Start({.level = 30});
  Tap("NavSlots");
  Until([&] { return Contains(TextOf("VideoPoker"), "NEW"); });
  Tap("VideoPoker");  // is fetched, and opens
  Tap("BackButton");
  Find("VideoPoker");
  Seconds(2);
  EXPECT_FALSE(Contains(TextOf("VideoPoker"), "NEW"));
}

TEST_F(LobbyTest, ADialogThatPausesAChangeOfPageCanStillBeClosed) {
  Start({.level = 3});
  LeaveBy("NavSlots");
  DialogManager::GetInstance()->ShowDialog({.title = "MEANWHILE", .okText = "OK"});
  Until([&] { return CanTap("OKButton"); });
  // Asks for another page while one change is already held up by the dialog; the OK button must
  // stay usable all the same.
  EventManager::OnTransitionToMenu("Games", false);
  Tap("OKButton");
  UntilGone("HomeView");
}

TEST_F(LobbyTest, ADialogThatClosesDuringAChangeOfPageLeavesNoButtonOfThePagesAwake) {
  Start({.level = 3});
  // Holds the change of page open for five seconds, long enough for the dialog to come and go
  // within it.
  server.Fail({.path = "SlotsMenuConfig.json", .delaySeconds = 5});
  LeaveBy("NavSlots");
  DialogManager::GetInstance()->ShowDialog({.title = "MEANWHILE", .okText = "OK"});
  Tap("OKButton");
  UntilGone("MEANWHILE");
  Frames(5);
  // Guards the next check: input being off proves something only as long as the change of page is
  // still running.
  EXPECT_TRUE(ViewManager::GetInstance()->GetMainController()->IsTransitioning());
  EXPECT_FALSE(GuiWidgetManager::GetInstance()->IsInputEnabled());
  Tap("NavRewards");
}

}  // namespace
}  // namespace Velmora
