#pragma once
#include "engine/motion/Tween.h"

namespace Velmora {

struct AnimationTrack;

/// A value of the scene that was found by the names in an animation, ready to be written each frame.
class AnimatedValue {
 public:
  AnimatedValue() = default;
  /// Throws `std::runtime_error` with what is missing.
  AnimatedValue(Ref<SceneObject> animated, const AnimationTrack& track);

  bool IsAlive() const { return Lives::IsAlive(life); }
  void Write(const TweenNumbers& value) const {
    if (IsAlive()) write(value);
  }

 private:
  void UseObject(Ref<SceneObject> object, const AnimationTrack& track);
  void UseField(Ref<SceneObject> object, const AnimationTrack& track);

  LifeId life;
  std::function<void(const TweenNumbers&)> write;
};

}  // namespace Velmora
