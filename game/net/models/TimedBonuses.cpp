/*
 * Ties the models of the daily quest, its prizes and the bonus wheels to keys of a ModelTable.
 * Plain members go straight into the table, while the quest's progress goes through setters
 * because two keys feed one member. Models with a common part describe that first and then add
 * their own members.
 */
#include "game/net/models/TimedBonuses.h"

#include "engine/value/json/ModelTable.h"

namespace Velmora {

void DailyBonusGoal::Describe(ModelTable& table) { MODEL_FIELDS(table, swings, minimumBet, goalProgress); }

void DailyBonusProgress::Describe(ModelTable& table) {
  MODEL_FIELDS(table, goalProgress);
  // Both setters write progressComplete, and isCompletionTold makes the order of the keys
  // irrelevant. With "ProgressComplete" false and "PrizePotentialReached" true the result is false
  // either way: the second key is ignored if it comes later and overwritten if it came first. When
  // it comes alone, its value stands.
  table.Set("ProgressComplete", this, &DailyBonusProgress::SetProgressComplete);
  table.Set("PrizePotentialReached", this, &DailyBonusProgress::SetPrizePotentialReached);
  MODEL_LOCAL(table, progressComplete, isCompletionTold);
}

void DailyBonusPrize::Describe(ModelTable& table) {
  MODEL_FIELDS(table, potentialPrizeValues, baseChipReward, totalChipReward, prizeLevel,
               upgradeBaseChipAmount, prizeWasUpgraded, baseRankChipReward, totalRankChipReward,
               chipMultiplier, grandTotalChipReward, loyaltyReward, minutesOfDoubleXP);
}

void DailyBonus::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  MODEL_FIELDS(table, day, currentDailyBonusGoal, nextDailyBonusAvailable, nextDailyBonusReward,
               potentialNextDailyBonusReward, lastDailyBonusReward);
}

void Wedge::Describe(ModelTable& table) { MODEL_FIELDS(table, wedgeType, value); }

void BonusWheel::Describe(ModelTable& table) {
  MODEL_FIELDS(table, broughtToYouBy, selectedWedgeIndex, wedges);
}

void BonusWheelResult::Describe(ModelTable& table) {
  MODEL_FIELDS(table, spinResultType, spinResultsValue, daysInARow, daysInARowMultiplier, daysInARowValue,
               vipBonusLevel, vipBonusColor, vipBonusPercentAdd, vipBonusValue, totalBonus);
}

void HourlyBonusWheel::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  MODEL_FIELDS(table, bonusWheel, bonusWheelResult, isPreviousResult, nextBonusWheelAt);
}

void NextDailyBonusAtResponse::Describe(ModelTable& table) { MODEL_FIELDS(table, nextDailyBonusWheelAt); }

void RecurringBonusResult::Describe(ModelTable& table) { MODEL_FIELDS(table, balances, nextCollectAt); }

void FreeChipsResult::Describe(ModelTable& table) { MODEL_FIELDS(table, balances); }

}  // namespace Velmora
