#pragma once
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BlackjackSubView;

/// Keeps what a swing has unlocked until that swing is over, and then presents it.
class BJDialogController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Init(Ref<BlackjackSubView> page) { table = page; }

  bool hasSeatBecomeUnlocked = false;
  std::optional<int> unlockedRoomId;

  /// Answers whether there were any.
  bool QueueUnlocks();
  /// When it is new to the player, and the button for it is there.
  FrameTask coTeachAutoBet();

 private:
  void SetupSeatUnlockChoreography();
  void SetupRoomUnlockFlow();
  FrameTask coSeatUnlocked();

  Ref<BlackjackSubView> table;
};

}  // namespace Velmora
