/*
 * Buttons that hold an on or off state, and a group that keeps its tabs exclusive. A press flips
 * the state through SetButtonActive, which raises the toggle event before the press goes on to the
 * base class. TabButtonGroup listens to that event and switches the other tabs off without raising
 * theirs, so this doesn't come back to it. ToggleButton shows its side by exchanging a whole set
 * of visuals, ScalingToggleButton by the fill's colours.
 */
#include "game/ui/buttons/ToggleButton.h"

#include <fmt/format.h>

#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void ToggleButton::Describe(ClassTable& table) {
  SceneObjectButton::Describe(table);
  table
      .Fields<&ToggleButton::isButtonActive, &ToggleButton::inactiveContainer, &ToggleButton::activeContainer,
              &ToggleButton::inactiveVisualStates, &ToggleButton::activeVisualStates>();
}

void ToggleButton::SetupDerivedButton() {
  // Container and visuals are references, so the loop below fills the members themselves. The
  // base's setup isn't called: it would look for "up" and "down" right below the button, while
  // here they lie below the two containers.
  const struct {
    const char *name, *message;
    Ref<SceneObject>& container;
    ButtonVisualStates& visualStates;
  } sides[] = {
      {"inactive",
       "Button \"{}\" is lacking both a down and up state for inactive state and isn't going to function "
       "correctly!",
       inactiveContainer, inactiveVisualStates},
      {"active",
       "Button named \"{}\" is lacking both a down and up state for active state and isn't going to function "
       "correctly!",
       activeContainer, activeVisualStates},
  };
  for (const auto& side : sides) {
    if (!side.container) side.container = Object()->Find(side.name);
    if (!side.container) continue;
    side.visualStates.FindBelow(side.container);
    if (!side.visualStates.CanShowPresses()) {
      return KQLog::LogError(fmt::format(fmt::runtime(side.message), Object()->name));
    }
  }
  ToggleVisual();
}

void ToggleButton::OnEnable() {
  SceneObjectButton::OnEnable();
  ToggleVisual();
}

void ToggleButton::ToggleVisual() {
  // Set before the containers are checked, so a button that has only an animator still gets its
  // flag.
  if (const Ref<Animator> animator = Object()->Get<Animator>()) animator->SetFlag("on", isButtonActive);
  if (!inactiveContainer || !activeContainer) return;
  activeContainer->SetActive(isButtonActive);
  inactiveContainer->SetActive(!isButtonActive);
  // The base class shows `visuals` on each later press, release and disabling, so copying the
  // side's set here makes those steps use it too.
  visuals = isButtonActive ? activeVisualStates : inactiveVisualStates;
  visuals.Show(CurrentState());
}

void ToggleButton::SetButtonActive(bool active, bool fireToggleEvent) {
  isButtonActive = active;
  // Runs before the event, so listeners find a TabButton already enabled or disabled to match.
  // ToggleVisual comes last and draws whatever state the hook and the listeners have left.
  OnButtonActiveChanged();
  if (fireToggleEvent) ButtonToggledEvent.Raise(this);
  ToggleVisual();
}

void ToggleButton::ButtonPressed(bool playSound, bool fireEvent) {
  SetButtonActive(!isButtonActive, true);
  SceneObjectButton::ButtonPressed(playSound, fireEvent);
}

void TabButton::Describe(ClassTable& table) { ToggleButton::Describe(table); }

void TabButtonGroup::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&TabButtonGroup::selectedButton>();
}

void TabButtonGroup::Start() {
  Component::Start();
  buttons = Object()->AllBelow<TabButton>();
  for (const Ref<TabButton>& button : buttons) {
    button->ButtonToggledEvent.Subscribe(*this, &TabButtonGroup::TabButtonToggledPressed);
  }
  if (selectedButton) SelectButton(selectedButton->Object()->name, true);
}

Ref<TabButton> TabButtonGroup::Button(std::string_view buttonName) const {
  for (const Ref<TabButton>& button : buttons) {
    // If names repeat, the first tab found wins. This also holds for `selectedButton`, which Start
    // selects by its name.
    if (button && button->Object()->name == buttonName) return button;
  }
  return {};
}

void TabButtonGroup::SelectButton(std::string_view buttonName, bool fireEvent) {
  const Ref<TabButton> selected = Button(buttonName);
  if (!selected) {
    KQLog::LogWarning(fmt::format(
        "TabButtonGroup named {}; passed a name which isn't the same as any buttons!", Object()->name));
  }
  // Goes through a copy, because SetButtonActive can run handlers, and the loop must not depend on
  // what they do to `buttons`. Only the selected tab may raise its event.
  for (const Ref<TabButton>& button : std::vector(buttons)) {
    if (button) button->SetButtonActive(button == selected, fireEvent && button == selected);
  }
}

void TabButtonGroup::TabButtonToggledPressed(Ref<ToggleButton> pressed) {
  // Only a tab that was switched on displaces the others; an event from one switched off changes
  // nothing.
  if (!pressed->isButtonActive) return;
  for (const Ref<TabButton>& button : std::vector(buttons)) {
    if (button && !(button == pressed)) button->SetButtonActive(false, false);
  }
}

void ScalingToggleButton::Describe(ClassTable& table) {
  ScalingButton::Describe(table);
  table.Fields<&ScalingToggleButton::isButtonActive, &ScalingToggleButton::defaultColorUseEnum,
               &ScalingToggleButton::activeGradientColors, &ScalingToggleButton::inActiveGradientColors>();
}

void ScalingToggleButton::SetupDerivedButton() {
  using enum ScalingToggleButtonDefaultColorEnum;
  // Has to come first, as it records the template's gradient that is read below. With
  // IgnoreDefaultColors both gradients stay as they were set.
  ScalingButton::SetupDerivedButton();
  if (defaultColorUseEnum == ActiveIsDefaultColors) {
    activeGradientColors = GetDefaultButtonFillGradientColors();
  } else if (defaultColorUseEnum == InActiveIsDefaultColors) {
    inActiveGradientColors = GetDefaultButtonFillGradientColors();
  }
  UpdateToggleButtonVisual();
}

void ScalingToggleButton::UpdateToggleButtonVisual() {
  const ColorGradient& colors = isButtonActive ? activeGradientColors : inActiveGradientColors;
  // Only the two colours are passed on; the direction stays that of the template's fill.
  SetButtonFillGradientColors(colors.start, colors.end);
}

void ScalingToggleButton::SetButtonActive(bool active, bool fireToggleEvent) {
  isButtonActive = active;
  UpdateToggleButtonVisual();
  if (fireToggleEvent) ButtonToggledEvent.Raise(this);
}

void ScalingToggleButton::ButtonPressed(bool playSound, bool fireEvent) {
  // Read before the flip: going from off to on gives false, which mutes the press.
  const bool wasActive = isButtonActive;
  SetButtonActive(!isButtonActive, true);
  // Switching on has its own sound, from what it switches on.
  ScalingButton::ButtonPressed(playSound && wasActive, fireEvent);
}

void ScalingToggleButton::ButtonUp(bool playSound, bool fireEvent) {
  ScalingButton::ButtonUp(playSound, fireEvent);
  // If the button was grey, the base has just put the template's colours back, so the side's own
  // are applied again.
  if (IsEnabled()) UpdateToggleButtonVisual();
}

}  // namespace Velmora
