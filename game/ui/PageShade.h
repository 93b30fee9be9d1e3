#pragma once
#include "engine/scene/Component.h"
#include "engine/tasks/CountedLock.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {

/// On what hides the page for a while: until it has gone, nothing behind it can be touched, nor hears the
/// back key.
class PageShade : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Otherwise they lie before it, and can be answered: one may have stopped the game's time, and with it
  /// what the shade belongs to.
  bool hidesDialogs = false;

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;

 private:
  CountedLock lock;
  RayLimit touchLimit;
};

}  // namespace Velmora
