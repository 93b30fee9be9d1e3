#pragma once
#include <algorithm>

#include "engine/scene/Scene.h"
#include "engine/world/World.h"

namespace Velmora {

/// All that the scene holds, switched off or not.
inline int CountObjects() {
  std::vector<Ref<SceneObject>> all = The<Scene>().Roots();
  for (std::size_t i = 0; i < all.size(); ++i) {
    // It has an effect more when its time has come.
    if (all[i]->name != "HourlyBonus") std::ranges::copy(all[i]->Children(), std::back_inserter(all));
  }
  return int(all.size());
}

}  // namespace Velmora
