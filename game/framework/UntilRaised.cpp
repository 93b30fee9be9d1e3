/*
 * Suspends a task until its callback is called; the listener belongs to the task's frame and ends
 * with it.
 */
#include "game/framework/UntilRaised.h"

#include "engine/tasks/Owner.h"

namespace Velmora {

FrameTask coUntilCalled(std::function<void(const TaskHost& owner, Answer<>::Giver call)> subscribe) {
  struct Listener : Owner {};
  const Owned<Listener> listener = MakeOwned<Listener>();
  Answer<> called;
  subscribe(*listener, called.Callback());
  co_await called;
}

}  // namespace Velmora
