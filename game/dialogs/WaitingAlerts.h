#pragma once
#include <string>

#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Blocks the game. Answers when the alert is up; false when another has taken its place before.
Task<bool> coShowWaitingAlert(std::string message);
/// Until it has gone.
FrameTask coHideWaitingAlert();

}  // namespace Velmora
