#pragma once
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/collectibles/views/CollectibleViews.h"

namespace Velmora {

class BlackjackSubView;

/// Keeps what a swing has unlocked until that swing is over, and then presents it.
class BJDialogController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Init(Ref<BlackjackSubView> page) { table = page; }

  bool hasSeatBecomeUnlocked = false;
  std::optional<int> unlockedRoomId;
  /// What the last completed set has paid.
  SetAwards roomUnlockAwards;

  /// Answers whether there were any.
  bool QueueUnlocks();
  /// At once, if one has been opened, and until its dialog has closed.
  FrameTask coShowRoomUnlock();
  /// When it is new to the player, and the button for it is there.
  FrameTask coTeachAutoBet();

 private:
  void SetupSeatUnlockChoreography();
  FrameTask coPresentRoom(int roomId);
  FrameTask coSeatUnlocked();

  Ref<BlackjackSubView> table;
};

}  // namespace Velmora
