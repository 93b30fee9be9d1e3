#pragma once
#include <any>

#include "engine/tasks/Event.h"
#include "game/ui/GuiWidgetBase.h"

namespace Velmora {

/// Turns over when a finger is lifted from it.
class CheckboxBase : public GuiWidgetBase {
 public:
  static void Describe(ClassTable& table);

  std::shared_ptr<SoundClip> checkboxCheckedSound, checkboxUncheckedSound;
  /// The player has changed it.
  Event<Ref<CheckboxBase>> OnCheckboxModifiedEvent;
  std::any Tag;

  bool IsChecked() const { return isChecked; }
  /// Without sound and event.
  void SetIsChecked(bool checked) { SetChecked(checked, false, false); }
  void CheckCheckbox(bool playSound, bool fireEvent) { SetChecked(true, playSound, fireEvent); }
  void UncheckCheckbox(bool playSound, bool fireEvent) { SetChecked(false, playSound, fireEvent); }
  void ToggleCheckbox() { SetChecked(!isChecked, true, true); }
  /// One that is switched on again is unchecked.
  void SetCheckboxEnabled(bool enable);

  void Awake() override;

 protected:
  bool HandlePress() override;
  virtual void SetupDerivedCheckbox() {}
  virtual void SetChecked(bool checked, bool playSound, bool fireEvent);
  virtual void CheckboxDisabled();

 private:
  bool isChecked = false;
};

/// Shows one of its children "checked", "unchecked" and "disabled".
class SceneObjectCheckbox : public CheckboxBase {
 public:
  static void Describe(ClassTable& table);
  Ref<SceneObject> checkboxCheckedVisual, checkboxUncheckedVisual, checkboxDisabledVisual;

 protected:
  void SetupDerivedCheckbox() override;
  void SetChecked(bool checked, bool playSound, bool fireEvent) override;
  void CheckboxDisabled() override;

 private:
  void Show(const Ref<SceneObject>& wanted);
};

}  // namespace Velmora
