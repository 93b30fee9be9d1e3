#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Keeps its object in the middle of the screen, wherever its parent goes.
class KeepAtScreenCenter : public Component {
 public:
  static void Describe(ClassTable& table);

  bool SpecifyLocalZDepth = false;
  float ZDepth = 0;

  void LateUpdate() override;
};

}  // namespace Velmora
