#pragma once
// Functions that take longer than a frame, written as a story from top to bottom:
//
//     FrameTask Tooltip::coShow(float holdSeconds) {
//       const CountedLock locked(buttons);                 // free again however this ends
//       co_await ScaleTo(Object(), 1, 0.2f, Ease::BackOut);
//       co_await GameSeconds(holdSeconds);
//       Object()->SetActive(false);
//     }
//
//     StartTask(coShow(2));
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/tasks/TaskHandle.h"
#include "engine/tasks/TaskHost.h"
#include "engine/tasks/TaskPromise.h"

namespace Velmora {

/// Until the next frame.
inline TimeWait NextFrame() { return {TimeWait::Clock::Frames}; }
/// Seconds of play, which stand still while the game is paused. At least until the next frame.
inline TimeWait GameSeconds(float seconds) { return {TimeWait::Clock::Game, seconds}; }
/// Seconds that pass whatever the game does. At least until the next frame.
inline TimeWait RealSeconds(float seconds) { return {TimeWait::Clock::Real, seconds}; }

/// A moment of the frame that comes again and again.
struct [[nodiscard("Nothing waits without co_await")]] MomentWait {
  WaitList* list;
  bool IsOver() const { return false; }
  WaitList& Waiters() const { return *list; }
  void Outcome() const {}
};

/// Until this frame has been drawn.
MomentWait EndOfFrame();
constexpr double FIXED_STEP_SECONDS = 0.02;
/// Until the next full 0.02 s of play; several can fall into one frame.
MomentWait FixedStep();

/// Asks once a frame, the first time at once; what holds already costs no frame.
FrameTask Until(std::function<bool()> condition);
/// A call that comes later, unless its host ends first:
/// `StartTask(After(GameSeconds(2), [this] { Close(); }))`.
FrameTask After(TimeWait wait, std::function<void()> call);
/// Until all of them have ended, in whatever way.
FrameTask WhenAll(std::vector<TaskHandle> tasks);

/// A call of a frame task that has not begun: a value that can be kept and played later, once. Inside another
/// task `co_await` plays it on the same host and answers its T, or none when it was stopped; a FrameTask
/// answers whether it ran to its end. It turns empty when the object whose function it is ends.
template <class T>
class [[nodiscard("A task does nothing until it is awaited or started: co_await it or StartTask it")]] Task {
 public:
  Task() = default;
  Task(Task&& other) noexcept { Take(other); }
  Task& operator=(Task&& other) noexcept {
    if (this != &other) {
      Drop();
      Take(other);
    }
    return *this;
  }
  ~Task() { Drop(); }
  explicit operator bool() const { return frame; }

 private:
  friend struct TaskFrame;
  friend struct TaskPromise<T>;
  friend struct TaskRecord;
  friend class Tasks;
  using Promise = TaskPromise<T>;

  Task(Promise& promise, TaskFrame::Place where) : frame(&promise) {
    promise.coroutine = std::coroutine_handle<Promise>::from_promise(promise);
    promise.place = where;
    promise.keeper = &frame;
  }
  void Take(Task& other) {
    frame = std::exchange(other.frame, nullptr);
    if (frame) frame->keeper = &frame;
  }
  void Drop() {
    if (frame) std::exchange(frame, nullptr)->coroutine.destroy();
  }
  TaskAnswer<T> Outcome() && {
    if (!frame) return {};
    if (frame->error) std::rethrow_exception(frame->error);
    return std::move(static_cast<Promise*>(frame)->answer);
  }

  TaskFrame* frame = nullptr;
};

/// A started task that answers a T. Whoever awaits it gets the answer: none when it was stopped, its
/// exception when it failed.
template <class T>
class TaskResult : public TaskHandle {
 public:
  TaskResult() = default;
  /// None as long as it runs.
  T Value() const {
    if (!kept) return {};
    if (kept->error) std::rethrow_exception(kept->error);
    return kept->value;
  }
  T Outcome() const { return Value(); }

 private:
  friend class TaskHost;
  struct Kept {
    T value{};
    std::exception_ptr error;
  };
  static FrameTask coKeep(std::shared_ptr<Kept> kept, Task<T> task) {
    try {
      kept->value = co_await std::move(task);
    } catch (...) {
      kept->error = std::current_exception();
      throw;
    }
  }
  TaskResult(TaskHandle handle, std::shared_ptr<const Kept> kept)
      : TaskHandle(std::move(handle)), kept(std::move(kept)) {}
  std::shared_ptr<const Kept> kept;
};

template <class T>
TaskResult<T> TaskHost::StartTask(Task<T> task) {
  const auto kept = std::make_shared<typename TaskResult<T>::Kept>();
  return {StartTask(TaskResult<T>::coKeep(kept, std::move(task))), kept};
}

}  // namespace Velmora
