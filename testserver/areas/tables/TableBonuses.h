#pragma once
#include <deque>

namespace Velmora::ServerSide {

/// How the next bonus games at a table end, whatever chance would say.
struct RiggedTableBonuses {
  /// For cups and tents. The ball game takes the number of its hits.
  enum Outcome { Nothing, Chips, Card };
  std::deque<int> outcomes;
};

}  // namespace Velmora::ServerSide
