#include "game/framework/storage/CachedDataManager.h"

#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

FrameTask CachedDataManager::Init(std::vector<std::shared_ptr<ICachedDataController>> controllers) {
  if (std::exchange(initialized, true)) co_return;
  std::vector<TaskHandle> fetches;
  for (const auto& controller : controllers) fetches.push_back(StartTask(coAddController(controller)));
  co_await WhenAll(fetches);
  KQLog::Log("CachedDataManager has finished");
}

FrameTask CachedDataManager::FetchAgain() {
  std::vector<TaskHandle> fetches;
  for (const auto& controller : std::vector(dataControllers)) {
    if (controller->IsFetchedAgain()) fetches.push_back(StartTask(coFetch(controller)));
  }
  co_await WhenAll(fetches);
}

FrameTask CachedDataManager::coAddController(std::shared_ptr<ICachedDataController> controller) {
  dataControllers.push_back(controller);
  co_await coFetch(controller);
}

FrameTask CachedDataManager::coFetch(std::shared_ptr<ICachedDataController> controller) {
  const TaskHandle fetch = StartTask(controller->FetchData());
  const double end = RealTime() + FETCH_SECONDS;
  co_await Until([fetch, end] { return !fetch.IsRunning() || RealTime() >= end; });
  if (!fetch.IsRunning()) co_return;
  fetch.Stop();
  KQLog::LogError("CachedDataManager: a configuration did not come in time");
}

}  // namespace Velmora
