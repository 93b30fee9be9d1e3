/*
 * Works out, from the data of one day, whether its quest is done, which prize is picked and what
 * the other boxes held.
 */
#include "game/player/DailyBonusState.h"

#include <algorithm>

namespace Velmora {

// The base is copied first, so its goal can be read here. A goal of 0 is done from the start.
DailyBonusState::DailyBonusState(const DailyBonus& sent)
    : DailyBonus(sent),
      progressComplete(currentDailyBonusGoal.goalProgress >= currentDailyBonusGoal.swings) {}

bool DailyBonusState::IsDailyBonusPrizeSelected() const {
  // Looks at both places, so the answer doesn't depend on the quest. A pick counts only with a
  // base reward above 0.
  return potentialNextDailyBonusReward.baseChipReward > 0 || nextDailyBonusReward.baseChipReward > 0;
}

void DailyBonusState::PrizeSelected(const DailyBonusPrize& prize) {
  (progressComplete ? potentialNextDailyBonusReward : nextDailyBonusReward) = prize;
}

std::vector<OtherDailyBonusPrize> DailyBonusState::GetOtherPrizes() const {
  const DailyBonusPrize& prize = GetSelectedDailyBonusPrize();
  std::vector<Decimal> values = prize.potentialPrizeValues;
  std::ranges::sort(values);
  const auto found = std::ranges::find(values, prize.baseChipReward);
  const int picked = found == values.end() ? -1 : int(found - values.begin());
  std::vector<OtherDailyBonusPrize> others;
  for (int i = 0; i < std::ssize(values); ++i) {
    // Levels follow the sorted order around the pick: with values 100, 200 and 300 and a pick of
    // 200 at level 2, the others are 100 at level 1 and 300 at level 3. Of equal values, only one
    // is left out.
    if (i != picked) others.push_back({values[i], prize.prizeLevel + i - picked});
  }
  return others;
}

}  // namespace Velmora
