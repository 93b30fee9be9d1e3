/*
 * Gives a renderer a gradient of two colours and moves both ends together to new ones. The default
 * pair is kept in the component, the pair being shown in the renderer, and fades work on the
 * latter.
 */
#include "game/fx/meshes/GradientController.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {

void GradientController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&GradientController::setOnAwake, &GradientController::direction,
               &GradientController::startColor, &GradientController::endColor>();
}

void GradientController::Awake() {
  Component::Awake();
  if (setOnAwake) RefreshGradient();
}

void GradientController::SetGradient(Direction towards, Color start, Color end, bool overrideDefault) {
  // Stored even if there is nothing to show it on.
  if (overrideDefault) startColor = start, endColor = end;
  if (const Ref<Renderer> shown = Object()->Get<Renderer>()) shown->gradient = {towards, start, end};
}

void GradientController::SwitchToGradient(Color targetStartColor, Color targetEndColor, float time) {
  const Ref<Renderer> shown = Object()->Get<Renderer>();
  if (!shown) return;
  // The tweens need a gradient to start from, and `value()` would throw without one; the default
  // is laid down first.
  if (!shown->gradient) RefreshGradient();
  shown->gradient->direction = direction;
  // An earlier fade would go on writing the same two colours.
  fade.Stop();
  fade = Together({
      TweenTo(
          shown, [](Renderer& r) -> Color& { return r.gradient.value().start; }, targetStartColor, time,
          Ease::Linear),
      TweenTo(
          shown, [](Renderer& r) -> Color& { return r.gradient.value().end; }, targetEndColor, time,
          Ease::Linear),
  });
}

}  // namespace Velmora
