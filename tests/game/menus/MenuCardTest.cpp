/*
 * Opens menus of cards in the running game and checks what the scene then holds. All but one of
 * the tests go through Open or OpenCard, which start the game, put a JSON configuration on the
 * test server, tap a button and return the view or its card. From there a test taps, drags or lets
 * seconds pass, and looks objects up by a card's id or a decorator's label. Errors that a test
 * provokes are announced before the step that logs them.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/BoxCollider.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/text/RichText.h"
#include "engine/video/VideoPlayer.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/lobby/CrossPromoView.h"
#include "game/lobby/GamesView.h"
#include "game/menus/MenuCard.h"
#include "game/menus/decorators/ButtonDecoratorController.h"
#include "game/menus/decorators/ViewAttributionDecoratorController.h"
#include "game/net/models/Rewards.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/social/AuthManager.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/ui/layout/Parallaxer.h"
#include "game/ui/scrolling/CardSliderPageIndicator.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

using testing::HasSubstr;

class MenuCardTest : public GameTest {
 protected:
  /// The page of a menu with these cards.
  Ref<CardSliderView> Open(const std::string& order, const std::string& cards,
                           const std::string& menu = "CrossPromo", const char* button = "NavMoreGames") {
    Start();
    // The given body takes the place of the configuration the server would send, and is set before
    // the tap that opens the menu. Both arguments go in as raw JSON, so callers write quotes and
    // commas themselves; doubled braces are how fmt spells literal ones.
    server.Fail({.path = menu + "MenuConfig.json",
                 .body = fmt::format(R"({{"MenuOrder": [{}], "CardDefinitions": [{}]}})", order, cards)});
    Tap(button);
    Seconds(3);
    return Find<CardSliderView>();
  }
  Ref<MenuCard> OpenCard(const std::string& decorators) {
    // The text is the inside of an array, so an empty one gives a card without decorators. Paths
    // such as Card/Switch rely on the id Card.
    return Open(R"("Card")", R"({"CardID": "Card", "Decorators": [)" + decorators + "]}")->Cards().at(0);
  }
};

TEST_F(MenuCardTest, ACardPlaysAVideoOfABundleAndIsReadyThoughAnotherCannotBeHad) {
  // The two videos differ in label and file only, so a different outcome comes from the file. It
  // is inserted without quotes because it is a JSON object itself.
  const auto video = [](const char* label, const char* file) {
    return fmt::format(R"({{"Type": "Video", "Label": "{}", "Scale": "0.5,0.5,1", "AndroidVideoFile": {},
        "AssetLoad": {{"Bundle": "main", "Path": "prefabs/widgets/VideoPlayer"}}}})",
                       label, file);
  };
  ExpectError("can't be kept as");
  const Ref<MenuCard> card = OpenCard(video("Good", R"({"Bundle": "videos", "Path": "welcome"})") + "," +
                                      video("Bad", R"({"Type": "LiteConfig", "Path": "../../tour.mp4"})"));
  EXPECT_EQ(card->CurrentCardStatus(), MenuCardStatus::READY);
  // Open has let three seconds go by, so a position past half a second means that the video is
  // running and not just loaded.
  EXPECT_GT(Find<VideoPlayer>("Good")->Seconds(), 0.5);
  EXPECT_TRUE(Has("Bad/Error"));
}

TEST_F(MenuCardTest, AButtonWhoseActionEndsAtOnceLeavesItsCardReady) {
  const Ref<MenuCard> card = OpenCard(R"({"Type": "Button", "Label": "Switch", "AnchorOffset": "0,0,-20",
      "OnClickAction": {"Action": "DONT_SHOW_AGAIN", "Path": "sale"}})");
  // The first tap stores 1 and the second 0, under a key made of the action and its path. The
  // state is checked after both, as the button has to be ready for the next tap each time.
  for (const int stored : {1, 0}) {
    Tap("Card/Switch");
    Seconds(1);
    EXPECT_EQ(The<KeyValueStore>().GetInteger("DONT_SHOW_AGAIN_sale"), stored);
    EXPECT_EQ(card->Object()->Get<ButtonDecoratorController>()->State(), DecoratorState::Ready);
  }
}

TEST_F(MenuCardTest, ACardThatTurnsToShowItsPicturesKeepsItsSize) {
  const Ref<MenuCard> card = OpenCard("");
  const Vector3 size = card->Object()->LocalScale();
  // The flip is a task that runs over several frames, so the test can look at it half way: the
  // card has narrowed to less than a quarter of its width while its height is unchanged.
  const TaskHandle flip = card->FlipCardToShowAssets();
  Until([&] { return card->Object()->LocalScale().x < size.x / 4; });
  EXPECT_EQ(card->Object()->LocalScale().y, size.y);
  Until([&] { return flip.HasFinished(); });
  EXPECT_EQ(card->Object()->LocalScale(), size);
}

TEST_F(MenuCardTest, WithoutPagesTheRowStaysWhereItIsLeftAndHasNoDots) {
  Start();
  // The switch is set on the template, so it counts for a view that is made from it afterwards.
  // That is why the test goes to the slots and back before it looks at the home view.
  AssetBundleManager::GetInstance()
      ->GetTemplateFromResourceBundle("main", "prefabs/subviews/HomeView")
      ->Get<CardSliderView>()
      ->paginateCards = false;
  Tap("NavSlots");
  Find("SlotsView");
  Seconds(3);
  Back();
  const Ref<CardSliderView> page = Find<CardSliderView>("HomeView");
  Seconds(4);
  const Ref<SceneObject> first = page->Cards().front()->Object();
  const Vector2 from = PointOf(first);
  Drag(from, from - Vector2(50, 0), 1);
  Seconds(2);
  // The drag covers 50 units to the left. A row that snapped back to its start would fail, while
  // the range of 35 to 85 units leaves room for it to glide on a little.
  EXPECT_NEAR(PointOf(first).x, from.x - 60, 25);
  EXPECT_FALSE(Has("CardSliderPageIndicator"));
}

TEST_F(MenuCardTest, APageOfTwoRowsFillsThemFromTheTopBeforeTheNextPageBegins) {
  const Ref<CardSliderView> page =
      Open(R"("a", "b", "c", "d", "e", "f", "g", "h", "i")",
           R"({"CardID": "a"}, {"CardID": "b"}, {"CardID": "c"}, {"CardID": "d"}, {"CardID": "e"},
              {"CardID": "f"}, {"CardID": "g"}, {"CardID": "h"}, {"CardID": "i"})");
  // Measured with a single row, so that the test needn't know how many cards fit side by side on
  // the screen.
  const std::size_t columns = page->GetActivePageCards().size();
  page->numRows = 2;
  page->ReloadView();
  Seconds(4);
  EXPECT_EQ(page->GetActivePageCards().size(), 2 * columns);
  // Columns are 610 apart and the rows lie 405 above and below the middle. With four columns, card
  // 1 is second in the top row, card 4 begins the lower row at x 0, and card 8 begins the next
  // page at x 2440, in the top row again.
  const std::pair<std::size_t, Vector2> cases[] = {
      {1, {610, 405}}, {columns, {0, -405}}, {2 * columns, {610 * float(columns), 405}}};
  for (const auto& [card, place] : cases)
    EXPECT_LT((page->Cards().at(card)->Object()->LocalPosition().XY() - place).Length(), 0.1f) << card;

  EXPECT_FALSE(CanTap("CrossPromoView/i"));
  Drag("CrossPromoView/b", {-300, 0});
  Until([&] { return CanTap("CrossPromoView/i"); });
  // Pages count from 1, so on the last page the current number equals the count.
  EXPECT_EQ(page->CurrentPage(), page->NumCardPages());
}

TEST_F(MenuCardTest, PicturesFromTheWebAndTheContentNetworkShowInTheirPlaces) {
  const Ref<MenuCard> card = OpenCard(fmt::format(R"(
    {{"Type": "Sprite", "Label": "Web", "Traits": ["SCALE_TO_FIT"], "Scale": "400,200,1",
     "AnchorOffset": "0,120,-5", "AssetLoad": {{"Type": "WebRequest", "Path": "{}/content/rewards/coffee.png"}}}},
    {{"Type": "Sprite", "Label": "Lite", "Scale": "0.25,0.25,1", "AnchorOffset": "0,-120,-5",
     "AssetLoad": {{"Type": "LiteConfig", "Path": "tip.png"}}}})",
                                                  server.Address()));
  EXPECT_EQ(card->CurrentCardStatus(), MenuCardStatus::READY);
  const Ref<Sprite> web = Find<Sprite>("Card/Web");
  // With SCALE_TO_FIT the scale is the size to fill, so the picture comes out 400 by 200 whatever
  // its own size. The other picture lacks the trait and keeps 0.25 as a plain factor.
  EXPECT_FLOAT_EQ(web->WorldBounds().size.x, 400);
  EXPECT_FLOAT_EQ(web->WorldBounds().size.y, 200);
  EXPECT_EQ(web->Object()->LocalPosition().XY(), Vector2(0, 120));
  EXPECT_EQ(Find("Card/Lite")->LocalScale(), Vector3(0.25f, 0.25f, 1));
}

TEST_F(MenuCardTest, AButtonWithArtOfItsOwnShowsOnlyThatAndLeadsOn) {
  OpenCard(R"({"Type": "Button", "Label": "Go", "AnchorOffset": "0,0,-20", "ButtonText": "SPIN",
      "ColliderSize": "300,80", "OnClickAction": {"Action": "MENU", "Path": "Slots"},
      "Decorators": [{"Type": "Sprite", "Label": "Art", "Scale": "0.5,0.5,1",
                            "AssetLoad": {"Bundle": "_menus/_games/slots", "Path": "scene"}}]})");
  EXPECT_TRUE(Has("Go/Art"));
  // A ButtonText is given too, but the button's own decorators replace both the usual backer and
  // the text.
  EXPECT_FALSE(Has("Go/Backer") || Shows("SPIN"));
  // The area that takes taps comes from ColliderSize and not from the size of the art.
  EXPECT_EQ(Find<BoxCollider>("Go")->size.XY(), Vector2(300, 80));
  Tap("Card/Go");
  Find<SlotsView>();
}

TEST_F(MenuCardTest, CardsThatLeadToNothingAreNotShown) {
  const char* const clicks[] = {R"("Action": "MENU", "Path": "Slots")",
                                R"("Action": "MENU", "Path": "Cellar")",
                                R"("Action": "GAME", "Path": "Slots_rizazed")",
                                R"("Action": "GAME", "Path": "SingleDeck_cellar")",
                                R"("Action": "ROOM_MENU", "Path": "Roulette")",
                                R"("Action": "DATADRIVEN_POPUP", "Path": "Card_Tour")",
                                R"("Action": "VIDEO_AD", "Path": "Card_Video")",
                                R"("Action": "DATADRIVEN_POPUP", "Path": "Card_Detour")",
                                R"("Action": "VIDEO_AD", "Path": "Card_Cinema")",
                                R"("Action": "BUNDLE_PURCHASE", "Path": "moon")"};
  std::string order, cards;
  // The cards are named by their position in clicks. The comma goes before each entry but the
  // first, which keeps both lists valid JSON and lets more cards be appended below.
  for (int i = 0; const char* click : clicks) {
    order += fmt::format("{}\"{}\"", i ? "," : "", i);
    cards += fmt::format(R"({}{{"CardID": "{}", "Decorators": [{{"Type": "OnClick", {}}}]}})", i ? "," : "",
                         i, click);
    ++i;
  }
  order += R"(,"slip","nobody's")";
  // The first of these has a decorator of an unknown type beside a good one, and the whole card
  // must go. The second is a RoomCard that names a room and a position.
  cards +=
      R"(,{"CardID": "slip", "Data": {"GameId": "FreeBet"}, "Decorators": [{"Type": "Text", "Text": "Free Bet"}, {"Type": "GmaeCard"}]},
               {"CardID": "nobody's", "Data": {"RoomId": "corvel", "RoomPosition": 1}, "Decorators": [{"Type": "RoomCard"}]})";
  ExpectError("GmaeCard");
  AllowError("leads to what doesn't exist");
  std::string shown;
  for (const Ref<MenuCard>& card : Open(order, cards)->Cards()) shown += card->CardId();
  // Each digit is a position in clicks: 0 is the Slots menu, 2 the game Slots_rizazed, 5 the popup
  // Card_Tour and 6 the video Card_Video. Were one of the last two cards shown, its id would
  // appear as a word behind them.
  EXPECT_EQ(shown, "0256");
}

TEST_F(MenuCardTest, InPlaceOfAnEmptyMenuThePackagedOneShows) {
  ExpectError("CrossPromoMenuConfig has no card to show");
  // The configuration is valid JSON with two empty lists, so it is the lack of cards that brings
  // the packaged menu, not a failure to read.
  EXPECT_FALSE(Open("", "")->Cards().empty());
}

TEST_F(MenuCardTest, CardsThatAreNotForThePlayerLeaveNoGapUntilALogInBringsThem) {
  ExpectError("MenuCardData not found for string: lost");
  ExpectError("there is no card \"lost\"");
  // Two of the four ordered cards must drop out, for different reasons: friends asks for a login,
  // and lost has no definition.
  const Ref<CardSliderView> page = Open(
      R"("a", "friends", "lost", "b")",
      R"({"CardID": "a"}, {"CardID": "friends", "Requirements": {"RequiredLoginState": "IN"}}, {"CardID": "b"})",
      "Slots", "NavSlots");
  EXPECT_FLOAT_EQ(Find("b")->WorldPosition().x - Find("a")->WorldPosition().x, 610);
  // The remaining two are centred as a pair, at -305 and 305; a place kept for a hidden card would
  // shift them.
  EXPECT_FLOAT_EQ(Find("b")->WorldPosition().x, -Find("a")->WorldPosition().x);

  SignInWithAppleManager::GetInstance()->currentAppleUser.emplace();
  AuthManager::GetInstance()->StoreLoginInfo(SocialService::Apple);
  // Two login events arrive 0.3 seconds apart, so the second can come while the view is still busy
  // with the first. The checks below make sure that this leaves neither cards nor page indicators
  // twice.
  EventManager::OnFacebookLoginChange(true);
  Seconds(0.3);
  EventManager::OnAppleLoginChange(true);
  Seconds(2);
  EXPECT_EQ(page->Cards().size(), 3u);
  // Three cards now stand at -610, 0 and 610, with friends in the middle as the menu's order says.
  EXPECT_FLOAT_EQ(Find("friends")->WorldPosition().x, 0);
  EXPECT_TRUE(CanTap("friends"));
  EXPECT_EQ(All("CardSliderPageIndicator").size(), 1u);
}

TEST_F(MenuCardTest, WhatCannotBeLoadedDoesNotHoldTheRest) {
  // The second text is the start of the list of known decorator types, which the Hologram
  // provokes.
  for (const char* error : {"nowhere", R"(expected one of Text, Snipe)"}) ExpectError(error);
  const Ref<MenuCard> card = OpenCard(R"(
    {"Type": "Sprite", "Label": "Web", "AssetLoad": {"Type": "LiteConfig", "Path": "nowhere.png"}},
    {"Type": "Sprite", "Label": "Lost", "AssetLoad": {"Bundle": "_menus/_games/slots", "Path": "../nowhere"}},
    {"Type": "GameObject", "Label": "Gone", "AssetLoad": {"Bundle": "main", "Path": "nowhere"}},
    {"Type": "Hologram"},
    {"Type": "Sprite", "Label": "Fitted", "Traits": ["SCALE_TO_FIT", "Parallax"], "Scale": "270,165,1",
     "AnchorOffset": "10,0,-1", "AssetLoad": {"Bundle": "_menus/_games/slots", "Path": "scene"}})");
  EXPECT_EQ(card->CurrentCardStatus(), MenuCardStatus::READY);
  // Both averages must reach 1 although several decorators failed: a failure counts as finished,
  // or the card would never become ready.
  EXPECT_FLOAT_EQ(card->GetRemainingDownloadAverage(), 1);
  EXPECT_FLOAT_EQ(card->GetRemainingSpriteDownloadAverage(), 1);
  const Ref<SceneObject> fitted = Find("Fitted");
  // The scale to fill is 270 by 165, so these factors belong to a picture of 540 by 660.
  EXPECT_EQ(fitted->LocalScale(), Vector3(0.5f, 0.25f, 1));

  // The picture rests at x 10 and moves against the drag: 150 shifts it by -20. At that rate -600
  // would shift it by 80, but only 40 is expected. A drag of 0 puts it back at 10, so shifts don't
  // add up from call to call.
  for (const auto [drag, x] : {std::pair{150.0f, -10.0f}, {-600.0f, 50.0f}, {0.0f, 10.0f}}) {
    card->CardParallaxer()->DoParallax({drag, 99});
    EXPECT_FLOAT_EQ(fitted->LocalPosition().x, x);
  }
}

/// As in a train. What the server doesn't have keeps the others waiting neither before nor after.
TEST_F(MenuCardTest, PicturesThatAreMissedWhileTheLineIsGoneComeWhenItIsBack) {
  for (const char* missed : {"/slots", "tip.png", "nowhere.png"}) ExpectError(missed);
  // The first three tries don't reach the server and a later one does. Two decorators depend on
  // this bundle, the picture Bundled and the art inside the button, and both have to recover.
  server.Fail({.path = "slots.bundle", .noRequest = true, .times = 3});
  server.Fail({.path = "tip.png", .noRequest = true, .times = 3});
  const Ref<MenuCard> card = OpenCard(R"(
    {"Type": "Sprite", "Label": "Bundled", "AnchorOffset": "0,120,-5", "Scale": "0.4,0.4,1",
     "AssetLoad": {"Bundle": "_menus/_games/slots", "Path": "scene"}},
    {"Type": "Sprite", "Label": "Lite", "AnchorOffset": "0,-120,-5", "Scale": "0.25,0.25,1",
     "AssetLoad": {"Type": "LiteConfig", "Path": "tip.png"}},
    {"Type": "Sprite", "Label": "Gone", "AssetLoad": {"Type": "LiteConfig", "Path": "nowhere.png"}},
    {"Type": "Sprite", "Label": "Here", "Scale": "0.2,0.2,1",
     "AssetLoad": {"Bundle": "_menus/promos", "Path": "scene_tour"}},
    {"Type": "Button", "Label": "Go", "AnchorOffset": "0,0,-20", "Decorators": [
      {"Type": "Sprite", "Label": "Art", "Scale": "0.2,0.2,1",
       "AssetLoad": {"Bundle": "_menus/_games/slots", "Path": "scene"}}]})");
  Picture("card_without_line");
  EXPECT_EQ(card->CurrentCardStatus(), MenuCardStatus::READY);
  // This picture comes from another bundle, so the failing ones must not hold it up.
  EXPECT_TRUE(Has("Card/Here"));
  EXPECT_FALSE(Has("Card/Bundled") || Has("Card/Lite"));
  Seconds(45);
  Picture("card_with_line");
  for (const char* picture : {"Card/Bundled", "Card/Lite", "Go/Art"}) EXPECT_TRUE(Has(picture)) << picture;
  EXPECT_FALSE(Has("Card/Gone"));
  // A file the server doesn't have may not be asked for at a steady pace: one try every 10 seconds
  // would make 60 in this time, where fewer than 10 are allowed.
  Seconds(600);
  EXPECT_LT(Sent("nowhere.png").size(), 10u);
}

TEST_F(MenuCardTest, ATimerCountsOnTheServersClockAndAButtonLeadsOn) {
  OpenCard(R"(
    {"Type": "Timer", "Label": "Clock", "Deadline": "2026-01-05T16:00:00Z", "TimerFormatString": "{0}h {1}m {2}s",
     "AssetLoad": {"Bundle": "main", "Path": "prefabs/Menus/System2.0/Timer"}},
    {"Type": "Text", "Anchor": "TopFrame", "Font": "Title", "Text": "Tonight only"},
    {"Type": "Text", "Anchor": "TopFrame", "Text": "The reels run hot till dawn"},
    {"Type": "Button", "Label": "Go", "Anchor": "BottomFrame", "ButtonText": "SPIN", "ButtonSize": "400,150",
     "OnClickAction": {"Action": "MENU", "Path": "Slots"}})");
  Picture("decorated");
  // The deadline is just under 100 hours ahead on the server's clock. Hours aren't split into
  // days, and the seconds are left open because opening the card takes a few.
  EXPECT_THAT(TextOf("Clock"), testing::MatchesRegex("99h 59m [0-9]{2}s"));
  // An absence of 100 hours ends after the deadline, and the clock has to stop at zero instead of
  // counting below it.
  Leave(100 * 3600);
  Sees("00h 00m 00s");
  Tap("SPIN");
  Find<SlotsView>();
}

TEST_F(MenuCardTest, EachClockOfATimersTemplateRuns) {
  // Has to be set before OpenCard, which starts the game. The template itself gets a second text,
  // so the card's timer is made with two clocks.
  beforeFirstScene = [] {
    const Ref<SceneObject> timer =
        The<TemplateLibrary>().Template("Bundles/main/prefabs/Menus/System2.0/Timer");
    const Ref<SceneObject> second = Copy(timer->Find("Text"), {.parent = timer});
    second->name = "Second";
    // A text that is no time, so that the check below passes only if the timer has written over
    // it.
    second->Get<RichText>()->text = "TIMER";
  };
  OpenCard(R"({"Type": "Timer", "Label": "Clock", "Deadline": "2026-01-05T16:00:00Z",
               "AssetLoad": {"Bundle": "main", "Path": "prefabs/Menus/System2.0/Timer"}})");
  EXPECT_THAT(TextOf("Clock/Second"), HasSubstr("99:59:"));
  EXPECT_EQ(TextOf("Clock/Second"), TextOf("Clock/Text"));
}

TEST_F(MenuCardTest, AClickLeadsToAGameOnlyWhenThatIsOpen) {
  // Only the first path may open its game. For the others the menu has to stay where it is, so the
  // page to find is the one that was tapped.
  const std::pair<const char*, const char*> cases[] = {{"SingleDeck_corvel", "SingleDeckSubView"},
                                                       {"SingleDeck_tarnhold", "CrossPromoView"},
                                                       {"FreeBet_corvel", "CrossPromoView"},
                                                       {"Slots_VideoPoker", "CrossPromoView"}};
  for (const auto& [path, page] : cases) {
    // OnClick belongs to the card as a whole, so the tap goes to the card's object and not to a
    // labelled child.
    Tap(OpenCard(fmt::format(R"({{"Type": "OnClick", "Action": "GAME", "Path": "{}"}})", path))->Object());
    Seconds(3);
    Find(page);
  }
}

TEST_F(MenuCardTest, AViewIsToldOnceAndAgainOnlyAfterAFailure) {
  server.Fail({.path = "/seen", .refusal = 500});
  const Ref<MenuCard> card = OpenCard(R"({"Type": "ViewAttribution", "Path": ")" + server.Address() +
                                      R"(/seen?who=<SUPPORTCODE>"})");
  // The first message is refused with 500 and the next one succeeds, which makes two requests.
  // Further activations must not add a third.
  for (int i = 0; i < 3; ++i) card->ActivateCard(), Seconds(1);
  EXPECT_EQ(Sent("/seen").size(), 2u);

  PlayerProgressManager::GetInstance()->accountSupportCode = "a&b";
  // The ampersand in the code has to be encoded, or it would split the query. Both places are
  // filled, before and after the equals sign.
  EXPECT_EQ(FillUrlPlaceholders("?<SUPPORTCODE>=<SUPPORTCODE>"), "?a%26b=a%26b");
}

TEST_F(MenuCardTest, ARewardsCardShowsItsPriceOrThatItIsBought) {
  // This card isn't tested; it only opens a page on which the two built below can be placed.
  const Ref<CardSliderView> page = Open(R"("a")", R"({"CardID": "a"})");
  // The factory prepares itself in a task, which has to finish before BuildCard is called.
  const auto factory = MakeOwned<MenuCardFactory>();
  const TaskHandle loading = factory->StartTask(factory->coInitMenuCardFactory());
  Until([&] { return loading.HasFinished(); });
  const auto definition = [](const char* id) {
    return std::make_shared<MenuCardData>(id, MenuCardTemplateType::Reward, Json(),
                                          ReadDecorators(Json::Parse(R"([{"Type": "RewardPreview"}])")));
  };
  const auto offered = definition("Offered"), bought = definition("Bought");
  offered->availableReward =
      std::make_shared<AvailableReward>(AvailableReward{.nameShort = "Cabaret seat",
                                                        .propertyName = "Tessary Playhouse",
                                                        .value = 12500.75_dec,
                                                        .quantityRemaining = 0});
  bought->purchasedReward = std::make_shared<PurchasedReward>(PurchasedReward{.nameShort = "Coffee for two"});
  // Half of 610 to either side, so the two cards stand next to each other without overlap.
  factory->BuildCard(offered, 0, page->Object())->Object()->SetLocalX(-305);
  factory->BuildCard(bought, 0, page->Object())->Object()->SetLocalX(305);
  Seconds(1);
  EXPECT_THAT(TextOf("Offered"), testing::AllOf(HasSubstr("12,500"), HasSubstr("Tessary Playhouse")));
  EXPECT_TRUE(Has("Offered/Snipe"));
  EXPECT_EQ(TextOf("Bought"), "Coffee for two | View");
}

TEST_F(MenuCardTest, TheBrightDotStandsOverThatOfItsPage) {
  Open(R"("a")", R"({"CardID": "a"})");
  const Ref<CardSliderPageIndicator> dots = Find<CardSliderPageIndicator>();
  // Pages count from 1 and lit dots from 0. Page 9 of 4 lights the last dot. Thirty pages share 15
  // dots, two pages to a dot: page 2 still belongs to dot 0, and page 29 to dot 14.
  const struct {
    int pages, page;
    std::size_t dots, lit;
  } CASES[] = {{3, 1, 3, 0}, {4, 9, 4, 3}, {30, 2, 15, 0}, {30, 29, 15, 14}};
  for (const auto& [pages, page, count, lit] : CASES) {
    dots->Build(pages, 1, 24);
    dots->ChangePage(page - 1);
    const std::vector<TextCharacter> row = dots->inactiveDots->Layout().Characters();
    // Stops the test here if the count is wrong, since row[lit] could then lie outside the row.
    ASSERT_EQ(row.size(), count);
    // The bright dot is a text of its own, so its object's offset is added to its character's
    // place before it is compared with the row.
    const float bright =
        dots->activeDot->Object()->LocalPosition().x + dots->activeDot->Layout().Characters()[0].box.x;
    EXPECT_NEAR(bright, row[lit].box.x, 1) << pages;
  }
}

}  // namespace
}  // namespace Velmora
