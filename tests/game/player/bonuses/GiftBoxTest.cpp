#include "engine/scene/TemplateLibrary.h"
#include "game/events/EventManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/bonuses/Pinwheel.h"
#include "game/player/bonuses/gifts/GiftBox.h"
#include "game/player/bonuses/gifts/RewardFactory.h"
#include "tests/game/player/bonuses/BonusTest.h"

namespace Velmora {
namespace {

struct GiftBoxTest : BonusTest {
  Ref<GiftBox> box;

  void SetUp() override {
    Start({.level = 3});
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
  box->GiftBoxClicked.Subscribe(Listener(), [&] { opening = box->OpenBox(1.5f, true); });
  int shares = 0;
  EventManager::ClaimChips.Subscribe(Listener(), [&] { ++shares; });
  Seconds(2);
  Picture("gift_idle");
  EXPECT_EQ(All("StarburstSingle").size(), 12);
  Tap("GiftBox");
  Seconds(3);
  EXPECT_TRUE(box->Box->IsActive());
  PlayerProgressManager::GetInstance()->UpdateBalances(1000, 0, 0);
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
  box->StartTask(RewardFactory::CreateReward(box, AwardType(6), 1));
  Finish(box->OpenBox(1, true));
  ExpectSettled(5000);
}

TEST_F(GiftBoxTest, APinwheelTellsOnceThatItTurnsAsFastAsItCan) {
  const Ref<Pinwheel> wheel = Find<Pinwheel>("GiftBox");
  int calls = 0;
  wheel->Spin(200, 0, 1, [&] { ++calls; });
  Until([&] { return calls > 0; });
  EXPECT_NEAR(wheel->speed, 80, 0.1);
  Seconds(1);
  EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace Velmora
