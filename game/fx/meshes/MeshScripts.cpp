/*
 * Gives an object a square mesh when it starts, and switches off the renderer found at the
 * parent's path when its script wakes.
 */
#include "game/fx/meshes/MeshScripts.h"

#include "engine/draw/meshes/MeshRenderer.h"

namespace Velmora {

void PlaneScript::Start() {
  Component::Start();
  const auto square = Object()->GetOrAdd<MeshRenderer>()->mesh = std::make_shared<Mesh>();
  square->pixelsInParts = true;
  // Rows go from the bottom: parts 0 and 1 become -1 and 1.
  for (const float y : {0.f, 1.f}) {
    for (const float x : {0.f, 1.f})
      square->corners.push_back({.position = {2 * x - 1, 2 * y - 1}, .pixel = {x, y}});
  }
}

void MeshOffline::Awake() {
  Component::Awake();
  if (const Ref<MeshRenderer> above = Object()->Find<MeshRenderer>("..")) above->SetEnabled(false);
}

}  // namespace Velmora
