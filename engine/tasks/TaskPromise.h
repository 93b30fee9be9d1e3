#pragma once
// What makes a coroutine of a function that returns a Task. Who writes frame tasks reads FrameTask.h.
#include <coroutine>
#include <exception>
#include <source_location>
#include <type_traits>
#include <utility>

#include "engine/tasks/TaskHost.h"
#include "engine/tasks/TaskRules.h"
#include "engine/tasks/WaitList.h"

namespace Velmora {

/// A wait that only time ends; made by `GameSeconds` and its like.
struct [[nodiscard("Nothing waits without co_await")]] TimeWait {
  enum class Clock { Frames, Game, Real } clock;
  float seconds = 0;
};

/// One call of a coroutine: what all promises have in common.
struct TaskFrame {
  using Place = std::source_location;

  TaskFrame() = default;
  explicit TaskFrame(const TaskHost& host);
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
  /// The started task that it runs in, and who awaits it there.
  TaskRecord* task = nullptr;
  TaskFrame* waiter = nullptr;
  /// Where it stands.
  Place place;
  /// The field of the Task that keeps it.
  TaskFrame** keeper = nullptr;
  std::exception_ptr error;
  /// Whose function it is.
  TaskHost* object = nullptr;
  TaskFrame* previousOfObject = nullptr;
  TaskFrame* nextOfObject = nullptr;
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

/// Keeps a task's answer.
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

/// The compiler's side of a `Task`.
template <class T>
struct TaskPromise : TaskPromiseBase<T> {
  TaskPromise() = default;
  /// A member function of a TaskHost: the compiler hands in its object first.
  template <class... Parameters>
  explicit TaskPromise(const TaskHost& object, const Parameters&...) : TaskPromiseBase<T>(object) {}
  Task<T> get_return_object(TaskFrame::Place where = TaskFrame::Place::current()) { return {*this, where}; }
};

/// A lambda is complete, and can be asked about its captures, only after its body.
template <class T, class Lambda>
struct LambdaPromise : TaskPromise<T> {
  LambdaPromise() {
    static_assert(
        std::is_empty_v<Lambda>,
        "A coroutine lambda must not capture: its captures are gone after the first wait. Pass what it "
        "needs as parameters");
  }
};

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
