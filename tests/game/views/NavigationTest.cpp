/*
 * Drives page changes through EventManager and checks which page ends on top, what history is kept
 * and that nothing of the old page or its transition stays. A test begins with StartAtHome, slows
 * or breaks pages through Script(), then moves with Go, Play, Walk or Back. Go only sends a
 * request, so tests that interrupt a change use it with Seconds, while Walk and Reaches wait for
 * the change to end. The traced pages write into Script().trace, which lets a test compare the
 * order of closing, building and opening.
 */
#include "engine/text/RichText.h"
#include "game/dialogs/DialogManager.h"
#include "game/net/models/games/Slots.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/views/NetworkEventHandler.h"
#include "game/views/loading/HelpTipsDataController.h"
#include "tests/game/views/TracedPages.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

class NavigationTest : public TracedPagesTest {
 protected:
  /// "HomeView RoomsView", the current one last.
  static std::string History() {
    std::string names;
    // The name is what follows the last slash. Without a slash rfind gives npos, and npos + 1
    // wraps to 0, so the path is taken whole.
    for (const SubViewStackData& page : Pages()->GetSubViewStack())
      names += (names.empty() ? "" : " ") + page.templatePath.substr(page.templatePath.rfind('/') + 1);
    return names;
  }

  /// "<" goes back, "Strip" to the strip, "+Name" to a game, "*Name" to a bonus game, all else to a menu.
  static void Go(const std::string& to) {
    // The fixed words and signs have to be tested before the last line, which takes whatever is
    // left for a menu's name. "+SingleDeck" thus becomes Play("SingleDeck").
    if (to == "<") return EventManager::OnTransitionToPrevious();
    if (to == "Home") return EventManager::OnTransitionToHome();
    if (to == "Strip") return EventManager::OnTransitionToStrip();
    if (to[0] == '+') return Play(to.substr(1));
    if (to[0] == '*') return EventManager::OnTransitionToBonusGame(to.substr(1), 1, ViewTransitionType::NONE);
    EventManager::OnTransitionToMenu(to, false);
  }
  // Each step starts from a settled page. Which page that is stays unchecked here, so a step that
  // fell back to another page shows only in what the caller compares afterwards.
  void Walk(const std::vector<std::string>& way) {
    for (const std::string& to : way) {
      Go(to);
      Until([] { return !Pages()->IsTransitioning(); });
    }
  }

  /// One page, the lounge behind it or nothing, and no transition but the menus' own, which rests.
  void ExpectNothingLeftBehind(bool isMenu) {
    // Time for the transition to leave the screen: a page already counts as reached while the
    // clouds are still drawing back.
    Seconds(3);
    const Ref<ViewManager> views = ViewManager::GetInstance();
    // Inactive pages are counted too, so an old page that was merely hidden and not removed makes
    // this fail.
    EXPECT_EQ(views->viewAnchor->AllBelow<SubViewController>(Inactive::Include).size(), 1u);
    EXPECT_EQ(views->backgroundAnchor->ChildCount(), isMenu ? 1u : 0u);
    for (const Ref<SceneObject>& loader : views->transitionAnchor->Children()) {
      EXPECT_EQ(loader->name, "DefaultMenuLoader");
      // The menu loader may remain under the anchor. At rest its first child is scaled to zero in
      // x, so it covers nothing.
      EXPECT_EQ(loader->Child(0)->LocalScale().x, 0);
    }
  }
};

