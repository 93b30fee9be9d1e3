/*
 * Drives the strip map from its opening to the way out: dots and zones, taps, drags and pinches,
 * choosing and skipping challenges, refused requests and damaged map files. Start sets how far the
 * player is; with stars {1, 0} he stands at challenge 2, and with none at 1. OpenStrip then brings
 * the page, after which tests use page and map directly, send raw touches or raise events. Edits
 * to the map's text or to the page's template come before OpenStrip, and expected errors are
 * announced before the step that logs them.
 */
#include "tests/game/strip/StripTest.h"

#include "engine/assets/Bundle.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/input/Touches.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/scene/CameraManager.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/strip/BlackjackStripSubView.h"
#include "game/strip/map/MapPieces.h"
#include "game/views/MainController.h"
#include "game/views/ViewManager.h"
#include "game/views/loading/CloudTransition.h"
#include "tests/support/AnalyticsLines.h"

namespace Velmora {
namespace {

constexpr const char* DIALOG = "StripChallengeDialogV2";

// A reference, so tests both read and set the zoom through it. A larger size shows more of the
// map.
float& Zoom() { return CameraManager::GetInstance()->stripCamera->size; }
bool IsDialogOpen() { return DialogManager::GetInstance()->IsDialogVisible(); }
bool IsAtTheGames() {
  return ViewManager::GetInstance()->GetMainController()->IsSubViewCurrentlyLoaded("Games");
}

std::string LookOf(Ref<SceneObject> dot) {
  const Ref<ChallengeDotController> controller = dot->Get<ChallengeDotController>();
  // Comes before the lock, so a dot that is switched off counts as "hidden" whatever its icons
  // say.
  if (!dot->IsActive()) return "hidden";
  return controller->lockIcon->IsActive() ? "locked" : controller->stars->sprite;
}

/// The strip's next page reads this text, for as long as it is held.
std::shared_ptr<TextAsset> MapFile(GameTest& test) {
  return test.Finish(AssetBundleManager::GetInstance()->GetAssetFromBundle<TextAsset>(
      "_games/strip", "tiled/Strip_main.xml", {.forceBundleLoad = true}));
}

TEST_F(StripTest, ItsCardLeadsToAMapWithTheDotsOfTheZonesReached) {
  // Six numbers put the player at challenge 6, in the second zone of four. Dots 7 and 8 are
  // therefore locked but visible, while 9 to 12 belong to a zone not yet reached and stay hidden.
  Start({.level = 8, .stars = {3, 2, 1, 1, 1, 0}});
  Seconds(2);
  const Vector2 middle = The<Gpu>().Size() / 2;
  Drag(middle + Pixels({750, 0}), middle - Pixels({750, 0}));
  Tap("Strip");
  Seconds(1);
  // The first tap may not have opened the map, so the card is tapped again if the map's anchor is
  // still missing after a second.
  if (!Has("MapOffsetAnchor")) Tap("Strip");
  const Ref<SceneObject> pin = Find("mePin");
  page = Find<StripSubView>();
  Seconds(2);
  Picture("strip");

  std::vector<std::string> looks;
  for (int id = 1; id <= 12; ++id) looks.push_back(LookOf(Dot(id)));
  EXPECT_EQ(Join(looks, " "),
            "Star_gold Star_silver Star_bronze Star_bronze Star_bronze Star_empty locked locked "
            "hidden hidden hidden hidden");
  EXPECT_TRUE(StandsOn(pin, 6));
  EXPECT_TRUE(Has("LanternRow") && Has("HarbourWalk") && !Has("CometHeights"));

  Tap("BackButton");
  UntilGone("MapOffsetAnchor");
  EXPECT_FALSE(CameraManager::GetInstance()->stripCamera->IsActive());
}

TEST_F(StripTest, AChallengeIsInAZoneOnceItIsReached) {
  Start({.level = 30, .stars = {1, 1, 1, 1}});
  OpenStrip();
  EXPECT_EQ(StripSubView::ZoneFromChallengeId(4), 1);
  EXPECT_EQ(StripSubView::ZoneFromChallengeId(5), 2);
  EXPECT_EQ(StripSubView::ZoneFromChallengeId(99), std::nullopt);
}

TEST_F(StripTest, WhoHasReachedTheLastZoneSeesEveryDotAndAllThreeZonesAlight) {
  Start({.level = 30, .stars = {3, 3, 2, 1, 3, 1, 2, 1, 1, 1, 0}});
  OpenStrip();
  EXPECT_TRUE(Has("LanternRow") && Has("HarbourWalk") && Has("CometHeights"));
  Zoom() = 1000;
  for (const int id : {12, 10, 9, 7, 5, 3, 1}) {
    LookAt(id);
    EXPECT_NE(LookOf(Dot(id)), "hidden");
    Look(fmt::format("strip_stop_{:02}", id), 0.5);
  }
}

TEST_F(StripTest, ADotOpensItsChallengeUnlessTheFingerDragged) {
  Start({.level = 30, .stars = {1, 0}});
  OpenStrip();
  LookAt(1);
  const Vector2 start = PointOf(Dot(1));
  // A move of 35 pixels counts as a drag and opens nothing, while the 20 pixels further down still
  // count as a tap.
  Drag(start, start + Vector2(-35, 0));
  Seconds(2);
  EXPECT_FALSE(IsDialogOpen());

  // The drag has moved the map. Centring the dot again puts it back under start, which was
  // measured before.
  LookAt(1);
  Drag(start, start + Vector2(-20, 0));
  Sees("LANTERN ROW #1");
  EXPECT_TRUE(Has("StripHelpButton"));
  Tap("Center/CloseButton");
  UntilGone(DIALOG);
  LookAt(2);
  Tap("mePin");
  Sees("LANTERN ROW #2");
}

TEST_F(StripTest, AZoomThatBeginsOnADotOrAPinTapsNothing) {
  Start({.level = 30, .stars = {1, 0}});
  OpenStrip();
  Touches& touches = The<Touches>();
  for (const auto& [id, target] : {std::pair(1, "challenge-c1"), {2, "mePin"}}) {
    LookAt(id);
    const Vector2 start = PointOf(Find(target));
    touches.Press(start, 0);
    Frames(3);
    // The second finger turns the touch into a zoom although neither finger moves. Lifting both
    // afterwards must not count as a tap on what the first one landed on.
    touches.Press(start + Vector2(300, 0), 1);
    Frames(3);
    touches.Release(1);
    touches.Release(0);
    Seconds(1.5);
    EXPECT_FALSE(IsDialogOpen()) << target;
  }
}

TEST_F(StripTest, ASecondFingerZoomsTheMapThatTheFirstHasDraggedAndHolds) {
  Start({.level = 30});
  OpenStrip();
  Touches& touches = The<Touches>();
  touches.Press({300, 300}, 0);
  Frames(2);
  // Dragging and then holding for a second must not bind the map to this finger alone. The second
  // finger then closes the gap from 600 to 100 pixels, which has to zoom out.
  touches.Move({200, 300}, 0);
  Seconds(1);
  touches.Press({800, 300}, 1);
  Frames(2);
  touches.Move({300, 300}, 1);
  Frames(2);
  EXPECT_GT(Zoom(), 900);
}

TEST_F(StripTest, WhoZoomsMayPauseWithEitherFingerButAHandThatHoldsThePhoneKeepsNobodyFromDragging) {
  Start({.level = 30, .stars = {1, 0}});
  OpenStrip();
  Touches& touches = The<Touches>();
  // Moving and pausing are finger numbers, which also index places below. After a pause of one
  // second the returning finger zooms again; after two, the finger that stayed counts as a hand
  // holding the phone, and the returning one drags the map.
  const struct {
    const char* who;
    int moving, pausing;
    float seconds;
    bool zoomsAgain, beginsOnDot = false;
  } cases[] = {{"forefinger", 1, 1, 1, true},
               {"thumb", 1, 0, 1, true},
               {"a forefinger that has landed first", 0, 0, 1, true},
               {"the same, with the thumb on a dot", 0, 0, 1, true, true},
               {"forefinger, from a dot", 1, 1, 1, true, true},
               {"beside the hand", 1, 1, 2, false}};
  for (const auto& [who, moving, pausing, seconds, zoomsAgain, beginsOnDot] : cases) {
    SCOPED_TRACE(who);
    LookAt(1);
    const Vector2 dot = PointOf(Dot(1));
    // Finger 0 lands to the lower left of finger 1, which starts on the dot itself or 200 pixels
    // above it.
    Vector2 places[] = {dot - Vector2(600, 200), beginsOnDot ? dot : dot + Vector2(0, 200)};
    const auto move = [&](int finger, Vector2 way) {
      // Each step changes the stored place too, so the finger later comes down again exactly where
      // it was lifted.
      for (int i = 0; i < 10; ++i) touches.Move(places[finger] += way / 10, finger), Frames();
    };
    touches.Press(places[0], 0);
    touches.Press(places[1], 1);
    Frames(2);
    // Set once both fingers are down, so that the zoom starts with room on either side of its
    // limits, 640 and 1000.
    Zoom() = 800;
    // The sign sends either finger towards the other one: finger 0 up and right, finger 1 down and
    // left. Closing the gap makes the size grow.
    move(moving, Vector2(90, 45) * (moving == 0 ? 1.f : -1.f));
    EXPECT_GT(Zoom(), 800);
    const Vector3 place = map->GetUIPos();
    touches.Release(pausing);
    Seconds(seconds);
    EXPECT_EQ(map->GetUIPos(), place);

    const float before = Zoom();
    touches.Press(places[pausing], pausing);
    Frames(2);
    move(pausing, {60, 30});
    EXPECT_EQ(Zoom() != before, zoomsAgain);
    // Zoom and drag exclude each other here: either the size changes and the map keeps its place,
    // or the map moves and the size stays.
    EXPECT_EQ(map->GetUIPos() == place, zoomsAgain);
    touches.Release(0);
    touches.Release(1);
    // Long enough for the pause to be over, so that the next case isn't taken for a continued
    // zoom.
    Seconds(3);
  }
}

TEST_F(StripTest, WhoHasZoomedThereAndBackMayPause) {
  Start({.level = 30});
  OpenStrip();
  Touches& touches = The<Touches>();
  Vector2 finger{900, 500};
  const auto move = [&](Vector2 way) {
    for (int i = 0; i < 20; ++i) touches.Move(finger += way / 20, 1), Frames();
  };
  touches.Press({300, 300}, 0);
  touches.Press(finger, 1);
  Frames(2);
  move({180, 80});
  // The finger ends where it began, so the gap between the two is the same as at the start. It
  // must still be remembered as a zoom, or the finger that returns after the pause would drag.
  move({-180, -80});
  Seconds(1);
  touches.Release(1);
  Seconds(0.7);
  const float before = Zoom();
  touches.Press(finger, 1);
  Frames(2);
  move({-90, -40});
  EXPECT_NE(Zoom(), before);
}

TEST_F(StripTest, AThumbThatStaysAfterAZoomKeepsNothingFromBeingTapped) {
  const struct {
    const char *who, *target;
    float heldSeconds, slipMillimetres, shiftMillimetres = 0;
  } cases[] = {{"a hasty finger", "BackButton", 0.05f, 0},
               {"a firm one", "BackButton", 0.55f, 0},
               {"one that slips", "BackButton", 0.1f, 2.5f},
               {"the phone gives way", "BackButton", 0.1f, 0, 1.7f},
               {"a firm one on a dot", "challenge-c1", 0.55f, 0}};
  for (const auto& [who, target, heldSeconds, slipMillimetres, shiftMillimetres] : cases) {
    SCOPED_TRACE(who);
    Start({.level = 30, .stars = {1, 0}});
    OpenStrip();
    LookAt(1);
    Touches& touches = The<Touches>();
    // Slip and shift are given in millimetres and turned into pixels here, so the cases mean the
    // same movement of a hand on any display.
    Vector2 thumb{300, 150}, shift{0, shiftMillimetres * Touches::Millimetre()};
    touches.Press(thumb, 0);
    touches.Press({900, 500}, 1);
    Frames(2);
    for (int i = 1; i <= 10; ++i) {
      touches.Move(thumb -= Vector2(4, 2), 0);
      touches.Move(Vector2(900, 500) + Vector2(4, 2) * i, 1);
      Frames();
    }
    touches.Release(1);
    int taps = 0;
    // Counts the taps needed until the target can no longer be tapped, which shows that one took
    // effect. Up to three are allowed; if none works, the loop ends at ten and the check fails.
    // The shift changes its sign each round, so the thumb rocks to and fro instead of wandering
    // off.
    for (; taps < 10 && CanTap(target); ++taps, shift = -shift) {
      Seconds(0.7);
      const Vector2 point = PointOf(Find(target));
      touches.Press(point, 1);
      Frames(2);
      touches.Move(thumb += shift, 0);
      touches.Move(point + Vector2(0, slipMillimetres * Touches::Millimetre()), 1);
      Seconds(heldSeconds);
      touches.Release(1);
      Frames(3);
    }
    EXPECT_LE(taps, 3);
  }
}

TEST_F(StripTest, TheMapZoomsStaysInItsBandAndLeadsBackToThePin) {
  Start({.level = 30});
  OpenStrip();
  Touches& touches = The<Touches>();
  touches.Press({60, 300}, 0);
  touches.Press({660, 300}, 1);
  Frames(2);
  touches.Move({650, 300}, 1);
  Frames();
  // The fingers start 600 pixels apart, and 10 pixels less add 8.33 to the size of 768.
  EXPECT_NEAR(Zoom(), 768 + 8.33, 0.1);
  touches.Move({640, 300}, 1);
  // A single frame of another length. The zoom has to follow the 20 pixels closed so far, 768 +
  // 16.66, and not the time that the frame took.
  World::Get().Frame(1 / 90.f);
  EXPECT_NEAR(Zoom(), 768 + 2 * 8.33, 0.1) << "as far on a faster display";
  // The gap is now 10 pixels. At the same rate the size would reach about 1260, so it stops at its
  // upper limit.
  touches.Move({70, 300}, 1);
  Frames();
  EXPECT_EQ(Zoom(), 1000);
  touches.Release(0);
  touches.Release(1);
  touches.TurnWheel(20);
  Frames(3);
  EXPECT_EQ(Zoom(), 640);

  EXPECT_FALSE(Has("backToMeButton"));
  for (int fling = 0; fling < 4; ++fling) Drag(Pixels({2000, 850}), Pixels({100, 850}), 0.2f);
  // The drags go straight sideways, yet the map ends on the line y = x / 2 + 100. It therefore has
  // to move up or down along the edge rather than stop there.
  EXPECT_NEAR(map->GetUIPos().x / 2 - map->GetUIPos().y, -100, 1) << "it slides along the band's lower side";
  Seconds(2);
  Picture("strip_back_to_me");
  Tap("backToMeButton");
  Seconds(1);
  // The map moves beneath the camera, so centring the player's dot brings it close to the world's
  // origin.
  EXPECT_LT(Dot(1)->WorldPosition().XY().Length(), 5);
  EXPECT_FALSE(Has("backToMeButton"));
}

TEST_F(StripTest, ADragThatOutrunsTheTilesShowsGroundUntilTheyHaveCome) {
  Start({.level = 30});
  OpenStrip();
  Drag(Pixels({2000, 1380}), Pixels({40, 340}), 0.15f);
  const auto madeInAFrame = [&] {
    // Hidden sprites count too, so switching existing ones on or off isn't mistaken for making new
    // ones.
    const auto count = [&] { return Find("MapOffsetAnchor")->AllBelow<Sprite>(Inactive::Include).size(); };
    const std::size_t before = count();
    Frames();
    // The difference is unsigned: if sprites went away, it would wrap to a huge number and fail
    // both checks.
    return count() - before;
  };
  // While the map is behind, one frame adds 20 sprites; two seconds later nothing is left to add.
  EXPECT_EQ(madeInAFrame(), 20);
  Look("strip_outrun", 0.1);
  Seconds(2);
  EXPECT_EQ(madeInAFrame(), 0);
}

TEST_F(StripTest, AChosenChallengeTakesThePinThereAndLeadsThroughCloudsToTheGames) {
  Start({.level = 30, .stars = {1, 0}});
  OpenStrip();
  Tap("challenge-c1");
  Tap("stripQuestButton");
  Until([&] { return StandsOn(Find("mePin"), 1); });
  EXPECT_EQ(Sent("activechallenge/Blackjack").size(), 1u);
  // Once the pin has arrived, the way to the games has begun and can't be left by the back button.
  EXPECT_FALSE(CanTap("BackButton"));
  Find<CloudTransition>();
  Until(IsAtTheGames);
  Tap("BackButton");
}

TEST_F(StripTest, ThePinStaysWhereItsChallengeIsPlayed) {
  Start({.level = 30, .stars = {1, 0}});
  OpenStrip();
  Tap("mePin");
  Tap("Play Now");
  const double pressed = GameTime();
  // The scale is checked in every frame until the map goes and the reference to the pin becomes
  // empty. A pin that travelled or popped would differ from 1 somewhere on the way.
  for (const Ref<SceneObject> pin = Find("mePin"); pin; Frames()) ASSERT_EQ(pin->LocalScale().x, 1);
  EXPECT_LT(GameTime() - pressed, 4);
}

TEST_F(StripTest, AfterARefusedChoiceTheGameGoesOn) {
  Start({.level = 30, .stars = {1, 0}});
  OpenStrip();
  // Refuses up to nine requests, so that a repeated attempt is turned down as well.
  server.Fail({.path = "activechallenge/Blackjack", .refusal = 400, .times = 9});
  for (const char* error : {"status 400", "failed: errorCode[400]", "Failure activating challenge"})
    ExpectError(error);
  EventManager::OnChangeActiveChallenge(1);
  Sees("CONNECTION ERROR");
  // The choice holds in the game although the server refused it. The map closes after the message
  // and has to work when it is opened again.
  EXPECT_EQ(PlayerProgressManager::GetInstance()->currentChallengeId, 1);
  Tap("OK");
  UntilGone("MapOffsetAnchor");
  OpenStrip();
  Tap("mePin");
  Find(DIALOG);
}

TEST_F(StripTest, AnUnknownChallengeAndAMissingDotLeaveTheMapAlive) {
  Start({.level = 30, .stars = {1, 1, 0}});
  const auto file = MapFile(*this);
  // Renames the dot in the map's text, so challenge 1 exists for the player but has no place on
  // the map.
  file->text = Replace(file->text, R"(name="c1")", R"(name="nowhere")");
  ExpectError("has no dot [c1]");
  OpenStrip();

  // Removed after the page was built: the dot of challenge 2 still stands, but nothing belongs to
  // it. Tapping it logs an error, and the next tap on c3 must still open a dialog.
  std::erase_if(PlayerProgressManager::GetInstance()->currentStripState->challenges,
                [](const auto& challenge) { return challenge->challengeId == 2; });
  ExpectError("has no challenge 2");
  page->ChallengeTapped("c2");
  page->ChallengeTapped("c3");
  Sees("LANTERN ROW #3");

  ExpectError("LOCATING ACTIVE CHALLENGE ID [c1]");
  // Without a dot the pin has nowhere to travel, but the way to the games must go on regardless.
  EventManager::OnChangeActiveChallenge(1);
  Until(IsAtTheGames);
  Tap("BackButton");
}

TEST_F(StripTest, WhatIsWrongWithAnObjectOfTheMapIsLoggedAndTheRestIsBuilt) {
  Start({.level = 30});
  const auto file = MapFile(*this);
  // Adds three faulty objects before the closing tag, one for each error below: a dot without a
  // zone, a waypoint whose index is out of order, and an effect whose path leads out of the
  // bundle.
  file->text = Replace(file->text, "</map>", R"(
    <objectgroup name="More"><object name="c13" type="challenge" x="1" y="1"/></objectgroup>
    <objectgroup name="CameraWaypoints"><object group="1" index="9"/></objectgroup>
    <objectgroup name="Effects"><object effectpath="../sprites/dot"/></objectgroup></map>)");
  for (const char* error : {"[c13] belongs to no zone", "is out of order", "outside its bundle"})
    ExpectError(error);
  OpenStrip();
  EXPECT_FALSE(Dot(13));
  Tap("mePin");
  Find(DIALOG);
}

TEST_F(StripTest, ABrokenMapCanBeLeft) {
  Start({.level = 30});
  const auto file = MapFile(*this);
  // Half the text is no longer well-formed XML, so no map can be built. The page has to say so and
  // keep its back button working.
  file->text.resize(file->text.size() / 2);
  ExpectError("Unable to parse TMX data");
  ExpectError("LOCATING ACTIVE CHALLENGE ID [c1]");
  OpenStrip();
  Sees("lights of the Strip are out");
  Picture("strip_broken");
  Tap("BackButton");
  Find("BlackjackMenu");
}

TEST_F(StripTest, ANewZonesDotsPopInOneByOneAndThenTheMapIsThePlayers) {
  Start({.level = 30, .stars = {1, 1, 1, 1, 0}});
  OpenStrip();
  // Hides the zone's dots first; only then does the next event have something to bring in. The
  // test raises both itself, in the order an unlock needs.
  EventManager::OnPrepareNodesForZoneUnlock(2);
  EXPECT_EQ(LookOf(Dot(5)), "hidden");
  EventManager::OnAnimateChallengeNodesIn(2, true);
  Until([&] { return Dot(6)->IsActive(); });
  // Dot 6 has just appeared and 7 has not, which shows that they come one at a time.
  Seconds(0.2);
  Picture("strip_pop_in");
  EXPECT_EQ(LookOf(Dot(7)), "hidden");
  EXPECT_EQ(Zoom(), 1000);
  // Tapped while the dots are still coming in, so it must be ignored. After the animation a tap on
  // the same dot opens its dialog.
  page->ChallengeTapped("c5");
  Seconds(1.5);
  EXPECT_FALSE(IsDialogOpen());
  EXPECT_EQ(LookOf(Dot(8)), "locked");
  LookAt(5);
  Tap("challenge-c5");
  Sees("HARBOUR WALK #1");
}

TEST_F(StripTest, TheHelpButtonExplainsTheActiveChallenge) {
  Start({.level = 30});
  OpenStrip();
  Tap("StripHelpButton");
  Sees("LANTERN ROW #1");
  Seconds(1.5);
  Picture("strip_help");
  Tap("StripHelpButton");
  Tap("Center/CloseButton");
  Tap("mePin");
  Find(DIALOG);
}

TEST_F(StripTest, TheHelpButtonStandsOnlyBeforeTheMapAndItsChallenges) {
  Start({.level = 30, .stars = {1, 0}});
  OpenStrip();
  Tap("SettingsButton");
  Look("strip_menu");
  EXPECT_FALSE(CanTap("StripHelpButton"));
  Back();
  // The second round shows that the help button comes back properly after the store and the dialog
  // have both been closed once.
  for (int time = 0; time < 2; ++time) {
    for (const char* step : {"TOPNAV_BTN_Buy", "$1.99", "StandInSheet/Cancel"}) Tap(step);
    Seconds(2);
    EXPECT_TRUE(Has("MerchDialog") && !Has("StripHelpButton"));
    Picture("strip_store");
    Back();
    UntilGone("MerchDialog");
    Tap("StripHelpButton");
    Find(DIALOG);
    EXPECT_TRUE(Has("StripHelpButton"));
    Tap("StripHelpButton");
    Tap("Center/CloseButton");
    UntilGone(DIALOG);
  }
}

TEST_F(StripTest, ASkippedChallengeIsToldAndThePinMovesOnToTheNext) {
  Start({.level = 30, .stars = {0, 0}});
  OpenStrip();
  // Made before the skip, as it has to be listening when the lines are sent.
  const AnalyticsLines told(Listener());
  page->OnChallengeDialogSkipChallengeButtonPressed();
  // Makes challenge 2 the active one before the event tells of the skip, so the page can move the
  // pin there once the message is closed.
  PlayerProgressManager::GetInstance()->ActivateNewChallenge(2);
  EventManager::OnChallengeSkipped();
  Sees("Challenge Skipped");
  Seconds(0.6);
  Picture("strip_skipped");
  Tap("ChallengeSkippedDialog/OKButton");
  Sees("LANTERN ROW #2");
  EXPECT_TRUE(StandsOn(Find("mePin"), 2));
  told.ExpectOnce({{"ChallengeSkip", "st2: Strip.* v: 1"}, {"ChallengeView", "st3: 2"}});
}

TEST_F(StripTest, ATutorialGreetsBringsTheDotsInAndLeadsFromTheFirstChallengeToTheTable) {
  Start({.level = 30});
  // Sits the player at a table before the strip greets him. That is where "Play Now" leads back to
  // after the first challenge.
  BlackjackGameManager::GetInstance()->SetCurrentRoomByName("corvel", "SingleDeck");
  EventManager::OnTransitionToGame("SingleDeck", {}, ViewTransitionType::GAME, false);
  Until([&] { return Has("SingleDeckSubView") && CanTap("BackButton"); });
  EventManager::OnTransitionToStrip();
  Sees("Welcome to the Strip");
  // The transition brought the map without OpenStrip, so the page has to be fetched here.
  page = Find<StripSubView>();
  Look("strip_greeting");
  EXPECT_EQ(LookOf(Dot(1)), "hidden");
  Tap("StripWelcomeDialog/OKButton");
  Sees("LANTERN ROW #1");
  Look("strip_first_challenge");
  Tap("Play Now");
  Find("SingleDeckSubView");
  Tap("BackButton");
  Tap("StripQuest");
  Until([&] { return CanTap("StripHelpButton"); });
  Seconds(3);
  // The greeting belongs to the first visit, and three seconds would be enough for it to show
  // again.
  EXPECT_FALSE(Shows("Welcome to the Strip"));
}

TEST_F(StripTest, WhoHasOnlyLookedAtAGamesRoomsStaysOnTheMapAfterTheFirstChallengeAndCanBuyChips) {
  Start({.level = 30});
  Tap("BlackjackMenu");
  // He sees the rooms but sits down at no table, so closing the first challenge has no game to
  // return to and leaves him on the map.
  Find("corvel");
  Tap("BackButton");
  Tap("StripQuest");
  Tap("StripWelcomeDialog/OKButton");
  Sees("LANTERN ROW #1");
  Tap("StripChallengeDialogV2/Body/Center/CloseButton");
  Seconds(3);
  EXPECT_TRUE(Has("Strip/mePin"));
  Tap("TOPNAV_BTN_Buy");
  Find("MerchDialog");
}

TEST_F(StripTest, APlainStripPageHasBoundsByItsMapAndTheFirstGenerationOfTheDialog) {
  Start({.level = 30, .stars = {1, 0}});
  const Ref<SceneObject> source = TemplateOf("_games/strip", "prefabs/subviews/Strip");
  // Swaps the page's class on the template before a page is made from it, so the strip opens with
  // the plain one.
  Destroy(source->Get<StripSubView>());
  source->Add<StripSubView>();
  OpenStrip();
  // Stops here if the swap had no effect, since the rest would then examine the wrong kind of
  // page.
  ASSERT_FALSE(page.As<BlackjackStripSubView>());
  Tap("mePin");
  Sees("LANTERN ROW #2");
  Seconds(0.6);
  Picture("strip_first_generation");
  // Challenge 2 is the furthest he has reached, so the button onwards is shown but can't be used,
  // while the one on the left leads to challenge 1.
  EXPECT_TRUE(Has("NP-rightButton") && !CanTap("NP-rightButton"));
  Tap("NP-leftButton");
  Seconds(0.5);
  Tap("Start");
  Until([&] { return StandsOn(Find("mePin"), 1) && CanTap("BackButton"); });
  // On the plain page a started challenge moves the pin and leaves the player on the map.
  EXPECT_FALSE(IsAtTheGames());
}

}  // namespace
}  // namespace Velmora
