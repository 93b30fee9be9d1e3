#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// A path that a template lays out with objects as its markers.
class SplineCurveCatmullRom : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> StartNode, EndNode;
  std::vector<Ref<SceneObject>> controlPoints;

  // In the world, in the order of the path; with its ends, and without.
  std::vector<Vector3> GetSplinePointList() const;
  std::vector<Vector3> GetControlPointsList() const;
};

}  // namespace Velmora
