/*
 * Runs each effect as a task on its group's object, while the clean-up runs on the manager. An
 * effect's place in `playing` decides who cleans it up: whoever takes it off the list does so, and
 * the other finds nothing left to do.
 */
#include "game/fx/FxManager.h"

namespace Velmora {

TaskHandle FxManager::SpawnFX(Ref<IManagedFx> fx, const std::string& groupName) {
  Ref<FxCoroutainer>& group = groups[groupName];
  if (!group) group = NewObject("Fxgroup_" + groupName, Object())->Add<FxCoroutainer>();
  group->playing.push_back(fx);
  return group->StartTask(coPlay(fx));
}

FrameTask FxManager::coPlay(Ref<IManagedFx> fx) {
  if (fx) co_await fx->Play();
  // Not on the group, which another effect may end meanwhile.
  co_await StartTask(RemoveFX(fx));
}

FrameTask FxManager::RemoveFX(Ref<IManagedFx> fx) {
  Ref<FxCoroutainer> group;
  for (const auto& [name, known] : groups) {
    // Erases every entry of this effect, so one that was spawned twice in a group is cleaned up
    // once.
    if (known && std::erase(known->playing, fx)) group = known;
  }
  if (group && fx) co_await fx->CleanUp();
  co_await NextFrame();
  // Looked at only after a frame, as a new effect may have joined the group during the waits.
  if (group && group->playing.empty()) Destroy(group->Object());
}

FrameTask FxManager::StopFXGroup(std::string groupName) {
  // Taken out of the map first, so that a spawn during the clean-up makes a new group and
  // `RemoveFX` no longer finds the old one.
  const Ref<FxCoroutainer> group = std::exchange(groups[groupName], nullptr);
  if (!group) co_return;
  // Copied, because the list goes with the group that is destroyed next.
  const std::vector<Ref<IManagedFx>> stopped = group->playing;
  Destroy(group->Object());
  for (const Ref<IManagedFx>& fx : stopped) {
    if (fx) co_await fx->CleanUp();
  }
}

}  // namespace Velmora
