/*
 * Works out what a renderer gives the draw queue besides its mesh: place, order, ink and shading.
 * Item uses the renderer's own colour alone unless there is a material or an override; then
 * ApplyMaterial mixes in the named values, where overrides go before the material's. Bounds are
 * also carried from local to world space here.
 */
#include "engine/draw/Renderer.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {
namespace {

constexpr float FULL_SPIN_SMEAR = 48;

// An order of 40000 becomes 32767 and stays on top, where a bare cast would wrap it to -25536.
std::int16_t Clamped(int order) { return std::int16_t(std::clamp(order, -32768, 32767)); }

Vector3 Least(Vector3 a, Vector3 b) { return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)}; }
Vector3 Greatest(Vector3 a, Vector3 b) {
  return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}
Vector3 Lengths(Vector3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

}  // namespace

void Renderer::Describe(ClassTable& table) {
  PicturePart::Describe(table);
  table.Fields<&Renderer::color, &Renderer::additive, &Renderer::oneSided, &Renderer::sortingLayer,
               &Renderer::sortingOrder, &Renderer::gradient, &Renderer::material, &Renderer::overrides>();
}

// An override counts only for a name that the material has; without a material, the names of a
// default one apply.
std::optional<Color> Renderer::MaterialColor(std::string_view name) const {
  static const Material PLAIN;
  const Color* own = (material ? *material : PLAIN).values.Find(name);
  if (!own) return {};
  const Color* over = overrides.Find(name);
  return over ? *over : *own;
}

std::optional<float> Renderer::MaterialNumber(std::string_view name) const {
  const std::optional<Color> value = MaterialColor(name);
  // A number fills all four parts, so red is enough to read it back.
  return value ? std::optional(value->r) : std::nullopt;
}

std::shared_ptr<Material> Renderer::OwnMaterial() {
  // Comparing with `own` tells whether another material was assigned since the last copy; if not,
  // the same copy is returned.
  if (!material || material != own) {
    own = material = material ? std::make_shared<Material>(*material) : std::make_shared<Material>();
  }
  return material;
}

Bounds Renderer::WorldBounds() {
  const Bounds local = LocalBounds();
  const Placement& place = Object()->World();
  // Each local axis adds its absolute share to the world axes, which gives the upright box around
  // the turned one. A box of 4 by 2 turned by 90 degrees has halves of 1 and 2, so it becomes 2 by
  // 4.
  const Vector3 half = Lengths(place.right) * (local.size.x / 2) + Lengths(place.up) * (local.size.y / 2) +
                       Lengths(place.forward) * (local.size.z / 2);
  return {place.Point(local.center), half * 2};
}

DrawItem Renderer::Item() const {
  const Ref<SceneObject> object = Object();
  DrawItem item{.mesh = nullptr, .place = &object->World(), .texture = nullptr};
  item.layer = std::uint8_t(object->layer);
  item.order = {.order = Clamped(sortingOrder), .layer = std::int8_t(sortingLayer), .group = group};
  item.oneSided = oneSided;
  // Points into this renderer, which must therefore outlive the drawing of the item.
  item.gradient = gradient ? &*gradient : nullptr;
  if (material || !overrides.values.empty()) {
    ApplyMaterial(item);
  } else if (color != Color() || additive) {
    item.ink = Ink::Of(color, additive);
  }
  return item;
}

void Renderer::ApplyMaterial(DrawItem& item) const {
  const auto value = [this](std::string_view name) { return MaterialColor(name).value_or(Color()); };
  Color all = color * value("_Color") * value("_TintColor");
  // A colour with alpha 0.8 and an "_Alpha" of 0.5 give 0.4, if the other colours are opaque.
  all.a *= value("_Alpha").r;
  item.ink = Ink::Of(all, additive || (material && material->IsAdditive()));
  // The fraction is cut off: 0.5 becomes 127.
  item.cutoff = std::uint8_t(std::clamp(value("_Cutoff").r, 0.0f, 1.0f) * 255);
  item.smear = FULL_SPIN_SMEAR * std::min(MaterialNumber("_SpinFactor").value_or(0), 1.0f);
  // Overrides alone change ink, cutoff and smear, but leave shading, texture and queue at their
  // defaults.
  if (!material) return;
  item.shading = material->ShaderShading();
  item.texture = material->texture.get();
  // 3000 is a material's default and gives 0, level with renderers that have no material; 3010
  // gives 10 and lies above them.
  item.order.queue = Clamped(material->renderQueue - 3000);
}

std::optional<Bounds> WorldBoundsBelow(Ref<SceneObject> object, Inactive inactive) {
  if (!object) return {};
  std::optional<Bounds> all;
  for (const Ref<Renderer>& renderer : object->AllBelow<Renderer>(inactive)) {
    const Bounds box = renderer->WorldBounds();
    // Begins with the first box instead of an empty one, which would stretch the result to the
    // origin. With no renderer below, the answer stays empty.
    all = all ? Bounds::Between(Least(all->Min(), box.Min()), Greatest(all->Max(), box.Max())) : box;
  }
  return all;
}

void SortingGroup::Describe(ClassTable& table) {
  PicturePart::Describe(table);
  table.Fields<&SortingGroup::sortingLayer, &SortingGroup::sortingOrder, &SortingGroup::clips,
               &SortingGroup::clip>();
}

// Drawing asks for this at each collecting, so the window follows the object as it moves.
std::optional<ClipArea> SortingGroup::Clip() const {
  return clips ? std::optional(ClipArea{Object()->World(), clip}) : std::nullopt;
}

}  // namespace Velmora
