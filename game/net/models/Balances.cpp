/*
 * Describes the balances for JSON and answers questions about the changes that came with them, by
 * going through the list of deltas.
 */
#include "game/net/models/Balances.h"

#include <algorithm>

#include "engine/value/json/ModelTable.h"

namespace Velmora {

void HandAddress::Describe(ModelTable& table) { MODEL_FIELDS(table, handId, seatId); }

void Balances::Delta::Describe(ModelTable& table) {
  MODEL_FIELDS(table, amount, currencyType, reason, associatedHand);
}

void Balances::Describe(ModelTable& table) { MODEL_FIELDS(table, credits, experience, loyalty, deltas); }

// Both currency and reason must match: Credits of 100 and 50 for LevelUp give 150, and Loyalty for
// LevelUp is left out.
Decimal Balances::GetDeltaTotal(DeltaCurrencyType currencyType, DeltaReason reason) const {
  Decimal total;
  for (const Delta& delta : deltas)
    if (delta.reason == reason && delta.currencyType == currencyType) total += delta.amount;
  return total;
}

bool Balances::DoesDeltaExistInBalance(DeltaReason reason) const {
  return std::ranges::any_of(deltas, [&](const Delta& delta) { return delta.reason == reason; });
}

}  // namespace Velmora
