/*
 * Pushes made-up SDL events into the queue and checks what Touches makes of them after a frame.
 * The fixture opens a hidden window of 200 x 100 with SDL's dummy driver and starts listening
 * before the first event is pushed. An event then waits in SDL's queue until world.Frame() runs.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/input/SdlInput.h"
#include "engine/input/Touches.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

struct SdlInputTest : testing::Test {
  SdlInputTest() {
    // SDL chooses its driver when video starts, so the hint comes first.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    window = SDL_CreateWindow("", 0, 0, 200, 100, SDL_WINDOW_HIDDEN);
    ListenToSdlInput();
    world.Frame(0.02f);
  }
  ~SdlInputTest() override {
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
  }
  template <class Change>
  void Push(SDL_EventType type, const Change& change) {
    SDL_Event event{};
    event.type = type;
    // Key, button and text events hold the window's number at the same place of the union. Finger
    // events hold it elsewhere, so they must set it themselves in the change.
    event.key.windowID = SDL_GetWindowID(window);
    change(event);
    SDL_PushEvent(&event);
  }

  World world;
  Touches& touches = The<Touches>();
  SDL_Window* window;
};

TEST_F(SdlInputTest, MouseAndFingersTouchInPixelsFromTheLowerLeftCorner) {
  const auto button = [](SDL_Event& event) {
    event.button.button = SDL_BUTTON_LEFT, event.button.x = 50, event.button.y = 20;
  };
  Push(SDL_MOUSEBUTTONDOWN, button);
  Push(SDL_FINGERDOWN, [this](SDL_Event& event) {
    event.tfinger = {
        .type = SDL_FINGERDOWN, .fingerId = 3, .x = 0.25f, .y = 0.9f, .windowID = SDL_GetWindowID(window)};
  });
  world.Frame(0.02f);
  ASSERT_EQ(touches.All().size(), 2u);
  // The middle of the mouse's pixel counts, and y is turned round: 100 - 20.5 = 79.5. Fingers come
  // as parts of the window: 0.25 * 200 = 50 and (1 - 0.9) * 100 = 10.
  EXPECT_EQ(touches.All()[0].position, Vector2(50.5f, 79.5f));
  EXPECT_NEAR((touches.All()[1].position - Vector2(50, 10)).Length(), 0, 0.01f);
  Push(SDL_MOUSEBUTTONUP, button);
  world.Frame(0.02f);
  EXPECT_TRUE(touches.Primary().wentUp);
}

TEST_F(SdlInputTest, KeysTypeAndGoBackAndTheWindowKeepsItsEvents) {
  Push(SDL_KEYDOWN, [](SDL_Event& event) { event.key.keysym.sym = SDLK_BACKSPACE; });
  Push(SDL_TEXTINPUT, [](SDL_Event& event) { SDL_strlcpy(event.text.text, "é", sizeof event.text.text); });
  Push(SDL_KEYDOWN, [](SDL_Event& event) { event.key.keysym.sym = SDLK_RETURN; });
  Push(SDL_KEYUP, [](SDL_Event& event) { event.key.keysym.sym = SDLK_ESCAPE; });
  Push(SDL_QUIT, [](SDL_Event&) {});
  world.Frame(0.02f);
  // Keys and text stay in the order they came in, with Backspace and Return as characters.
  EXPECT_EQ(touches.Typed(), "\bé\r");
  EXPECT_TRUE(touches.Take(Key::Back));
  SDL_Event quit;
  // Listening takes the input events but leaves the wish to quit in the queue for whoever handles
  // the window.
  EXPECT_EQ(SDL_PeepEvents(&quit, 1, SDL_GETEVENT, SDL_QUIT, SDL_QUIT), 1);
}

}  // namespace
}  // namespace Velmora
