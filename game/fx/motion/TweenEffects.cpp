/*
 * Offers two ways to move an object in its parent's space. TweenEffects builds sequences of tweens
 * and hands them back to the caller; Tweener runs tasks that step the object themselves and then
 * call back.
 */
#include "game/fx/motion/TweenEffects.h"

#include "engine/world/World.h"

namespace Velmora {

Tween TweenEffects::BounceTransform(Ref<SceneObject> object, Vector3 targetPosition, Vector3 bounceOffset,
                                    float moveDuration, float bounceDuration, Ease moveEase,
                                    Ease bounceOutEase, Ease bounceInEase) {
  // With a target of 10 and an offset of 2, the object goes to 12, then 6, then 10; the two swings
  // share `bounceDuration` equally.
  return InSequence({
      MoveTo(object, targetPosition + bounceOffset, moveDuration, moveEase),
      MoveTo(object, targetPosition - bounceOffset * 2, bounceDuration / 2, bounceOutEase),
      MoveTo(object, targetPosition, bounceDuration / 2, bounceInEase),
  });
}

Tween TweenEffects::BounceTransformRealTime(Ref<SceneObject> object, Vector3 targetPosition,
                                            Vector3 bounceOffset, float moveDuration, float bounceDuration,
                                            Ease moveEase, Ease bounceOutEase, Ease bounceInEase) {
  return BounceTransform(object, targetPosition, bounceOffset, moveDuration, bounceDuration, moveEase,
                         bounceOutEase, bounceInEase)
      .OnRealTime();
}

Tween TweenEffects::JiggleTransform(Ref<SceneObject> object, Vector3 targetPosition, Vector3 jiggleOffset,
                                    float jiggleDuration, Ease ease, float delay) {
  // The position is read below while the chain is built, so an empty object has to be caught here.
  // It is also the position before `delay`, not after it.
  if (!object) return {};
  // The four parts take 1, 1/2, 1/3 and 1/4 of `jiggleDuration`: for 1.2 seconds that makes 2.5 in
  // all, plus the delay.
  return InSequence({
      MoveTo(object, object->LocalPosition() + jiggleOffset, jiggleDuration, ease).After(delay),
      MoveTo(object, targetPosition - jiggleOffset / 4, jiggleDuration / 2, ease),
      MoveTo(object, targetPosition + jiggleOffset / 10, jiggleDuration / 3, ease),
      MoveTo(object, targetPosition, jiggleDuration / 4, ease),
  });
}

FrameTask Tweener::MoveTo(Ref<SceneObject> subject, Vector3 targetLocation, float time, Callback<> complete) {
  for (float elapsed = 0; subject && elapsed < time;) {
    // The fraction applies to what is left of the way. With a time of 1 and steps of 0.25 it is 0,
    // 0.25, 0.5 and 0.75, which leaves about 9% of the distance.
    subject->SetLocalPosition(Lerp(subject->LocalPosition(), targetLocation, elapsed / time));
    elapsed += World::Get().clock.gameStep;
    co_await NextFrame();
  }
  // Also reached when the subject is gone or `time` is 0 or less, so a call doesn't prove that the
  // target was neared.
  complete();
}

FrameTask Tweener::ScaleTo(Ref<SceneObject> subject, Vector3 targetScale, float time, Callback<> complete) {
  for (float elapsed = 0; subject && elapsed < time; elapsed += float(FIXED_STEP_SECONDS)) {
    subject->SetLocalScale(Lerp(subject->LocalScale(), targetScale, elapsed / time));
    co_await FixedStep();
  }
  complete();
}

}  // namespace Velmora
