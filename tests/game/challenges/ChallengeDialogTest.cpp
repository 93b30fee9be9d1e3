/*
 * Plays through the challenge dialogs as a player would: open one, tap, wait for texts and compare
 * pictures. StartWith sets up a player with given stars and fetches the strip state, on which the
 * dialogs depend; tests then alter that state in place before the dialog in question is opened or
 * paged to. What a dialog decides is read from EventManager events, to which the tests subscribe.
 * Covered are the paged dialog and its walk-through, the older two-section dialog, the wrong-game
 * dialog and the chain of dialogs after a completion.
 */
#include "engine/draw/sprites/Sprite.h"
#include "engine/value/Text.h"
#include "game/challenges/ChallengeTutorial.h"
#include "game/challenges/MenuCardDialogs.h"
#include "game/challenges/StripDialogs.h"
#include "game/challenges/StripEventHandler.h"
#include "game/challenges/dialog/ChallengeSections.h"
#include "game/challenges/dialog/StripChallengeDialogController.h"
#include "game/challenges/dialog/StripChallengeDialogV2.h"
#include "game/challenges/dialog/StripChallengeDialogV2Container.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/net/GameServer.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

using Container = StripChallengeDialogV2Container;
constexpr const char* DIALOG = "StripChallengeDialogV2";

/// The dialogs by themselves, over the lobby.
struct ChallengeDialogTest : GameTest {
  static Ref<PlayerProgressManager> Player() { return PlayerProgressManager::GetInstance(); }
  static Ref<DialogManager> Dialogs() { return DialogManager::GetInstance(); }
  // Fetches the state and hands it to the player's progress, from which the dialogs take it.
  static FrameTask coFetchStrip() {
    Player()->ProcessNewStripState(co_await GameServer::GetInstance()->Strip_GetState(true));
  }
  // Entry n of stars belongs to challenge n + 1, and the first challenge without an entry is the
  // one to play: {3, 2, 1, 1} makes that number 5. Returns only when the strip state has arrived.
  void StartWith(std::vector<int> stars) {
    Start({.level = 30, .stars = std::move(stars)});
    const TaskHandle fetching = Dialogs()->StartTask(coFetchStrip());
    Until([&] { return !fetching.IsRunning(); });
  }
  /// In percent: "100 50 0".
  std::string StarFills() {
    std::string fills;
    // A star is filled by clipping its sprite's height, so a height of 0.5 reads as 50. The
    // conversion to int cuts off fractions.
    for (const auto& fill : All("StarsBanner/Fill"))
      fills += (fills.empty() ? "" : " ") + std::to_string(int(fill->Get<Sprite>()->clip.height * 100));
    return fills;
  }
};

TEST_F(ChallengeDialogTest, ThePlayerPagesThroughWhatHeHasReachedAndStartsOne) {
  StartWith({3, 2, 1, 1});
  // Challenge 4 has one star, and half of the next goal is done, hence "100 50 0" on its page.
  Player()->GetMetaForChallengeId(4)->goals[0].percentComplete = 0.5_dec;
  int activated = 0;
  EventManager::ChangeActiveChallenge.Subscribe(Listener(), [&](int id) { activated = id; });
  Container::Open(5);
  Sees("HARBOUR WALK #1");
  Sees("Play Now");
  Look("challenge_single");
  EXPECT_EQ(StarFills(), "0 0 0");
  // Number 5 is the furthest that was reached, so there is nothing to page to on the right.
  EXPECT_FALSE(Has("NP-rightButton"));

  const struct {
    const char *text, *stars, *picture;
  } PAGES[] = {{"Win 3,000 Chips", "100 50 0", "challenge_or"},
               {"SILVER AWARDS", "100 0 0", "challenge_bets"},
               {"GOLD AWARDS", "100 100 0", "challenge_gold"},
               {"You have completed all 3 Stars!", "100 100 100", "challenge_done"}};
  // Goes left from 4 down to 1. The star fills follow the numbers given at the start, read
  // backwards: 1, 1, 2 and 3 stars.
  for (const auto& [text, stars, picture] : PAGES) {
    Tap("NP-leftButton");
    Look(picture);
    Sees(text);
    EXPECT_EQ(StarFills(), stars);
  }
  EXPECT_FALSE(Has("NP-leftButton") || Has("stripQuestButton"));
  // From challenge 1 to 2, which is the number that Start has to report.
  Tap("NP-rightButton");
  Tap("Start");
  EXPECT_EQ(activated, 2);
}

