#pragma once
#include <string_view>

namespace Velmora {

template <class T>
class Task;
/// A function that takes longer than a frame: a coroutine named `co...`.
using FrameTask = Task<void>;
class TaskHandle;
struct TaskRecord;

/// What frame tasks run on: a component of the scene, or a plain class that is an `Owner`.
class TaskHost {
 public:
  TaskHost(const TaskHost&) = delete;
  TaskHost& operator=(const TaskHost&) = delete;

  /// Runs the task's first step at once, inside this call, and the rest frame by frame. It ends with this
  /// host, also when the host's object is switched off, and with the object whose function it is.
  TaskHandle StartTask(FrameTask task);
  /// The same under a name, by which `StopTask` ends every task so named on this host.
  TaskHandle StartTask(std::string_view name, FrameTask task);
  void StopTask(std::string_view name);
  void StopAllTasks();

 protected:
  TaskHost() = default;
  ~TaskHost();
  /// Whether tasks can run here now; switching it off ends those that do.
  void SetRunsTasks(bool runs);
  /// Ends the tasks that run here, and those that are functions of this object wherever they run.
  void EndTasksForGood();

 private:
  friend struct TaskRecord;
  friend class Tasks;
  TaskRecord* hosted = nullptr;
  TaskRecord* members = nullptr;
  bool runsTasks = false;
  bool ended = false;
};

}  // namespace Velmora
