/*
 * Follows what a card or button does when it is clicked, mainly on the page opened by
 * NavMoreGames. A test opens that page, turns it until the wanted card is in front, taps the card
 * and looks for what it opens. Other tests build a bare button from a piece of JSON and raise its
 * press event themselves, which reaches actions that no card on the page offers. The last test
 * uses the table fixture to check a room's own felt and button.
 */
#include <fmt/format.h>

#include "engine/device/Browser.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/input/BoxCollider.h"
#include "game/lobby/CrossPromoView.h"
#include "game/menus/MenuCard.h"
#include "game/menus/decorators/DecoratorFactory.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/MainView.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/SignIn.h"

namespace Velmora {
namespace {

class ClickActionTest : public GameTest {
 protected:
  void OpenMoreGames() {
    Tap("NavMoreGames");
    // Kept for TurnPage and TapCard, which need this page; OpenMoreGames therefore has to come
    // first.
    page = Find<CrossPromoView>();
    Seconds(3);
  }
  void TurnPage() {
    const Vector2 from = PointOf(page->GetActivePageCards().back()->Object());
    // A third of the screen's height, so the drag grows with the window: 256 pixels at a height of
    // 768.
    Drag(from, from - Vector2(The<Gpu>().Size().y / 3, 0));
    Seconds(1);
  }
  void TapCard(const std::string& id) {
    const auto isOnPage = [&] {
      return std::ranges::any_of(page->GetActivePageCards(), [&](auto card) { return card->CardId() == id; });
    };
    // Turns at most four times, so an unknown card can't loop forever; the tap below then fails
    // for want of it.
    for (int turns = 0; turns < 4 && !isOnPage(); ++turns) TurnPage();
    // Named together with its page, because cards such as Strip and SlotsMenu also exist on the
    // home page.
    Tap("CrossPromoView/" + id);
  }
  Ref<CardSliderView> page;
};

struct Destination {
  const char *card, *opens;
};
class DestinationTest : public ClickActionTest, public testing::WithParamInterface<Destination> {};

TEST_P(DestinationTest, ItsCardLeadsThere) {
  // Only the video card needs ads and a bonus that is due. Making a string compares the
  // characters, where two plain pointers would compare addresses.
  hasAds = GetParam().card == std::string("Video");
  Start({.level = 12, .hasBonusesDue = hasAds});
  OpenMoreGames();
  TapCard(GetParam().card);
  Find(GetParam().opens);
}

// The card's name becomes the name of the test case, so it must be unique and consist of letters,
// digits or underscores.
INSTANTIATE_TEST_SUITE_P(
    ClickAction, DestinationTest,
    testing::Values(Destination{"Tour", "DataDrivenPopupDialog"}, Destination{"Store", "MerchDialog"},
                    Destination{"Video", "VideoBonusDialog"}, Destination{"Stamps", "CollectionDialog"},
                    Destination{"QuickSeat", "BetCircleMiddle"}, Destination{"FreeBetRooms", "RoomsView"},
                    Destination{"Strip", "StripCamera"}, Destination{"SlotsMenu", "SlotsView"},
                    Destination{"QuickSpin", "SpinButton"}, Destination{"Account", "StandInSheet"},
                    Destination{"Options", "SettingsDialog"}),
    [](const auto& info) { return info.param.card; });

TEST_F(ClickActionTest, WhatIsLockedOrNotThereLooksSoAndTakesNoTap) {
  Start();
  OpenMoreGames();
  for (const char* card : {"Video", "FreeBetRooms", "Strip", "QuickSpin"}) {
    TapCard(card);
    Seconds(1.5);
    // Stops at the first card that leads away, since the rest of the loop needs the page to be
    // there still.
    ASSERT_TRUE(page && CanTap("BackButton")) << card;
    EXPECT_TRUE(Has(std::string(card) + "/Lock")) << card;
    Picture(std::string("more-locked-") + card);
  }
}

TEST_F(ClickActionTest, TheVideoCardOpensWhenTheBonusFallsDueAndShutsWhenItIsCollected) {
  hasAds = true;
  Start({.level = 3});
  OpenMoreGames();
  EXPECT_TRUE(Has("Video/Lock"));
  // Being away for 120 seconds lets the bonus fall due, and the lock must then go without the page
  // being opened again.
  Leave(120);
  UntilGone("Video/Lock");
  TapCard("Video");
  Tap("VideoBonusDialog/OKButton");
  Until([&] { return server.Chips() > 5000; });
  Seconds(8);
  EXPECT_TRUE(Has("Video/Lock"));
}

TEST_F(ClickActionTest, AMistakeInItsConfigurationLeavesAButtonBusy) {
  const struct {
    const char *action, *path, *error;
  } mistakes[] = {{"GAME", "Slots_Rurezozu_2", "leads to no game"},
                  {"CLOSE_DIALOG", "", "no dialog to close"}};
  Start();
  for (const auto& [action, path, error] : mistakes) {
    ExpectError(error);
    const Ref<SceneObject> button = NewObject("Button");
    button->Add<BoxCollider>()->size = {100, 100, 0};
    // The doubled braces are how fmt writes a literal brace; the single pairs take the action and
    // the path.
    const auto click = The<DecoratorFactory>().CreateAndAddDecoratorBuilderToSceneObject(
        CreateDecoratorFromString(
            "OnClick",
            Json::Parse(fmt::format(R"({{"Type": "OnClick", "Action": "{}", "Path": "{}"}})", action, path))),
        button);
    click->DecoratorActivated();
    button->Get<ScalingButton>()->ButtonPressedEvent.Raise({});
    Frames(3);
    // An action that can't be carried out doesn't report its end, so the click stays in this state
    // after the error has been logged.
    EXPECT_EQ(click->State(), DecoratorState::HandlingClick) << action;
  }
}

TEST_F(ClickActionTest, TheWayHomeLeadsPastTheSettingsPanelAndAnInterstitial) {
  hasAds = true;
  Start({.level = 3});
  OpenMoreGames();
  Tap("SettingsElement/SettingsButton");
  // The panel lies over the page and has to be closed before the back button can be reached.
  Tap("MT_TOPNAV_SettingsPanel/AlphaMask");
  Tap("BackElement/BackButton");
  Sees("Here a phone shows an ad.");
  Picture("interstitial");
  Tap("StandInSheet/Close");
  Find("HomeView");
}

TEST_F(ClickActionTest, ACardOpensItsDialogAgainAndAgain) {
  Start({.level = 12});
  OpenMoreGames();
  for (int time = 0; time < 2; ++time) {
    TapCard("Store");
    Tap("MerchDialog/CloseButton");
  }
  UntilGone("MerchDialog");
  // Turns the page after each picture, giving five pictures in a row.
  for (int number = 1; number <= 5; ++number, TurnPage()) Picture("more-" + std::to_string(number));
}

TEST_F(ClickActionTest, TheStoreCardStillWorksAfterATapWhileTheStoreWasOnItsWay) {
  Start({.level = 3});
  OpenMoreGames();
  const Ref<MenuCard> card = Find<MenuCard>("CrossPromoView/Store");
  Find<MainView>()->DisplayStore("Elsewhere");
  // Raised directly, so that the click arrives while the store asked for above is still on its
  // way, without the waiting that a tap may involve.
  card->OnClick.Raise(card);
  Tap("MerchDialog/CloseButton");
  UntilGone("MerchDialog");
  // The earlier click opened no second store, but the card must not stay busy because of it.
  TapCard("Store");
  Find("MerchDialog");
}

TEST_F(ClickActionTest, AGameThatIsNotOnTheDeviceIsDownloadedFirst) {
  Start({.level = 12});
  OpenMoreGames();
  beforeRequest = [this](const HttpRequest& request) {
    // The delay is ordered as the request goes out and names no path, so it falls on this request
    // whichever rurezozu file it is for.
    if (request.url.find("rurezozu") != std::string::npos) server.Fail({.delaySeconds = 2});
  };
  TapCard("QuickSpin");
  Sees("Downloading Game...");
  Find("SpinButton");
  EXPECT_FALSE(Shows("Downloading Game..."));
}

TEST_F(ClickActionTest, HelpOpensTheBrowserAndItsClickIsToldUntilThatSucceeds) {
  Start();
  OpenMoreGames();
  for (int turn = 0; turn < 3; ++turn) TurnPage();
  // One report has gone out before any tap, and the count below includes it.
  ASSERT_EQ(Sent("/seen").size(), 1u);
  server.Fail({.path = "/seen", .refusal = 500});
  ExpectError("Tracking Click Attribution Error");
  for (int tap = 0; tap < 3; ++tap, Seconds(1)) TapCard("Support");
  // The first tap's report is refused, the second tap's gets through, and the third tap sends
  // none: 1 + 2 = 3.
  EXPECT_EQ(Sent("/seen").size(), 3u);
  const std::string address =
      server.Address() + "/support?code=" + PlayerProgressManager::GetInstance()->accountSupportCode;
  // The browser opens on each of the three taps, whether or not the report succeeded.
  EXPECT_EQ(static_cast<NoBrowser&>(The<Browser>()).opened, std::vector(3, address));
}

TEST_F(ClickActionTest, WhoIsSignedInFindsHisWalletInPlaceOfTheInvitation) {
  Start();
  SignIn(*this);
  OpenMoreGames();
  // For a guest the same card opens StandInSheet, as the table of destinations above has it.
  TapCard("Account");
  Find("RewardsWalletView");
}

TEST_F(ClickActionTest, WhoWantsAPackThatHasJustBeenWithdrawnIsToldSo) {
  ExpectError("Failure purchasing productId[gone]");
  Start();
  const Ref<SceneObject> button = NewObject("Button");
  button->Add<BoxCollider>()->size = {100, 100, 0};
  The<DecoratorFactory>()
      .CreateAndAddDecoratorBuilderToSceneObject(
          CreateDecoratorFromString(
              "OnClick",
              Json::Object({{"Type", "OnClick"}, {"Action", "BUNDLE_PURCHASE"}, {"Path", "gone"}})),
          button)
      ->DecoratorActivated();
  button->Get<ScalingButton>()->ButtonPressedEvent.Raise({});
  Sees("This pack isn't for sale any more");
}

using TakeOverTest = TableTest;

TEST_F(TakeOverTest, TarnholdHasAnotherFeltAndAButtonThatCountsDown) {
  SitDown(Regular(5000, 2), "tarnhold");
  // Leaves out the seconds, which run on while the test looks.
  Sees("23:59:");
  EXPECT_EQ(Find("Felt/Left")->Get<Sprite>()->color, Color::Hex(0x962860));
  Bet(100);
  Seconds(1);
  Picture("take-over-bet");
  Deal("TS 9H 6D 7C");
  UntilAsked();
  Picture("take-over-hand");
  EXPECT_LT(PointOf(Find("StampNight")).x, 150) << "clear of the cards";
  Tap("StampNight");
  Find("CollectionDialog");
}

}  // namespace
}  // namespace Velmora
