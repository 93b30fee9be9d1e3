#pragma once
#include "engine/input/ScreenKeyboard.h"
#include "engine/tasks/Event.h"
#include "engine/value/Color.h"
#include "game/ui/GuiWidgetBase.h"

namespace Velmora {

class RichText;
class Sprite;

/// A line that the player writes, with the device's keyboard. It tells of every change; what is a good text
/// is its owner's business. Children: "text", which begins with what shows while it is empty, "caret" and
/// "fill".
class InputTextfield : public GuiWidgetBase {
 public:
  static void Describe(ClassTable& table);

  /// Shows a "*" for every character.
  bool isTextHidden = false;
  bool isTextClearedOnFocus = true;
  bool hasCaret = true;
  KeyboardLayout mobileKeyboardType = KeyboardLayout::Default;
  std::shared_ptr<SoundClip> textfieldGainFocusSound, textfieldLoseFocusSound;
  /// How much room the text has, in units; of a longer one its end shows. 0: as much as it needs.
  float visibleWidth = 0;

  Event<Ref<InputTextfield>> TextfieldGainFocusEvent, TextfieldLoseFocusEvent, TextfieldTextModifiedEvent;

  const std::string& Text() const { return actualText; }
  void SetText(const std::string& text);
  bool HasFocus() const { return hasFocus; }
  void TextfieldGainFocus(bool playSound, bool fireEvent);
  void TextfieldLoseFocus(bool playSound, bool fireEvent);
  /// With this text in it, and the field's layout.
  void CheckAndOpenKeyboard(const std::string& text);
  static void CloseKeyboard();
  static bool IsKeyboardActive();

  void SetTextColor(Color color);
  void SetBackgroundFillColor(Color color);

  void Awake() override;
  bool UpdateWidget() override;
  /// The player has turned to something else.
  void NotBeingPressed() override;

 protected:
  bool HandlePress() override;

 private:
  void ShowText();
  void ShowCaret(bool show);
  void ToggleCaret();
  void PositionCaret();

  Ref<RichText> textMesh;
  Ref<SceneObject> caret;
  Ref<Sprite> backgroundFill;
  std::string defaultText, actualText;
  bool hasFocus = false;
  float caretFlashTimer = 0;
};

}  // namespace Velmora
