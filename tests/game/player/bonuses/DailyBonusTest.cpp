/*
 * Plays the daily bonus dialog from its button to the paid chips: introduction, quest warning,
 * three boxes, a possible upgrade offer and the summary. Asking for the boxes sends
 * dailybonus/collect, which settles the prize; finalresult or upgrade then pays it, so an
 * interrupted pick can be resumed and still pays once. The tests rig the prize level and the hands
 * played on the server, where levels 0, 1 and 2 bring 500, 1,000 and 1,500 chips on top of the
 * first 5,000. Videos are replaced by coOffer.
 */
#include "engine/tasks/Answer.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/player/bonuses/daily/DailyBonusDialogs.h"
#include "tests/game/player/bonuses/BonusTest.h"
#include "tests/support/SignIn.h"
#include "testserver/Casino.h"
#include "testserver/areas/bonuses/DailyBonus.h"

namespace Velmora {
namespace {

constexpr const char* DIALOG = "BJ_FT__DBO_Dialog";

/// In the place of whoever has videos: each offer that is taken ends as the next of these says.
enum class Video { Paid, TryAgain, ClosedEarly };

// Stands behind one offer: it waits for the player's choice, then reports the outcome to the
// manager. ClosedEarly reports nothing, and the task just ends. Declining consumes no entry, but a
// watched video takes the front one, so the list must hold as many entries as videos are watched.
// The shared pointer keeps the list alive and common to successive offers.
FrameTask coOffer(std::shared_ptr<std::vector<Video>> videos) {
  const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
  Answer<bool> choice;
  bonuses->DailyBonusController().UpgradeOfferCallBack = choice.Callback();
  const bool watches = co_await choice;
  if (!watches) co_return;
  co_await RealSeconds(0.5f);
  if (videos->front() == Video::Paid) bonuses->VideoAdCompletedSuccessfullyForUpgrade();
  if (videos->front() == Video::TryAgain) bonuses->TryDailyBonusUpgradeAgain();
  videos->erase(videos->begin());
}

struct DailyBonusTest : BonusTest {
  void NextBoxHas(int level) { OnServer<ServerSide::RiggedBox>().level = level; }
  // Changes the server's side alone; the restart makes the game load it.
  void HasPlayed(int swings) {
    server.WithPlayer([=](auto& player) { player.template State<ServerSide::DailyBoxes>().swings = swings; });
    Restart();
  }
  void HasVideos(std::vector<Video> list) {
    const auto videos = std::make_shared<std::vector<Video>>(std::move(list));
    PromoManager::GetInstance()->ads.AddListener(Listener(), [this, videos](const std::string& location) {
      return location == "DAILY_BONUS_UPGRADE" ? Listener().StartTask(coOffer(videos)) : TaskHandle();
    });
  }
  /// Without the quest, up to the closed boxes.
  void GoToBoxes(int level) {
    NextBoxHas(level);
    // PICK NOW belongs to the quest warning; with the quest done or a pick already made, the tests
    // go without it.
    for (const char* button : {"DailyBonus", "CHECK IT OUT", "PICK NOW"}) Tap(button);
  }
  void Collect() {
    Tap("CollectButton");
    EXPECT_TRUE(Has("MT_VFX_ChipDoober")) << "its chips fly";
    UntilGone(DIALOG);
  }
};

TEST_F(DailyBonusTest, WithoutTheQuestItWarnsAndPaysTheBoxAlone) {
  Start(WithBonuses());
  HasPlayed(5);
  Tap("DailyBonus");
  Sees("500 - 3,200");
  Sees("Streak Level 1");
  Look("daily_intro");
  // Remembered before the tap, because the second tap must land on the same spot once the next
  // page is there, and must press nothing on it.
  const Vector2 button = PointOf(Find("CheckOutButton"));
  Tap("CHECK IT OUT");
  TapAt(button);  // where the next ones have come
  Sees("Completed: 5/12");
  Look("daily_quest");
  EXPECT_FALSE(CanTap("TOPNAV_BTN_Buy") || CanTap("NavSlots"));
  Tap("PLAY FIRST");
  UntilGone(DIALOG);
  EXPECT_TRUE(Sent("dailybonus/collect").empty());

  server.Fail({.path = "dailybonus/collect", .delaySeconds = 2});
  GoToBoxes(1);
  Look("daily_boxes");
  // The answer takes 2 seconds and the boxes accept no tap until it is there; the Tap below waits
  // for that.
  EXPECT_FALSE(CanTap("Box1"));
  Tap("Box1");
  EXPECT_FALSE(CanTap("Box2"));
  Seconds(1.7);
  Look("daily_opening");
  Until([&] { return !TextOf("Box2/Reward").empty(); });
  EXPECT_TRUE(Has("Box2/Reward/0")) << "a closed box tells nothing";
  Sees("1,500");
  // The picked box shows its 1,000, and the others get the remaining prizes in rising order, 500
  // and 1,500.
  EXPECT_EQ(TextOf("Box1/Reward") + TextOf("Box2/Reward") + TextOf("Box3/Reward"), "1,0005001,500");
  Find("Multiplied/Lock");
  Look("daily_summary_locked");
  EXPECT_EQ(TextOf("TOPNAV_ChipMeter"), "5,000");
  Collect();
  ExpectSettled(6000);
  EXPECT_EQ(Sent("finalresult").size(), 1);
  // Matches 14:50 to 14:59, so the 15 minutes to the next bonus have just begun.
  Sees("00:14:5");
  EXPECT_FALSE(TimedBonusManager::GetInstance()->IsBuffActive(BuffTypes::DoubleXP));
}

TEST_F(DailyBonusTest, TheQuestsLastHandOpensItAtTheTableAndBringsAllRewards) {
  SitDown({.level = 30, .hasBonusesDue = true});
  StopLoyaltyTimer();
  // One hand short of the 12, so that the hand played below completes the quest.
  server.WithPlayer([](auto& player) { player.template State<ServerSide::DailyBoxes>().swings = 11; });
  NextBoxHas(2);
  Bet(100);
  // Twenty against seventeen wins 100, hence the 5,100 in the final sum.
  Play("TS 9H KD 8C", "Stand");
  Tap("CHECK IT OUT");
  Tap("Box2");
  Sees("You found the top prize!");
  Look("daily_top_prize");
  server.Fail({.path = "finalresult", .delaySeconds = 2});
  Tap("NEXT");
  Look("daily_summary");
  EXPECT_FALSE(CanTap("CollectButton") || Has("Multiplied/Lock"));
  Sees("4,400");
  Collect();
  // With the quest done the box's 1,500 and 700 more are doubled: 2 * 2,200 gives the 4,400 seen
  // above, and 9,500 in all.
  ExpectSettled(5100 + 2 * (1500 + 700), 100);
  EXPECT_TRUE(TimedBonusManager::GetInstance()->IsBuffActive(BuffTypes::DoubleXP));
  Find("DoubleXP/BarObject");
}

TEST_F(DailyBonusTest, WhenAllIsReadyItOpensByItselfButOnlyOnce) {
  Start(WithBonuses());
  HasPlayed(12);
  Tap("Intro/CloseButton");
  UntilGone(DIALOG);
  Find("DailyBonus/QuestDone");
  Tap("NavSlots");
  Find("SlotsView");
  Seconds(3);
  EXPECT_FALSE(Has(DIALOG));
}

// `taps` holds one button per offer shown, `videos` the outcome of each one watched, and `paid`
// the chips on top of 5,000.
struct UpgradeCase {
  const char* name;
  std::vector<Video> videos;
  std::vector<const char*> taps;
  int paid;
};
struct DailyUpgradeTest : DailyBonusTest, testing::WithParamInterface<UpgradeCase> {};

TEST_P(DailyUpgradeTest, TheBoxIsPaidOnceAsTheVideoEnded) {
  Start(WithBonuses());
  HasVideos(GetParam().videos);
  GoToBoxes(0);
  Tap("Box3");
  for (const char* button : GetParam().taps) {
    Sees("bigger one");
    Seconds(0.5);
    Look("daily_upgrade");
    Tap(button);
  }
  Collect();
  ExpectSettled(5000 + GetParam().paid);
  // Whichever way the offer ends, one of the two paying requests goes out, not both.
  EXPECT_EQ(Sent("finalresult").size() + Sent("upgrade").size(), 1);
}

// After TryAgain the offer returns, so the second try needs two taps and two outcomes; a video
// closed early pays the plain 500.
INSTANTIATE_TEST_SUITE_P(
    , DailyUpgradeTest,
    testing::Values(UpgradeCase{"Watched", {Video::Paid}, {"WatchButton"}, 1000},
                    UpgradeCase{"Declined", {}, {"DeclineButton"}, 500},
                    UpgradeCase{"ClosedEarly", {Video::ClosedEarly}, {"WatchButton"}, 500},
                    UpgradeCase{
                        "SecondTry", {Video::TryAgain, Video::Paid}, {"WatchButton", "WatchButton"}, 1000}),
    [](const auto& info) { return info.param.name; });

TEST_F(DailyBonusTest, APickOutlastsTheEndOfTheGameAndALostAnswerPaysOnce) {
  Start(WithBonuses());
  GoToBoxes(1);
  Tap("Box1");
  Sees("1,000");
  Restart();
  // A fresh pick would now give 500; the 6,000 at the end show that the pick from before the
  // restart was kept.
  NextBoxHas(0);
  server.Fail({.path = "finalresult", .noAnswer = true});
  for (const char* button : {"DailyBonus", "CHECK IT OUT", "Box3"}) Tap(button);
  Retry();
  Collect();
  ExpectSettled(6000);
}

TEST_F(DailyBonusTest, AVideoThatWasWatchedCountsForItsBoxAlsoWhenTheGameWasKilled) {
  Start(WithBonuses());
  HasVideos({Video::Paid});
  GoToBoxes(0);
  Tap("Box3");
  // The video is watched but the upgrade never reaches the server, so the game itself must
  // remember it across the restart.
  server.Fail({.path = "upgrade", .noRequest = true});
  Tap("WatchButton");
  Until([&] { return !Sent("upgrade").empty(); });
  Restart();
  // There is no offer this time: the box goes straight on to its upgraded 1,000.
  for (const char* button : {"DailyBonus", "CHECK IT OUT", "Box3"}) Tap(button);
  Collect();
  ExpectSettled(6000);

  Leave(900);
  GoToBoxes(0);
  Tap("Box3");
  Collect();
  EXPECT_EQ(Sent("finalresult").size(), 1u) << "the next box has no upgrade";
}

TEST_F(DailyBonusTest, SentAwayAtAnyMomentItLosesNothing) {
  Start(WithBonuses());
  // An empty list still brings the offer, and is enough as long as no video is watched.
  HasVideos({});
  GoToBoxes(0);
  Tap("Box1");
  Sees("bigger one");
  Back();
  UntilGone(DIALOG);
  ExpectSettled(5000);

  server.Fail({.path = "finalresult", .delaySeconds = 2});
  for (const char* button : {"DailyBonus", "CHECK IT OUT", "Box2", "DeclineButton"}) Tap(button);
  // Leaving after the request has gone out no longer holds back the payment, unlike leaving at the
  // offer above.
  Until([&] { return !Sent("finalresult").empty(); });
  Back();
  Find("DailyBonus/NotReady");
  ExpectSettled(5500);
}

TEST_F(DailyBonusTest, DoubleExperienceShowsAlsoWhenItsAnswerComesAfterTheDialogHasGone) {
  Start(WithBonuses());
  NextBoxHas(2);
  HasPlayed(12);
  server.Fail({.path = "finalresult", .delaySeconds = 2});
  for (const char* button : {"CHECK IT OUT", "Box2", "NEXT"}) Tap(button);
  Until([&] { return !Sent("finalresult").empty(); });
  Back();
  Find("DoubleXP/BarObject");
}

TEST_F(DailyBonusTest, ATapOnABoxWhileItLeavesDoesNotHoldItUp) {
  // Back starts the closing, and the tap 0.12 seconds later falls into it. With the first answer
  // due at 1.05 seconds, the boxes are released between Back at 1 and the tap at 1.12.
  const auto leaveAndTap = [this] {
    Seconds(1);
    Back();
    Seconds(0.12);
    TapAt(PointOf(Find("Box2")));
    UntilGone(DIALOG);
  };
  Start(WithBonuses());
  server.Fail({.path = "dailybonus/collect", .delaySeconds = 1.05});  // it releases the boxes meanwhile
  GoToBoxes(0);
  leaveAndTap();

  for (const char* button : {"DailyBonus", "CHECK IT OUT"}) Tap(button);
  leaveAndTap();
  EXPECT_TRUE(Sent("finalresult").empty());
}

/// The boxes that he asks for while it opens may come in the very frame in which he sends it away.
TEST_F(DailyBonusTest, ItLeavesHoweverHastilyItsButtonsArePressed) {
  Start(WithBonuses());
  NextBoxHas(0);
  HasPlayed(12);
  Seconds(1);
  const Vector2 checkOut = PointOf(Find("CheckOutButton")), cross = PointOf(Find("Intro/CloseButton")),
                boxInTheMiddle = PointOf(Find(std::string(DIALOG) + "/Body"));
  TapAt(cross);
  int frames = 0;
  // Each round leaves one frame more between asking for the boxes and pressing the cross, so the
  // rounds sweep over the frame in which the boxes arrive. The loop ends when the cross is pressed
  // too late and the tap in the middle picks a box instead.
  do {
    Tap("DailyBonus");
    Find(DIALOG);
    Seconds(0.15);
    TapAt(checkOut);
    Frames(frames++);
    TapAt(cross);
    TapAt(boxInTheMiddle);
    Seconds(1);
  } while (!Has(DIALOG));
  EXPECT_GT(frames, 2);
  Collect();  // the cross had gone before he pressed it
}

TEST_F(DailyBonusTest, WhoChangesToAnotherAccountIsShownTheBonusOfThatOne) {
  Start(WithBonuses());
  SignIn(*this);
  // Gives the signed-in account day 2 and a finished quest, so its streak differs from the level 1
  // of the player shown next.
  server.WithPlayer([](auto& player) {
    player.template State<ServerSide::DailyBoxes>() = {.day = 2,
                                                       .swings = ServerSide::DailyBoxes::QUEST_SWINGS};
  });
  SignOut(*this);
  HasPlayed(12);
  Sees("Streak Level 1");
  AskToLogIn("");
  for (const char* step : {"Sign in with Facebook", "StandInSheet/Mara Quill", "YES, PLAY"}) Tap(step);
  UntilGone(DIALOG);
  Tap("NavSlots");
  Sees("Streak Level 2");
}

TEST_F(DailyBonusTest, ItLeavesWhenThePlayerRestartsInsteadOfWaitingForItsPrize) {
  Start(WithBonuses());
  GoToBoxes(0);
  server.Fail({.path = "finalresult", .delaySeconds = 45});
  Tap("Box1");
  // Tap has to wait for the Restart button while the answer is held back for 45 seconds.
  patienceSeconds = 60;
  Tap("Restart");
  UntilGone(DIALOG);
  Find("DailyBonus/NotReady");
  ExpectSettled(5500);
}

TEST_F(DailyBonusTest, ItDoesNotOpenAgainWhileItsPrizeIsOnItsWay) {
  Start(WithBonuses());
  GoToBoxes(0);
  server.Fail({.path = "finalresult", .delaySeconds = 8});
  Tap("Box1");
  Until([&] { return !Sent("finalresult").empty(); });
  Back();
  UntilGone(DIALOG);
  // The bonus counts as taken while its paying request is under way, so this tap must open
  // nothing.
  Tap("DailyBonus");
  Find("DailyBonus/NotReady");
  Seconds(1);
  EXPECT_FALSE(Has(DIALOG));
  ExpectSettled(5500);
}

TEST_F(DailyBonusTest, ARefusedUpgradeClosesItAndTheBoxStaysDue) {
  Start(WithBonuses());
  HasVideos({Video::Paid});
  // Two refusals cover the request and its repetition.
  server.Fail({.path = "upgrade", .refusal = 400, .times = 2});
  GoToBoxes(0);
  Tap("Box1");
  Tap("WatchButton");
  Retry();
  UntilGone(DIALOG);
  Seconds(3);  // the session begins anew
  // The offer is shown again, so a refused upgrade does not keep the watched video, unlike one
  // that never arrived.
  for (const char* button : {"DailyBonus", "CHECK IT OUT", "Box2", "DeclineButton"}) Tap(button);
  Collect();
  ExpectSettled(5500);
}

TEST_F(DailyBonusTest, WithFewerPrizesThanBoxesTheRestStayClosed) {
  Start(WithBonuses());
  ExpectError("mismatch in client and server number of rewards boxes");
  server.Fail(
      {.path = "dailybonus/collect", .body = R"({"BaseChipReward": 500, "PotentialPrizeValues": [500]})"});
  GoToBoxes(0);
  Tap("Box1");
  Collect();
  ExpectSettled(5500);
}

TEST_F(DailyBonusTest, TheOfferAndTheHelpAlsoWorkAsDialogs) {
  Start(WithBonuses());
  DailyBonusPrize prize{
      .baseChipReward = 1000, .prizeLevel = 1, .upgradeBaseChipAmount = 2500, .chipMultiplier = 2};
  // SetupDialog is given no prize, so the controller's state must hold it before the offer is
  // shown.
  TimedBonusManager::GetInstance()->DailyBonusController().dailyBonusStateData->PrizeSelected(prize);
  const std::string folder = "UIRefresh/Feature/DailyBonus/";
  std::string answers;
  for (const char* button : {"WatchButton", "DeclineButton"}) {
    DialogManager::GetInstance()->ShowDialogInAssetBundle<DailyBonusUpgradeOffer>(
        "main", folder + "UpgradeOfferDialog", [&](Ref<DailyBonusUpgradeOffer> offer) {
          offer->SetupDialog([&] { answers += "yes "; }, [&] { answers += "no"; });
        });
    // The gain includes the multiplier: (2500 - 1000) * 2 = 3,000.
    Sees("+3,000");
    Look("daily_offer_dialog");
    Tap(button);
    UntilGone("UpgradeOfferDialog");
  }
  EXPECT_EQ(answers, "yes no");

  prize.loyaltyReward = 5;
  DialogManager::GetInstance()->ShowDialogInAssetBundle<DailyBonusPrizeHelp>(
      "main", folder + "PrizeHelpDialog",
      [&](Ref<DailyBonusPrizeHelp> help) { help->InitializePrizes(prize); });
  Sees("Loyalty points");
  Look("daily_help_dialog");
  EXPECT_EQ(TextOf("Tiles"), "Box prize | Loyalty points");
}

}  // namespace
}  // namespace Velmora
