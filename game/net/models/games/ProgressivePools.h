#pragma once
// Jackpot pools as other slot machines of the house keep them. None of our server's answers has one.
#include <map>
#include <string>

#include "engine/value/DateTime.h"
#include "game/net/models/Balances.h"

namespace Velmora {

NAMED_ENUM(ProgressivePoolType, FixedReset, MultiplyResetOnly, MultiplyResetAndIncrement, NTier, Unknown);

/// Somebody who has won a pool.
struct ProgressiveWinnerData {
  std::optional<bool> isAnonymous;
  std::string firstName, lastName, facebookId;
  Decimal winAmount;
  DateTime createdDate;

  bool operator==(const ProgressiveWinnerData&) const = default;
  bool ValueEquals(const ProgressiveWinnerData& other) const { return *this == other; }
  void Describe(ModelTable& table);
};

/// What a pool holds, how it starts anew, and what it has paid. The game doesn't use it yet.
struct ProgressivePoolStateData {
  std::optional<Decimal> jackpot, resetBaseValue, incrementPool;
  std::map<int, Decimal> resetBaseValueByBetTiers;
  ProgressivePoolType poolType = ProgressivePoolType::FixedReset;
  bool isStandalonePool = false;
  std::optional<Decimal> lifetimeWinAmount;
  std::optional<int> lifetimeWinCount;
  std::vector<ProgressiveWinnerData> lastWinners;
  std::optional<bool> isCurrentPlayerWinning;
  bool isQDQProgressive = false;
  void Describe(ModelTable& table);
};
/// By the pools' names.
using ProgressivesStateData = std::map<std::string, ProgressivePoolStateData>;

/// What such a pool is told when the player changes his bet. The game doesn't use it yet.
struct BetChangedData {
  int previousBetIndex = 0, currentBetIndex = 0;
  Decimal previousBetTotal, currentBetTotal, maxBetTotal;
  float betRatio = 0;
};

}  // namespace Velmora