TEST_F(NavigationTest, FromAMenuToAGameAndBackEverythingComesInItsOrder) {
  StartAtHome();
  Walk({"Rooms"});
  // Dropping the notes of the walk lets the trace begin with the departure from RoomsView. The two
  // seconds of building below keep the loader up long enough to be looked at after one.
  Script().trace.clear();
  Script().buildSeconds = 2;
  EventManager::SubViewLoaded.Subscribe(Listener(), [] { Script().trace.push_back("loaded"); });
  EventManager::UnlockView.Subscribe(Listener(), [] { Script().trace.push_back("unlocked"); });
  EventManager::GameTransitionComplete.Subscribe(Listener(), [] { Script().trace.push_back("clouds gone"); });

  Play("SingleDeck");
  // Input goes off with the request itself. The Back that follows must therefore have no effect,
  // and the trace at the end would show it if it had.
  EXPECT_FALSE(GuiWidgetManager::GetInstance()->IsInputEnabled());
  Back();  // too late
  Find("GameLogoForeground");
  Find("RoomLogo");
  Seconds(1);
  Sees("Opening the doors");
  EXPECT_NE(TextOf("HelpTips"), "");
  Picture("clouds");
  Reaches("SingleDeckSubView");
  EXPECT_EQ(View()->GetSubview()->GameID, "SingleDeck");
  EXPECT_EQ(ViewManager::GetInstance()->CurrentGame, "SingleDeck");
  Seconds(0.3);
  Picture("clouds_leaving");
  ExpectNothingLeftBehind(false);

  Tap("BackButton");
  Reaches("RoomsView");
  ExpectNothingLeftBehind(true);
  EXPECT_EQ(History(), "HomeView RoomsView");
  // The old page has closed and gone before the next one builds, and loading and unlocking come
  // before the new page is told that it will appear. RoomsView builds a second time on the way
  // back, so a page in the history is made anew and not kept.
  EXPECT_THAT(Script().trace,
              ElementsAre("RoomsView will disappear", "RoomsView closes", "RoomsView has disappeared",
                          "SingleDeckSubView builds", "loaded", "unlocked", "SingleDeckSubView will appear",
                          "SingleDeckSubView opens", "clouds gone",  //
                          "SingleDeckSubView will disappear", "SingleDeckSubView closes",
                          "SingleDeckSubView has disappeared", "RoomsView builds", "loaded", "unlocked",
                          "RoomsView will appear", "RoomsView opens", "clouds gone"));
  Back();
  Reaches("HomeView");
}

TEST_F(NavigationTest, TheHistoryKeepsOnlyWhatIsAWayBack) {
  // Every way starts at HomeView, since the loop walks Home at its end. For Rooms, +SingleDeck,
  // +FreeBet the second game takes the place of the first, which leaves "HomeView RoomsView
  // FreeBetSubView". The strip adds no entry that a later page would keep: +SingleDeck, Strip,
  // +FreeBet ends as "HomeView FreeBetSubView".
  const struct {
    std::vector<std::string> way;
    const char* history;
  } cases[] = {
      {{"Slots", "Slots"}, "HomeView SlotsView"},
      {{"<"}, "HomeView"},
      {{"Rooms", "+SingleDeck", "+FreeBet"}, "HomeView RoomsView FreeBetSubView"},
      {{"+SingleDeck", "Rooms"}, "HomeView SingleDeckSubView RoomsView"},
      {{"+SingleDeck", "Rooms", "<"}, "HomeView SingleDeckSubView"},
      {{"+SingleDeck", "Strip", "<"}, "HomeView SingleDeckSubView"},
      {{"+SingleDeck", "Strip", "+FreeBet"}, "HomeView FreeBetSubView"},
      {{"Rooms", "+SingleDeck", "Strip", "Rooms"}, "HomeView RoomsView"},
      {{"+SingleDeck", "Strip", "Rooms"}, "RoomsView"},
      {{"Slots", "Strip", "Slots"}, "HomeView SlotsView"},
      {{"+FreeBet", "*Rurezozu_PickBonus"}, "HomeView FreeBetSubView Rurezozu_PickBonusSubView"},
      {{"+FreeBet", "*Rurezozu_PickBonus", "+SingleDeck"}, "HomeView SingleDeckSubView"},
  };
  StartAtHome();
  for (const auto& [way, history] : cases) {
    Walk(way);
    EXPECT_EQ(History(), history);
    // The stack and the name of the top view are asked for separately, and both must agree on the
    // current page.
    EXPECT_THAT(history, testing::EndsWith(ViewManager::GetInstance()->GetTopViewName()));
    Walk({"Home"});
  }
  // A game that is all the history.
  NetworkEventHandler::OnClearPageStack.Raise();
  // With the stack emptied, FreeBet becomes its sole entry and SingleDeck then replaces it.
  // HomeView must not slip back in underneath.
  Walk({"+FreeBet", "+SingleDeck"});
  EXPECT_EQ(History(), "SingleDeckSubView");
}

