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

  void Write(const AnimationTrack& track, float time) const;

 private:
  void UseObject(Ref<SceneObject> object, const AnimationTrack& track);
  void UseField(Ref<SceneObject> object, const AnimationTrack& track);

  LifeId life;
  std::function<void(const TweenNumbers&)> write;
  /// Instead, when it is a text.
  std::string* text = nullptr;
};

}  // namespace Velmora
