#pragma once
#include "engine/motion/Tween.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Ready-made chains of tweens on an object's local position.
struct TweenEffects {
  /// Overshoots by the offset, swings back by twice as much, and comes to rest.
  static Tween BounceTransform(Ref<SceneObject> object, Vector3 targetPosition, Vector3 bounceOffset,
                               float moveDuration, float bounceDuration, Ease moveEase, Ease bounceOutEase,
                               Ease bounceInEase);
  static Tween BounceTransformRealTime(Ref<SceneObject> object, Vector3 targetPosition, Vector3 bounceOffset,
                                       float moveDuration, float bounceDuration, Ease moveEase,
                                       Ease bounceOutEase, Ease bounceInEase);
  /// Swings out from where it stands, then ever less around the target.
  static Tween JiggleTransform(Ref<SceneObject> object, Vector3 targetPosition, Vector3 jiggleOffset,
                               float jiggleDuration, Ease ease, float delay = 0);
};

/// Goes a growing part of the remaining way in each step, and so ends near its target rather than on it.
struct Tweener {
  static FrameTask MoveTo(Ref<SceneObject> subject, Vector3 targetLocation, float time,
                          Callback<> complete = {});
  static FrameTask ScaleTo(Ref<SceneObject> subject, Vector3 targetScale, float time,
                           Callback<> complete = {});
};

}  // namespace Velmora
