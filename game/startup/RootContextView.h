#pragma once
#include "game/framework/ioc/ModularContextView.h"

namespace Velmora {

/// The application's context, in the first scene behind all that it needs there: when it wakes, the start
/// begins. The source lists its services.
class RootContextView : public ModularContextView {
 public:
  static void Describe(ClassTable& table);
  void Awake() override;
};

}  // namespace Velmora
