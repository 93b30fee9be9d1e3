#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace Velmora {

/// Queues a dialog when its object wakes or is switched on.
class LaunchDialog : public Component {
 public:
  static void Describe(ClassTable& table);

  bool launchOnAwake = false, launchOnEnable = false;
  std::string bundleName = "main", dialogPath;

  void Awake() override;
  void OnEnable() override;
  void AddDialogToChoreographyQueue();
};

}  // namespace Velmora
