/*
 * Makes trees of objects that sleep, links them into the scene and wakes them. `NewObject` and
 * `Copy` go the same way: the parent is checked, the tree is made, `PutIntoScene` links it, and
 * `Wake` comes last, so that the tree has its place before it is activated. Copying takes two
 * passes over the source, joined by a `CopyMap` that records which new object or component stands
 * for which old one.
 */
#include "engine/scene/Builder.h"

#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"

namespace Velmora {

std::vector<CopyMap::Twin> CopyMap::twins;
std::uint32_t CopyMap::copies = 0;

void CopyMap::Add(const Target& original, const Target& twin) {
  const LifeId life = original.life;
  if (life.slot >= twins.size()) twins.resize(std::max<std::size_t>(life.slot + 1, 2 * twins.size()));
  // The difference in bytes leads from a place inside the original to the same place in the twin:
  // with the original at 1000 and the twin at 5000 it is 4000, so 1016 becomes 5016. The table is
  // shared by all copies, hence the copy's number and the turn in each entry.
  twins[life.slot] = {copy, life.turn, twin.life,
                      reinterpret_cast<const char*>(&twin) - reinterpret_cast<const char*>(&original)};
}

SceneObject* Builder::New(std::string_view name) {
  auto* object = new SceneObject;
  object->name = name;
  return object;
}

SceneObject* Builder::CopyOf(const SceneObject& source) {
  CopyMap copies;
  // Every twin has to be in the map before the first field is copied, since a field may refer to
  // something later in the tree.
  SceneObject* copy = CopyShape(source, copies);
  CopyFields(source, *copy, copies);
  return copy;
}

/// The objects and components, with nothing in them yet.
SceneObject* Builder::CopyShape(const SceneObject& from, CopyMap& copies) {
  SceneObject* to = New(from.name);
  copies.Add(from, *to);
  to->layer = from.layer;
  to->tag = from.tag;
  to->active = from.active;
  to->onRealTime = from.onRealTime;
  to->localPosition = from.localPosition;
  to->localRotation = from.localRotation;
  to->localAngles = from.localAngles;
  to->localScale = from.localScale;
  to->components.reserve(from.components.size());
  // Keeps the source's order, because `CopyFields` pairs components, and children too, by index.
  for (const Component* component : from.components) {
    copies.Add(*component, *to->NewComponent(*component->info));
  }
  to->children.reserve(from.children.size());
  for (const SceneObject* child : from.children) Put(*CopyShape(*child, copies), *to);
  return to;
}

void Builder::CopyFields(const SceneObject& from, SceneObject& to, const CopyMap& copies) {
  for (std::size_t i = 0; i < from.components.size(); ++i) {
    Velmora::CopyFields(from.components[i]->Class().Table(), to.components[i], from.components[i], copies);
  }
  for (std::size_t i = 0; i < from.children.size(); ++i)
    CopyFields(*from.children[i], *to.children[i], copies);
}

void Builder::Put(SceneObject& child, SceneObject& parent) {
  child.parent = &parent;
  parent.children.push_back(&child);
}

void Builder::MarkInScene(SceneObject& object) {
  object.inScene = true;
  for (SceneObject* child : object.children) MarkInScene(*child);
}

void Builder::PutIntoScene(SceneObject& object, SceneObject* parent) {
  object.parent = parent;
  The<Scene>().Siblings(object).push_back(&object);
  // Under a parent outside the scene the whole tree stays unmarked, and `Wake` won't activate it.
  if (!parent || parent->inScene) MarkInScene(object);
}

void Builder::Wake(SceneObject& object) {
  if (!Lives::IsAlive(object.life)) return;
  Scene& scene = The<Scene>();
  SceneObject* const parent = object.parent;
  if (parent && !Lives::IsAlive(parent->life)) {  // what comes to a dying object goes with it
    scene.End(object);
  } else if (object.inScene && object.active && !object.activeInScene && (!parent || parent->activeInScene)) {
    scene.Activate(object);
  }
  Scene::TellChildrenChanged(parent);
}

void Builder::Free(SceneObject* object) { Scene::Free(object); }

Ref<SceneObject> NewObject(std::string_view name, Ref<SceneObject> parent) {
  SceneObject* const above = Builder::Usable(parent);
  SceneObject* const object = Builder::New(name);
  Builder::PutIntoScene(*object, above);
  Builder::Wake(*object);
  return object;
}

Ref<SceneObject> Copy(Ref<SceneObject> source, const CopyOptions& options) {
  if (!source) return {};
  // Comes before the copy is made: when it throws because the parent is gone, no tree is left
  // over.
  SceneObject* const above = Builder::Usable(options.parent);
  SceneObject* const copy = Builder::CopyOf(*source.operator->());
  const Ref<SceneObject> answer = copy;
  copy->name += "(Clone)";
  Builder::PutIntoScene(*copy, above);
  if (options.position) copy->SetLocalPosition(*options.position);
  if (options.rotation) copy->SetLocalRotation(*options.rotation);
  // The copy is already linked into the scene here, so a callback that throws must not leave it
  // there half prepared.
  try {
    if (options.beforeAwake) options.beforeAwake(answer);
  } catch (...) {
    Destroy(answer);
    throw;
  }
  Builder::Wake(*copy);
  return answer;
}

Ref<SceneObject> CopyOnto(Ref<SceneObject> source, Ref<SceneObject> parent, std::optional<Vector3> position) {
  const Ref<SceneObject> copy = Copy(source, {.parent = parent, .position = position});
  // `Copy` has already called `Wake`, so whatever ran there still saw the layers taken from the
  // source.
  if (copy) copy->SetLayerBelow(parent->layer);
  return copy;
}

}  // namespace Velmora
