#pragma once
#include <functional>
#include <memory>
#include <utility>

#include "engine/world/World.h"

namespace Velmora {

/// Where other threads hand in work for the main thread. It runs at the start of a frame in the order in
/// which it came; what that work posts itself runs in the same frame.
///
/// Copies are the same queue. A thread gets a copy of its own, made on the main thread, and may keep it
/// longer than the World lives: what comes too late is dropped.
class MainThreadQueue {
 public:
  /// The World's: `The<MainThreadQueue>()`.
  MainThreadQueue();
  void Post(std::function<void()> work) const;

 private:
  struct Queue;
  std::shared_ptr<Queue> queue;
};

/// The callback in a form that any thread may call or drop; it is called or dropped on the main thread, which
/// makes this form.
template <class Function>
auto FromAnyThread(Function callback) {
  struct Carried {
    MainThreadQueue queue;
    std::shared_ptr<const Function> callback;
    ~Carried() {
      queue.Post([callback = std::move(callback)] {});
    }
  };
  const auto carried = std::make_shared<Carried>(The<MainThreadQueue>(),
                                                 std::make_shared<const Function>(std::move(callback)));
  return [carried](auto... values) {
    carried->queue.Post([callback = carried->callback, values...] { (*callback)(values...); });
  };
}

}  // namespace Velmora