TEST_F(ChallengeDialogTest, AGoalThatCountsAtOneGameOnlyNamesIt) {
  StartWith(std::vector(7, 1));
  Container::Open(8);
  Look("challenge_one_game");
  EXPECT_EQ(TextOf("SingleChallengeAnchor/Game"), "FREE BET");
  // Changed before its page is turned to. Only the second of the two alternatives is now tied to a
  // game, so only that one may carry a name.
  Player()->GetMetaForChallengeId(7)->goals[1].actionId = "Progressive";
  Tap("NP-leftButton");
  Look("challenge_one_game_of_two");
  EXPECT_FALSE(Has("OrChallengeAnchor0/Game"));
  EXPECT_EQ(TextOf("OrChallengeAnchor1/Game"), "PROGRESSIVE");
}

TEST_F(ChallengeDialogTest, ADialogOnTopInTheMiddleOfASlideLeavesTheArrowsWorking) {
  StartWith({1, 1});
  Container::Open(1);
  Tap("NP-rightButton");
  // Comes while the page is still sliding. Two taps from challenge 1 must nevertheless end at
  // number 3, so the interrupted slide may neither be lost nor keep the arrows locked.
  const Ref<Dialog> other = Dialogs()->ShowDialog(PromptDialog{});
  Seconds(1);
  Dialogs()->DismissDialog(other);
  Tap("NP-rightButton");
  Sees("LANTERN ROW #3");
}

TEST_F(ChallengeDialogTest, TheBackKeyClosesThisDialogAloneAndAsksForTheGameOnce) {
  StartWith({});
  const Ref<Dialog> below = Dialogs()->ShowDialog(PromptDialog{});
  int asked = 0;
  EventManager::TransitionToGame.Subscribe(Listener(), [&] { ++asked; });
  Container::Open(1);
  // In this state closing the dialog leads to the game, so the back key asks for the transition,
  // exactly once, and leaves the dialog below standing.
  Find<Container>()->SetUpButtonsForFirstChallengeInNewZone("SingleDeck");
  Seconds(0.5);
  Back();
  UntilGone(DIALOG);
  EXPECT_EQ(asked, 1);
  EXPECT_EQ(Dialogs()->ActiveDialog(), below);
}

TEST_F(ChallengeDialogTest, AnUnknownChallengeLeavesNoDialog) {
  StartWith({});
  ExpectError("has no challenge 9");
  EXPECT_FALSE(Container::Open(9));
  Container::Open(1);
  // The other way to an unknown challenge: the dialog is already open and has to close itself
  // instead of showing an empty page.
  Find<Container>()->ShowChallengeDialogWithChallengeId(9);
  UntilGone(DIALOG);
  EXPECT_FALSE(Dialogs()->IsDialogVisible());
}

TEST_F(ChallengeDialogTest, TheWalkThroughGoesRoundByTapsAndByItselfUntilItIsEnded) {
  StartWith({1, 1, 1});
  const Ref<ChallengeTutorial> tutorial = ChallengeTutorial::GetInstance();
  tutorial->HelpButtonTapped();
  int step = 0;
  // One text for each of the six steps. The tap goes to the edge of the screen, away from the
  // buttons, as a tap anywhere moves the walk on.
  for (const char* text : {"ONE of these", "This meter", "your rewards", "silver and gold", "Win 1,500 chips",
                           "dealt 1 blackjack."}) {
    Sees(text);
    Look("walk_" + std::to_string(step++));
    EXPECT_FALSE(Has("NP-leftButton") || Has("stripQuestButton"));
    TapAt({5, 300});
  }
  // The tap on the sixth step led back to the first. No tap follows, so the next text can come
  // only from the walk moving on by itself.
  Sees("ONE of these");
  Sees("This meter");

  // The help button works both ways: during the walk it ends it, and the buttons hidden meanwhile
  // come back.
  tutorial->HelpButtonTapped();
  UntilGone("TutorialShroud");
  UntilGone("This meter");
  EXPECT_TRUE(Has("NP-leftButton") && Has("stripQuestButton"));
  tutorial->HelpButtonTapped();
  Sees("ONE of these");
  // Closing the dialog in the middle of a walk must end the walk as well.
  Tap("StripChallengeDialogV2/CloseButton");
  EXPECT_FALSE(tutorial->IsChallengeTutorialInProgress());
}

