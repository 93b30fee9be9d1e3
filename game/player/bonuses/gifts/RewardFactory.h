#pragma once
#include "engine/scene/Ref.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class GiftBox;

/// A daily kind's value is its prize level.
enum class AwardType {
  HourlyBonusCredits = -1,
  DailyBonusAwardLevel0,
  DailyBonusAwardLevel1,
  DailyBonusAwardLevel2,
  DailyBonusAwardLevel3,
  DailyBonusAwardLevel4,
  DailyBonusAwardLevel5,
};

/// Fills gift boxes with chips from the daily bonus's bundle. Where a template is missing, the box stays
/// empty. The game doesn't use it yet.
struct RewardFactory {
  static FrameTask CreateReward(Ref<GiftBox> owner, AwardType type, std::int64_t amount);
  static FrameTask CreateFakeReward(Ref<GiftBox> owner, AwardType type, std::int64_t amount);
};

}  // namespace Velmora
