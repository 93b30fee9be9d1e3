/*
 * Starts and stops the tasks of one host and clears away what hangs on it when it ends. Starting
 * goes through `Tasks`; stopping walks a snapshot of handles, as a task's end can change the list.
 * `End` bars new tasks and expires the life token before it ends the hosted tasks, and then the
 * object's functions that run elsewhere.
 */
#include "engine/tasks/TaskHost.h"

#include "engine/tasks/Tasks.h"

namespace Velmora {

TaskHost::~TaskHost() { End(false); }

TaskHandle TaskHost::StartTask(FrameTask task) { return StartTask({}, std::move(task)); }

TaskHandle TaskHost::StartTask(std::string_view name, FrameTask task) {
  TaskHandle started;
  Start(started, name, std::move(task));
  return started;
}

void TaskHost::ReplaceTask(TaskHandle& running, FrameTask task) {
  while (running.IsRunning()) running.Stop();  // its end may have put another in its place
  Start(running, {}, std::move(task));
}

void TaskHost::Start(TaskHandle& handle, std::string_view name, FrameTask task) {
  if (Tasks::CanStart(*this, task)) {
    The<Tasks>().Start(handle, *this, name, std::move(task));
  } else {
    handle = Tasks::NotStarted();
  }
}

void TaskHost::StopTask(std::string_view name) {
  // Tasks that start during these stops are not in the snapshot and go on.
  for (const TaskHandle& task : Hosted()) {
    if (task.record->name == name) task.Stop();
  }
}

void TaskHost::StopAllTasks() {
  for (const TaskHandle& task : Hosted()) task.Stop();
}

std::weak_ptr<const void> TaskHost::Life() const {
  // Made at the first request; after the end none is made, so late askers get a pointer that has
  // already expired.
  if (!lifeToken && !ended) lifeToken = std::make_shared<const char>();
  return lifeToken;
}

void TaskHost::SetRunsTasks(bool runs) {
  // Once ended, a host can't be switched on again.
  runsTasks = runs && !ended;
  if (runsTasks || !hosted) return;
  for (const TaskHandle& task : Hosted()) task.record->tasks->HostLeaves(*task.record);
}

void TaskHost::EndTasksForGood() { End(true); }

void TaskHost::End(bool usableUntilItsStepsEnd) {
  ended = true;
  lifeToken.reset();
  SetRunsTasks(false);
  // Read anew each round: `ObjectLeaves` has to take the first frame off the list, or this would
  // never finish.
  while (functions) {
    Tasks::ObjectLeaves(*functions,
                        usableUntilItsStepsEnd ? TaskFrame::Object::Leaving : TaskFrame::Object::Gone);
  }
}

std::vector<TaskHandle> TaskHost::Hosted() const {
  std::vector<TaskHandle> all;
  for (TaskRecord* task = hosted; task; task = task->nextOnHost) all.push_back(TaskHandle(task));
  return all;
}

}  // namespace Velmora
