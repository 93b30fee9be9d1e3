/*
 * Runs chains of coroutines as tasks, driven by three phases of the World's frame. `rows`,
 * `gameDue` and `realDue` share one index per task, so they grow, shrink and close up together.
 * PlayTasks steps the tasks that are due; whatever is woken meanwhile is queued in `woken` and
 * played after the step. Step resumes the innermost call until it really waits, and End takes a
 * task off its row, its host and its lists. End and ObjectLeaves destroy no chain in the middle of
 * its own step: they leave marks, and Step acts on them once the coroutine has returned.
 */
#include "engine/tasks/Tasks.h"

#include <fmt/format.h>
#include <limits>

#include "engine/world/Log.h"

namespace Velmora {
namespace {

// NEVER lies after every clock time and NEXT_TIME before it, so IsDue compares them like any other
// time.
constexpr double NEVER = std::numeric_limits<double>::infinity();
constexpr double NEXT_TIME = -NEVER;
constexpr std::size_t BLOCK = 16;

/// "Tooltip::coShow" of "FrameTask Velmora::Tooltip::coShow(float)".
std::string_view NameOf(const TaskFrame& call) {
  std::string_view name = call.place.function_name();
  std::size_t end = name.rfind(')');
  // Walks back from the last `)` to the `(` that opens it, so that brackets among the parameters
  // don't mislead it: `F(void (*)(int))` is cut right after `F`.
  for (int depth = 1; end > 0 && depth > 0;) {
    --end;
    depth += name[end] == ')' ? 1 : name[end] == '(' ? -1 : 0;
  }
  name = name.substr(0, end);
  const std::size_t function = name.rfind("::");
  if (function == std::string_view::npos || function == 0) return name;
  const std::size_t start = name.find_last_of(": ", function - 1);
  return name.substr(start == std::string_view::npos ? 0 : start + 1);
}

std::string PlaceOf(const TaskFrame& call) {
  std::string_view file = call.place.file_name();
  return fmt::format("{} ({}:{})", NameOf(call), file.substr(file.rfind('/') + 1), call.place.line());
}

void LogError(const TaskFrame& call) {
  try {
    std::rethrow_exception(call.error);
  } catch (...) {
    LogCaught(PlaceOf(call) + " broke off");
  }
}

/// Ends the calls from the innermost outwards, up to one that stays.
void Drop(TaskFrame* innermost, const TaskFrame* staying) {
  // First out of the sight of all: what ends now may end their objects, and those who wait for them, too.
  for (TaskFrame* call = innermost; call != staying; call = call->waiter) {
    call->LeaveObject();
    *call->keeper = nullptr;
  }
  while (innermost != staying) std::exchange(innermost, innermost->waiter)->coroutine.destroy();
}

}  // namespace

// StopWaiting unlinks the first waiter, which is what moves this loop on. Wake only queues, so no
// coroutine runs in here.
void WaitList::WakeAll() {
  while (first) {
    TaskRecord& waiter = *first;
    waiter.tasks->StopWaiting(waiter);
    waiter.tasks->Wake(waiter);
  }
}

Tasks::Tasks() : clock(World::Get().clock) {
  World& world = World::Get();
  // Steps from before the start count as played, or the first frame would try to catch up on them.
  fixedSteps = static_cast<std::int64_t>(clock.gameTime / FIXED_STEP_SECONDS);
  world.At(Phase::Tasks, [this] { PlayTasks(); });
  world.At(Phase::EndOfFrame, [this] { PlayEndOfFrame(); });
  world.At(Phase::Ending, [this] { EndAll(); });
}

void Tasks::PlayTasks() {
  RemoveEmptyRows();
  // Those woken since the last time take their places among the others.
  for (const TaskHandle& task : woken) {
    if (!task.IsRunning()) continue;
    // The queue is emptied below, so the flag must go too, or a later Wake would be ignored.
    task.record->woken = false;
    task.record->waitsSinceFrame = -1;
    realDue[task.record->row] = NEXT_TIME;
  }
  woken.clear();
  PlayFixedSteps();
  CollectDue();
  for (std::size_t i = 0; i < dueRows.size(); ++i) {
    // Rows are only emptied, popped or appended during this loop, never moved. An empty row has
    // NEVER in both columns, so IsDue rules it out before its null record is read. The frame check
    // skips a task that went on in a fixed step just now and already waits for the next frame.
    const std::size_t row = dueRows[i];
    // The tasks before it may have ended it or given it something else to wait for.
    if (row >= rows.size() || !IsDue(row) || rows[row].record->waitsSinceFrame == clock.frame) continue;
    Step(*rows[row].record);
    PlayWoken();
  }
}

// Gathers rows in ascending order, which keeps the tasks in the order of their start. The first
// pass over a block uses `|` to stay free of branches. Of 40 rows, two blocks of 16 are tested as
// a whole and the last 8 one by one.
void Tasks::CollectDue() {
  dueRows.clear();
  const std::size_t count = rows.size();
  const double* game = gameDue.data();
  const double* real = realDue.data();
  const double gameNow = clock.gameTime, realNow = clock.realTime;
  std::size_t row = 0;
  for (; row + BLOCK <= count; row += BLOCK) {
    bool any = false;
    for (std::size_t i = row; i < row + BLOCK; ++i) any |= (game[i] <= gameNow) | (real[i] <= realNow);
    if (!any) continue;
    for (std::size_t i = row; i < row + BLOCK; ++i) {
      if (IsDue(i)) dueRows.push_back(static_cast<std::uint32_t>(i));
    }
  }
  for (; row < count; ++row) {
    if (IsDue(row)) dueRows.push_back(static_cast<std::uint32_t>(row));
  }
}

bool Tasks::IsDue(std::size_t row) const {
  return gameDue[row] <= clock.gameTime || realDue[row] <= clock.realTime;
}

// With 10 steps played and 13 reached, a task that waits for a fixed step again each time goes on
// three times. Steps for which nobody waits are skipped, not saved up.
void Tasks::PlayFixedSteps() {
  const auto reached =
      static_cast<std::int64_t>((clock.gameTime + Clock::SLACK_SECONDS) / FIXED_STEP_SECONDS);
  for (; fixedSteps < reached && !fixedStep.IsEmpty(); ++fixedSteps) {
    fixedStep.Wake();
    PlayWoken();
  }
  fixedSteps = reached;
}

void Tasks::PlayEndOfFrame() {
  endOfFrame.Wake();
  PlayWoken();
}

void Tasks::PlayWoken() {
  // By number: a step may wake more.
  for (std::size_t i = 0; i < woken.size(); ++i) {
    // A copy, since the step may make `woken` grow and move its elements.
    const TaskHandle task = woken[i];
    if (task.IsRunning()) Step(*task.record);
  }
  woken.clear();
}

// Closes the gaps once a quarter of the rows is empty: of 100 rows, 25 gaps suffice and 24 don't.
// Tasks change their row here, so it must not run while `dueRows` is in use.
void Tasks::RemoveEmptyRows() {
  if (emptyRows * 4 < rows.size()) return;
  std::size_t kept = 0;
  for (std::size_t row = 0; row < rows.size(); ++row) {
    if (!rows[row].record) continue;
    rows[row].record->row = static_cast<std::uint32_t>(kept);
    gameDue[kept] = gameDue[row];
    realDue[kept] = realDue[row];
    if (kept != row) rows[kept] = std::move(rows[row]);
    ++kept;
  }
  rows.resize(kept);
  gameDue.resize(kept);
  realDue.resize(kept);
  emptyRows = 0;
}

void Tasks::EndAll() {
  // Set first, so that Start refuses whatever the ending tasks try to start. The last row is never
  // an empty one, because End pops those from the back.
  ended = true;
  while (!rows.empty()) rows.back().Stop();
}

bool Tasks::CanStart(const TaskHost& host, const FrameTask& body) {
  if (!body || body.frame->objectIs != TaskFrame::Object::Here) return false;
  if (!host.runsTasks) LogWarning(PlaceOf(*body.frame) + " was not started: its host is switched off");
  return host.runsTasks;
}

TaskHandle Tasks::NotStarted() {
  const TaskHandle handle(new TaskRecord);
  handle.record->state = TaskState::Stopped;
  return handle;
}

void Tasks::Start(TaskHandle& handle, TaskHost& host, std::string_view name, FrameTask body) {
  if (ended) {
    handle = NotStarted();
    return;
  }
  handle = TaskHandle(new TaskRecord);
  TaskRecord& task = *handle.record;
  task.tasks = this;
  task.name = name;
  task.outermost = std::move(body);
  task.innermost = task.outermost.frame;
  task.innermost->task = &task;
  task.host = &host;
  task.nextOnHost = host.hosted;
  if (host.hosted) host.hosted->previousOnHost = &task;
  host.hosted = &task;
  task.row = static_cast<std::uint32_t>(rows.size());
  // All three columns need their entry before Step, whose StopWaiting writes to the task's row at
  // once.
  rows.push_back(handle);
  gameDue.push_back(NEVER);
  realDue.push_back(NEVER);
  Step(task);
}

void Tasks::Step(TaskRecord& task) {
  const TaskHandle keep(&task);
  StopWaiting(task);
  task.woken = false;
  task.stepping = true;
  // A call that awaits another frame task comes back with `innermost` changed, and the loop
  // resumes the new one; a finished call hands over to its waiter. Only an unfinished call that is
  // still the innermost really waits. `call` can be read after `resume` because End drops nothing
  // while `stepping` is set.
  while (task.state == TaskState::Running) {
    TaskFrame& call = *task.innermost;
    call.coroutine.resume();
    const bool isOver = call.coroutine.done();
    if (task.state != TaskState::Running) {
      if (isOver && call.error) LogError(call);
    } else if (isOver && call.waiter) {
      task.innermost = call.waiter;
    } else if (isOver) {
      if (call.error) LogError(call);
      End(task, call.error ? TaskState::Failed : TaskState::Finished);
    } else if (task.innermost == &call) {
      // A real wait.
      if (!task.leaves) break;
      // A leaving task gets no further than this wait. Unless its host has left, only the calls of
      // leaving objects are cut off, and their waiter is resumed in the next round.
      if (task.hostLeft) {
        End(task, TaskState::Stopped);
      } else if (!CutOff(task, TaskFrame::Object::Leaving)) {
        break;
      }
    }
    // A call whose object is gone must not be resumed again, so this doesn't wait for a real wait.
    if (task.leaves && task.state == TaskState::Running) CutOff(task, TaskFrame::Object::Gone);
  }
  task.stepping = false;
  if (task.state != TaskState::Running) Drop(std::exchange(task.innermost, nullptr), nullptr);
  if (!spared.empty()) EndThoseWhoWaitedForTheStep();
}

void Tasks::End(TaskRecord& task, TaskState how) {
  const TaskHandle keep = std::move(rows[task.row]);
  task.state = how;
  // Has to come before the rows are popped, since it writes to the task's row.
  StopWaiting(task);
  ++emptyRows;
  while (!rows.empty() && !rows.back().record) {
    rows.pop_back();
    gameDue.pop_back();
    realDue.pop_back();
    --emptyRows;
  }
  LeaveHost(task);

  while (TaskRecord* waiter = task.waiters.first) {
    StopWaiting(*waiter);
    // One that was spared for the end of this step has heard enough.
    if (how == TaskState::Stopped && waiter->leaves) continue;
    Wake(*waiter);
  }
  if (!task.stepping) Drop(std::exchange(task.innermost, nullptr), nullptr);
}

// A task that was ended in the middle of its step comes to its next wait all the same, and stays there.

void Tasks::WaitFor(TaskRecord& task, TimeWait wait) {
  // An ended task has given up its row; `task.row` may by now belong to another task.
  if (task.state != TaskState::Running) return;
  // Keeps PlayTasks from resuming it within the same frame, even if its time is already due.
  task.waitsSinceFrame = clock.frame;
  // Not `max`: nonsense, too, means the next frame.
  const double seconds = wait.seconds > 0 ? wait.seconds - Clock::SLACK_SECONDS : 0;
  switch (wait.clock) {
    case TimeWait::Clock::Frames:
      realDue[task.row] = NEXT_TIME;
      break;
    case TimeWait::Clock::Game:
      gameDue[task.row] = clock.gameTime + seconds;
      break;
    case TimeWait::Clock::Real:
      realDue[task.row] = clock.realTime + seconds;
      break;
  }
}

void Tasks::WaitIn(TaskRecord& task, WaitList& list) {
  if (task.state != TaskState::Running) return;
  if (list.task == &task) throw std::logic_error("A task waits for its own end");
  task.waitsIn = &list;
  task.previousWaiter = list.last;
  (list.last ? list.last->nextWaiter : list.first) = &task;
  list.last = &task;
}

void Tasks::StopWaiting(TaskRecord& task) {
  gameDue[task.row] = realDue[task.row] = NEVER;
  if (!task.waitsIn) return;
  (task.previousWaiter ? task.previousWaiter->nextWaiter : task.waitsIn->first) = task.nextWaiter;
  (task.nextWaiter ? task.nextWaiter->previousWaiter : task.waitsIn->last) = task.previousWaiter;
  task.waitsIn = nullptr;
  task.previousWaiter = task.nextWaiter = nullptr;
}

void Tasks::Wake(TaskRecord& task) {
  if (task.woken) return;
  task.woken = true;
  woken.push_back(TaskHandle(&task));
}

void Tasks::LeaveHost(TaskRecord& task) {
  if (!task.host) return;
  (task.previousOnHost ? task.previousOnHost->nextOnHost : task.host->hosted) = task.nextOnHost;
  if (task.nextOnHost) task.nextOnHost->previousOnHost = task.previousOnHost;
  task.host = nullptr;
}

// A task under way only gets marks, but it leaves the host's list at once, as the host may not
// last until the step is over. A stepping task ends at its next real wait; one that waits for a
// stepping task is put into `spared`.
void Tasks::HostLeaves(TaskRecord& task) {
  if (task.state != TaskState::Running) return;
  if (!IsUnderWay(task)) return End(task, TaskState::Stopped);
  LeaveHost(task);
  task.leaves = task.hostLeft = true;
  if (!task.stepping) spared.push_back(TaskHandle(&task));
}

void Tasks::ObjectLeaves(TaskFrame& call, TaskFrame::Object how) {
  call.LeaveObject();
  call.objectIs = how;
  if (!call.task) {
    // It hasn't begun; whoever keeps it now keeps an empty task.
    *call.keeper = nullptr;
    call.coroutine.destroy();
    return;
  }
  const TaskHandle task(call.task);
  Tasks& tasks = *task.record->tasks;
  // A call whose object is merely leaving is spared while its task waits for one that is stepping;
  // one whose object is gone is cut off at once. After a cut the caller is woken to go on.
  if (task.record->stepping || (how == TaskFrame::Object::Leaving && tasks.IsUnderWay(*task.record))) {
    task.record->leaves = true;
    if (!task.record->stepping) tasks.spared.push_back(task);
  } else if (tasks.CutOff(*task.record, how) && task.IsRunning()) {
    tasks.Wake(*task.record);
  }
}

bool Tasks::CutOff(TaskRecord& task, TaskFrame::Object how) {
  TaskFrame* outermost = nullptr;
  for (TaskFrame* call = task.innermost; call; call = call->waiter) {
    // Keeps the last match, which is the outermost; `>=` relies on the order of the values of
    // Object. If A waits for B and B for C, and B's object leaves, B and C are dropped and A is
    // the innermost.
    if (call->objectIs >= how) outermost = call;
  }
  if (how == TaskFrame::Object::Leaving) task.leaves = false;
  if (!outermost) return false;
  if (TaskFrame* waiter = outermost->waiter) {
    // Before the drop, or a wait list that dies with the dropped calls would wake the task.
    StopWaiting(task);
    Drop(std::exchange(task.innermost, waiter), waiter);
  } else {
    End(task, TaskState::Stopped);
  }
  return true;
}

bool Tasks::IsUnderWay(const TaskRecord& task) const {
  const TaskRecord* now = &task;
  // A chain with more links than there are tasks is a circle.
  for (std::size_t i = 0; now && i <= rows.size(); ++i) {
    if (now->stepping) return true;
    now = now->waitsIn ? now->waitsIn->task : nullptr;
  }
  return false;
}

void Tasks::EndThoseWhoWaitedForTheStep() {
  // Takes the whole list, because the loop may fill `spared` anew: steps can nest, and a task
  // still under way after the inner one is left to the outer one.
  for (const TaskHandle& handle : std::exchange(spared, {})) {
    TaskRecord& task = *handle.record;
    // Whoever goes on now ends at its next real wait.
    if (!handle.IsRunning() || task.stepping || task.woken) continue;
    if (IsUnderWay(task)) {
      spared.push_back(handle);
    } else if (task.hostLeft) {
      End(task, TaskState::Stopped);
    } else if (CutOff(task, TaskFrame::Object::Leaving) && handle.IsRunning()) {
      Wake(task);
    }
  }
}

std::string Tasks::Describe() const {
  std::string text;
  for (const TaskHandle& handle : rows) {
    if (!handle.record) continue;
    const TaskRecord& task = *handle.record;
    if (!task.name.empty()) text += fmt::format("\"{}\" ", task.name);
    text += PlaceOf(*task.outermost.frame);
    if (task.innermost != task.outermost.frame) text += " in " + PlaceOf(*task.innermost);
    text += " " + DescribeWait(task) + "\n";
  }
  return text;
}

std::string Tasks::DescribeWait(const TaskRecord& task) const {
  // These two come before the times, which StopWaiting has set to NEVER for a task that is
  // stepping.
  if (task.stepping) return "is running";
  if (task.woken) return "goes on";
  if (task.waitsIn == &endOfFrame) return "waits for the end of the frame";
  if (task.waitsIn == &fixedStep) return "waits for the next fixed step";
  if (task.waitsIn && task.waitsIn->task) {
    return "waits for " + PlaceOf(*task.waitsIn->task->outermost.frame);
  }
  if (task.waitsIn) return "waits for an answer";
  if (gameDue[task.row] != NEVER) {
    return fmt::format("waits for {:.2f} s of play", gameDue[task.row] - clock.gameTime);
  }
  if (realDue[task.row] == NEXT_TIME) return "waits for the next frame";
  return fmt::format("waits for {:.2f} s", realDue[task.row] - clock.realTime);
}

}  // namespace Velmora
