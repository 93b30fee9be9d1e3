#pragma once
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// For when the server may have paid without saying so: asks it, and brings the balances and their meters up
/// to date. If they can't be had now, they come later.
FrameTask coFetchBalances();
/// The same for what comes in the middle of a game, which shows its chips when it sees fit.
FrameTask coFetchPoints();

}  // namespace Velmora
