#pragma once
#include <string>

#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Answers when the alert is up; false when another has taken its place before.
Task<bool> coShowWaitingAlert(std::string message, bool isBlocking = true);
/// Until it has gone.
FrameTask coHideWaitingAlert();

}  // namespace Velmora
