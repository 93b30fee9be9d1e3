#pragma once
#include <memory>
#include <string_view>
#include <vector>

namespace Velmora {

template <class T>
class Task;
/// A function that takes longer than a frame: a coroutine named `co...`.
using FrameTask = Task<void>;
template <class T>
class TaskResult;
class TaskHandle;
struct TaskFrame;
struct TaskRecord;

/// What frame tasks run on: a component of the scene, or a plain class that is an `Owner`. Also what
/// subscriptions and callbacks belong to. Whoever starts tasks includes FrameTask.h.
class TaskHost {
 public:
  TaskHost(const TaskHost&) = delete;
  TaskHost& operator=(const TaskHost&) = delete;

  /// Runs the task's first step at once, inside this call, and the rest frame by frame. It ends with this
  /// host, also when the host's object is switched off, and with the object whose function it is.
  TaskHandle StartTask(FrameTask task);
  /// The same under a name, by which `StopTask` ends every task so named on this host.
  TaskHandle StartTask(std::string_view name, FrameTask task);
  /// For a task that answers something: `co_await` the result, or read its `Value` after the end.
  template <class T>
  TaskResult<T> StartTask(Task<T> task);
  /// One at a time: stops what `running` stands for and starts the new one in its place.
  void ReplaceTask(TaskHandle& running, FrameTask task);
  void StopTask(std::string_view name);
  void StopAllTasks();

  /// Expires when this host ends for good.
  std::weak_ptr<const void> Life() const;

 protected:
  TaskHost() = default;
  ~TaskHost();
  /// Whether tasks can run here now; switching it off ends those that do.
  void SetRunsTasks(bool runs);
  /// Ends the tasks that run here, those that are functions of this object wherever they run, and the
  /// subscriptions and callbacks that belong to it. A step under way is finished first.
  void EndTasksForGood();

 private:
  friend struct TaskFrame;
  friend class Tasks;
  template <class T>
  friend class Held;
  void Start(TaskHandle& handle, std::string_view name, FrameTask task);
  void End(bool usableUntilItsStepsEnd);
  std::vector<TaskHandle> Hosted() const;

  TaskRecord* hosted = nullptr;
  TaskFrame* functions = nullptr;
  mutable std::shared_ptr<const void> lifeToken;
  bool runsTasks = false;
  bool ended = false;
};

}  // namespace Velmora
