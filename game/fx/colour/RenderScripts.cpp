/*
 * Changes how objects are drawn: queue, layer, shader, material, blend shapes and the parts of a
 * lens flare. The simple ones apply their fields once, when they start or are enabled, so a later
 * change of a field doesn't show by itself. The blinking face and the lens flare instead work out
 * their state each frame, from the clock or from fields that an animation moves.
 */
#include "game/fx/colour/RenderScripts.h"

#include "engine/draw/meshes/MeshRenderer.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Layers.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/fx/Rhythms.h"
#include "game/fx/colour/Tint.h"

namespace Velmora {

template <>
struct FieldType<LayerOverride::ObjectLayer> : PlainField<LayerOverride::ObjectLayer> {
  // Templates give the layer as a name or a number; `LayerNames` turns either into the number kept
  // here.
  static void Read(LayerOverride::ObjectLayer& field, const Json& json, FieldContext&) {
    field.number = The<LayerNames>().Read(json);
  }
};

namespace {

constexpr double BLINK_EVERY_SECONDS = 5, BLINK_SECONDS = 0.35;
constexpr std::size_t BRIGHT_SPOTS = 2;

/// One of its three parts is full; it shows only once it is faded in.
Color AnyPaleColor() {
  // Alpha stays 0, while the parts lie between 0.5 and 1, for example 0.6, 1 and 0.8.
  Color color{0, 0, 0, 0};
  float* const parts[] = {&color.r, &color.g, &color.b};
  for (float* part : parts) *part = The<Random>().Float(0.5f, 1);
  *parts[The<Random>().Whole(3)] = 1;
  return color;
}

}  // namespace

void SetRenderQueue::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SetRenderQueue::queues>();
  table.Operations<&SetRenderQueue::SetQueue>();
}

void SetRenderQueue::OnEnable() {
  Component::OnEnable();
  SetQueue();
}

void SetRenderQueue::SetQueue() {
  const std::vector<Ref<Renderer>> renderers = Object()->All<Renderer>();
  // Pairs by index up to the shorter list: with the default single queue only the first renderer
  // changes.
  for (std::size_t i = 0; i < std::min(renderers.size(), queues.size()); ++i)
    renderers[i]->OwnMaterial()->renderQueue = queues[i];
}

void LayerOverride::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&LayerOverride::overrideLayerOnTheseObjects, &LayerOverride::layer>();
}

void LayerOverride::OnEnable() {
  Component::OnEnable();
  for (const Ref<SceneObject>& object : overrideLayerOnTheseObjects) {
    if (object) object->SetLayerBelow(layer.number);
  }
}

void ForceShader::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ForceShader::Shader>();
}

void ForceShader::Start() {
  Component::Start();
  if (const Ref<Renderer> renderer = Object()->Get<Renderer>()) renderer->OwnMaterial()->shader = Shader;
}

void ReplaceMaterial::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ReplaceMaterial::replaceWith>();
}

void ReplaceMaterial::Start() {
  Component::Start();
  // Assigned as it is, even when `replaceWith` is unset.
  if (const Ref<Renderer> renderer = Object()->Get<Renderer>()) renderer->material = replaceWith;
}

void BlinkBehavior::Update() {
  const Ref<MeshRenderer> face = Object()->Get<MeshRenderer>();
  if (!face) return;
  // Blinks begin at 5.5 s, 10.5 s and so on.
  const double time = TimeOf(Object()), sinceBlink = std::fmod(time - 0.5, BLINK_EVERY_SECONDS);
  std::vector<float>& weights = face->blendWeights;
  // Shapes 0 and 3 are written below, so there must be at least four weights.
  if (weights.size() < 4) weights.resize(4);
  // The lids close within 0.2 s, at 500 a second up to 100, and are back at 25 after 0.35 s, when
  // they snap open. Requiring more than 1 s leaves out the window at 0.5 s and the negative
  // remainders before it.
  weights[0] = time > 1 && sinceBlink < BLINK_SECONDS ? PingPong(sinceBlink * 500, 100) : 0;
  // Up to 10 in one second and back in the next.
  weights[3] = PingPong(time * 10, 10);
}

void LensFlareControl::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = LensFlareControl;
  table.Fields<&This::enableSizeScaling, &This::enableLengthScaling, &This::enableFading,
               &This::enableRandomColors, &This::size, &This::xLength, &This::yLength, &This::zLength,
               &This::fadeAmount>();
}

void LensFlareControl::OnEnable() {
  Component::OnEnable();
  // The animation will move these fields; `OnDisable` puts them back, so that each run begins
  // alike.
  valuesWhenEnabled = {size, xLength, yLength, zLength};
  // Filled only while empty: on a later enabling the children may already be scaled and moved, and
  // their places would be mistaken for the original ones.
  if (spots.empty()) {
    for (const Ref<SceneObject>& child : Object()->Children())
      spots.push_back({child, child->LocalPosition(), child->LocalScale()});
  }
  // The first two spots keep their own tint. The others get alpha 0, so they need `enableFading`
  // to be seen.
  for (std::size_t i = BRIGHT_SPOTS; enableRandomColors && i < spots.size(); ++i) {
    if (const auto renderer = spots[i].object ? spots[i].object->Get<Renderer>() : nullptr)
      Tint::Set(renderer, AnyPaleColor());
  }
}

void LensFlareControl::Update() {
  for (std::size_t i = 0; i < spots.size(); ++i) {
    const auto& [object, position, scale] = spots[i];
    if (!object) continue;
    // Size and place come from the stored originals, not from the current ones, or the factors
    // would pile up frame by frame.
    if (enableSizeScaling) object->SetLocalScale(scale * size);
    if (enableLengthScaling) object->SetLocalPosition(position * Vector3(xLength, yLength, zLength));
    if (const Ref<Renderer> renderer = object->Get<Renderer>(); renderer && enableFading) {
      // The first two spots fade twice as fast: at a `fadeAmount` of 0.5 they are full and the
      // others half. Only alpha changes, so the random colours stay.
      Tint::Set(renderer,
                Tint::Of(renderer).WithAlpha(std::min(1.f, fadeAmount * (i < BRIGHT_SPOTS ? 2 : 1))));
    }
  }
}

void LensFlareControl::OnDisable() {
  Component::OnDisable();
  std::tie(size, xLength, yLength, zLength) = valuesWhenEnabled;
}

}  // namespace Velmora
