#pragma once
#include <deque>

namespace Velmora::ServerSide {

/// For the bonus games of Rurezozu: `casino.The<RiggedSlotBonuses>()`.
struct RiggedSlotBonuses {
  /// The next cards of the hi-lo game, from 1, the two, to 13, the ace.
  std::deque<int> cards;
  /// The doors of the next match-two game aren't shuffled: 0 and 1 hide "Bottle1", 2 and 3 "Bottle2" ... and
  /// 14 the wild one.
  bool doorsInOrder = false;
};

}  // namespace Velmora::ServerSide
