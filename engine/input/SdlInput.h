#pragma once

namespace Velmora {

/// Lets fingers, mouse and keys of the SDL windows reach this World's `Touches` and `ScreenKeyboard`, and
/// tells the scene when the player leaves the window and comes back. Takes only such events from SDL's queue.
void ListenToSdlInput();

}  // namespace Velmora
