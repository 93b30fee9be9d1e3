#pragma once
#include "engine/scene/Component.h"
#include "engine/tasks/CountedLock.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {

/// On what hides the page for a while: until it has gone, nothing behind it can be touched, and the page
/// doesn't hear the back key. Dialogs lie before it, and can be answered.
class PageShade : public Component {
 public:
  static void Describe(ClassTable& table);

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;

 private:
  CountedLock lock;
  RayLimit touchLimit;
};

}  // namespace Velmora
