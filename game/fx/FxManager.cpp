#include "game/fx/FxManager.h"

namespace Velmora {

TaskHandle FxManager::SpawnFX(Ref<IManagedFx> fx, const std::string& groupName) {
  Ref<FxCoroutainer>& group = groups[groupName];
  if (!group) group = NewObject("Fxgroup_" + groupName, Object())->Add<FxCoroutainer>();
  group->playing.push_back(fx);
  return group->StartTask(coPlay(fx, group));
}

FrameTask FxManager::coPlay(Ref<IManagedFx> fx, Ref<FxCoroutainer> group) {
  if (fx) co_await fx->Play();
  if (fx) co_await fx->CleanUp();
  std::erase(group->playing, fx);
  if (group->playing.empty()) Destroy(group->Object());
}

FrameTask FxManager::StopFXGroup(std::string groupName) {
  const Ref<FxCoroutainer> group = std::exchange(groups[groupName], nullptr);
  if (!group) co_return;
  const std::vector<Ref<IManagedFx>> stopped = group->playing;
  Destroy(group->Object());
  for (const Ref<IManagedFx>& fx : stopped) {
    if (fx) co_await fx->CleanUp();
  }
}

}  // namespace Velmora
