#pragma once

namespace Velmora {

/// Lets fingers, mouse and keys of the SDL windows reach this World's `Touches` and `ScreenKeyboard`. Takes
/// only such events from SDL's queue; the window's own stay in it.
void ListenToSdlInput();
/// Throws away what has come for them and wasn't read yet.
void SkipSdlInput();

}  // namespace Velmora
