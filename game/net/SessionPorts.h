#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/tasks/Callback.h"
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
  /// Connects anew and starts anew what hangs on it. The callback is dropped when that doesn't come to its
  /// end.
  std::function<void(Callback<> onComplete)> accountSync;
  /// Whether anybody has the strip as the server has it, and who takes it anew after a failed move.
  std::function<bool()> hasStripState = [] { return false; };
  std::function<void(std::shared_ptr<Challenges::State>)> processNewStripState = [](const auto&) {};
  std::function<bool()> isLoggedInToFacebook = [] { return false; };
  /// From now on the player plays under the Apple identity with this token.
  std::function<void(std::string previewAppleToken)> prepAuthToUseApple = [](const auto&) {};
};

}  // namespace Velmora
