#pragma once
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Velmora {

/// What stands behind the menus: one of several rooms.
class BackgroundV2 : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Templates in "Prefabs/Transitions/Menu/".
  std::vector<std::string> backgrounds;

  /// It appears over the one before, which goes then. A background that is made later begins with it.
  void LoadBackGround(int index);

  void Awake() override;

 private:
  void Place(int index);
  FrameTask coAppear(Ref<SceneObject> old);

  Ref<SceneObject> background;
};

}  // namespace Velmora
