/*
 * Keeps a checked flag that a finger lifted inside turns over, with sound and event. The calls
 * that change it end in the virtual SetChecked, where SceneObjectCheckbox shows the matching child
 * before the base class stores the flag and raises the event. Disabling ends input and leaves the
 * flag alone; enabling unchecks.
 */
#include "game/ui/buttons/CheckboxBase.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/sound/SoundClip.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void CheckboxBase::Describe(ClassTable& table) {
  GuiWidgetBase::Describe(table);
  table.Fields<&CheckboxBase::checkboxCheckedSound, &CheckboxBase::checkboxUncheckedSound,
               &CheckboxBase::isChecked>();
}

void CheckboxBase::Awake() {
  GuiWidgetBase::Awake();
  SetupDerivedCheckbox();
}

bool CheckboxBase::HandlePress() {
  const Finger finger = TrackedFinger();
  if (finger.isHeld) return false;
  // A finger lifted outside ends the press and changes nothing.
  if (finger.isInside) ToggleCheckbox();
  return true;
}

void CheckboxBase::SetChecked(bool checked, bool playSound, bool fireEvent) {
  isChecked = checked;
  if (playSound) PlaySound(checked ? checkboxCheckedSound : checkboxUncheckedSound);
  // Raised after the flag is stored, so handlers already read the new value.
  if (fireEvent) OnCheckboxModifiedEvent.Raise(this);
}

void CheckboxBase::SetCheckboxEnabled(bool enable) {
  if (!enable) return CheckboxDisabled();
  SetAcceptingInput(true);
  // Goes through the virtual SetChecked, so that a subclass also replaces its disabled look.
  SetIsChecked(false);
}

void CheckboxBase::CheckboxDisabled() { SetAcceptingInput(false); }

void SceneObjectCheckbox::Describe(ClassTable& table) {
  CheckboxBase::Describe(table);
  table.Fields<&SceneObjectCheckbox::checkboxCheckedVisual, &SceneObjectCheckbox::checkboxUncheckedVisual,
               &SceneObjectCheckbox::checkboxDisabledVisual>();
}

void SceneObjectCheckbox::SetupDerivedCheckbox() {
  // Children are looked up by name only for the fields that are still empty.
  if (!checkboxCheckedVisual) checkboxCheckedVisual = Object()->Find("checked");
  if (!checkboxUncheckedVisual) checkboxUncheckedVisual = Object()->Find("unchecked");
  if (!checkboxDisabledVisual) checkboxDisabledVisual = Object()->Find("disabled");
  // Draws the flag the checkbox starts with, silently. The disabled child is not required.
  if (checkboxCheckedVisual && checkboxUncheckedVisual) return SetIsChecked(IsChecked());
  KQLog::LogError(fmt::format(
      "Checkbox named \"{}\" is lacking a check or unchecked state and isn't going to function correctly!",
      Object()->name));
}

void SceneObjectCheckbox::SetChecked(bool checked, bool playSound, bool fireEvent) {
  // Shown before the event: a handler that disables the checkbox then has the last word on its
  // look.
  Show(checked ? checkboxCheckedVisual : checkboxUncheckedVisual);
  CheckboxBase::SetChecked(checked, playSound, fireEvent);
}

void SceneObjectCheckbox::CheckboxDisabled() {
  CheckboxBase::CheckboxDisabled();
  Show(checkboxDisabledVisual);
}

void SceneObjectCheckbox::Show(const Ref<SceneObject>& wanted) {
  for (const auto& visual : {checkboxCheckedVisual, checkboxUncheckedVisual, checkboxDisabledVisual}) {
    // Without a disabled child, disabling matches neither of the other two, and both are hidden.
    SetActive(visual, visual == wanted);
  }
}

}  // namespace Velmora