TEST_F(NavigationTest, APageThatCannotBeHadLeadsBackWithInputOn) {
  StartAtHome();
  Walk({"Rooms"});
  // Three different points of failure: no template text is found, a bundle is required that the
  // manifest doesn't list, or PrepareView throws after the page was created. The unknown names in
  // the loop below fail without any script.
  Script().withoutTemplate = {"SlotsView", "FreeBetSubView"};
  Script().withoutBundle = {"SingleDeckSubView"};
  Script().failing = {"RewardsView"};
  for (const char* error : {"failed to load", "Unable to load", "unheardof", "can't build", "Nowhere",
                            "nowhere", "[]", "null or empty"})
    ExpectError(error);
  for (const char* to : {"Slots", "+FreeBet", "+SingleDeck", "Rewards", "Nowhere", "+Nowhere"}) {
    SCOPED_TRACE(to);
    Go(to);
    Reaches("RoomsView");
    EXPECT_EQ(History(), "HomeView RoomsView");
    ExpectNothingLeftBehind(true);
  }

  // Nor can the one before it.
  Script().failing.insert("RoomsView");
  // Now the page to fall back to fails as well, so the way back has to go one entry further, to
  // HomeView.
  Go("Slots");
  Reaches("HomeView");
}

TEST_F(NavigationTest, ARestartAtAnyMomentOfAChangeEndsOnTheHomePage) {
  StartAtHome();
  Script().buildSeconds = 0.7f;
  for (const char* to : {"+SingleDeck", "Slots", "Strip"}) {
    // The steps run from 0 to 3.91 seconds, 18 moments for each target, so that the restart falls
    // before, during and after the 0.7 seconds of building.
    for (double seconds = 0; seconds < 4; seconds += 0.23) {
      SCOPED_TRACE(testing::Message() << to << " after " << seconds);
      Go(to);
      Seconds(seconds);
      NetworkEventHandler::GetInstance()->RestartSession(false);
      Reaches("HomeView");
      ExpectNothingLeftBehind(true);
      // An assertion that ends the test, because the next round relies on starting from HomeView
      // alone.
      ASSERT_EQ(History(), "HomeView");
    }
  }
}

TEST_F(NavigationTest, ThePageThatWasAskedForLastIsTheOneThatComes) {
  StartAtHome();
  Script().buildSeconds = 0.7f;
  // Only the first entry spells out std::tuple; the braced one after it takes its type from there.
  for (const auto& [first, second, page] :
       {std::tuple("+SingleDeck", "Home", "HomeView"), {"Slots", "+FreeBet", "FreeBetSubView"}}) {
    // Nine moments from 0 to 2.96 seconds, so the second request meets the first both in the
    // middle of its change and after it.
    for (double seconds = 0; seconds < 3; seconds += 0.37) {
      Script().trace.clear();
      Go(first);
      Seconds(seconds);
      Go(second);
      Reaches(page);
      ExpectNothingLeftBehind(second[0] != '+');
      // HomeView is left once, whenever the second request comes. A count of two would mean that
      // it had been opened in between and left again for the second page.
      EXPECT_EQ(std::ranges::count(Script().trace, "HomeView will disappear"), 1);
      Walk({"Home"});
    }
  }
}

TEST_F(NavigationTest, TheStripWaitsForItsDataAndAsksOnlyWhenItIsOutdated) {
  StartAtHome({.level = 9});
  const auto asked = [this] { return Sent("strip/Blackjack").size(); };
  // Requests made before the strip is opened are set apart, so that the final check counts only
  // those of the visits below.
  const std::size_t before = asked();
  The<StripStateNotice>().isNeeded = true;
  // The answer takes four seconds and the test looks after three. At that moment the clouds are
  // up, but HomeView must still be the top view.
  server.Fail({.path = "strip/Blackjack", .delaySeconds = 4});
  Tap("StripQuest");
  Seconds(3);
  Picture("clouds_strip");
  EXPECT_EQ(ViewManager::GetInstance()->GetTopViewName(), "HomeView") << "Closed, behind the clouds";
  Reaches("Strip");
  Walk({"<", "Strip"});
  // Two visits, one request: the second visit finds the data of the first still good.
  EXPECT_EQ(asked(), before + 1);
}

