#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Stretches its child "Arrow_Collection" in depth, by a value that an animation can move.
/// No template uses it yet.
class ScalingArrow : public Component {
 public:
  static void Describe(ClassTable& table);
  float scaleValue = 3;
  void Update() override;
};

/// Keeps an arrow's tip at the end of its stretched body. No template uses it yet.
class ArrowTipToBody : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<SceneObject> arrowTipAnchor;
  void Update() override;
};

}  // namespace Velmora
