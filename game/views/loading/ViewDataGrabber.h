#pragma once
#include <optional>
#include <string>

#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Asks the server for what a page must know before it is made. A failure is the request queue's to tell.
struct ViewDataGrabber {
  /// Only the slot machines need anything.
  static bool NeedsGameData(std::string_view gameName);
  /// Fills `The<CurrentMachine>()`, and answers the page to open: the machine's own, or that of the bonus
  /// game in which the player has stopped.
  static Task<std::optional<std::string>> coGetGameData(std::string gameName);
  /// Sees to it that the player's strip state is up to date.
  static Task<bool> coGetStripData();
};

}  // namespace Velmora
