/*
 * Takes the focus when a press ends inside it, then copies the device keyboard's text every update
 * until the keyboard is done or NotBeingPressed is called. `actualText` is what was written; what
 * the text object shows is derived from it by ShowText and may be masked, shortened or the default
 * text.
 */
#include "game/ui/text/InputTextfield.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/sound/SoundClip.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

constexpr float CARET_FLASH_TIME = 0.4f;
constexpr float CARET_SPACE_OFFSET = 5;

}  // namespace

void InputTextfield::Describe(ClassTable& table) {
  GuiWidgetBase::Describe(table);
  table
      .Fields<&InputTextfield::isTextHidden, &InputTextfield::isTextClearedOnFocus, &InputTextfield::hasCaret,
              &InputTextfield::mobileKeyboardType, &InputTextfield::textfieldGainFocusSound,
              &InputTextfield::textfieldLoseFocusSound, &InputTextfield::visibleWidth>();
}

void InputTextfield::Awake() {
  GuiWidgetBase::Awake();
  textMesh = Object()->Find<RichText>("text");
  caret = Object()->Find("caret");
  backgroundFill = Object()->Find<Sprite>("fill");
  if (textMesh) {
    // The default must be read here, before ShowText writes over it.
    defaultText = textMesh->text;
    textMesh->markup = false;  // what the player writes is shown as written
  }
  ShowCaret(false);
}

bool InputTextfield::HandlePress() {
  const Finger finger = TrackedFinger();
  if (finger.isHeld) return false;
  if (finger.isInside) TextfieldGainFocus(true, true);
  return true;
}

void InputTextfield::NotBeingPressed() {
  if (hasFocus) TextfieldLoseFocus(true, true);
}

// The order matters. The focus is set before ShowText, or an empty field would show its default
// text; the clearing comes before the keyboard opens, or the old text would be handed to it and
// copied back. Listeners of the focus event still find HasFocus false.
void InputTextfield::TextfieldGainFocus(bool playSound, bool fireEvent) {
  if (playSound) PlaySound(textfieldGainFocusSound);
  if (fireEvent) TextfieldGainFocusEvent.Raise(this);
  hasFocus = true;
  caretFlashTimer = 0;
  if (isTextClearedOnFocus) SetText("");
  ShowText();
  CheckAndOpenKeyboard(actualText);
}

void InputTextfield::CheckAndOpenKeyboard(const std::string& text) {
  The<ScreenKeyboard>().Open(text, mobileKeyboardType);
}
void InputTextfield::CloseKeyboard() { The<ScreenKeyboard>().Close(); }
bool InputTextfield::IsKeyboardActive() { return The<ScreenKeyboard>().IsActive(); }

void InputTextfield::TextfieldLoseFocus(bool playSound, bool fireEvent) {
  hasFocus = false;
  ShowCaret(false);
  ShowText();
  if (playSound) PlaySound(textfieldLoseFocusSound);
  if (fireEvent) TextfieldLoseFocusEvent.Raise(this);
}

bool InputTextfield::UpdateWidget() {
  const bool isPressed = GuiWidgetBase::UpdateWidget();
  if (!hasFocus) return isPressed;
  caretFlashTimer += World::Get().clock.realStep;
  // The caret is off when the focus comes, so it first appears after 0.4 seconds and a full flash
  // takes 0.8.
  if (caretFlashTimer >= CARET_FLASH_TIME) {
    caretFlashTimer = 0;
    ToggleCaret();
  }
  const ScreenKeyboard& keyboard = The<ScreenKeyboard>();
  // The keyboard has the last word: while the field has the focus, a text set from elsewhere is
  // replaced here at the next update. The copy comes before IsDone is asked, so the final text is
  // taken too.
  SetText(keyboard.Text());
  if (keyboard.IsDone()) TextfieldLoseFocus(true, true);
  return isPressed;
}

void InputTextfield::SetText(const std::string& text) {
  // An unchanged text raises no event, which matters because UpdateWidget calls this on every
  // update with focus.
  if (text == actualText) return;
  actualText = text;
  ShowText();
  TextfieldTextModifiedEvent.Raise(this);
}

void InputTextfield::ShowText() {
  if (!textMesh) return;
  // Working in code points gives one star for a letter of several bytes, and never cuts such a
  // letter apart.
  std::u32string shown = CodePoints(actualText);
  if (isTextHidden) {
    for (char32_t& letter : shown) letter = letter == '\n' ? letter : '*';
  }
  // Letters go from the front until the rest fits, but one is always left. With a width of 100 and
  // letters 12 wide, ten of them lose two and take 96.
  while (visibleWidth > 0 && shown.size() > 1 && textMesh->SizeOf(FromCodePoints(shown)).x > visibleWidth) {
    shown.erase(0, 1);
  }
  textMesh->text = actualText.empty() && !hasFocus ? defaultText : FromCodePoints(shown);
  PositionCaret();
}

void InputTextfield::ShowCaret(bool show) { SetActive(caret, show && hasCaret); }

void InputTextfield::ToggleCaret() { ShowCaret(caret && !caret->IsActive()); }

void InputTextfield::PositionCaret() {
  if (!caret || !textMesh) return;
  // Measured with a letter behind it, since blanks at the end have no width.
  const float width = textMesh->SizeOf(textMesh->text + "i").x - textMesh->SizeOf("i").x;
  caret->SetLocalX(textMesh->Object()->LocalPosition().x + width + CARET_SPACE_OFFSET);
}

void InputTextfield::SetTextColor(Color color) {
  if (textMesh) textMesh->top = textMesh->bottom = color;
}

void InputTextfield::SetBackgroundFillColor(Color color) {
  if (backgroundFill) backgroundFill->color = color;
}

}  // namespace Velmora