TEST_F(ChallengeDialogTest, WhichDialogsFollowACompletion) {
  StartWith(std::vector(12, 1));
  // Kept here because the last case takes the state away from the player while its challenges are
  // still needed.
  const auto whole = Player()->currentStripState;
  const struct {
    // Before each case the other challenges get othersHave stars, or the strip state is removed if
    // that is -1. Then the challenge id is completed with stars, and next follows it. seen lists
    // the dialogs in order: with 3 stars everywhere "every star" takes the place of a new
    // challenge.
    int othersHave, id, stars, next;
    std::vector<const char*> seen;
  } CASES[] = {
      {1, 4, 2, 5, {"SILVER AWARDS", "NEW CHALLENGE"}},
      {1, 12, 1, 1, {"BRONZE AWARDS", "end of the Strip", "NEW CHALLENGE"}},
      {3, 7, 3, 1, {"GOLD AWARDS", "every star"}},
      {-1, 3, 1, 4, {"BRONZE AWARDS"}},  // without a strip state
  };
  for (const auto& [othersHave, id, stars, next, seen] : CASES) {
    for (const auto& challenge : whole->challenges) challenge->completedStars = othersHave;
    Player()->currentStripState = othersHave < 0 ? nullptr : whole;
    // Has to come after the loop above, which sets this challenge along with the others.
    whole->challenges[id]->completedStars = stars;
    for (auto& goal : whole->challenges[id]->goals) goal.percentComplete = 1;
    EventManager::OnChallengeCompleted(whole->challenges[id], whole->challenges[next]);
    int step = 0;
    for (const char* text : seen) {
      Sees(text);
      Look(fmt::format("completed_{}_{}", id, step++));
      Back();
      UntilGone(text);
    }
    // Time for one dialog more than expected to appear.
    Seconds(1.5);
    EXPECT_FALSE(Dialogs()->IsDialogVisible()) << id;
  }
}

TEST_F(ChallengeDialogTest, TheFirstZonesDotsComeInAfterTheWelcomeHoweverItIsClosed) {
  StartWith({});
  int popIns = 0;
  EventManager::AnimateChallengeNodesIn.Subscribe(Listener(), [&] { ++popIns; });
  for (const char* button : {"StripWelcomeDialog/OKButton", "StripWelcomeDialog/CloseButton"}) {
    StripEventHandler::ShowZoneUnlock(1);
    Look("welcome");
    Tap(button);
    UntilGone("StripWelcomeDialog");
  }
  // Only the first zone has a welcome. For zone 3 neither a dialog nor another pop-in may come, so
  // the count stays at the 2 from the two ways of closing.
  StripEventHandler::ShowZoneUnlock(3);
  Seconds(0.5);
  EXPECT_FALSE(Dialogs()->IsDialogVisible());
  EXPECT_EQ(popIns, 2);
}

TEST_F(ChallengeDialogTest, TheFirstGenerationStartsAChallengeWithOneOfItsGoals) {
  StartWith({1, 1, 1, 1, 1, 1, 1});
  Player()->GetMetaForChallengeId(7)->goals[1].percentComplete = 1;
  std::string chosen;
  // Number and game are strung together, so one comparison covers which challenges were chosen,
  // with which game, in what order and how often.
  EventManager::ChangeActiveChallengeMultiChoice.Subscribe(
      Listener(), [&](int id, std::string game) { chosen += std::to_string(id) + game + " "; });
  StripChallengeDialogController::Open(7);
  Sees("HARBOUR WALK #3");
  Look("first_generation");
  Tap("CurrentChallengeEntry");
  Tap("NP-rightButton");
  // Lets the page finish turning to challenge 8 before Start is tapped.
  Seconds(0.5);
  Tap("Start");
  EXPECT_EQ(chosen, "7None 8FreeBet ");

  const Ref<AwardsDialogSection> awards = Find<AwardsDialogSection>();
  awards->RemoveButtons();
  EXPECT_TRUE(awards->GetSectionHeight() == 240 && !Has("ActionButton"));
}

