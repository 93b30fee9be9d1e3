#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace Velmora {

/// Does slow work beside the frames and hands the result over in one of them.
class LoadQueue {
 public:
  /// Without threads the work is done inside `PumpLoads`, so that a test sees the same in every run.
  explicit LoadQueue(int threads = 2);
  /// Waits for the work that has begun; nobody is told of it any more.
  ~LoadQueue();

  /// `work` runs on any thread; `done` follows inside a later `PumpLoads`, also when it has thrown.
  void Start(std::function<void()> work, std::function<void()> done);
  /// Once a frame, on the main thread.
  void PumpLoads();
  /// Without threads: does the work that waits, ahead of `PumpLoads`.
  void WorkAhead();
  bool HasThreads() const { return !threads.empty(); }

 private:
  struct Load {
    std::function<void()> work, done;
    std::exception_ptr error;
    void Work();
  };
  void Run();

  std::mutex mutex;
  std::condition_variable changed;
  std::deque<Load> waiting, finished;
  bool ending = false;
  std::vector<std::thread> threads;
};

}  // namespace Velmora
