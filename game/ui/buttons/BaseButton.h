#pragma once
#include <any>
#include <functional>
#include <string>

#include "engine/scene/SceneEvent.h"
#include "engine/value/Color.h"
#include "game/ui/GuiWidgetBase.h"

namespace Velmora {

class RichText;

/// Tells of its presses in three ways: to handlers (`ButtonPressedEvent`), by a message to an object, and by
/// the calls that its template lists in `OnPressed`. Its label is the child "Text" or "btnText".
class BaseButton : public GuiWidgetBase {
 public:
  enum class ButtonStateEnum { Down, Up, Pressed, Disabled };
  using ButtonEvent = Event<Ref<BaseButton>>;
  static void Describe(ClassTable& table);

  /// Only the last one heeds the player's switch for sounds.
  std::shared_ptr<SoundClip> buttonDownSound, buttonUpSound, buttonPressedSound;
  /// Every component of it that has an operation `messageName` is called, with `messageString` or with the
  /// button's own object.
  Ref<SceneObject> targetObject;
  std::string messageName, messageString;
  bool SendSourceObject = false;
  SceneEvent OnPressed;

  /// `AutoFire` comes in every frame in which it is held down.
  ButtonEvent ButtonPressedEvent, ButtonAutoFireEvent, ButtonDownEvent, ButtonUpEvent;
  /// Whatever its owner wants to find again when it is pressed.
  std::any Tag;
  /// When set, it is asked before every change of state.
  std::function<bool(ButtonStateEnum)> shouldAllowChangeStateCallback;

  /// What an owner gives a button in one call.
  struct ButtonDelegateTagPair {
    std::function<void(Ref<BaseButton>)> ButtonDelegate;
    std::any ButtonTag;
  };
  void ClearButtonPressedEvent() { ButtonPressedEvent.Clear(); }

  /// Tells of a press, unless it is disabled.
  void Press();
  void SetButtonEnabled(bool enable);
  bool IsEnabled() const { return curState != ButtonStateEnum::Disabled; }
  ButtonStateEnum CurrentState() const { return curState; }
  void ChangeState(ButtonStateEnum state, bool playSound, bool fireEvent);
  void SetButtonText(const std::string& text);
  void SetButtonTextColor(Color color);

  void Awake() override;
  bool UpdateWidget() override;
  void NotBeingPressed() override { inputHandled = true; }

 protected:
  bool HandlePress() override;
  /// Once, when the button wakes: the place to look at how the template drew it.
  virtual void SetupDerivedButton() {}
  // What a new state does; subclasses show it.
  virtual void ButtonPressed(bool playSound, bool fireEvent);
  virtual void ButtonUp(bool playSound, bool fireEvent);
  virtual void ButtonDown(bool playSound, bool fireEvent);
  virtual void ButtonDisabled();
  bool IsButtonAwake() const { return isButtonAwake; }
  Ref<RichText> label;

 private:
  void FireEvent();

  ButtonStateEnum curState = ButtonStateEnum::Up;
  /// This frame's touch belongs to somebody else; changes of state are no events then.
  bool inputHandled = false;
  bool isButtonAwake = false;
  /// The press under way has reached the state Down.
  bool buttonWasPressedDown = false;
};

}  // namespace Velmora
