#pragma once
#include <string>
#include <vector>

#include "game/net/models/Balances.h"
#include "game/net/models/Common.h"

namespace Velmora {

/// The day's quest: so many hands at a least bet.
struct DailyBonusGoal {
  int swings = 0;
  Decimal minimumBet;
  int goalProgress = 0;
  void Describe(ModelTable& table);
};

/// How far the player is with today's quest.
struct DailyBonusProgress {
  int goalProgress = 0;
  bool progressComplete = false;
  /// The server has two keys for it; "ProgressComplete" wins, wherever it stands.
  bool isCompletionTold = false;
  void SetProgressComplete(bool isComplete) { progressComplete = isComplete, isCompletionTold = true; }
  void SetPrizePotentialReached(bool isReached) {
    progressComplete = isCompletionTold ? progressComplete : isReached;
  }
  void Describe(ModelTable& table);
};

/// One day's prize, and what it is made of.
struct DailyBonusPrize {
  /// One for each box that the player can pick.
  std::vector<Decimal> potentialPrizeValues;
  Decimal baseChipReward, totalChipReward;
  int prizeLevel = 0;
  /// The base after a rewarded video.
  Decimal upgradeBaseChipAmount;
  bool prizeWasUpgraded = false;
  Decimal baseRankChipReward, totalRankChipReward;
  Decimal chipMultiplier;
  Decimal grandTotalChipReward;
  Decimal loyaltyReward;
  int minutesOfDoubleXP = 0;

  /// Before the server has told of any.
  static DailyBonusPrize Empty() { return {.prizeLevel = -1, .chipMultiplier = 1}; }
  Decimal GetBasePrize() const { return prizeWasUpgraded ? upgradeBaseChipAmount : baseChipReward; }
  bool IsPrizeUpgradable() const { return baseChipReward < upgradeBaseChipAmount; }
  void Describe(ModelTable& table);
};

/// The player's daily bonus: his streak, his quest and the next prize.
struct DailyBonus : ModelWithCommon {
  /// How many days in a row.
  int day = 0;
  DailyBonusGoal currentDailyBonusGoal;
  DateTime nextDailyBonusAvailable;
  /// Without and with the quest.
  DailyBonusPrize nextDailyBonusReward, potentialNextDailyBonusReward;
  std::optional<DailyBonusPrize> lastDailyBonusReward;

  void UpdateDailyBonusProgress(const DailyBonusProgress& progress) {
    currentDailyBonusGoal.goalProgress = progress.goalProgress;
  }
  void Describe(ModelTable& table);
};

/// One slice of a bonus wheel.
struct Wedge {
  std::string wedgeType;
  Decimal value;
  void Describe(ModelTable& table);
};

/// A wheel's slices, and the one on which it stops.
struct BonusWheel {
  std::string broughtToYouBy;
  int selectedWedgeIndex = 0;
  std::vector<Wedge> wedges;
  void Describe(ModelTable& table);
};

/// What a spin of the wheel pays, item by item.
struct BonusWheelResult {
  std::string spinResultType;
  Decimal spinResultsValue;
  int daysInARow = 0;
  Decimal daysInARowMultiplier, daysInARowValue;
  int vipBonusLevel = 0;
  std::string vipBonusColor;
  Decimal vipBonusPercentAdd, vipBonusValue;
  Decimal totalBonus;
  void Describe(ModelTable& table);
};

/// The answer to a spin for the hourly bonus.
struct HourlyBonusWheel : ModelWithCommon {
  BonusWheel bonusWheel;
  BonusWheelResult bonusWheelResult;
  /// It had been spun before, and this is what came then.
  bool isPreviousResult = false;
  DateTime nextBonusWheelAt;
  void Describe(ModelTable& table);
};

/// When the next daily wheel is due. The game doesn't use it yet.
struct NextDailyBonusAtResponse {
  DateTime nextDailyBonusWheelAt;
  void Describe(ModelTable& table);
};

/// The answer to a rewarded video.
struct RecurringBonusResult {
  Balances balances;
  DateTime nextCollectAt;
  void Describe(ModelTable& table);
};

/// The answer to a request for free chips.
struct FreeChipsResult {
  /// Shared, since the hub tells of it.
  std::shared_ptr<Balances> balances;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
