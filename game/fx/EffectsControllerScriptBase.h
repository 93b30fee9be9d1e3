#pragma once
#include "engine/scene/Component.h"
#include "engine/tasks/Callback.h"

namespace Velmora {

/// An effect that is over after a time. That time stands still while the game is paused, unless its object is
/// on real time (`UnpausableEffect`).
class EffectsControllerScriptBase : public Component {
 public:
  static void Describe(ClassTable& table);

  /// In seconds; 0 or less: for ever.
  float LifeTime = 15;
  /// Called once.
  Callback<> OnCompleteCallback;
  bool DestroyOnCompletion = true;

  void ResetStartTime() { age = 0; }

  void Update() override;

 protected:
  /// Each frame; overrides end with their base's.
  virtual void controllerUpdate();

  /// Seconds since its start.
  float age = 0;
};

}  // namespace Velmora
