#include "engine/input/SdlInput.h"

#include <SDL.h>

#include "engine/input/ScreenKeyboard.h"
#include "engine/input/Touches.h"
#include "engine/world/World.h"

namespace Velmora {

namespace {

/// All that hands do, and what nobody hears: left in the queue, it would fill it.
constexpr Uint32 FIRST_EVENT = SDL_KEYDOWN, LAST_EVENT = SDL_LASTEVENT;
constexpr int MOUSE = 0;

int FingerOf(const SDL_TouchFingerEvent& event) {
  return 1 + static_cast<int>(event.fingerId & 0x3fffffff);  // 0 is the mouse
}

/// Parts of the window's width and height from its upper left corner, in pixels from the lower left one.
Vector2 Pixels(Uint32 windowId, float right, float down) {
  SDL_Window* window = SDL_GetWindowFromID(windowId);
  if (!window) return {};
  int width = 0, height = 0;
  SDL_GetWindowSizeInPixels(window, &width, &height);
  return {right * float(width), (1 - down) * float(height)};
}

Vector2 MousePixels(Uint32 windowId, int x, int y) {
  SDL_Window* window = SDL_GetWindowFromID(windowId);
  int width = 0, height = 0;
  if (window) SDL_GetWindowSize(window, &width, &height);
  if (width <= 0 || height <= 0) return {};
  return Pixels(windowId, (float(x) + 0.5f) / float(width), (float(y) + 0.5f) / float(height));
}

void ReadKey(Touches& touches, const SDL_KeyboardEvent& event) {
  const SDL_Keycode key = event.keysym.sym;
  if (event.type == SDL_KEYUP) {
    if (key == SDLK_ESCAPE || key == SDLK_AC_BACK) touches.ReleaseKey(Key::Back);
    if (key == SDLK_F11) touches.ReleaseKey(Key::F11);
    return;
  }
  if (key == SDLK_BACKSPACE) touches.Type("\b");
  if (key == SDLK_RETURN || key == SDLK_KP_ENTER) touches.Type("\r");
}

void ReadEvent(Touches& touches, const SDL_Event& event) {
  switch (event.type) {
    case SDL_FINGERDOWN:
      return touches.Press(Pixels(event.tfinger.windowID, event.tfinger.x, event.tfinger.y),
                           FingerOf(event.tfinger));
    case SDL_FINGERMOTION:
      return touches.Move(Pixels(event.tfinger.windowID, event.tfinger.x, event.tfinger.y),
                          FingerOf(event.tfinger));
    case SDL_FINGERUP:
      return touches.Release(FingerOf(event.tfinger));
    case SDL_MOUSEMOTION:
      return touches.Move(MousePixels(event.motion.windowID, event.motion.x, event.motion.y), MOUSE);
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button != SDL_BUTTON_LEFT) return;
      return touches.Press(MousePixels(event.button.windowID, event.button.x, event.button.y), MOUSE);
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) touches.Release(MOUSE);
      return;
    case SDL_MOUSEWHEEL:
      return touches.TurnWheel(event.wheel.preciseY);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return ReadKey(touches, event.key);
    case SDL_TEXTINPUT:
      return touches.Type(event.text.text);
    default:
      return;
  }
}

void ReadEvents(Touches& touches) {
  SDL_PumpEvents();
  SDL_Event event;
  while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, FIRST_EVENT, LAST_EVENT) > 0) ReadEvent(touches, event);
}

}  // namespace

void SkipSdlInput() { SDL_FlushEvents(FIRST_EVENT, LAST_EVENT); }

void ListenToSdlInput() {
  // A finger is reported as a finger only, and the mouse as the mouse.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  The<Touches>().device = ReadEvents;
  ScreenKeyboard& keyboard = The<ScreenKeyboard>();
  keyboard.show = [](KeyboardLayout) { SDL_StartTextInput(); };
  if (SDL_HasScreenKeyboardSupport()) {
    SDL_StopTextInput();  // or the phone's keyboard stands on the screen from the start
    keyboard.hide = [] { SDL_StopTextInput(); };
  }
}

}  // namespace Velmora
