/*
 * Adds up a hand with each ace as 1, then tries one ace as 11.
 */
#include "game/table/cards/HandValue.h"

#include <algorithm>
#include <numeric>

namespace Velmora {

HandValue HandValue::Of(std::span<const int> values) {
  const int low = std::accumulate(values.begin(), values.end(), 0);
  const bool hasAce = std::ranges::find(values, 1) != values.end();
  // Ace and 6 give 7 and 17; with a 9 more, both are 16.
  return {low, hasAce && low + 10 <= 21 ? low + 10 : low};
}

}  // namespace Velmora
