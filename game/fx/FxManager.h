#pragma once
#include <map>

#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// An effect that is played in a group of the `FxManager`.
class IManagedFx {
 public:
  virtual ~IManagedFx() = default;
  /// The effect is complete when the task ends.
  virtual FrameTask Play() = 0;
  virtual FrameTask CleanUp() = 0;
};

/// A group of effects, whose tasks run on it.
class FxCoroutainer : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  std::vector<Ref<IManagedFx>> playing;
};

/// Plays effects in named groups, which can be stopped as one. A group is there as long as it has effects.
/// The game doesn't use it yet.
class FxManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<FxManager> GetInstance() { return Manager::GetInstance<FxManager>(); }

  /// The task ends when the effect is complete and cleaned up.
  TaskHandle SpawnFX(Ref<IManagedFx> fx, const std::string& groupName);
  /// Cleans it up, unless that was done.
  FrameTask RemoveFX(Ref<IManagedFx> fx);
  FrameTask StopFXGroup(std::string groupName);

 private:
  FrameTask coPlay(Ref<IManagedFx> fx);

  std::map<std::string, Ref<FxCoroutainer>> groups;
};

}  // namespace Velmora
