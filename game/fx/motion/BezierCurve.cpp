/*
 * Moves an object along a cubic curve through a tween, or puts it at the end at once when the
 * duration is zero or less.
 */
#include "game/fx/motion/BezierCurve.h"

#include "engine/motion/Tween.h"

namespace Velmora {

FrameTask BezierCurve::BezierAnimation(Ref<SceneObject> target, float duration, Vector3 endPos,
                                       Vector3 control1, Vector3 control2, Ease easing) {
  if (duration > 0) {
    co_await MoveWorldAlong(target, {target->WorldPosition(), control1, control2, endPos}, duration, easing);
  } else {
    target->SetWorldPosition(endPos);
  }
}

}  // namespace Velmora
