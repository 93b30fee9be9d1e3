#pragma once
#include <span>

namespace Velmora {

/// What the cards of a hand count together.
struct HandValue {
  /// Every ace as 1.
  int low = 0;
  /// One ace as 11 where that doesn't bust: what the hand stands on.
  int high = 0;

  /// Of cards' values from 1 to 10.
  static HandValue Of(std::span<const int> values);
  bool IsSoft() const { return low != high; }
  bool IsBust() const { return low > 21; }
  bool operator==(const HandValue&) const = default;
};

}  // namespace Velmora
