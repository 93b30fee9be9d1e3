#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace Velmora {

/// Queues a dialog when its object wakes or is switched on. No template uses it yet.
class LaunchDialog : public Component {
 public:
  static void Describe(ClassTable& table);

  bool launchOnAwake = false, launchOnEnable = false;
  std::string bundleName = "main", dialogPath;

  void Awake() override;
  void OnEnable() override;
  void AddDialogToChoreographyQueue() { AddDialogToChoreographyQueueInState(-1); }
  /// One of the dialog's `DialogStates`; any other number leaves the one that it begins with.
  void AddDialogToChoreographyQueueInState(int state);
};

}  // namespace Velmora
