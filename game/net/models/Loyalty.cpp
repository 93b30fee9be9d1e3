/*
 * Binds the loyalty models to their tables; the awarded points pass through a setter rather than
 * straight into their member.
 */
#include "game/net/models/Loyalty.h"

#include "engine/value/json/ModelTable.h"

namespace Velmora {

void LoyaltyAccumulator::Describe(ModelTable& table) {
  MODEL_FIELDS(table, bananaFillPercent, bananaLoyaltyFull, bananaRolledOver, fishbowlFillPercent,
               fishbowlRolledOver, fishbowlLoyaltyFull);
  // The setter also derives bananaRolledOver: 25 points make it true, 0 makes it false.
  table.Set("LoyaltyAwarded", this, &LoyaltyAccumulator::SetLoyaltyAwarded);
  MODEL_LOCAL(table, loyaltyAwarded);
}

void LoyaltyTimerModel::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  MODEL_FIELDS(table, amount, claimSuccess, secondsRemaining);
}

}  // namespace Velmora
