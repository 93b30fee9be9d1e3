/*
 * Gives renderers their own values for named material properties by writing to their `overrides`.
 * The setters change only the list `properties`; `UpdatePropertyBlock` carries it over to the
 * renderers. That happens on enabling, at the start, a frame after the children have changed, and
 * each frame in the mode `EveryFrame`. Disabling empties the overrides again, while the list keeps
 * its values for the next enabling.
 */
#include "game/framework/scene/MaterialOverrideController.h"

#include <fmt/format.h>

#include "engine/draw/Renderer.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/Log.h"

namespace Velmora {

void MaterialOverrideProperty::Describe(ClassTable& table) {
  table.Fields<&MaterialOverrideProperty::name, &MaterialOverrideProperty::type,
               &MaterialOverrideProperty::floatValue, &MaterialOverrideProperty::colorValue>();
}

void MaterialOverrideController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&MaterialOverrideController::properties, &MaterialOverrideController::refreshMode,
               &MaterialOverrideController::defaultColorPropertyName,
               &MaterialOverrideController::defaultAlphaPropertyName,
               &MaterialOverrideController::hasChildren>();
  table.Operations<&MaterialOverrideController::SetAlpha, &MaterialOverrideController::UpdatePropertyBlock>();
}

// Takes the first property with the default colour name, whatever its type, and white if there is
// none.
Color MaterialOverrideController::GetColor() const {
  for (const MaterialOverrideProperty& property : properties) {
    if (property.name == defaultColorPropertyName) return property.colorValue;
  }
  return Color::White();
}

void MaterialOverrideController::SetColor(Color color) {
  // Changes every property of that name, and adds none if the list has no such property.
  for (MaterialOverrideProperty& property : properties) {
    if (property.name == defaultColorPropertyName) property.colorValue = color;
  }
}

float MaterialOverrideController::GetAlpha() const {
  // The order of the list decides. If the colour with alpha 0.5 stands before the alpha property
  // with 1, the result is 0.5. With neither in the list it is 0.
  for (const MaterialOverrideProperty& property : properties) {
    if (property.name == defaultAlphaPropertyName) return property.floatValue;
    if (property.name == defaultColorPropertyName) return property.colorValue.a;
  }
  return 0;
}

void MaterialOverrideController::SetAlpha(float alpha) {
  // Sets the number and the colour's alpha alike, so `GetAlpha` returns the new value whichever of
  // them comes first.
  for (MaterialOverrideProperty& property : properties) {
    if (property.name == defaultAlphaPropertyName) property.floatValue = alpha;
    if (property.name == defaultColorPropertyName) property.colorValue.a = alpha;
  }
}

// Gathered anew on each call, so renderers that have come or gone since are accounted for.
// `inactive` matters only with `hasChildren`.
std::vector<Ref<Renderer>> MaterialOverrideController::Renderers(Inactive inactive) const {
  return hasChildren ? Object()->AllBelow<Renderer>(inactive) : Object()->All<Renderer>();
}

void MaterialOverrideController::UpdatePropertyBlock() {
  for (const Ref<Renderer>& renderer : Renderers()) {
    for (const MaterialOverrideProperty& property : properties) {
      // A renderer that has nothing under this name is passed over for this property; the others
      // in the list are still tried on it.
      if (!renderer->MaterialColor(property.name)) continue;
      switch (property.type) {
        case MaterialOverrideProperty::PropType::Float:
        // A range is written as a plain number; its limits are not checked here.
        case MaterialOverrideProperty::PropType::Range:
          renderer->overrides.Set(property.name, property.floatValue);
          break;
        case MaterialOverrideProperty::PropType::Color:
          renderer->overrides.Set(property.name, property.colorValue);
          break;
        case MaterialOverrideProperty::PropType::Vector:
        case MaterialOverrideProperty::PropType::TexEnv:
          // Nothing is set for these types. The warning comes for each renderer and property
          // concerned, and again with each update.
          LogWarning(fmt::format("Material property type {} not support yet.", NameOf(property.type)));
      }
    }
  }
}

void MaterialOverrideController::OnEnable() {
  Component::OnEnable();
  UpdatePropertyBlock();
}

void MaterialOverrideController::Start() {
  constexpr std::size_t MANY_RENDERERS = 10;
  Component::Start();
  // Eleven renderers bring the warning, ten do not. They are counted just once, here, without the
  // inactive ones.
  if (refreshMode == MaterialOverrideRefreshMode::EveryFrame && Renderers().size() > MANY_RENDERERS)
    LogWarning("Update material for too many Renderers everyframe may be slow!");
  // Carries over what was changed between enabling and the start.
  UpdatePropertyBlock();
}

void MaterialOverrideController::Update() {
  // In the other modes, a value changed later needs a call of `UpdatePropertyBlock`.
  if (refreshMode == MaterialOverrideRefreshMode::EveryFrame) UpdatePropertyBlock();
}

void MaterialOverrideController::OnDisable() {
  Component::OnDisable();
  // Inactive renderers are included because one may have received values while active and been
  // switched off since. All overrides of a renderer go, including any set from elsewhere.
  for (const Ref<Renderer>& renderer : Renderers(Inactive::Include)) renderer->overrides = {};
}

void MaterialOverrideController::OnChildrenChanged() {
  Component::OnChildrenChanged();
  // While inactive no task is needed, as `OnEnable` updates everything anyway.
  if (IsActive()) StartTask(coUpdateNextFrame());
}

FrameTask MaterialOverrideController::coUpdateNextFrame() {
  co_await NextFrame();  // a new child gets its components only after it has come
  UpdatePropertyBlock();
}

}  // namespace Velmora
