#pragma once
#include <utility>

#include "engine/tasks/WaitList.h"

namespace Velmora {

/// A started task: tells how it fares, stops it, can be awaited by any number of others. An empty one is
/// harmless.
class TaskHandle {
 public:
  TaskHandle() = default;
  TaskHandle(const TaskHandle& other);
  TaskHandle(TaskHandle&& other) noexcept : record(std::exchange(other.record, nullptr)) {}
  TaskHandle& operator=(TaskHandle other) noexcept {
    std::swap(record, other.record);
    return *this;
  }
  ~TaskHandle();

  bool IsRunning() const;
  bool HasFinished() const;
  bool WasStopped() const;
  /// An exception ended it, and was logged.
  bool HasFailed() const;

  /// Ends it inside this call, locks and all, with everything nested in it. Called from one of its own steps:
  /// after that step.
  void Stop() const;

  /// Awaiting a handle answers whether the task ran to its end.
  bool IsOver() const { return !IsRunning(); }
  WaitList& Waiters() const;
  bool Outcome() const { return HasFinished(); }

  bool operator==(const TaskHandle& other) const { return record == other.record; }

 private:
  friend class Tasks;
  friend class TaskHost;
  explicit TaskHandle(TaskRecord* record);
  TaskRecord* record = nullptr;
};

}  // namespace Velmora
