#pragma once
#include <concepts>

namespace Velmora {

struct TaskRecord;

/// The tasks that wait for one thing: the end of a tween, an answer, another task.
class WaitList {
 public:
  WaitList() = default;
  /// Nobody waits for ever: with the list's end they go on.
  ~WaitList() { Wake(); }
  WaitList(const WaitList&) = delete;
  WaitList& operator=(const WaitList&) = delete;

  bool IsEmpty() const { return !first; }
  /// All who wait go on in this frame, in their order, never inside this call.
  void Wake() {
    if (first) WakeAll();
  }

 private:
  friend class Tasks;
  friend struct TaskRecord;
  void WakeAll();

  TaskRecord* first = nullptr;
  TaskRecord* last = nullptr;
  /// Whose end they wait for, if it is a task's.
  TaskRecord* task = nullptr;
};

/// What a frame task can `co_await` besides time and other tasks: a light handle, copied while somebody
/// waits, with these three. Whoever makes it over calls `Wake` on the list.
template <class Thing>
concept Waitable = requires(const Thing& thing) {
  { thing.IsOver() } -> std::same_as<bool>;
  { thing.Waiters() } -> std::same_as<WaitList&>;
  thing.Outcome();
};

}  // namespace Velmora
