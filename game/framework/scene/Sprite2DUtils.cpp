/*
 * Helpers for renderers, sprites and texts that keep no state of their own between calls. The
 * fades are frame tasks that go on over many frames, so what they work on can vanish meanwhile.
 * The sorting and mask helpers change a whole subtree at once, inactive objects included.
 */
#include "game/framework/scene/Sprite2DUtils.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/draw/sprites/SpriteMask.h"
#include "engine/motion/Tween.h"
#include "engine/tasks/FrameTask.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

FrameTask Sprite2DUtils::Fade(Ref<Renderer> sprite, float targetAlpha, float fadeTime, int fadeIntervals,
                              std::function<void()> callback) {
  if (!sprite) co_return;
  // Taken once before the first wait: changes to the colour during the fade are overwritten.
  const Color color = sprite->color;
  co_await NextFrame();
  // Keeps the step from 1 to 255. No intervals would divide by zero, and more than 255 would give
  // a step of 0 that never ends the loop.
  const int intervals = std::clamp(fadeIntervals, 1, 255);
  const int step = 255 / intervals, from = int(color.a * 255), to = int(std::lround(targetAlpha * 255));
  for (int done = 0; fadeTime > 0 && done <= std::abs(to - from) && from != to; done += step) {
    // The renderer can go during a wait; the fade then ends here without the callback.
    if (!sprite) co_return;
    sprite->color = color.WithAlpha(float(to > from ? from + done : from - done) / 255);
    // A paused game doesn't keep a fade from its end.
    const float scale = World::Get().clock.scale;
    if (scale > 0) co_await GameSeconds(fadeTime / float(intervals) * scale);
  }
  // Whole steps can miss the target: with 10 intervals the step is 25, and a fade from 255 to 0
  // stops at 5. This sets the exact value, also where the loop was skipped.
  if (sprite) sprite->color = color.WithAlpha(targetAlpha);
  if (callback) callback();
}

FrameTask Sprite2DUtils::ShaderBasedAlphaTweenTo(Ref<Renderer> renderer, float alpha, float duration) {
  // A material without "_Alpha" starts from 1. Only this renderer's override is written.
  co_await TweenTo(
      renderer, [](Renderer& r) { return r.MaterialNumber("_Alpha").value_or(1); },
      [](Renderer& r, float now) { r.overrides.Set("_Alpha", now); }, alpha, duration, Ease::Linear);
}

std::string Sprite2DUtils::InColor(Ref<Sprite> sprite, std::string_view color) {
  if (!sprite || !sprite->collection) return {};
  // Replaces what follows the last underscore. Without one, rfind gives npos, which wraps to 0
  // with the added 1, so the colour becomes the whole name.
  const std::string name = sprite->sprite.substr(0, sprite->sprite.rfind('_') + 1).append(color);
  return sprite->collection->Find(name) ? name : std::string();
}

void Sprite2DUtils::SetSortingOrderRecursively(Ref<SceneObject> object, int by, SortingLayer sortingLayer) {
  if (!object) return;
  for (const Ref<Renderer>& renderer : object->AllBelow<Renderer>(Inactive::Include)) {
    renderer->sortingLayer = sortingLayer;
    // Adding keeps the order of the renderers among themselves, but a second call raises them
    // again.
    renderer->sortingOrder += by;
  }
}

void Sprite2DUtils::SetMaskInteraction(Ref<SceneObject> object, MaskInteraction interaction) {
  if (!object) return;
  for (const Ref<Sprite>& sprite : object->AllBelow<Sprite>(Inactive::Include))
    sprite->overrides.Set(SpriteMask::INTERACTION, float(interaction));
}

void Sprite2DTextMeshUtils::SetTextInBounds(Ref<RichText> textMesh, std::string_view text, float width,
                                            float height) {
  if (!textMesh) return KQLog::LogError("The passed text mesh was null");
  // Cut by code points, so that no character of several bytes is split.
  std::u32string shown = CodePoints(text);
  const std::size_t length = shown.size();
  const auto fits = [&] {
    const Vector2 size = textMesh->SizeOf(FromCodePoints(shown));
    return size.x <= width && size.y <= height;
  };
  while (!shown.empty() && !fits()) shown.pop_back();
  // The last two characters that fit give way to the dots: "Congrat" becomes "Congr...". Where
  // nothing fits, the dots stand alone.
  if (shown.size() < length) shown.replace(shown.size() - std::min<std::size_t>(2, shown.size()), 2, U"...");
  textMesh->text = FromCodePoints(shown);
}

}  // namespace Velmora
