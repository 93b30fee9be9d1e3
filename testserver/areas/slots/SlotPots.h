#pragma once
#include <deque>
#include <string>

#include "testserver/Casino.h"

namespace Velmora::ServerSide {

/// The jackpot's marks of the next paid spins whose bet plays for it: for each reel the row from the top, or
/// "-" for none, as in "01-2-". Five win.
struct RiggedMarks {
  std::deque<std::string> next;
  /// For all spins after those; empty leaves them to chance and to the newcomer's luck.
  std::string otherwise;
};

}  // namespace Velmora::ServerSide
