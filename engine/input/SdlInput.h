#pragma once

namespace Velmora {

/// Lets fingers, mouse and keys of the SDL windows reach this World's `Touches` and `ScreenKeyboard`. What
/// the system and the windows say stays in SDL's queue.
void ListenToSdlInput();
/// Throws away what has come for them and wasn't read yet.
void SkipSdlInput();

}  // namespace Velmora
