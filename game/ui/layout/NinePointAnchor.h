#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class CameraAnchor;

/// The corners, edges and the middle of the screen, for what a view hangs there.
class NinePointAnchor : public Component {
 public:
  NAMED_MEMBER_ENUM(Location, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight,
                    LowerLeft, LowerCenter, LowerRight);
  static void Describe(ClassTable& table);

  Ref<CameraAnchor> upperLeft, upperCenter, upperRight, middleLeft, middleCenter, middleRight, lowerLeft,
      lowerCenter, lowerRight;

  /// None when there is none at that place.
  Ref<SceneObject> At(Location location) const;
  /// Stays where it is on the screen.
  void SetParent(Ref<SceneObject> object, Location location) const;
  /// A copy, so far from its anchor. The path is that of a built-in template.
  Ref<SceneObject> InstantiateAndAnchorTemplate(Ref<SceneObject> source, Location location,
                                                Vector3 offset = {}) const;
  Ref<SceneObject> InstantiateAndAnchorTemplate(std::string_view path, Location location,
                                                Vector3 offset = {}) const;
};

}  // namespace Velmora
