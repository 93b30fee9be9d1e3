#pragma once
#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

class ScalingButton;

/// Carries out a configured action when its card is tapped or, where there is no card, a button on its own
/// object. It takes taps only between an activation and the next deactivation.
class OnClickDecoratorController : public DecoratorBuilder {
 public:
  static void Describe(ClassTable& table) { DecoratorBuilder::Describe(table); }
  void DecoratorActivated() override { SetListening(true); }
  void DecoratorDeactivated() override { SetListening(false); }

 private:
  void Build() override;
  void SetListening(bool listening);
  void HandleClick();
  FrameTask coHandleClick();

  Ref<ScalingButton> associatedButton;
  bool isListening = false;
};

}  // namespace Velmora
