/*
 * Loads a chip reward's template, copies it, gives the copy its amount and hands it to a gift box
 * as the real or a fake prize. Both entry points share one task, which the caller can await.
 */
#include "game/player/bonuses/gifts/RewardFactory.h"

#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/bonuses/gifts/GiftBox.h"
#include "game/player/bonuses/gifts/GiftBoxReward.h"

namespace Velmora {
namespace {

FrameTask coBuild(Ref<GiftBox> owner, AwardType type, std::int64_t amount, bool isFake) {
  // A daily kind's number ends the path, so DailyBonusAwardLevel2 loads
  // "prefabs/DailyBonusChipRewardLevel2".
  const std::string path = type == AwardType::HourlyBonusCredits
                               ? "prefabs/HourlyChipReward"
                               : "prefabs/DailyBonusChipRewardLevel" + std::to_string(int(type));
  const Ref<SceneObject> found = co_await AssetBundleManager::GetInstance()->GetTemplate(
      BlackJackConfig::GetBundleForGame(BlackJackConfig::GAME_DAILY_BONUS), path);
  // The box may have gone while the template was loading.
  if (!owner) co_return;
  const Ref<GiftBoxReward> reward = found ? Copy(found->Get<GiftBoxReward>()) : nullptr;
  if (reward) reward->GiftAmount = amount;
  // A null reward is handed over too, since that is what lets a waiting box open.
  isFake ? owner->AddFakeReward(reward) : owner->InitializeWithReward(reward);
}

}  // namespace

FrameTask RewardFactory::CreateReward(Ref<GiftBox> owner, AwardType type, std::int64_t amount) {
  return coBuild(owner, type, amount, false);
}

FrameTask RewardFactory::CreateFakeReward(Ref<GiftBox> owner, AwardType type, std::int64_t amount) {
  return coBuild(owner, type, amount, true);
}

}  // namespace Velmora
