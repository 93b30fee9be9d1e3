#pragma once
#include <vector>

#include "engine/draw/gpu/Gpu.h"
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// An upright rectangle in the space of an object, outside of which nothing shows.
struct ClipArea {
  Placement place;
  Rect area;

  bool Contains(Vector3 world) const;
  /// What is left of triangles: three corners each.
  std::vector<Corner> Cut(const std::vector<Corner>& triangles) const;
};

}  // namespace Velmora
