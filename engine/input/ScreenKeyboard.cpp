/*
 * Edits one line of text with the characters that `Touches` collected in this frame. `Open` sets
 * the text to begin with, and enter ends it.
 */
#include "engine/input/ScreenKeyboard.h"

#include "engine/input/Touches.h"
#include "engine/world/World.h"

namespace Velmora {

namespace {

void RemoveLastCharacter(std::string& text) {
  while (!text.empty()) {
    // UTF-8: "é" is C3 A9. A9 is a tail and goes first, then C3, which isn't one, ends the loop.
    const bool isTail = (text.back() & 0xC0) == 0x80;  // of a character that takes several bytes
    text.pop_back();
    if (!isTail) return;
  }
}

}  // namespace

ScreenKeyboard::ScreenKeyboard() {
  The<Touches>();  // reads the keys first
  World::Get().At(Phase::Input, [this] { Read(); });
}

void ScreenKeyboard::Open(std::string newText, KeyboardLayout layout) {
  text = std::move(newText);
  done = false;
  active = true;
  if (show) show(layout);
}

void ScreenKeyboard::Close() {
  if (active && hide) hide();
  active = false;
}

void ScreenKeyboard::Read() {
  if (!active) return;
  for (const char letter : The<Touches>().Typed()) {
    if (letter == '\n' || letter == '\r') {
      done = true;
      // What was typed after enter in the same frame is dropped.
      return Close();
    }
    if (letter == '\b') {
      RemoveLastCharacter(text);
    } else {
      text += letter;
    }
  }
}

}  // namespace Velmora
