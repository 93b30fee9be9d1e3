#pragma once
#include <functional>
#include <string>

#include "engine/value/NamedEnum.h"

namespace Velmora {

NAMED_ENUM(KeyboardLayout, Default, Numeric, Email);

/// The device's keyboard for one line of text. With real keys it has no picture, and what is typed arrives
/// here all the same.
class ScreenKeyboard {
 public:
  ScreenKeyboard();

  void Open(std::string text, KeyboardLayout layout = KeyboardLayout::Default);
  void Close();
  const std::string& Text() const { return text; }
  /// The player finished the text.
  bool IsDone() const { return done; }
  bool IsActive() const { return active; }

  // The device's own, if it has one to put on the screen.
  std::function<void(KeyboardLayout)> show;
  std::function<void()> hide;

 private:
  void Read();

  std::string text;
  bool done = false, active = false;
};

}  // namespace Velmora
