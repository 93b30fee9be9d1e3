/*
 * Draws a meter by resizing sprites: the progress, held from 0 to 1, times the full width gives
 * the length of the fill and of its flash copy. Awake finds the children and measures them as the
 * template drew them; later changes of width pass through SetMeterWidth, which ends in
 * SetProgressMeter. Children that are missing are skipped. Tweening and blinking are tasks that
 * run on over several frames.
 */
#include "game/ui/ProgressBarController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/framework/scene/Sprite2DUtils.h"

namespace Velmora {

void ProgressBarController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ProgressBarController::MeterPixelWidth>();
}

void ProgressBarController::Awake() {
  Component::Awake();
  background = Object()->Find<Sprite>("ProgressBarBG");
  fill = Object()->Find<Sprite>("ProgressFill");
  flash = Object()->Find<Sprite>("ProgressFlash");
  highlight = Object()->Find<Sprite>("ProgressHilite");
  if (flash) flash->Object()->SetActive(false);
  if (!fill) return;
  // Without a shape this stays 0, and a short fill is then never squeezed.
  if (const SpriteShape* shape = fill->Shape()) narrowest = shape->left + shape->right;
  const float drawn = fill->Size().x;
  // Measured before SetMeterWidth changes the sizes. A background of 210 around a fill of 200
  // gives 10, so a meter set to 300 later gets a background of 310.
  if (background) border = background->Size().x - drawn;
  SetMeterWidth(MeterPixelWidth > 0 ? MeterPixelWidth : drawn);
}

std::vector<Ref<Sprite>> ProgressBarController::Sprites() const {
  std::vector<Ref<Sprite>> sprites{background, highlight, fill, flash};
  std::erase_if(sprites, [](const Ref<Sprite>& sprite) { return !sprite; });
  return sprites;
}

void ProgressBarController::SetMeterWidth(float width) {
  MeterPixelWidth = std::max(width, narrowest);
  for (const Ref<Sprite>& sprite : {background, highlight}) {
    if (sprite) sprite->size.x = MeterPixelWidth + (sprite == background ? border : 0);
  }
  // The fill's length depends on the width, so the progress it already has is applied anew.
  SetProgressMeter(percentProgress);
}

void ProgressBarController::SetProgressMeter(float progress) {
  percentProgress = std::clamp(progress, 0.0f, 1.0f);
  const float length = percentProgress * MeterPixelWidth;
  for (const Ref<Sprite>& sprite : {fill, flash}) {
    if (!sprite) continue;
    // With narrowest 20 and a width of 200, a progress of 0.05 asks for a length of 10: the size
    // stays 20 and the scale becomes 0.5.
    sprite->size.x = std::max(length, narrowest);
    // A shorter one is squeezed, so that it still has round ends.
    sprite->scale.x = narrowest > 0 ? std::min(1.0f, length / narrowest) : 1;
  }
}

FrameTask ProgressBarController::TweenMeterProgress(float endProgress, float duration) {
  const float from = percentProgress;
  const double begin = GameTime();
  // A duration of 0 skips the loop, so nothing is divided by it and the end value is set at once.
  for (double now = begin; now < begin + duration; now = GameTime()) {
    SetProgressMeter(Lerp(from, endProgress, float(now - begin) / duration));
    co_await NextFrame();
  }
  // The last turn of the loop lies before the end, so the exact end value is still to be set.
  SetProgressMeter(endProgress);
}

void ProgressBarController::SetMeterColorGradient(Color top, Color bottom) {
  if (!fill) return;
  fill->gradient = ColorGradient{.start = top, .end = bottom};
  // An empty name means there is nothing to change to, and the fill keeps its sprite.
  if (const std::string white = Sprite2DUtils::InColor(fill, "white"); !white.empty()) fill->sprite = white;
}

void ProgressBarController::SetMeterFlashColor(Color color) {
  if (flash) flash->color = color;
}

void ProgressBarController::SetProgressBarAlpha(float alpha) {
  for (const Ref<Sprite>& sprite : Sprites()) sprite->color.a = alpha;
}

void ProgressBarController::TweenProgressBarAlpha(float alpha, float seconds) {
  for (const Ref<Sprite>& sprite : Sprites()) FadeTo(sprite, alpha, seconds, Ease::Linear).OnRealTime();
}

void ProgressBarController::FlashMeter(int flashes, float duration) {
  ReplaceTask(flashing, coFlashMeter(flashes, duration));
}

FrameTask ProgressBarController::coFlashMeter(int flashes, float duration) {
  if (!flash) co_return;
  const Ref<SceneObject> light = flash->Object();
  light->SetActive(false);
  co_await NextFrame();
  // Even turns light it, odd ones darken it: 3 flashes in 1.2 seconds make 6 turns of 0.2 seconds.
  // With 0 flashes there is no turn, hence no division by zero.
  for (int turn = 0; turn < 2 * flashes; ++turn) {
    light->SetActive(turn % 2 == 0);
    co_await GameSeconds(duration / float(2 * flashes));
  }
  light->SetActive(false);
}

}  // namespace Velmora