TEST_F(NavigationTest, AMachineOpensThePageThatItsServerNamesIfThatIsOneOfItsOwn) {
  // An empty name and a path that climbs out of the machine's own pages both lead to the usual
  // page. Only the bonus page that belongs to Rurezozu is opened by name.
  const struct {
    const char *gameToLaunch, *page;
    float delaySeconds;
  } cases[] = {
      {"", "RurezozuSubView", 0},
      {"Rurezozu_PickBonus", "Rurezozu_PickBonusSubView", 5},
      {"../../../main/prefabs/subviews/Bonus", "RurezozuSubView", 0},
  };
  StartAtHome({.level = 11});
  for (const auto& [gameToLaunch, page, delaySeconds] : cases) {
    // Cleared each round, so that the check below can pass only through the answer to this round's
    // request and not through data of the round before.
    The<CurrentMachine>().metaData = nullptr;
    server.Fail(
        {.path = "rurezozuslots/state",
         .status = 200,
         .body = R"({"ReelsBySymbolIndex": [], "GameToLaunch": ")" + std::string(gameToLaunch) + R"("})",
         .delaySeconds = delaySeconds});
    Go("+Rurezozu");
    // Stops at the first moment when HomeView is no longer the subview, even if nothing has
    // replaced it yet. The data has to be there by then, which the five-second delay of the second
    // case puts to the test.
    Until([] { return !View()->GetSubview() || View()->GetSubview()->GetSubviewName() != "HomeView"; });
    EXPECT_TRUE(The<CurrentMachine>().metaData) << "The old page stays until the data is there";
    Reaches(page);
    EXPECT_EQ(View()->GetSubview()->GameID, "Rurezozu");
    EXPECT_EQ(BlackjackGameManager::GetInstance()->gameID, "Rurezozu");
    // The next round waits for HomeView to give way, so it has to be the page on show again.
    Walk({"<"});
  }
}

TEST_F(NavigationTest, WhenAPagesDataIsRefusedThePlayerIsToldAndEndsAtHome) {
  StartAtHome({.level = 11});
  Walk({"Slots"});
  ExpectError("state");
  server.Fail({.path = "rurezozuslots/state", .refusal = 403});
  Go("+Rurezozu");
  Sees("CONNECTION ERROR");
  Tap("OKButton");
  // The player ends at HomeView although SlotsView was the page before: a refusal doesn't step
  // back through the history.
  Reaches("HomeView");
  ExpectNothingLeftBehind(true);
}

TEST_F(NavigationTest, TheCloudsDrawBackAlsoWhenThePageCannotBeHad) {
  StartAtHome();
  Script().withoutTemplate = {"FreeBetSubView"};
  for (const char* error : {"Unable to load", "failed to load"}) ExpectError(error);
  Play("FreeBet");
  const Ref<SceneObject> cloud = Find("Clouds/LeftBack");
  const Ref<RichText> tip = Find<RichText>("GameLoader/HelpTips");
  float place = 0, tipAlpha = 1;  // when they were seen last
  // Place and alpha are copied at each look while the cloud exists, since its Ref turns false once
  // the object is gone. What remains are the values last seen, which show whether the clouds had
  // moved out and the tip had faded before they were removed.
  Until([&] {
    if (cloud) place = cloud->WorldPosition().x, tipAlpha = tip->color.a;
    return !cloud;
  });
  EXPECT_LT(place, -2000);
  EXPECT_EQ(tipAlpha, 0);
}

TEST_F(NavigationTest, TheCloudsLeaveAlsoBehindADialogOfTheNewPage) {
  StartAtHome();
  Walk({"+SingleDeck"});
  // Walk returns while the clouds may still be leaving, so the dialog opens on top of a transition
  // that has yet to finish.
  DialogManager::GetInstance()->ShowDialog({.title = "TITLE", .message = "Text"});
  ExpectNothingLeftBehind(false);
}

