/*
 * Measures real time from a start, optionally with the length of the run before it. The isTiming
 * flag turns a repeated start or stop into a warning that leaves the times alone.
 */
#include "game/framework/time/CodeTimer.h"

#include <fmt/format.h>

#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void CodeTimer::StartTimer(bool isReseting) {
  if (std::exchange(isTiming, true))
    return KQLog::LogWarning("StartTimer() called on a timer that is already running!");
  // Must come before startTimestamp is overwritten, which the last run's length depends on.
  storedTimeValue = isReseting ? 0 : stopTimestamp - startTimestamp;
  startTimestamp = RealTime();
}

void CodeTimer::StopTimer() {
  if (!std::exchange(isTiming, false))
    return KQLog::LogWarning("StopTimer() called when the timer wasn't started!");
  stopTimestamp = RealTime();
}

double CodeTimer::GetTime() const { return RealTime() - startTimestamp + storedTimeValue; }

std::string CodeTimer::ToString() const { return fmt::format("{:g} seconds", GetTime()); }

}  // namespace Velmora
