/*
 * Runs a task and, beside it, a second one that awaits its end and then destroys the object.
 */
#include "game/framework/scene/SelfDestructingRunnerBehaviour.h"

namespace Velmora {

TaskHandle SelfDestructingRunnerBehaviour::Run(FrameTask task) {
  const TaskHandle running = StartTask(std::move(task));
  StartTask(coDestroyAfter(running));
  return running;
}

FrameTask SelfDestructingRunnerBehaviour::coDestroyAfter(TaskHandle task) {
  co_await task;
  Destroy(Object());
}

}  // namespace Velmora
