/*
 * Moves loads from `waiting`, where Start puts them, through Work to `finished`, from which
 * PumpLoads calls their `done`. Threads take them in Run; without threads WorkAhead does the same
 * on the caller's thread. Run and PumpLoads hold the mutex only while they touch the queues.
 */
#include "engine/assets/LoadQueue.h"

#include "engine/world/Log.h"

namespace Velmora {

LoadQueue::LoadQueue(int threadCount) {
  for (int i = 0; i < threadCount; i++) threads.emplace_back([this] { Run(); });
}

LoadQueue::~LoadQueue() {
  {
    // Set under the lock, or a thread that has just found nothing to do could miss the notice and
    // sleep on.
    const std::lock_guard lock(mutex);
    ending = true;
  }
  changed.notify_all();
  for (std::thread& thread : threads) thread.join();
}

void LoadQueue::Start(std::function<void()> work, std::function<void()> done) {
  {
    const std::lock_guard lock(mutex);
    waiting.push_back({std::move(work), std::move(done)});
  }
  changed.notify_one();
}

void LoadQueue::Load::Work() {
  try {
    work();
  } catch (...) {
    // An exception that left a thread would end the program; PumpLoads logs this one and still
    // calls `done`.
    error = std::current_exception();
  }
}

void LoadQueue::Run() {
  std::unique_lock lock(mutex);
  while (true) {
    changed.wait(lock, [&] { return ending || !waiting.empty(); });
    if (ending) return;
    Load load = std::move(waiting.front());
    waiting.pop_front();
    lock.unlock();
    // With several threads a later load may overtake a slow one, so `finished` needn't keep the
    // order of Start.
    load.Work();
    lock.lock();
    finished.push_back(std::move(load));
  }
}

void LoadQueue::WorkAhead() {
  if (HasThreads()) return;
  for (Load& load : waiting) load.Work();
  std::move(waiting.begin(), waiting.end(), std::back_inserter(finished));
  waiting.clear();
}

void LoadQueue::PumpLoads() {
  WorkAhead();
  std::unique_lock lock(mutex);
  // Only those of now: what the called start or finish meanwhile has its turn in the next frame.
  for (size_t count = finished.size(); count > 0; count--) {
    const Load load = std::move(finished.front());
    finished.pop_front();
    // `done` may call Start, which takes the same mutex.
    lock.unlock();
    try {
      if (load.error) std::rethrow_exception(load.error);
    } catch (...) {
      LogCaught("A load broke off");
    }
    try {
      load.done();
    } catch (...) {
      LogCaught("What followed a load broke off");
    }
    lock.lock();
  }
}

}  // namespace Velmora
