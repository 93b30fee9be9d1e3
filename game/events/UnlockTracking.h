#pragma once
#include <functional>
#include <string>

namespace Velmora {

/// What becomes available at the table, by the numbers under which analytics records it.
enum class TrackedUnlock {
  LeftSeat = 1022,
  RightSeat = 1023,
  BoldPlay = 1024,
  BetMax = 1030,
  Collection = 1036
};

/// What the hub tells analytics. Whoever has analytics puts its functions here; until then nothing is
/// recorded.
struct UnlockTracking {
  std::function<void(TrackedUnlock)> log = [](TrackedUnlock) {};
  /// Answers false when analytics doesn't know the game.
  std::function<bool(const std::string& gameName)> logGame = [](const std::string&) { return true; };
};

}  // namespace Velmora
