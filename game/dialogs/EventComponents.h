#pragma once
#include "engine/scene/SceneEvent.h"

namespace Velmora {

// Connect templates with what goes on in the game, without code of their own.

/// Tells its neighbours when the view is locked and unlocked. No template uses it yet.
class ViewEventListenerInvoker : public Component {
 public:
  static void Describe(ClassTable& table);
  SceneEvent lockedViewResponse, unlockedViewResponse;
  void Awake() override;
};

/// For buttons that close the dialog that is open. No template uses it yet.
class CloseDialogUtility : public Component {
 public:
  static void Describe(ClassTable& table);
  void CloseDialog();
};

}  // namespace Velmora
