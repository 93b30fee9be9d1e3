/*
 * Moves a card's "Parallax" layers sideways against a drag, swings them together with the card,
 * and brings them back. Build collects the layers once, so the motions work on nothing until it
 * has run. Each motion starts from or ends at the layer's configured anchor offset, not its
 * current place, so repeated drags add no drift.
 */
#include "game/menus/decorators/ParallaxerDecoratorController.h"

#include "game/framework/config/CommonConfig.h"
#include "game/fx/motion/TweenEffects.h"
#include "game/menus/MenuCard.h"

namespace Velmora {
namespace {

/// A drag of so many units shifts the layers by so many, and a longer one no further.
constexpr float MAX_PARALLAX_FACTOR = 300, MAX_PARALLAX_X_OFFSET = 40;
constexpr float JIGGLE_DURATION = 0.333f, CARD_JIGGLE_OFFSET = 20, ITEM_JIGGLE_OFFSET = 30,
                ITEM_DELAY = 0.03f;

Vector3 RestOf(Ref<IDecoratorBuilder> layer) {
  return layer->AssociatedDecorator().decoTransform.anchorOffset;
}

}  // namespace

void ParallaxerDecoratorController::Build() {
  layers = card->GetDecoratorsWithTrait("Parallax");
  SetState(DecoratorState::Ready);
}

void ParallaxerDecoratorController::DoParallax(Vector2 dragOffset) {
  // The minus sign moves layers against the drag: 150 units give -20, and 600 are clamped to the
  // full -40.
  const float shift = -std::clamp(dragOffset.x / MAX_PARALLAX_FACTOR, -1.0f, 1.0f) * MAX_PARALLAX_X_OFFSET;
  for (const Ref<IDecoratorBuilder>& layer : layers) {
    if (const Ref<SceneObject> object = layer->GetDecoratorObject())
      object->SetLocalX(RestOf(layer).x + shift);
  }
}

void ParallaxerDecoratorController::DoJiggleParallax(float direction, float durationFactor) {
  const float seconds = CommonConfig::MasterAnimationTuner(JIGGLE_DURATION * durationFactor);
  // The factor scales distance as well as time, while direction gives only the sign; a direction
  // of 0 swings like a positive one.
  const float swing = direction < 0 ? -durationFactor : durationFactor;
  TweenEffects::JiggleTransform(Object(), Object()->LocalPosition(), {swing * CARD_JIGGLE_OFFSET, 0, 0},
                                seconds, Ease::ExpoIn);
  for (const Ref<IDecoratorBuilder>& layer : layers) {
    TweenEffects::JiggleTransform(layer->GetDecoratorObject(), RestOf(layer),
                                  {swing * ITEM_JIGGLE_OFFSET, 0, 0}, seconds, Ease::ExpoIn, ITEM_DELAY);
  }
}

void ParallaxerDecoratorController::UndoParallax(float duration) {
  // A zero drag means a shift of 0, which puts each layer back at once without a tween.
  if (duration <= 0) return DoParallax({});
  for (const Ref<IDecoratorBuilder>& layer : layers)
    MoveTo(layer->GetDecoratorObject(), RestOf(layer), duration);
}

}  // namespace Velmora
