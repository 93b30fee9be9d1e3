#pragma once
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Asks the server what the player has, and sets the meters to it: for when the game can't know.
FrameTask coFetchBalances();

}  // namespace Velmora
