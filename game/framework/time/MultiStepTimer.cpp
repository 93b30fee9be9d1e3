/*
 * Keeps a start time on the steady clock for each key, so that several timers can run at once.
 */
#include "game/framework/time/MultiStepTimer.h"

#include "engine/world/Log.h"
#include "engine/world/World.h"

namespace Velmora {

void MultiStepTimer::Start(std::string_view key, bool forceRestart) {
  // try_emplace keeps the time of a running timer, so only forceRestart sets it anew.
  const auto [timer, isNew] = startTimes.try_emplace(std::string(key), World::Get().clock.SteadyTime());
  if (forceRestart) timer->second = World::Get().clock.SteadyTime();
}

int MultiStepTimer::GetTimeMilliseconds(std::string_view key, bool removeTimer) {
  const auto timer = startTimes.find(key);
  if (timer == startTimes.end()) {
    LogError("GetTime on a non-existent timer, for key: " + std::string(key));
    return 0;
  }
  // Read before the erase, which invalidates the iterator.
  const double seconds = World::Get().clock.SteadyTime() - timer->second;
  if (removeTimer) startTimes.erase(timer);
  return int(seconds * 1000);
}

}  // namespace Velmora
