#pragma once
#include "game/net/models/TimedBonuses.h"

namespace Velmora {

/// What lay in a box that the player did not pick.
struct OtherDailyBonusPrize {
  Decimal prizeAmount;
  int prizeLevel = 0;
  bool operator==(const OtherDailyBonusPrize&) const = default;
};

/// One day's bonus as the server sent it, with what has happened since: hands played, and the pick.
struct DailyBonusState : DailyBonus {
  explicit DailyBonusState(const DailyBonus& sent);

  /// The day's quest is done.
  bool progressComplete = false;

  /// The prize in play, which depends on the quest.
  const DailyBonusPrize& GetSelectedDailyBonusPrize() const {
    return progressComplete ? potentialNextDailyBonusReward : nextDailyBonusReward;
  }
  /// Whether a box has been picked.
  bool IsDailyBonusPrizeSelected() const;
  void PrizeSelected(const DailyBonusPrize& prize);
  /// The smallest first.
  std::vector<OtherDailyBonusPrize> GetOtherPrizes() const;
};

}  // namespace Velmora
