/*
 * Fetches kinds of configuration side by side and remembers for each controller whether its data
 * has come. Init and FetchAgain start their fetches as separate tasks and wait for them together.
 * Whichever way a controller comes in, its fetch goes through coFetch, which sets hasCome and
 * limits the wait.
 */
#include "game/framework/storage/CachedDataManager.h"

#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

FrameTask CachedDataManager::Init(std::vector<std::shared_ptr<ICachedDataController>> controllers) {
  // Set before the first wait, so a second call returns at once even while the first is still
  // fetching.
  if (std::exchange(initialized, true)) co_return;
  std::vector<TaskHandle> fetches;
  for (const auto& controller : controllers) fetches.push_back(StartTask(coAddController(controller)));
  co_await WhenAll(fetches);
  KQLog::Log("CachedDataManager has finished");
}

FrameTask CachedDataManager::FetchAgain() {
  std::vector<TaskHandle> fetches;
  // Loops over a copy, so that dataControllers may grow meanwhile.
  for (const auto& controller : std::vector(dataControllers)) {
    if (controller->IsFetchedAgain() || !controller->hasCome)
      fetches.push_back(StartTask(coFetch(controller)));
  }
  co_await WhenAll(fetches);
}

bool CachedDataManager::HasAll() const {
  return std::ranges::all_of(dataControllers, [](const auto& controller) { return controller->hasCome; });
}

FrameTask CachedDataManager::coAddController(std::shared_ptr<ICachedDataController> controller) {
  dataControllers.push_back(controller);
  co_await coFetch(controller);
}

FrameTask CachedDataManager::coFetch(std::shared_ptr<ICachedDataController> controller) {
  // Cleared first, so HasAll is false during a fetch.
  controller->hasCome = false;
  const TaskResult<bool> fetch = StartTask(controller->FetchData());
  const double end = RealTime() + FETCH_SECONDS;
  co_await Until([fetch, end] { return !fetch.IsRunning() || RealTime() >= end; });
  controller->hasCome = fetch.IsOver() && fetch.Value();
  if (!fetch.IsRunning()) co_return;
  fetch.Stop();
  KQLog::LogError("CachedDataManager: a configuration did not come in time");
}

}  // namespace Velmora
