#pragma once
#include <cstdint>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// A jackpot all over the screen: lights, confetti and a rain of chips, into which the amount rises.
class ProgressiveJackpotEffectController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Ends when the amount is on its way up.
  FrameTask Initialize(std::int64_t amount);
  /// What is in the air still comes down.
  FrameTask EndEffect();

 private:
  Ref<SceneObject> winText;
};

}  // namespace Velmora
