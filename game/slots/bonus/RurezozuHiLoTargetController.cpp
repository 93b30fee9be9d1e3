/*
 * Switches, colours and folds the pair of targets above one card. `init` finds both and must run
 * before the other methods, which work on the stored pair. Enabling concerns both targets at once,
 * while a shot treats them differently: the one hit keeps its colour and shows its hole, the other
 * shrinks to no height.
 */
#include "game/slots/bonus/RurezozuHiLoTargetController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "game/slots/bonus/RurezozuBonus.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr Vector3 UPRIGHT{1.2f, 1.2f, 1.2f}, SHOT{1.2f, 1, 1.2f}, FOLDED{1.2f, 0, 1.2f};
constexpr Color GREY{0.5f, 0.5f, 0.5f, 1};
constexpr float FOLD_SECONDS = 0.25f;

FrameTask coShoot(Ref<SceneObject> button) {
  co_await RurezozuBonus::coAdd("Prefabs/HiloBonus/GunshotEffect", button, {0, 0, -5});
}

}  // namespace

void RurezozuHiLoTargetController::init(Ref<SceneObject> page) {
  high = Object()->Find("Higher");
  low = Object()->Find("Lower");
  for (const Ref<SceneObject>& target : {high, low}) {
    target->SetLocalScale(UPRIGHT);
    target->FirstBelow<ScalingButton>()->targetObject = page;
  }
  SetTargetsEnabled(false);
}

void RurezozuHiLoTargetController::SetTargetsEnabled(bool enable) {
  for (const Ref<SceneObject>& target : {high, low}) {
    const Ref<ScalingButton> button = target->FirstBelow<ScalingButton>();
    button->SetButtonEnabled(enable);
    button->Object()->FirstBelow<Sprite>()->color = enable ? Color() : GREY;
    target->Find("Glow")->SetActive(enable);
  }
}

void RurezozuHiLoTargetController::hideTargets() {
  high->SetLocalScale(FOLDED);
  low->SetLocalScale(FOLDED);
}

void RurezozuHiLoTargetController::SetTargetShot(bool isHigh, bool pastAction) {
  // This greys both pictures, so it has to come before the hit one gets its colour back.
  SetTargetsEnabled(false);
  const Ref<SceneObject> hit = isHigh ? high : low, button = hit->FirstBelow<RurezozuTarget>()->Object();
  button->FirstBelow<Sprite>()->color = Color();
  button->Find("Hole")->SetActive(true);
  // A shot restored from an earlier session skips only the gunshot; the hole and the folding are
  // the same.
  if (!pastAction) StartTask(coShoot(button));
  ScaleTo(hit, SHOT, FOLD_SECONDS);
  ScaleTo(isHigh ? low : high, FOLDED, FOLD_SECONDS);
}

}  // namespace Velmora
