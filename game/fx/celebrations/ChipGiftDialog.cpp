/*
 * Closes a gift dialog in a fixed order on real time, each step waiting for the one before: body,
 * chips, mask, then the base's own closing.
 */
#include "game/fx/celebrations/ChipGiftDialog.h"

#include "engine/draw/Renderer.h"
#include "engine/motion/Tween.h"
#include "game/framework/time/TimeManager.h"
#include "game/fx/celebrations/ChipPurchaseEffect.h"

namespace Velmora {

FrameTask ChipGiftDialog::coAnimateOut() {
  TimeManager::PauseGameTime(false);
  co_await ScaleTo(bodyTransform, 0, SCALE_SECONDS, Ease::BackIn).OnRealTime();
  // The member is emptied before the wait, so a second call can't send the same chips off again.
  if (effect) co_await std::exchange(effect, {})->FlyChipsOff(true);
  co_await FadeTo(alphaMaskSprite, 0, 2 * SCALE_SECONDS, Ease::Linear).OnRealTime();
  co_await Dialog::coAnimateOut();
}

}  // namespace Velmora
