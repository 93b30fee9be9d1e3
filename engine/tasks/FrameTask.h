#pragma once
#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <source_location>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/tasks/TaskHost.h"
#include "engine/tasks/TaskRules.h"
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
  /// The task takes no further step, but a wait that is under way runs out first.
  void StopAtNextStep() const;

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

/// A wait that only time ends; made by the functions below.
struct [[nodiscard("Nothing waits without co_await")]] TimeWait {
  enum class Clock { Frames, Game, Real } clock;
  float seconds = 0;
};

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
/// Until all of them have ended, in whatever way.
FrameTask WhenAll(std::vector<TaskHandle> tasks);

/// One call of a coroutine: what all promises have in common.
struct TaskFrame {
  using Place = std::source_location;

  TaskFrame() = default;
  explicit TaskFrame(const TaskHost& object);
  ~TaskFrame() { LeaveObject(); }
  TaskFrame(const TaskFrame&) = delete;
  TaskFrame& operator=(const TaskFrame&) = delete;

  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void unhandled_exception() noexcept { error = std::current_exception(); }

  struct ForTime {
    TaskFrame& frame;
    TimeWait wait;
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<>) const { frame.WaitFor(wait); }
    void await_resume() const {}
  };
  template <class Thing>
  struct ForThing {
    TaskFrame& frame;
    const Thing thing;
    bool await_ready() const { return thing.IsOver(); }
    void await_suspend(std::coroutine_handle<>) const { frame.WaitIn(thing.Waiters()); }
    decltype(auto) await_resume() const { return thing.Outcome(); }
  };
  template <class T>
  struct ForTask {
    TaskFrame& frame;
    Task<T> task;
    bool await_ready() const { return !task; }
    void await_suspend(std::coroutine_handle<>) { frame.Nest(*task.frame); }
    auto await_resume() { return std::move(task).Outcome(); }
  };

  ForTime await_transform(TimeWait wait, Place where = Place::current()) {
    place = where;
    return {*this, wait};
  }
  template <class T>
  ForTask<T> await_transform(Task<T>&& task, Place where = Place::current()) {
    place = where;
    return {*this, std::move(task)};
  }
  template <Waitable Thing>
  ForThing<Thing> await_transform(Thing thing, Place where = Place::current()) {
    place = where;
    return {*this, std::move(thing)};
  }
  template <class T>
  ForTask<T> await_transform(Task<T>&) {
    static_assert(!sizeof(Task<T>), "A task can be played only once: co_await std::move(task)");
  }

  template <class Thing>
    requires(!Waitable<std::remove_cvref_t<Thing>>)
  ForTime await_transform(Thing&&) {
    static_assert(!sizeof(std::remove_cvref_t<Thing>*),
                  "A frame task waits for time, tasks, and what is Waitable (WaitList.h)");
  }

  std::coroutine_handle<> coroutine;
  /// The field of the Task that keeps it.
  TaskFrame** keeper = nullptr;
  /// The started task that it runs in, and who awaits it there.
  TaskRecord* task = nullptr;
  TaskFrame* waiter = nullptr;
  /// Whose function it is.
  TaskHost* object = nullptr;
  TaskFrame* previousOfObject = nullptr;
  TaskFrame* nextOfObject = nullptr;
  std::exception_ptr error;
  Place place;
  enum class Object : char {
    Here,
    Leaving,  ///< ended, but usable until this step is over
    Gone
  };
  Object objectIs = Object::Here;
  void LeaveObject();

 private:
  void WaitFor(TimeWait wait);
  void WaitIn(WaitList& list);
  void Nest(TaskFrame& nested);
};

/// What `co_await` of a Task<T> answers: a FrameTask tells whether it ran to its end.
template <class T>
using TaskAnswer = std::conditional_t<std::is_void_v<T>, bool, T>;

template <class T>
struct TaskPromiseBase : TaskFrame {
  static_assert(CanSayNone<T>,
                "A task can be stopped before it has an answer, so its result must be able to say \"none\": "
                "std::optional, Ref, a smart pointer or bool");
  using TaskFrame::TaskFrame;
  void return_value(T value) { answer = std::move(value); }
  T answer{};
};

template <>
struct TaskPromiseBase<void> : TaskFrame {
  using TaskFrame::TaskFrame;
  void return_void() { answer = true; }
  bool answer = false;
};

template <class T>
struct TaskPromise : TaskPromiseBase<T> {
  TaskPromise() = default;
  /// A member function of a TaskHost: the compiler hands in its object first.
  template <class... Parameters>
  explicit TaskPromise(const TaskHost& object, const Parameters&...) : TaskPromiseBase<T>(object) {}
  Task<T> get_return_object(TaskFrame::Place where = TaskFrame::Place::current()) { return {*this, where}; }
};

template <class T, class Lambda>
struct LambdaPromise : TaskPromise<T> {
  LambdaPromise() {
    static_assert(
        std::is_empty_v<Lambda>,
        "A coroutine lambda must not capture: its captures are gone after the first wait. Pass what it "
        "needs as parameters");
  }
};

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

template <class T, class... Parameters>
struct std::coroutine_traits<Velmora::Task<T>, Parameters...> : Velmora::TaskRules<Parameters...> {
  using promise_type = Velmora::TaskPromise<T>;
};

template <class T, class Lambda, class... Parameters>
  requires(std::is_reference_v<Lambda> && Velmora::IsLambda<Lambda>())
struct std::coroutine_traits<Velmora::Task<T>, Lambda, Parameters...>
    : Velmora::TaskRules<Velmora::NoObject, Parameters...> {
  using promise_type = Velmora::LambdaPromise<T, std::remove_cvref_t<Lambda>>;
};
