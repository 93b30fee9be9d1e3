#pragma once
#include <functional>

#include "engine/tasks/Answer.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/WorldEvent.h"

namespace Velmora {

/// Listens, for as long as it runs, with what `subscribe` is given, until that has been called.
FrameTask coUntilCalled(std::function<void(const TaskHost& owner, Answer<>::Giver call)> subscribe);

/// From the moment it plays until the event is raised with what meets the condition:
///
///     co_await UntilRaised(EventManager::DooberFlyComplete);
///     co_await UntilRaised(EventManager::ClaimChips, [claim](int id, bool) { return id == claim; });
template <class... Arguments, class Condition>
FrameTask UntilRaised(const WorldEvent<Arguments...>& event, Condition condition) {
  return coUntilCalled([&event, condition](const TaskHost& owner, const Answer<>::Giver& call) {
    event.Subscribe(owner, [condition, call](const Arguments&... arguments) {
      if (condition(arguments...)) call();
    });
  });
}
template <class... Arguments>
FrameTask UntilRaised(const WorldEvent<Arguments...>& event) {
  return UntilRaised(event, [](const Arguments&...) { return true; });
}

}  // namespace Velmora
