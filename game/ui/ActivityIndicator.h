#pragma once
#include "engine/scene/Component.h"

namespace Velmora {

class RichText;

/// A small text that asks for more and more patience, from the moment it is switched on.
class ActivityIndicator : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> activityMesh;

  void OnEnable() override;
  void Update() override;

 private:
  double requestStartTime = 0;
};

}  // namespace Velmora