TEST_F(NavigationTest, TipsAreThoseOfTheGameAndThoseForAllOnceTheAimIsKnown) {
  StartAtHome();
  const auto tips = CachedDataManager::GetInstance()->GetController<HelpTipsDataController>();
  // A new player gets only the tip that explains the aim. The tip is drawn at random, hence the
  // twenty tries.
  for (int i = 0; i < 20; ++i)
    EXPECT_THAT(tips->GetRandomHelpTip("SingleDeck"), testing::StartsWith("Get closer to 21"));
  PlayerProgressManager::GetInstance()->currentLevel = 2;
  std::set<std::string> forTable, forAll;
  // The subset check needs forTable to have met every tip that forAll has met. With 200 draws each
  // this holds for a small stock of tips; a much larger stock would need more draws.
  for (int i = 0; i < 200; ++i) {
    forTable.insert(tips->GetRandomHelpTip("SingleDeck"));
    forAll.insert(tips->GetRandomHelpTip("Unknown"));
  }
  EXPECT_THAT(forAll, testing::IsSubsetOf(forTable));
  EXPECT_TRUE(forAll.size() > 1 && forTable.size() > forAll.size());
  // A controller that was just made and given no data answers with an empty text.
  EXPECT_EQ(MakeOwned<HelpTipsDataController>()->GetRandomHelpTip("SingleDeck"), "");
}

TEST_F(NavigationTest, TheBackKeyClosesADialogThatHasOpenedDuringAPageChange) {
  StartAtHome();
  // Building must outlast the whole test: 2 + 1 seconds before the first press and one after each
  // of the two presses make 5, so the page is still changing at the last check.
  Script().buildSeconds = 6;
  Go("+SingleDeck");
  Seconds(2);
  const Ref<Dialog> dialog = DialogManager::GetInstance()->ShowDialog({.title = "TITLE", .message = "Text"});
  Seconds(1);
  // The first press closes the dialog. The second finds none and must do nothing, neither stop the
  // change nor go back.
  for (const bool wasOpen : {true, false}) {
    EXPECT_EQ(bool(dialog), wasOpen);
    Back();
    Seconds(1);
    EXPECT_TRUE(!dialog && Pages()->IsTransitioning());
  }
  Reaches("SingleDeckSubView");
}

TEST_F(NavigationTest, TheBackKeyServesWhatLiesOnTop) {
  StartAtHome();
  Walk({"Slots"});
  const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
  // The lock is held in an optional, so the listener can release it when the view is told to hide.
  // An empty overlay therefore proves that the back key reached the daily bonus.
  std::optional<CountedLock> overlay(std::in_place, bonuses->dailyBonusOverlay);
  TimedBonusManager::DailyBonusViewHide.Subscribe(Listener(), [&] { overlay.reset(); });
  const Ref<Dialog> dialog = DialogManager::GetInstance()->ShowDialog({.title = "TITLE", .message = "Text"});
  int overridden = 0;
  View()->SetBackButtonOverride([&] { ++overridden; });
  // A second before and after each press lets the layer on top finish opening or closing, so that
  // one press never counts for two layers.
  const auto press = [this] {
    Seconds(1);
    Back();
    Seconds(1);
  };

  // Each press peels off one layer: the dialog, the bonus overlay, then the override of the page.
  // While the view is locked a press does nothing, and only after unlocking does it leave the
  // page.
  press();
  EXPECT_TRUE(!dialog && overlay);
  press();
  EXPECT_TRUE(!overlay && overridden == 0);
  press();
  EXPECT_EQ(overridden, 1);
  View()->CancelBackButtonOverride();
  EventManager::OnLockView();
  press();
  EXPECT_FALSE(Pages()->IsTransitioning());
  EventManager::OnUnlockView();
  press();
  Reaches("HomeView");

  Walk({"Slots"});
  Back();  // before its button has come in
  Reaches("HomeView");
}

}  // namespace
}  // namespace Velmora
