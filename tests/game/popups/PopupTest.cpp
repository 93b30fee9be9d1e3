/*
 * Runs popups in a whole game: which of them a visit to a place shows, how often, and what becomes
 * of them when films, pictures or the page fail them. Some tests use the popups that the game
 * starts with, others hand their own to PopupManager through Configure, which needs a started
 * game. Visit triggers a place and gives back a task that runs while its popups are dealt with,
 * and Seen closes them one after another and collects their titles. Those titles are the ids given
 * to Popup, so an expected string such as "first;plain;" names both the popups and their order.
 */
#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/video/VideoPlayer.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/published/PublishedFile.h"
#include "game/popups/PopupDialog.h"
#include "game/popups/PopupManager.h"
#include "game/remoteconfig/Decorator.h"
#include "game/ui/GuiWidgetManager.h"
#include "tests/support/AnalyticsLines.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

constexpr const char* POPUP = "DataDrivenPopupDialog";
constexpr const char* PICTURE =
    R"({"Type": "Sprite", "AssetLoad": {"Type": "LiteConfig", "Path": "tip.png"}})";

/// Its title is its id, and it comes at "Here".
std::string Popup(std::string_view id, std::string_view more = "", std::string_view view = "",
                  std::string_view decorators = "") {
  // The extra JSON goes in front of another member, so a non-empty more or view must end with a
  // comma, while decorators is the inside of a list and must not. Doubled braces come out single.
  return fmt::format(
      R"({{"Id": "{0}", {1} "ViewSettings": [{{{2} "LocationConfigs": [{{"Locations": ["Here"]}}]}}],
           "BuildDefinition": {{"TitleText": "{0}", "UseDefaultCloseButton": true, "FrameSize": "800,600",
                                "Decorators": [{3}]}}}})",
      id, more, view, decorators);
}

// Put into the choreography queue, this holds up what comes after it for longer than a test needs.
FrameTask coWaitLong() { co_await RealSeconds(100); }

class PopupTest : public GameTest {
 protected:
  PopupTest() { hasPopups = true; }

  void Configure(std::string_view experiences, std::string_view segment = "") {
    Seconds(3);
    // The experiences go straight to the manager instead of through the server. A segment, if
    // there is one, becomes a single entry of SegmentedExperiences with its own list; without one
    // that list stays empty.
    PopupManager::GetInstance()->processConfigData(ReadPublished(
        "EventBlockersConfig",
        fmt::format(R"({{"Experiences": [{}], "SegmentedExperiences": [{}]}})", experiences,
                    segment.empty() ? "" : fmt::format(R"({{"Experiences": [{}]}})", segment))));
  }
  static TaskHandle Visit(std::string location = "Here") {
    return PromoManager::GetInstance()->TriggerLocationForEvents(location);
  }
  void Close() {
    // The reference is taken before the tap and waits for this very popup to be destroyed. A
    // search by name could find the next popup of the same visit and wait for the wrong one.
    const Ref<SceneObject> popup = Find(POPUP);
    Tap("DataDrivenPopupDialog/CloseButton");
    Until([&] { return !popup; });
  }
  /// The titles of the popups of one visit.
  std::string Seen() {
    std::string titles;
    // Each round waits for whichever comes first, the end of the visit or a popup that can be
    // closed. A visit that shows nothing therefore gives an empty string instead of a wait that
    // runs out.
    for (const TaskHandle visit = Visit();;) {
      Until([&] { return !visit.IsRunning() || CanTap("DataDrivenPopupDialog/CloseButton"); });
      if (!visit.IsRunning()) return titles;
      titles += TextOf(POPUP) + ";";
      Close();
    }
  }
  void OpenAndCloseStore() {
    Tap("TOPNAV_BTN_Buy");
    Tap("MerchDialog/CloseButton");
  }
  void UntilVideoPlays() {
    const Ref<VideoPlayer> video = Find<VideoPlayer>();
    // The position in the film is asked, not the time that has passed, so a player that stands
    // still doesn't count as playing.
    Until([&] { return video->Seconds() > 2.4; });
  }
};

TEST_F(PopupTest, TheTourPlaysItsVideoAndADamagedOneIsFetchedAgain) {
  server.Fail({.path = "tour.mp4", .body = "This is no film."});
  ExpectError("Error playing video");
  Start();
  Seconds(2);
  const TaskHandle visit = Visit("Card_Tour");
  UntilVideoPlays();
  Picture("tour");
  // One request brought the damaged film and the second its replacement. The count is still 2
  // after the restart below, because the film is kept between sessions.
  EXPECT_EQ(Sent("tour.mp4").size(), 2u);
  EXPECT_TRUE(visit.IsRunning());
  Tap("I LIKE IT");
  Until([&] { return !visit.IsRunning(); });
  EXPECT_FALSE(Has(POPUP));

  Restart();
  Visit("Card_Tour");
  UntilVideoPlays();
  EXPECT_EQ(Sent("tour.mp4").size(), 2u);
}