TEST_F(ChallengeDialogTest, AGameThatIsNotOnTheDeviceIsFetchedBeforeItIsPlayed) {
  StartWith({});
  std::string played;
  EventManager::TransitionToGame.Subscribe(
      Listener(), [&](std::string game, std::any, ViewTransitionType, bool) { played += game; });
  for (const char* game : {"FreeBet", "Rurezozu"}) {
    StripChallengeDialogController::Open(1);
    Seconds(0.5);
    // Holds back the answer for the game's bundle for two seconds, so that LoadGameDialog stays
    // long enough to be found and pictured. The game must be entered afterwards all the same.
    server.Fail({.path = fmt::format("assetbundles/_games/{}.bundle", ToLower(game)), .delaySeconds = 2});
    Find<StripChallengeDialogController>()->transitionToGame(game);
    Find("LoadGameDialog");
    Look(fmt::format("load_{}", game));
    UntilGone("LoadGameDialog");
    EXPECT_EQ(std::exchange(played, ""), game);
    // Back to the lobby, since the next round opens its dialog from there.
    EventManager::OnTransitionToHome();
    Until([&] { return CanTap("BlackjackMenu"); });
  }
}

TEST_F(ChallengeDialogTest, TheWrongGameHasRoomForOneGameOrThree) {
  Start({.level = 30});
  for (const Challenge& challenge :
       {Challenge{.challengeId = 12, .goals = {{.actionId = "VideoPoker"}}},
        Challenge{
            .challengeId = 20,
            .goals = {{.actionId = "Progressive"}, {.actionId = "DrelmJack"}, {.actionId = "Rizazed"}}}}) {
    Dialogs()->ShowDialogInAssetBundle("main", "prefabs/Dialogs/Strip/WrongGameDialog");
    Find<WrongGameDialog>()->BuildDialogWithChallengeMeta("SingleDeck", challenge);
    Look(fmt::format("wrong_game_{}", challenge.goals.size()));
    // Each goal has to offer its game as a logo that can be reached, which is where three of them
    // could get too close.
    for (const auto& goal : challenge.goals) EXPECT_TRUE(CanTap("Logo_" + goal.actionId));
    Tap("OKButton");
    UntilGone("WrongGameDialog");
  }
}

TEST_F(ChallengeDialogTest, WithoutTheStripsCardItsUnlockCanStillBeConfirmed) {
  StartWith({});
  ExpectError("HomeMenuConfig has no card to show");
  // The menu's answer is replaced by one without cards, so there is nothing to reveal. The button
  // must still close the dialog instead of waiting for a card.
  server.Fail({.path = "HomeMenuConfig.json",
               .body = R"({"MenuID": "HomeMenu", "MenuOrder": [], "CardDefinitions": []})"});
  Dialogs()->ShowDialogInAssetBundle("main", "prefabs/Dialogs/PreStripTransitionDialog");
  Tap("PreStripTransitionDialog/OKButton");
  UntilGone("PreStripTransitionDialog");
}

TEST_F(ChallengeDialogTest, TheWrongGameOffersTheRightOneUnlessItIsLocked) {
  Start({.level = 1});
  std::string played;
  EventManager::TransitionToGame.Subscribe(
      Listener(), [&](std::string game, std::any, ViewTransitionType, bool) { played += game; });
  Dialogs()->ShowDialogInAssetBundle("main", "prefabs/Dialogs/Strip/WrongGameDialog");
  Find<WrongGameDialog>()->BuildDialogWithChallengeMeta(
      "Rizazed", {.challengeId = 8, .goals = {{.actionId = "FreeBet"}, {.actionId = "SingleDeck"}}});
  Look("wrong_game");
  EXPECT_EQ(Find("Logo_SingleDeck")->LocalPosition().y, -200);
  // At level 1 this game is locked and the tap must do nothing. Since played collects the names, a
  // transition from it would show up before "SingleDeck".
  Tap("Logo_FreeBet");
  Tap("Logo_SingleDeck");
  Until([&] { return !played.empty(); });
  EXPECT_EQ(played, "SingleDeck");
}

