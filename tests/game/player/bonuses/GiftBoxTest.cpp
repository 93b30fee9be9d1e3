/*
 * Drives the animated gift box and its pinwheel directly, in an emptied lobby. Opening runs as a
 * task of its own, while the factory makes the reward separately for the box; the opening shakes
 * the box until that reward is there and then shows it. The tests hold on to returned tasks and
 * wait for them, because the effects last many frames and later steps rely on their end state.
 */
#include "engine/scene/TemplateLibrary.h"
#include "game/events/EventManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/bonuses/Pinwheel.h"
#include "game/player/bonuses/gifts/GiftBox.h"
#include "game/player/bonuses/gifts/RewardFactory.h"
#include "tests/game/player/bonuses/BonusTest.h"
#include "tests/support/Balances.h"
#include "tests/support/EmptyLobby.h"

namespace Velmora {
namespace {

struct GiftBoxTest : BonusTest {
  Ref<GiftBox> box;

  void SetUp() override {
    Start({.level = 3});
    EmptyLobby(*this);
    // Placed well left of the middle, so a test can tell whether the box moved to x = 0 or stayed
    // at -600.
    box =
        Copy(The<TemplateLibrary>().Template("Prefabs/Widgets/GiftBox"), {.position = Vector3(-600, 0, -150)})
            ->Get<GiftBox>();
    box->SetBoxActive(true);
  }
  void Finish(TaskHandle task) {
    Until([&] { return !task.IsRunning(); });
  }
};

TEST_F(GiftBoxTest, ItShakesUntilItsRewardIsThereAndPaysItInShares) {
  TaskHandle opening;
  // The box reports the tap but does not open itself; the subscriber starts the opening and keeps
  // its task for Finish.
  box->GiftBoxClicked.Subscribe(Listener(), [&] { opening = box->OpenBox(1.5f, true); });
  int shares = 0;
  EventManager::ClaimChips.Subscribe(Listener(), [&] { ++shares; });
  Seconds(2);
  Picture("gift_idle");
  EXPECT_EQ(All("StarburstSingle").size(), 12);
  Tap("GiftBox");
  Seconds(3);
  // Three seconds into the opening the box is still there, as no reward has arrived.
  EXPECT_TRUE(box->Box->IsActive());
  Grant(1000);
  box->StartTask(RewardFactory::CreateReward(box, AwardType::HourlyBonusCredits, 1000));
  Sees("1,000");
  Seconds(0.5);
  Picture("gift_open");
  Finish(opening);
  Sees("6,000");
  EXPECT_EQ(shares, 3);
}

TEST_F(GiftBoxTest, ItRevealsWhatMightHaveBeenAndOpensEmptyWithoutATemplate) {
  Finish(box->StartTask(RewardFactory::CreateFakeReward(box, AwardType::HourlyBonusCredits, 111)));
  Finish(box->StartTask(RewardFactory::CreateFakeReward(box, AwardType::DailyBonusAwardLevel5, 2222)));
  const TaskHandle revealing = box->RevealBox(2, 1, 1);
  Sees("2,222");
  Seconds(0.5);
  Picture("gift_revealed");
  Finish(revealing);

  box->Reset();
  ExpectError("DailyBonusChipRewardLevel6");
  // Level 6 has no template, so an error is logged; the opening must still come to its end, and
  // without paying chips.
  box->StartTask(RewardFactory::CreateReward(box, AwardType(6), 1));
  Finish(box->OpenBox(1, true));
  ExpectSettled(5000);
}

TEST_F(GiftBoxTest, ItWaitsInTheMiddleUntilItsOpeningIsFinished) {
  Finish(box->StartTask(RewardFactory::CreateReward(box, AwardType::DailyBonusAwardLevel3, 4444)));
  Finish(box->SetBoxToOpen());
  Seconds(1);
  // The box stays closed in the middle until FinishOpeningBox is called.
  EXPECT_TRUE(box->Box->IsActive());
  EXPECT_NEAR(box->Object()->WorldPosition().x, 0, 1);
  const TaskHandle finishing = box->FinishOpeningBox(1, true);
  Sees("4,444");
  Finish(finishing);
  UntilGone("4,444");
}

TEST_F(GiftBoxTest, ASpinningOneComesToRestWhereItStandsAndFades) {
  box->AutoRotate = true;
  box->RotationAxis = {0, 0, 90};
  Seconds(1.1);
  EXPECT_NEAR(box->Box->LocalAngles().z, 90, 5);
  Finish(box->StopEffects());
  EXPECT_NEAR(box->Box->LocalAngles().z, 0, 0.1);
  EXPECT_EQ(box->Object()->WorldPosition().x, -600);
  Finish(box->FadeBox(0.5f));
  EXPECT_FALSE(Has("GiftBox"));
}

TEST_F(GiftBoxTest, ItSpinsOrShakesButNeverBoth) {
  box->RotationAxis = {0, 0, 90};
  Until([&] { return box->Box->LocalAngles() != Vector3(); });
  // The box is already shaking, so this rotation is ignored: after StopShaking it rests at zero.
  box->StartRotation();
  box->StopShaking();
  Seconds(1);
  EXPECT_EQ(box->Box->LocalAngles(), Vector3());
  box->StartRotation();
  // Now the rotation came first and the shaking is ignored. StopRotation leaves the box at the
  // angle it has reached, and ResetRotationToStart brings it back to zero.
  box->StartShaking();
  Seconds(1);
  box->StopRotation();
  Seconds(1);
  EXPECT_NEAR(box->Box->LocalAngles().z, 90, 5);
  Finish(box->ResetRotationToStart());
  EXPECT_EQ(box->Box->LocalAngles(), Vector3());
}

TEST_F(GiftBoxTest, APinwheelTellsOnceThatItTurnsAsFastAsItCan) {
  const Ref<Pinwheel> wheel = Find<Pinwheel>("GiftBox");
  int calls = 0;
  wheel->Spin(200, 0, 1, [&] { ++calls; });
  Until([&] { return calls > 0; });
  // 200 is asked for, but the speed reaches no more than 80 by the time the callback comes.
  EXPECT_NEAR(wheel->speed, 80, 0.1);
  Seconds(1);
  EXPECT_EQ(calls, 1);
}

TEST_F(GiftBoxTest, ABurstGrowsToItsSizeAndNeverQuiteStops) {
  const Ref<SceneObject> burst = NewObject("Burst");
  burst->layer = box->Object()->layer;
  burst->SetLocalScale({2, 2, 1});
  const Ref<Pinwheel> wheel = burst->Add<Pinwheel>();
  // Adding the wheel shrinks the object to 0 at once; it then grows back to the 2 it had before.
  EXPECT_EQ(burst->LocalScale().x, 0);
  wheel->Stop();
  Seconds(2);
  EXPECT_TRUE(Has("Burst/Starburst"));
  EXPECT_EQ(burst->LocalScale().x, 2);
  // Ten degrees after two seconds: a stopped wheel keeps creeping on.
  EXPECT_NEAR(burst->LocalAngles().z, 10, 0.5);
}

}  // namespace
}  // namespace Velmora
