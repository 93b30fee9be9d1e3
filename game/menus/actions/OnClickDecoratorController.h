#pragma once
#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

class ScalingButton;

/// Carries out a configured action when its card is tapped or, where there is no card, a button on its own
/// object. It takes taps only between an activation and the next deactivation, and only if its destination
/// was open at the activation. With the trait "LOCKABLE" its card looks locked while that is shut.
class OnClickDecoratorController : public DecoratorBuilder {
 public:
  static void Describe(ClassTable& table) { DecoratorBuilder::Describe(table); }
  bool LeadsNowhere() const override;
  void DecoratorActivated() override;
  void DecoratorDeactivated() override;

 private:
  void Build() override;
  FrameTask coPlaceLock();
  void LookAtDestination();
  void SetListening(bool listening);
  void HandleClick();
  FrameTask coHandleClick();
  /// Answers whether it is done. After a mistake in the configuration it isn't, and a card takes no more
  /// taps.
  Task<bool> coAct(OnClickDecorator click);
  FrameTask coTrackingClick(std::string url);

  Ref<ScalingButton> associatedButton;
  Ref<SceneObject> lock;
  bool isActivated = false, isListening = false;
  /// Its tracking address is being told, or has been.
  bool isTracked = false;
};

}  // namespace Velmora
