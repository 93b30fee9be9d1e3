#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// A dialog's gift of chips among stars, which outlives the dialog to fly to the meter.
class ChipPurchaseEffectControllerScript : public Component {
 public:
  static void Describe(ClassTable& table);
  /// At a place of the world; it takes the stack out of its dialog. The rays lie so far behind that place.
  static Ref<ChipPurchaseEffectControllerScript> Create(Vector3 position, Ref<SceneObject> chipStack,
                                                        float raysDepth = 0);

  /// Its children are the chips.
  Ref<SceneObject> ChipStack;

  /// The chips carry no amount: the meter rolls to the balance. The effect ends a moment after the task.
  FrameTask FlyChipsOff(bool sendChipsToHUD, Callback<> complete = {});
};

/// Lets a sparkle circle round a stack of chips, before it and behind it.
class ChipPurchaseEffectScript : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> emitter;

  void Update() override;
};

}  // namespace Velmora
