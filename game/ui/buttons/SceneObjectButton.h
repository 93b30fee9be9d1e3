#pragma once
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {

/// One of these is shown, as the button's state is. Missing ones leave what was there.
struct ButtonVisualStates {
  Ref<SceneObject> UpVisual, DownVisual, DisabledVisual;

  static void Describe(ClassTable& table);
  /// Takes the children "up", "down" and "disabled" for those that aren't set.
  void FindBelow(Ref<SceneObject> parent);
  bool CanShowPresses() const { return UpVisual || DownVisual; }
  void Show(BaseButton::ButtonStateEnum state) const;
};

/// Shows another child object in each of its states.
class SceneObjectButton : public BaseButton {
 public:
  static void Describe(ClassTable& table);
  ButtonVisualStates visuals;

 protected:
  void SetupDerivedButton() override;
  void ButtonUp(bool playSound, bool fireEvent) override;
  void ButtonDown(bool playSound, bool fireEvent) override;
  void ButtonDisabled() override;
};

}  // namespace Velmora