TEST_F(PopupTest, AVideoThatNeverPlaysIsGivenUp) {
  server.Fail({.path = "tour.mp4", .body = "This is no film.", .times = 100});
  ExpectError("Error playing video");
  Start();
  Visit("Card_Tour");
  Seconds(6);
  EXPECT_TRUE(Has("Film/Error"));
  // The first fetch and then the retries: with a damaged answer each time, the dialog stops at
  // this number and shows its error, but its button still closes it.
  EXPECT_EQ(Sent("tour.mp4").size(), 1u + VideoDecorator::MOST_RETRIES);
  Tap("LET'S PLAY");
  UntilGone(POPUP);
}

TEST_F(PopupTest, AVideoPlaysWhenTheNetworkIsBackHoweverOftenItWasMissed) {
  // This is more refusals than a damaged film would be allowed retries, so the test fails if a
  // refused download is counted like a damaged one.
  server.Fail({.path = "tour.mp4", .refusal = 503, .times = 2 + VideoDecorator::MOST_RETRIES});
  ExpectError("Downloading Video file");
  Start();
  Seconds(2);
  // The loop ends when the refusals are used up, which relies on further visits asking for the
  // film again. The visit after it gets the real film.
  while (Sent("tour.mp4").size() < 2u + VideoDecorator::MOST_RETRIES) {
    Visit("Card_Tour");
    Tap("LET'S PLAY");
    UntilGone(POPUP);
  }
  Visit("Card_Tour");
  UntilVideoPlays();
}

TEST_F(PopupTest, TheTipComesOnceADayUntilThePlayerSwitchesItOff) {
  const auto comes = [&] {
    Tap("NavSlots");
    Seconds(4);
    return Has(POPUP);
  };
  Start({.level = 9});
  ASSERT_TRUE(comes());
  Picture("tip");
  Tap("GOT IT");
  Restart();
  // The limit of one a day belongs to the tip alone; the tour at its own place is still to be had.
  EXPECT_TRUE(PopupManager::GetInstance()->IsPopupTriggerLocationAvailable("Card_Tour"));
  EXPECT_FALSE(comes());

  Leave(25 * 3600);
  Restart();
  Visit("SlotsMenuEntry");
  Tap("DON'T SHOW AGAIN");
  UntilGone(POPUP);
  // Another day has passed, so the daily limit can't be what keeps the tip away now; it is the
  // player's choice, which outlasts a restart.
  Leave(25 * 3600);
  Restart();
  EXPECT_FALSE(PopupManager::GetInstance()->IsPopupTriggerLocationAvailable("SlotsMenuEntry"));
}

