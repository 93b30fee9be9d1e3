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

  TaskState state = TaskState::Running;
  /// On the way from one wait to the next, also while it waits for others that it has called.
  bool stepping = false;
  /// Goes on as soon as it is its turn.
  bool woken = false;
  bool stopsAtNextStep = false;
  /// Its host, or an object whose function is in the chain, has ended in the middle of a step.
  bool leaves = false;
  bool hostLeft = false;
  int references = 0;

  Tasks* tasks = nullptr;
  FrameTask outermost;
  /// The one that goes on; the others wait for it.
  TaskFrame* innermost = nullptr;
  std::string name;

  TaskHost* host = nullptr;
  TaskRecord* previousOnHost = nullptr;
  TaskRecord* nextOnHost = nullptr;

  /// Those who wait for its end.
  WaitList waiters;
  /// What it waits for, with its neighbours there; or else its row in `Tasks` says when it goes on.
  WaitList* waitsIn = nullptr;
  TaskRecord* previousWaiter = nullptr;
  TaskRecord* nextWaiter = nullptr;
  std::int64_t waitsSinceFrame = 0;
  std::uint32_t row = 0;
};

}  // namespace Velmora
