#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Runs one task on an object that exists for it alone, and ends the object with it:
/// `NewObject("Download")->Add<SelfDestructingRunnerBehaviour>()->Run(coDownload());`
/// The game doesn't use it yet.
class SelfDestructingRunnerBehaviour : public Component {
 public:
  TaskHandle Run(FrameTask task);

 private:
  FrameTask coDestroyAfter(TaskHandle task);
};

}  // namespace Velmora