TEST_F(PopupTest, WhoLeavesTheStoreIsOfferedTheStarterPackOnceAndThankedInTheNextSession) {
  Start({.chips = 1000});
  OpenAndCloseStore();
  // The countdown has just begun to run down from 24 hours. The seconds are left out because they
  // change while the test looks.
  Sees("23:59:");
  Seconds(1);
  Picture("starter");
  Tap("GET IT FOR $4.99");
  Tap("StandInSheet/Buy");
  UntilGone(POPUP);
  // The 1,000 chips of the start and 25,000 from the purchase.
  EXPECT_EQ(server.Chips(), 26'000);
  EXPECT_FALSE(PopupManager::GetInstance()->IsPopupTriggerLocationAvailable("StoreClosing"));

  Restart();
  OpenAndCloseStore();
  Sees("Thank You!");
  Seconds(1);
  Picture("thanks");
  // The absences add up, to 34 days in the end, and the thanks must not return after a short one
  // or a long one.
  for (const int days : {1, 3, 30}) {
    Leave(days * 86400);
    Restart();
    OpenAndCloseStore();
    Seconds(3);
    EXPECT_FALSE(Shows("Thank You!")) << "once for each purchase";
  }
}

TEST_F(PopupTest, EachIsJudgedAfterTheOneBeforeAndBadOnesHarmNoOther) {
  ExpectError("Experiences[without a definition].BuildDefinition: is missing");
  Start();
  // On the first visit "first" comes, "related" is too soon after it because they share a tag,
  // "later" lacks the level, "intro" has no bonus due and "second" has one trigger of two. Of the
  // segment "rich" lacks the chips, "plain" comes and "spare" is passed over, since one popup of a
  // segment is enough for a visit.
  Configure(
      Join(std::vector<std::string>{Popup("first", R"("PopupTags": ["sale"],)", R"("ViewsPerSession": 1,)"),
                                    std::string(R"({"Id": "without a definition"})"),
                                    Popup("related", R"("PopupTags": ["sale"],)",
                                          R"("MinutesSinceRelatedView": 5,)"),
                                    Popup("later", R"("Conditions": {"RequiredMinLevel": 9},)"),
                                    Popup("intro", R"("CustomData": ["DailyBonus_Intro"],)"),
                                    Popup("second", "", R"("TriggersNeeded": 2,)")},
           ","),
      Popup("rich", R"("Conditions": {"RequiredMinChipBalance": 1000000},)") + "," + Popup("plain") + "," +
          Popup("spare"));
  EXPECT_EQ(Seen(), "first;plain;");
  // "first" has had its one view of the session, and "second" has its second trigger.
  EXPECT_EQ(Seen(), "second;plain;");
  // 301 seconds are just over the five minutes that "related" must keep from the view of "first".
  // "second" is absent again, since one more visit isn't the two triggers it needs.
  Leave(301);
  EXPECT_EQ(Seen(), "related;plain;");
}

TEST_F(PopupTest, WhatIsNotForThePlayerIsListedApart) {
  const auto past = [](const char* id) {
    return Popup(id, R"("Conditions": {"EndDate": "2020-01-01T00:00:00Z"},)");
  };
  Start();
  Configure(
      Popup("later", R"("Conditions": {"RequiredMinLevel": 9},)") + "," + Popup("now") + "," + past("past"),
      past("long past"));
  const auto ids = [](const PopupExperiences& experiences) {
    std::string all;
    for (const auto& experience : experiences) all += experience->Id + ";";
    return all;
  };
  const Ref<PopupManager> popups = PopupManager::GetInstance();
  EXPECT_EQ(ids(popups->GetActivePopupExperiences()), "now;");
  // The one that has ended is listed before the one that lacks the level, although it was
  // configured after it.
  EXPECT_EQ(ids(popups->GetInactivePopupExperiences()), "past;later;");
  EXPECT_TRUE(popups->GetActiveSegmentedPopupExperiences().empty());
  EXPECT_EQ(popups->GetInactiveSegmentedPopupExperiences().size(), 1u);
}

TEST_F(PopupTest, OneThatAChangeOfPageTakesAwayHasNotBeenSeen) {
  Start();
  Configure(Popup("once", "", R"("ViewsPerSession": 1,)"));
  // The long task keeps the queue busy, so both visits wait behind it with their popup unopened
  // when the page changes.
  ChoreographyManager::GetInstance()->AddSequence(coWaitLong());
  Visit();
  Visit();
  EventManager::OnTransitionToMenu("Slots", false);
  Seconds(3);
  EXPECT_FALSE(Has(POPUP));
  // The single view of the session is still there, because the popup was taken away before it was
  // seen. The empty second visit shows that the limit does hold once it has been.
  EXPECT_EQ(Seen(), "once;");
  EXPECT_EQ(Seen(), "");
}

TEST_F(PopupTest, OnlyWhatIsForSaleIsOfferedAndACrossLeadsOutWhereNothingElseDoes) {
  // Unlike Popup, this asks for no default close button, and its one button buys. Seen can close
  // it all the same, by the cross that the dialog adds when nothing else leads out.
  const auto offer = [](const char* id, const char* pack) {
    return fmt::format(R"({{"Id": "{0}", "ViewSettings": [{{"LocationConfigs": [{{"Locations": ["Here"]}}]}}],
        "BuildDefinition": {{"TitleText": "{0}", "Decorators": [{{"Type": "Button", "ButtonText": "BUY",
          "OnClickAction": {{"Action": "BUNDLE_PURCHASE", "Path": "com.velmora.solvanta.blackjack.{1}"}}}}]}}}})",
                       id, pack);
  };
  ExpectError("withdrawn sells what the store has not");
  Start();
  Configure(offer("withdrawn", "starterpack.1999") + "," + offer("sold", "starterpack.2"));
  // TextOf joins the title and the button's text with a bar, hence "sold | BUY".
  EXPECT_EQ(Seen(), "sold | BUY;");
}

TEST_F(PopupTest, TheAnalystsHearOfItsViewAndOfItsClose) {
  Start();
  Seconds(3);
  // The listener must be there before the visit, or it would miss the line about the view.
  const AnalyticsLines told(Listener());
  Visit("StoreClosing");
  Close();
  told.ExpectOnce({{"MarketingBlocker", "n: view"}, {"MarketingBlocker", "n: close"}});
}

TEST_F(PopupTest, AVideoThatDidNotComeAtTheStartIsFetchedWhenItIsWanted) {
  // The refusal is spent on the fetch at the start of the game, so the visit finds no film and its
  // own request succeeds.
  server.Fail({.path = "tour.mp4", .refusal = 503});
  ExpectError("Downloading Video file");
  Start();
  Seconds(3);
  Visit("Card_Tour");
  UntilVideoPlays();
}

