#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/tasks/FrameTask.h"

namespace Velmora {

namespace Challenges {
struct State;
}

/// What the server client asks of the floors above it. Whoever can answer puts a function here:
/// `The<SessionPorts>().appRefresh = ...`.
struct SessionPorts {
  /// Fetches the start-up answer again and starts anew what hangs on it. Answers whether that has come to its
  /// end.
  std::function<Task<bool>()> appRefresh;
};

}  // namespace Velmora
