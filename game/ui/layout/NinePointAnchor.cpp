/*
 * Turns a named place on the screen into the scene object of its camera anchor and hangs objects
 * there. Each operation finds its anchor through At: SetParent moves an object that exists, while
 * InstantiateAndAnchorTemplate makes a copy, and its path form fetches the template and hands over
 * to the other.
 */
#include "game/ui/layout/NinePointAnchor.h"

#include "engine/draw/Camera.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/world/World.h"

namespace Velmora {

void NinePointAnchor::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&NinePointAnchor::upperLeft, &NinePointAnchor::upperCenter, &NinePointAnchor::upperRight,
               &NinePointAnchor::middleLeft, &NinePointAnchor::middleCenter, &NinePointAnchor::middleRight,
               &NinePointAnchor::lowerLeft, &NinePointAnchor::lowerCenter, &NinePointAnchor::lowerRight>();
}

Ref<SceneObject> NinePointAnchor::At(Location location) const {
  // The order must match that of Location, whose value is the index: MiddleCenter, the fifth name,
  // picks the fifth entry.
  const Ref<CameraAnchor> anchors[] = {upperLeft,   upperCenter, upperRight,  middleLeft, middleCenter,
                                       middleRight, lowerLeft,   lowerCenter, lowerRight};
  const std::size_t index = std::size_t(location);
  // A value outside the list and an anchor that isn't set both give an empty reference.
  return index < std::size(anchors) && anchors[index] ? anchors[index]->Object() : Ref<SceneObject>();
}

void NinePointAnchor::SetParent(Ref<SceneObject> object, Location location) const {
  // Without an anchor the object keeps its present parent.
  if (const Ref<SceneObject> anchor = At(location); anchor && object) object->SetParent(anchor);
}

Ref<SceneObject> NinePointAnchor::InstantiateAndAnchorTemplate(Ref<SceneObject> source, Location location,
                                                               Vector3 offset) const {
  return Copy(source, {.parent = At(location), .position = offset});
}

Ref<SceneObject> NinePointAnchor::InstantiateAndAnchorTemplate(std::string_view path, Location location,
                                                               Vector3 offset) const {
  return InstantiateAndAnchorTemplate(The<TemplateLibrary>().Template(path), location, offset);
}

}  // namespace Velmora