TEST_F(ChallengeDialogTest, TheRewardsPulseUntilTheyFly) {
  StartWith({});
  Container::Open(1);
  const Ref<StripChallengeDialogV2> page = Find<StripChallengeDialogV2>();
  const Ref<SceneObject> chips = Find("ChipRewardText");
  const TaskHandle pulsing = page->StartTask(page->coPulseRewards());
  // Waits until the text has really grown; otherwise the final scale of 1 would hold without
  // anything being put back.
  Until([&] { return chips->LocalScale().x > 1.149f; });
  // This flag is the pulse's signal to end. The task finishes by itself and leaves the scale at
  // exactly 1.
  page->startDoobering = true;
  Until([&] { return !pulsing.IsRunning(); });
  EXPECT_EQ(chips->LocalScale().x, 1);
}

TEST_F(ChallengeDialogTest, AWalkThroughWhoseStepIsResetGivesTheButtonsBack) {
  StartWith({});
  ChallengeTutorial::GetInstance()->HelpButtonTapped();
  Sees("this goal");
  // Sets the step back from outside, without the help button or the close button. The walk has to
  // notice and clear away its text and shroud all the same.
  BlackjackTutorialManager::GetInstance()->SetTutorialStepState(TutorialStep::Challenges,
                                                                TutorialStepState::PENDING);
  Find("stripQuestButton");
  EXPECT_FALSE(Shows("This meter"));
}

TEST_F(ChallengeDialogTest, TheFirstGenerationShowsAMachinesGoalsAndASkipButtonForWhatTheStoreSells) {
  StartWith({});
  // A reference into the player's own state, so the goals and the product set below are what the
  // dialog shows when it opens.
  Challenge& challenge = *Player()->GetMetaForChallengeId(1);
  challenge.goals = {{.actionId = "Rizazed",
                      .targetTextLocKey = "CHALLENGE_GOAL_Symbol",
                      .targetImage = "Major1",
                      .targetNum = 2,
                      .targetImageCount = 3},
                     {.targetTextLocKey = "CHALLENGE_GOAL_MaxBet",
                      .targetImage = "SeqMaxBet",
                      .targetNum = 5,
                      .percentComplete = 1,
                      .justCompleted = true}};
  const std::string sold = UniversalIAPManager::GetInstance()->GetStorePurchasableProducts().at(0).productId;
  // No product, one the store doesn't know and one it sells: only the last may bring a skip
  // button. It comes last on purpose, as the steps after the loop use the dialog it leaves open.
  for (const std::string& product : {std::string(), std::string("unknown"), sold}) {
    Dialogs()->DismissAllDialogs();
    UntilGone("StripChallengeDialogContainer");
    challenge.skipIap = product;
    StripChallengeDialogController::Open(1, {.treatForGameView = true});
    Find("CurrentChallengeEntry/Major1");
    EXPECT_EQ(Has("SkipButton"), product == sold);
    // Set to true once before the loop, so the first opening has to clear it and the later ones
    // must leave it so.
    EXPECT_FALSE(challenge.goals[1].justCompleted) << "its check mark springs up once";
  }
  Look("first_generation_skip");
  EXPECT_TRUE(Has("BetMax") && Shows("X3"));
  int skips = 0;
  Find<AwardsDialogSection>()->skipButtonCallback = [&] { ++skips; };
  Tap("SkipButton");
  EXPECT_EQ(skips, 1);
  Tap("To the Strip");
  Find("DownloadStripDialog");
}

TEST_F(ChallengeDialogTest, TheFirstGenerationCollectsOverAGameAndCloses) {
  // All three stars of challenge 1 are earned, so over a game the dialog offers Collect and has no
  // close button.
  StartWith({3});
  StripChallengeDialogController::Open(1, {.treatForGameView = true});
  Look("first_generation_collect");
  EXPECT_TRUE(Has("Awards/Effects") && !Has("NP-closeButton"));
  Tap("Collect");
  // The button is dead as soon as it is tapped, so the reward can't be collected twice while the
  // dialog is closing.
  EXPECT_FALSE(CanTap("ActionButton"));
  UntilGone("StripChallengeDialogContainer");
}

}  // namespace
}  // namespace Velmora
