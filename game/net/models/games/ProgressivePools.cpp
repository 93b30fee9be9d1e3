/*
 * Ties a jackpot pool and its past winners to keys of a ModelTable; the pool's members are named
 * in two groups, and its list of winners relies on the winner's own Describe.
 */
#include "game/net/models/games/ProgressivePools.h"

#include "engine/value/json/ModelTable.h"

namespace Velmora {

void ProgressiveWinnerData::Describe(ModelTable& table) {
  MODEL_FIELDS(table, isAnonymous, firstName, lastName, facebookId, winAmount, createdDate);
}

void ProgressivePoolStateData::Describe(ModelTable& table) {
  MODEL_FIELDS(table, jackpot, resetBaseValue, incrementPool, resetBaseValueByBetTiers, poolType,
               isStandalonePool);
  MODEL_FIELDS(table, lifetimeWinAmount, lifetimeWinCount, lastWinners, isCurrentPlayerWinning,
               isQDQProgressive);
}

}  // namespace Velmora
