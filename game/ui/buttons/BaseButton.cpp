/*
 * Turns a tracked finger into button states and tells of presses. HandlePress feeds ChangeState,
 * which drops refused and repeated states and calls the virtual method of the new one; for Pressed
 * that ends in FireEvent. Press goes to FireEvent directly, without sound or change of state.
 * NotBeingPressed marks a touch as somebody else's, which mutes the events until the next
 * UpdateWidget.
 */
#include "game/ui/buttons/BaseButton.h"

#include <fmt/format.h>

#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/sound/SoundClip.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/ui/buttons/TapEffect.h"

namespace Velmora {

using enum BaseButton::ButtonStateEnum;

void BaseButton::Describe(ClassTable& table) {
  GuiWidgetBase::Describe(table);
  table.Fields<&BaseButton::buttonDownSound, &BaseButton::buttonUpSound, &BaseButton::buttonPressedSound,
               &BaseButton::targetObject, &BaseButton::messageName, &BaseButton::messageString,
               &BaseButton::SendSourceObject, &BaseButton::OnPressed>();
  table.Operations<&BaseButton::SetButtonEnabled>();
}

void BaseButton::Awake() {
  GuiWidgetBase::Awake();
  for (const std::string_view name : {"btnText", "Text"}) {
    const Ref<SceneObject> child = SceneObjectUtils::GetChildSceneObjectByName(Object(), name);
    // The first name found wins, and a label that is already set is kept.
    if (!label && child) label = child->Get<RichText>();
  }
  SetupDerivedButton();
  isButtonAwake = true;
}

bool BaseButton::UpdateWidget() {
  // Cleared before the base class does its update, so that an old mark does not mute this frame.
  inputHandled = false;
  return GuiWidgetBase::UpdateWidget();
}

bool BaseButton::HandlePress() {
  const Finger finger = TrackedFinger();
  // A finger that slides off lifts the button, but buttonWasPressedDown stays set: if it slides
  // back and lets go inside, that still counts as a press, though Down is not entered again. A new
  // press begins only while there is a single touch.
  if (!finger.isInside) {
    ChangeState(Up, true, true);
  } else if (!buttonWasPressedDown && The<Touches>().All().size() == 1) {
    ChangeState(Down, true, true);
    buttonWasPressedDown = true;
  }
  if (curState == Down) ButtonAutoFireEvent.Raise(this);
  if (finger.isHeld) return false;

  // The exchange stands first in the condition, so the flag is cleared even when the finger was
  // lifted outside.
  if (std::exchange(buttonWasPressedDown, false) && finger.isInside) {
    ChangeState(Pressed, true, true);
    // Handlers have run by now and may have hidden the button.
    if (Object()->IsActiveInScene()) ResetPressWaitTimer();
  }
  // A handler may also have disabled the button; going to Up would enable it again.
  if (curState != Disabled) ChangeState(Up, true, true);
  return true;
}

void BaseButton::ChangeState(ButtonStateEnum state, bool playSound, bool fireEvent) {
  // Asked before the test for repeats, so the callback also hears of states the button is already
  // in.
  if (shouldAllowChangeStateCallback && !shouldAllowChangeStateCallback(state)) return;
  if (state == curState) return;
  // Stored before the methods below run, so that handlers read the new state and can change it
  // again themselves.
  curState = state;
  // Only the event is muted; the state still changes and the sound still plays.
  fireEvent = fireEvent && !inputHandled;
  switch (state) {
    case Down:
      return ButtonDown(playSound, fireEvent);
    case Up:
      return ButtonUp(playSound, fireEvent);
    case Pressed:
      return ButtonPressed(playSound, fireEvent);
    case Disabled:
      return ButtonDisabled();
  }
}

void BaseButton::Press() {
  if (IsEnabled()) FireEvent();
}

void BaseButton::SetButtonEnabled(bool enable) {
  if (enable == IsEnabled()) return;
  // Input is taken away in ButtonDisabled, but ButtonUp does not give it back, so that is done
  // here.
  if (enable) SetAcceptingInput(true);
  ChangeState(enable ? Up : Disabled, false, false);
}

void BaseButton::ButtonDown(bool playSound, bool fireEvent) {
  if (playSound) PlaySound(buttonDownSound);
  if (fireEvent) ButtonDownEvent.Raise(this);
}

void BaseButton::ButtonUp(bool playSound, bool fireEvent) {
  if (playSound) PlaySound(buttonUpSound);
  if (fireEvent) ButtonUpEvent.Raise(this);
}

void BaseButton::ButtonPressed(bool playSound, bool fireEvent) {
  if (playSound) PlaySound(buttonPressedSound);
  TapEffect::GetInstance()->CreateTapEffect();
  if (fireEvent) FireEvent();
}

void BaseButton::ButtonDisabled() {
  // Drops the press under way, so that it cannot be completed once the button is enabled again.
  buttonWasPressedDown = false;
  SetAcceptingInput(false);
}

void BaseButton::FireEvent() {
  if (ButtonPressedEvent.HasSubscribers() && targetObject) {
    KQLog::LogWarning(
        "Using event delegates and target object at the same time, should avoid this, pick one or the other");
  }
  // Handlers come first, then the message, then the template's calls. The warning above stops none
  // of them.
  ButtonPressedEvent.Raise(this);
  if (targetObject) {
    Send(targetObject, messageName, SendSourceObject ? Argument(Object()) : Argument(messageString));
  }
  OnPressed.Raise();
}

void BaseButton::SetButtonText(const std::string& text) {
  if (label) {
    RichTextHelper::SetTextWithUnderlay(label, text);
  } else {
    KQLog::LogError(fmt::format(
        "Button \"{}\" has no child \"Text\" or \"btnText\" with a rich-text mesh to set a text on",
        Object()->name));
  }
}

void BaseButton::SetButtonTextColor(Color color) {
  // Both ends of the gradient get the same color, which makes the text plain.
  if (label) label->top = label->bottom = color;
}

}  // namespace Velmora
