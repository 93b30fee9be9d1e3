#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/tasks/TaskRecord.h"
#include "engine/world/World.h"

namespace Velmora {

/// Plays all frame tasks of the World, in the order in which they were started.
class Tasks {
 public:
  Tasks();
  Tasks(const Tasks&) = delete;
  Tasks& operator=(const Tasks&) = delete;

  /// How many are running.
  std::size_t Count() const { return rows.size() - emptyRows; }
  /// A line for each: which function stands where and waits for what.
  std::string Describe() const;

 private:
  friend class TaskHost;
  friend class TaskHandle;
  friend class WaitList;
  friend struct TaskFrame;
  friend MomentWait EndOfFrame();
  friend MomentWait FixedStep();

  // A frame.
  void PlayTasks();
  void PlayFixedSteps();
  void PlayEndOfFrame();
  void PlayWoken();
  void CollectDue();
  bool IsDue(std::size_t row) const;
  void RemoveEmptyRows();
  void EndAll();

  // One task.
  static bool CanStart(const TaskHost& host, const FrameTask& body);
  static TaskHandle NotStarted();
  /// The handle stands for it from its first step on, in which it may be stopped or replaced.
  void Start(TaskHandle& handle, TaskHost& host, std::string_view name, FrameTask body);
  /// Plays it to its next real wait.
  void Step(TaskRecord& task);
  void End(TaskRecord& task, TaskState how);
  void WaitFor(TaskRecord& task, TimeWait wait);
  static void WaitIn(TaskRecord& task, WaitList& list);
  void StopWaiting(TaskRecord& task);
  void Wake(TaskRecord& task);

  static void LeaveHost(TaskRecord& task);
  std::string DescribeWait(const TaskRecord& task) const;

  // Hosts and objects that end or are switched off.
  void HostLeaves(TaskRecord& task);
  static void ObjectLeaves(TaskFrame& call, TaskFrame::Object how);
  /// Ends the outermost call whose object has left, with all that is nested in it. Its waiter is next.
  bool CutOff(TaskRecord& task, TaskFrame::Object how);
  /// In the middle of a step, or waiting for the end of a task that is.
  bool IsUnderWay(const TaskRecord& task) const;
  void EndThoseWhoWaitedForTheStep();

  const Clock& clock;
  /// The running tasks, in the order of their start, and when they go on by either clock.
  std::vector<TaskHandle> rows;
  std::vector<double> gameDue, realDue;
  std::size_t emptyRows = 0;
  std::vector<std::uint32_t> dueRows;

  /// Those whose wait is over: they go on right after the step under way.
  std::vector<TaskHandle> woken;
  /// Those that end unless the step under way ends what they wait for.
  std::vector<TaskHandle> spared;
  WaitList endOfFrame, fixedStep;
  std::int64_t fixedSteps = 0;
  bool ended = false;
};

}  // namespace Velmora