TEST_F(PopupTest, OneThatWantsItsDownloadsFirstWaitsForThem) {
  Start();
  // With the film 8 seconds away, the first visit finds the popup not ready and ends without it
  // instead of holding the player up. Its place becomes available when the download is over.
  server.Fail({.path = "other.mp4", .body = "A film.", .delaySeconds = 8});
  Configure(Popup("patient", R"("CustomData": ["DownloadBeforeTryingToShow"],)", "",
                  R"({"Type": "Video", "AssetLoad": {"Bundle": "main"},
                      "AndroidVideoFile": {"Type": "LiteConfig", "Path": "other.mp4"}})"));
  AllowError("Downloading Video file");
  EXPECT_EQ(Seen(), "");
  Until([] { return PopupManager::GetInstance()->IsPopupTriggerLocationAvailable("Here"); });
}

TEST_F(PopupTest, OneThatIntroducesTheDailyBonusComesWhileThatIsDue) {
  Start({.hasBonusesDue = true});
  // The same experience is passed over in the test of several popups above, where no bonus is due.
  Configure(Popup("intro", R"("CustomData": ["DailyBonus_Intro"],)"));
  EXPECT_TRUE(PopupManager::GetInstance()->IsPopupTriggerLocationPrimedToTriggerNextVisit("Here"));
}

TEST_F(PopupTest, AdsWaitUntilItHasClosed) {
  Start();
  Configure(Popup("bare"));
  int adVisits = 0;
  PromoManager::GetInstance()->ads.AddListener(Listener(), [&](const std::string& location) {
    adVisits += location == "Here";
    // An empty handle gives the visit nothing to wait for, so the listener merely counts.
    return TaskHandle();
  });
  Visit();
  Seconds(3);
  EXPECT_FALSE(Has("DataDrivenPopupDialog/Panel"));
  // The frame is 800 by 600 about its centre, so half of each, 400 and 300, puts the cross on the
  // upper right corner.
  EXPECT_EQ(Find<PopupDialog>()->defaultCloseButton->LocalPosition(), Vector3(400, 300, -8));
  // Three seconds into the visit the ads haven't been told of it, because the popup is still open;
  // closing it lets them have their turn.
  EXPECT_EQ(adVisits, 0);
  Close();
  Until([&] { return adVisits == 1; });
}

// Holds a popup in its loading state. Begin leaves the visit running with the loading message up,
// and UntilOver waits for the end of the visit and for both the message and the popup to go.
class SlowPopupTest : public PopupTest {
 protected:
  /// Its second picture is so late.
  void Begin(float delaySeconds) {
    Start();
    Configure(Popup("slow", "", "", std::string(PICTURE) + "," + PICTURE));
    server.Fail({.path = "tip.png", .delaySeconds = 2});
    visit = Visit();
    Sees("Loading! Please Wait...");
    // This delay is set after the message has appeared, so that the 2 seconds go to the first
    // picture and this one to the second.
    server.Fail({.path = "tip.png", .delaySeconds = delaySeconds});
  }
  void UntilOver() {
    Until([&] { return !visit.IsRunning(); });
    UntilGone("Loading! Please Wait...");
    UntilGone(POPUP);
  }
  TaskHandle visit;
};

TEST_F(SlowPopupTest, ItIsGivenUpAlsoWhileInputIsOff) {
  // A delay of 1000 seconds means the picture won't come within the test, so the visit can end
  // only by the dialog giving up. With input off, no tap can help it.
  Begin(1000);
  GuiWidgetManager::GetInstance()->EnableInput(false);
  ExpectError("Issue downloading assets for Popup dialog experience slow");
  Seconds(14);
  EXPECT_TRUE(visit.IsRunning());
  UntilOver();
}

TEST_F(SlowPopupTest, AnotherPageReleasesWhoWaits) {
  Begin(1000);
  EventManager::OnTransitionToMenu("Slots", false);
  // Five seconds are well under the 14 after which the test above still finds the visit running,
  // so it must be the change of page that ends it, not the dialog's own patience.
  patienceSeconds = 5;
  UntilOver();
}

TEST_F(SlowPopupTest, ItIsWholeWhenTheDialogThatCoveredItHasClosed) {
  Begin(1);
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main", "Prefabs/Dialogs/SettingsDialog");
  UntilGone("Loading! Please Wait...");
  Seconds(1);
  DialogManager::GetInstance()->DismissDialog();
  Seconds(1);
  // The popup finished loading under the settings dialog. Full scale shows that it wasn't left
  // shrunken when that dialog went away.
  EXPECT_EQ(Find<PopupDialog>()->Body->LocalScale(), Vector3::One());
  Close();
  UntilOver();
}

}  // namespace
}  // namespace Velmora
