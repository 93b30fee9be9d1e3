#pragma once
#include <cstdint>
#include <string>

#include "engine/tasks/FrameTask.h"

namespace Velmora {

class Tasks;

enum class TaskState : std::uint8_t { Running, Finished, Stopped, Failed };

/// A started task: a chain of coroutines that await each other. It exists while it runs or has a handle.
struct TaskRecord {
  TaskRecord() { waiters.task = this; }

  // What every step needs lies together.
  TaskState state = TaskState::Running;
  /// On the way from one wait to the next, also while it waits for others that it has called.
  bool stepping = false;
  /// Goes on as soon as it is its turn.
  bool woken = false;
  /// Its host, or an object whose function is in the chain, has ended in the middle of a step.
  bool leaves = false;
  bool hostLeft = false;
  int references = 0;
  /// Its place in `Tasks`, which says when it goes on.
  std::uint32_t row = 0;
  std::int64_t waitsSinceFrame = 0;
  Tasks* tasks = nullptr;
  /// The one that goes on; the others wait for it.
  TaskFrame* innermost = nullptr;
  /// What it waits for, if not for time, and its neighbours there.
  WaitList* waitsIn = nullptr;
  TaskRecord* previousWaiter = nullptr;
  TaskRecord* nextWaiter = nullptr;

  FrameTask outermost;
  std::string name;
  TaskHost* host = nullptr;
  TaskRecord* previousOnHost = nullptr;
  TaskRecord* nextOnHost = nullptr;
  /// Those who wait for its end.
  WaitList waiters;
};

}  // namespace Velmora
