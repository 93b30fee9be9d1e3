#pragma once
#include <string>

#include "game/fx/celebrations/EffectsControllerBase.h"

namespace Velmora {

class Popsicle;

/// A token that waits a moment on its symbol, flies to the meter of free spins and bursts there.
class DooberFlyScript : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// From where it is to a place of the world. The panel takes no Bet Max until the token has gone.
  void InitParams(Vector3 destination, Ref<SceneObject> burstTemplate, Ref<Popsicle> panel);
  void OnDestroy() override;

 protected:
  /// The way itself, at its own depth.
  virtual FrameTask MoveToPosition(Vector3 landing);

 private:
  FrameTask coFly(Vector3 destination, Ref<SceneObject> burstTemplate);

  Ref<Popsicle> currentPopsicle;
};

/// Launches a machine's tokens.
class FreeSpinDooberController : public EffectsControllerBase {
 public:
  static void Describe(ClassTable& table) { EffectsControllerBase::Describe(table); }

  /// One from each symbol.
  FrameTask CreateFreeSpinDooberEffect(Ref<SceneObject> meter, std::vector<Ref<SceneObject>> symbols,
                                       std::string gameName, Ref<Popsicle> panel);
};

}  // namespace Velmora
