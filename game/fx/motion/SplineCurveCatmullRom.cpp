/*
 * Gathers the world positions of marker objects into an ordered list of points, and leaves any
 * curve between them to the caller.
 */
#include "game/fx/motion/SplineCurveCatmullRom.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {

void SplineCurveCatmullRom::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SplineCurveCatmullRom::StartNode, &SplineCurveCatmullRom::EndNode,
               &SplineCurveCatmullRom::controlPoints>();
}

std::vector<Vector3> SplineCurveCatmullRom::GetSplinePointList() const {
  std::vector<Vector3> points = GetControlPointsList();
  // An end that isn't set is left out, so the list may hold fewer points than expected, or none.
  if (StartNode) points.insert(points.begin(), StartNode->WorldPosition());
  if (EndNode) points.push_back(EndNode->WorldPosition());
  return points;
}

std::vector<Vector3> SplineCurveCatmullRom::GetControlPointsList() const {
  std::vector<Vector3> points;
  for (const Ref<SceneObject>& marker : controlPoints) {
    // Empty entries are skipped, so an index in the result needn't match one in `controlPoints`.
    if (marker) points.push_back(marker->WorldPosition());
  }
  return points;
}

}  // namespace Velmora
