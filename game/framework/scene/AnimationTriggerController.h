#pragma once
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Velmora {

class Animator;

/// An animation state to play on some animator.
struct AnimationTrigger {
  static void Describe(ClassTable& table);
  std::string animationStateToTrigger;
  Ref<Animator> animatorToRunTriggerOn;
  bool runOnEnable = false;
};

/// Plays animations when it is switched on, and others by their number.
class AnimationTriggerController : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<AnimationTrigger> triggers;

  virtual void RunTrigger(int triggerIndex);
  void OnEnable() override;
};

}  // namespace Velmora
