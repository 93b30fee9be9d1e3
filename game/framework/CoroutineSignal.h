#pragma once
#include <utility>
#include <vector>

#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// An event whose listeners each start a task, so that who dispatches it can wait for all of them:
///
///     co_await WhenAll(leaving.Dispatch(page));
template <class... Arguments>
class CoroutineSignal {
 public:
  /// The function starts a task and answers its handle.
  template <class Function>
  Subscription AddListener(const TaskHost& owner, Function function) {
    return listeners.Subscribe(owner, [function = std::move(function)](std::vector<TaskHandle>* started,
                                                                       const Arguments&... arguments) {
      started->push_back(function(arguments...));
    });
  }
  std::vector<TaskHandle> Dispatch(const Arguments&... arguments) const {
    std::vector<TaskHandle> started;
    listeners.Raise(&started, arguments...);
    return started;
  }

 private:
  Event<std::vector<TaskHandle>*, Arguments...> listeners;
};

}  // namespace Velmora
