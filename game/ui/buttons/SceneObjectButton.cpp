/*
 * Shows one of up to three objects for the state that a button is in. Each change runs the
 * BaseButton step first and then reads CurrentState(), so the picture follows the state in which
 * the base ended and not the call that was made.
 */
#include "game/ui/buttons/SceneObjectButton.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void ButtonVisualStates::Describe(ClassTable& table) {
  table.Fields<&ButtonVisualStates::UpVisual, &ButtonVisualStates::DownVisual,
               &ButtonVisualStates::DisabledVisual>();
}

void ButtonVisualStates::FindBelow(Ref<SceneObject> parent) {
  // A reference that is already set wins over a child of that name.
  if (!UpVisual) UpVisual = parent->Find("up");
  if (!DownVisual) DownVisual = parent->Find("down");
  if (!DisabledVisual) DisabledVisual = parent->Find("disabled");
}

void ButtonVisualStates::Show(BaseButton::ButtonStateEnum state) const {
  using enum BaseButton::ButtonStateEnum;
  const Ref<SceneObject> wanted = state == Down ? DownVisual : state == Disabled ? DisabledVisual : UpVisual;
  if (!wanted) return;
  for (const Ref<SceneObject>& visual : {UpVisual, DownVisual, DisabledVisual}) {
    // Compares objects, not states: if one object serves as both up and disabled, it stays on for
    // either.
    SetActive(visual, visual == wanted);
  }
}

void SceneObjectButton::Describe(ClassTable& table) {
  BaseButton::Describe(table);
  table.Fields<&SceneObjectButton::visuals>();
}

void SceneObjectButton::SetupDerivedButton() {
  visuals.FindBelow(Object());
  // Either up or down is enough to pass. With neither, the error is logged and setup still goes
  // on.
  if (!visuals.CanShowPresses()) {
    KQLog::LogError(fmt::format(
        "Button named \"{}\" is lacking both a down and up state and isn't going to function correctly!",
        Object()->name));
  }
  visuals.Show(CurrentState());
}

void SceneObjectButton::ButtonUp(bool playSound, bool fireEvent) {
  BaseButton::ButtonUp(playSound, fireEvent);
  visuals.Show(CurrentState());
}

void SceneObjectButton::ButtonDown(bool playSound, bool fireEvent) {
  BaseButton::ButtonDown(playSound, fireEvent);
  visuals.Show(CurrentState());
}

void SceneObjectButton::ButtonDisabled() {
  BaseButton::ButtonDisabled();
  visuals.Show(CurrentState());
}

}  // namespace Velmora
