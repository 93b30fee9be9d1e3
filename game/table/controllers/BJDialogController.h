#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BlackjackSubView;

/// Presents what the player has unlocked, between two swings.
class BJDialogController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Init(Ref<BlackjackSubView> page) { table = page; }

  /// Seats and rooms that he hasn't been told of yet, at this table or at one before. Answers whether there
  /// were any.
  bool QueueUnlocks();
  /// At once, if one has been opened, and until its dialog has closed.
  FrameTask coShowRoomUnlock();
  /// When it is new to the player, and the button for it is there.
  FrameTask coTeachAutoBet();

 private:
  void SetupSeatUnlockChoreography();
  FrameTask coSeatUnlocked();

  Ref<BlackjackSubView> table;
};

}  // namespace Velmora
