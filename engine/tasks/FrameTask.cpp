/*
 * Counts the handles that share a task's record, offers ready-made waits, and links coroutine
 * frames to their object and their task. A member function's frame stands in its object's list
 * from construction until `LeaveObject`, so the object can find it when it ends. A nested frame
 * joins the task of the frame that awaits it and points back to it.
 */
#include "engine/tasks/FrameTask.h"

#include "engine/tasks/Tasks.h"

namespace Velmora {

TaskHandle::TaskHandle(TaskRecord* record) : record(record) {
  if (record) ++record->references;
}

TaskHandle::TaskHandle(const TaskHandle& other) : TaskHandle(other.record) {}

TaskHandle::~TaskHandle() {
  if (record && --record->references == 0) delete record;
}

bool TaskHandle::IsRunning() const { return record && record->state == TaskState::Running; }
bool TaskHandle::HasFinished() const { return record && record->state == TaskState::Finished; }
bool TaskHandle::WasStopped() const { return record && record->state == TaskState::Stopped; }
bool TaskHandle::HasFailed() const { return record && record->state == TaskState::Failed; }

void TaskHandle::Stop() const {
  if (!IsRunning()) return;
  // Ending the task may destroy the handle this was called on; the copy keeps the record until
  // `End` is back.
  const TaskHandle keep = *this;
  record->tasks->End(*record, TaskState::Stopped);
}

WaitList& TaskHandle::Waiters() const { return record->waiters; }

MomentWait EndOfFrame() { return {&The<Tasks>().endOfFrame}; }
MomentWait FixedStep() { return {&The<Tasks>().fixedStep}; }

FrameTask Until(std::function<bool()> condition) {
  while (!condition()) co_await NextFrame();
}

FrameTask After(TimeWait wait, std::function<void()> call) {
  co_await wait;
  call();
}

FrameTask WhenAll(std::vector<TaskHandle> tasks) {
  // One after the other is enough, as ended ones cost no wait: tasks with 1, 3 and 2 seconds left
  // take 3 in all.
  for (const TaskHandle& task : tasks) co_await task;
}

// A function called on an ended host starts as `Leaving`, which `Nest` passes on to the task.
TaskFrame::TaskFrame(const TaskHost& host)
    : object(const_cast<TaskHost*>(&host)), objectIs(host.ended ? Object::Leaving : Object::Here) {
  nextOfObject = object->functions;
  if (nextOfObject) nextOfObject->previousOfObject = this;
  object->functions = this;
}

// The destructor calls this too; the cleared `object` makes a second call harmless.
void TaskFrame::LeaveObject() {
  if (!object) return;
  (previousOfObject ? previousOfObject->nextOfObject : object->functions) = nextOfObject;
  if (nextOfObject) nextOfObject->previousOfObject = previousOfObject;
  object = nullptr;
}

void TaskFrame::WaitFor(TimeWait wait) { task->tasks->WaitFor(*task, wait); }
void TaskFrame::WaitIn(WaitList& list) { task->tasks->WaitIn(*task, list); }

void TaskFrame::Nest(TaskFrame& nested) {
  nested.task = task;
  nested.waiter = this;
  task->innermost = &nested;
  if (nested.objectIs != Object::Here) task->leaves = true;
}

}  // namespace Velmora
