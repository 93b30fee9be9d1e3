#pragma once
#include <optional>
#include <vector>

#include "engine/value/Decimal.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class ModelTable;

/// Which hand of which seat.
struct HandAddress {
  int handId = 0, seatId = 0;

  bool operator==(const HandAddress&) const = default;
  void Describe(ModelTable& table);
};

NAMED_ENUM(DeltaCurrencyType, Unknown, Credits, Experience, Loyalty, Premium);
NAMED_ENUM(DeltaReason, Unknown, BlackjackGamePlay, BoldPlayBonus, BonusGame, Challenge,
           CollectiblesCollectionComplete, Coupon, DailyBonus, BonusChest, FacebookAssociation, HourlyBonus,
           DoubleXpConversionBonus, LevelUp, ReelSpin, Panhandling, Purchase, ProgressiveJackpot, RatingBonus,
           VideoBonus, LadyLuckBonus, SideBet, Quest, SlotsGamePlay, MegaLuckyMachine, SuperLuckyMachine,
           MegaLuckyMachine2, VideoPokerGamePlay, LowFundFlow);

/// What the player has after a request, and the changes that led there.
struct Balances {
  struct Delta {
    Decimal amount;
    DeltaCurrencyType currencyType = DeltaCurrencyType::Unknown;
    DeltaReason reason = DeltaReason::Unknown;
    /// For what was won or lost at a table.
    std::optional<HandAddress> associatedHand;
    void Describe(ModelTable& table);
  };

  /// Below 0 stands for "not told".
  Decimal credits = -1, experience = -1, loyalty = -1;
  std::vector<Delta> deltas;

  Decimal GetDeltaTotal(DeltaCurrencyType currencyType, DeltaReason reason) const;
  /// In any currency, and also with an amount of 0.
  bool DoesDeltaExistInBalance(DeltaReason reason) const;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
