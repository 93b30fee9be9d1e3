/*
 * Takes work from other threads under a lock and runs it on the main thread without one. `Run`
 * swaps the posted work out in one go; what the main thread posts meanwhile joins the end of the
 * same round. `Close` drops what still waits and refuses later posts from other threads.
 */
#include "engine/tasks/MainThreadQueue.h"

#include <mutex>
#include <thread>
#include <vector>

#include "engine/world/Log.h"

namespace Velmora {

struct MainThreadQueue::Queue {
  using Works = std::vector<std::function<void()>>;

  void Post(std::function<void()> work) {
    // The thread is checked first, so only the main thread reads `isRunning` and `running`, which
    // no lock guards.
    if (std::this_thread::get_id() == mainThread && isRunning) {
      running.push_back(std::move(work));
      return;
    }
    const std::lock_guard guard(lock);
    if (!closed) posted.push_back(std::move(work));
  }

  void Run() {
    {
      const std::lock_guard guard(lock);
      running.swap(posted);
    }
    isRunning = true;
    // By number: work may post more.
    for (std::size_t i = 0; i < running.size(); ++i) {
      // Moved out first, since a post from inside `work` can make `running` grow and move its
      // elements.
      const std::function<void()> work = std::move(running[i]);
      try {
        work();
      } catch (...) {
        LogCaught("Work from another thread broke off");
      }
    }
    running.clear();
    isRunning = false;
  }

  void Close() {
    // Dropped outside the lock: what work holds may post once more.
    Works dropped;
    // Declared after `dropped`, so it unlocks before that is destroyed; a post from there would
    // otherwise lock the mutex twice.
    const std::lock_guard guard(lock);
    closed = true;
    dropped.swap(posted);
  }

  // Whichever thread makes the queue counts as the main thread.
  const std::thread::id mainThread = std::this_thread::get_id();
  std::mutex lock;
  Works posted;
  bool closed = false;
  /// The main thread's own.
  Works running;
  bool isRunning = false;
};

MainThreadQueue::MainThreadQueue() : queue(std::make_shared<Queue>()) {
  World::Get().At(Phase::Input, [queue = queue] { queue->Run(); });
  World::Get().At(Phase::Ending, [queue = queue] { queue->Close(); });
}

void MainThreadQueue::Post(std::function<void()> work) const { queue->Post(std::move(work)); }

}  // namespace Velmora
