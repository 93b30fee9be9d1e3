#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// On a dialog's frame: what slides through it shows only within.
class DialogMask : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Pages, a list, whatever moves.
  Ref<SceneObject> content;
  float insetLeft = 0, insetRight = 0, insetTop = 0, insetBottom = 0;

  void LateUpdate() override;
};

}  // namespace Velmora
