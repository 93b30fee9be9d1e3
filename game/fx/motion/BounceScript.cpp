/*
 * Swells an object and moves it to another layer and place, then puts it back. Bounces may
 * overlap, so `running` counts them: the first saves the layer and the last restores it, while
 * each takes back its own offset.
 */
#include "game/fx/motion/BounceScript.h"

#include "engine/motion/Tween.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

constexpr float SWELL_SECONDS = 0.2f, SECONDS_BETWEEN = 0.5f;

}  // namespace

void BounceScript::Bounce(int newLayer, float scale, Vector3 offset, float shownTime) {
  const double now = GameTime();
  if (!lastTime) originalScale = Object()->LocalScale();
  // A refused call doesn't renew `lastTime`: of calls at 0, 0.3 and 0.6 seconds, the third bounces
  // again.
  if (lastTime && now - *lastTime <= SECONDS_BETWEEN) return Object()->SetLocalScale(originalScale);
  lastTime = now;
  StartTask(coBounce(newLayer, scale, offset, shownTime));
}

FrameTask BounceScript::coBounce(int newLayer, float scale, Vector3 offset, float shownTime) {
  if (running++ == 0) originalLayer = Object()->layer;
  Object()->SetLayerBelow(newLayer);
  Object()->MoveOnOwnAxes(offset);
  lifted += offset;
  co_await ScaleTo(Object(), originalScale * scale, SWELL_SECONDS, Ease::Linear);
  // Not awaited: the shrinking runs during the wait below, which is longer by its length.
  ScaleTo(Object(), originalScale, SWELL_SECONDS, Ease::Linear);
  co_await GameSeconds(shownTime + SWELL_SECONDS);
  if (--running == 0) Object()->SetLayerBelow(originalLayer);
  Object()->MoveOnOwnAxes(-offset);
  lifted -= offset;
}

void BounceScript::OnDisable() {
  if (std::exchange(running, 0) > 0) {
    Object()->SetLayerBelow(originalLayer);
    Object()->MoveOnOwnAxes(-std::exchange(lifted, {}));
    ScaleTo(Object(), originalScale, SWELL_SECONDS, Ease::Linear);
  }
  Component::OnDisable();
}

}  // namespace Velmora
