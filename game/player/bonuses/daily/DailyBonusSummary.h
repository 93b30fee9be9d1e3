#pragma once
#include "engine/scene/SceneObject.h"
#include "game/player/DailyBonusState.h"

namespace Velmora {

class RichText;

/// An amount where there is little room, and the same behind a chip.
std::string ShortAmount(Decimal amount);
std::string ShortChips(Decimal chips);

/// The last page of the daily bonus: the box's prize, what the quest adds or would have added, and the total.
class DailyBonusSummary : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> baseRewardText, multipliedBaseRewardText, multipliedLevelRewardText;
  Ref<RichText> loyaltyBonusRewardText, expBoostBonusRewardText, totalBonusRewardText;
  Ref<SceneObject> xpBlock, lpBlock;
  std::vector<Ref<RichText>> multiplierTexts;
  /// They show when the quest isn't done.
  std::vector<Ref<SceneObject>> lockedRewards;
  /// Each has a child named by each prize level.
  std::vector<Ref<SceneObject>> baseChipStackLevels;

  void Show(const DailyBonusState& day);
};

}  // namespace Velmora
