/*
 * Feeds presses, moves, releases and keys to Touches and checks what each frame shows of them.
 * Calls between two frames are collected, and Frame() runs the world and writes the touches down
 * as text. Primary() is followed alongside as the single pointer that fingers and mouse share. The
 * last test sends typed text on to the ScreenKeyboard.
 */
#include <gtest/gtest.h>

#include "engine/input/ScreenKeyboard.h"
#include "engine/input/Touches.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

struct TouchesTest : testing::Test {
  World world;
  Touches& touches = The<Touches>();

  /// What this frame shows: "1 began 10,20; 2 moved 5,5".
  std::string Frame() {
    world.Frame(0.02f);
    // Indexed by the phase's number, so the order must be that of the enum.
    const char* PHASES[] = {"began", "moved", "still", "ended", "cancelled"};
    std::string seen;
    for (const Touch& touch : touches.All()) {
      if (!seen.empty()) seen += "; ";
      seen += std::to_string(touch.finger) + " " + PHASES[static_cast<int>(touch.phase)] + " " +
              std::to_string(int(touch.position.x)) + "," + std::to_string(int(touch.position.y));
    }
    return seen;
  }
};

TEST_F(TouchesTest, ATapShorterThanAFrameBeginsInOneAndEndsInTheNext) {
  touches.Press({10, 20});
  touches.Release();
  touches.Press({30, 40});  // a double click
  touches.Release();
  // A finger shows one beginning or end in a frame; what came after it waits for the following
  // frames.
  EXPECT_EQ(Frame(), "0 began 10,20");
  EXPECT_TRUE(touches.Primary().wentDown && touches.Primary().isDown);
  EXPECT_EQ(Frame(), "0 ended 10,20");
  EXPECT_TRUE(touches.Primary().wentUp && !touches.Primary().isDown);
  EXPECT_EQ(Frame(), "0 began 30,40");
  EXPECT_EQ(Frame(), "0 ended 30,40");
  EXPECT_EQ(Frame(), "");
  EXPECT_FALSE(touches.Primary().wentUp);
}

TEST_F(TouchesTest, FingersMoveApartAndThePointerFollowsTheFirst) {
  touches.Press({1, 1}, 7);
  touches.Press({5, 5}, 8);
  EXPECT_EQ(Frame(), "7 began 1,1; 8 began 5,5");
  touches.Move({6, 6}, 8);
  // Two moves within a frame show as one, at the last place.
  touches.Move({9, 9}, 8);
  EXPECT_EQ(Frame(), "7 still 1,1; 8 moved 9,9");
  EXPECT_EQ(touches.Primary().position, Vector2(1, 1));
  touches.Cancel(7);
  EXPECT_EQ(Frame(), "7 cancelled 1,1; 8 still 9,9");
  // A cancelled finger lifts the pointer too. The finger that is left doesn't take it over, so the
  // pointer is up in the frame after.
  EXPECT_TRUE(touches.Primary().wentUp);
  EXPECT_EQ(Frame(), "8 still 9,9");
  EXPECT_FALSE(touches.Primary().isDown);
}

TEST_F(TouchesTest, AFingerThatOnlyRestsIsGivenUpForTheNextUnlessSomebodyFollowsIt) {
  for (const bool isFollowed : {false, true}) {
    touches.Press({3, 200}, 1);
    Frame();
    if (isFollowed) touches.Follow(touches.Primary().finger);
    touches.Move({5, 260}, 1);  // before it comes to rest
    // With 0.02 seconds a frame this is 0.6 seconds without a move.
    for (int i = 0; i < 30; ++i) Frame();
    touches.Press({500, 20}, 2);
    // The given-up finger is cancelled first and the new one begins a frame later, so the pointer
    // changes hands between frames. It doesn't count as lifted, unlike after Cancel().
    EXPECT_EQ(Frame(), isFollowed ? "1 still 5,260; 2 began 500,20" : "1 cancelled 5,260");
    EXPECT_FALSE(touches.Primary().wentUp);
    EXPECT_EQ(Frame(), isFollowed ? "1 still 5,260; 2 still 500,20" : "2 began 500,20");
    EXPECT_EQ(touches.Primary().wentDown, !isFollowed);
    EXPECT_EQ(touches.Primary().position, isFollowed ? Vector2(5, 260) : Vector2(500, 20));
    touches.Release(1);
    touches.Release(2);
    Frame();
    EXPECT_FALSE(touches.Primary().isDown);
    // Lets the end of the touches pass, so that the next round starts without any.
    Frame();
  }
}

TEST_F(TouchesTest, AFingerThatMovesIsNotAtRest) {
  touches.Press({3, 200}, 1);
  for (int i = 0; i < 60; ++i) {
    touches.Move({3, 200 + 2.f * i}, 1);
    Frame();
  }
  touches.Press({500, 20}, 2);
  // The last move went to 200 + 2 * 59 = 318. The finger has been still for this one frame, too
  // short to be given up.
  EXPECT_EQ(Frame(), "1 still 3,318; 2 began 500,20");
}

TEST_F(TouchesTest, AForgottenFingerIsMissedForAFrameBeforeItComesAgain) {
  touches.Press({10, 20});
  Frame();
  touches.Press({30, 40}, 1);
  // Finger 1 was pressed but not yet shown, so it is dropped and doesn't begin later. Finger 0 was
  // shown, so its new press waits until a frame has passed without it.
  touches.Forget();
  touches.Press({50, 60});
  EXPECT_EQ(Frame(), "");
  EXPECT_FALSE(touches.Primary().isDown || touches.Primary().wentUp);
  EXPECT_EQ(Frame(), "0 began 50,60");
  EXPECT_TRUE(touches.Primary().wentDown);
}

TEST_F(TouchesTest, AMouseMovesThePointerWithoutTouching) {
  touches.Move({50, 60});
  EXPECT_EQ(Frame(), "");
  EXPECT_EQ(touches.Primary().position, Vector2(50, 60));
}

TEST_F(TouchesTest, TheBackKeyIsTakenByOneReader) {
  touches.ReleaseKey(Key::Back);
  Frame();
  EXPECT_FALSE(touches.WasReleased(Key::F11));
  // Asking leaves the key for others; Take() uses it up for this frame. An untaken release is gone
  // a frame later.
  EXPECT_TRUE(touches.WasReleased(Key::Back));
  EXPECT_TRUE(touches.Take(Key::Back));
  EXPECT_FALSE(touches.Take(Key::Back) || touches.WasReleased(Key::Back));
  touches.ReleaseKey(Key::Back);
  Frame();
  Frame();
  EXPECT_FALSE(touches.WasReleased(Key::Back));
}

TEST_F(TouchesTest, TheKeyboardEditsTheTextUntilEnter) {
  ScreenKeyboard& keyboard = The<ScreenKeyboard>();
  touches.Type("lost");
  // Text typed while the keyboard is closed is used up by this frame and doesn't reach it after it
  // opens.
  Frame();
  keyboard.Open("Zoé");
  // A backspace removes a whole letter, also the é of two bytes: Zoé becomes Z, then Zra.
  touches.Type("\b\bra");
  Frame();
  EXPECT_EQ(keyboard.Text(), "Zra");
  EXPECT_TRUE(keyboard.IsActive() && !keyboard.IsDone());
  // Enter ends the editing, so what follows it in the same frame is left out.
  touches.Type("!\rmore");
  Frame();
  EXPECT_EQ(keyboard.Text(), "Zra!");
  EXPECT_TRUE(!keyboard.IsActive() && keyboard.IsDone());
}

}  // namespace
}  // namespace Velmora
