#pragma once
#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value/geometry/Vector.h"

namespace Velmora {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

/// One finger on the screen, in this frame.
struct Touch {
  int finger;
  /// In pixels from the screen's lower left corner.
  Vector2 position;
  TouchPhase phase;
  /// Where and when it began.
  Vector2 start;
  double startTime;
  /// Where and since when it has been still.
  Vector2 restingPlace = start;
  double restingSince = startTime;
  /// So long somebody waits for what it does, and it isn't given up.
  double followedUntil = 0;

  bool IsOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};

/// Keys that do something besides typing.
enum class Key { Back, F11 };

/// What the player's fingers and keys do in this frame. A mouse is a finger that also moves without touching.
/// A finger that only rests on the screen, as that of a hand that holds a phone, is given up when the next
/// one comes: its touch counts as cancelled.
class Touches {
 public:
  Touches();

  /// The fingers on the screen, the first to touch it first; those that left it in this frame are still here.
  const std::vector<Touch>& All() const { return touches; }
  const Touch* Find(int finger) const;
  /// Without those that just left.
  int FingersTouching() const;
  /// From now on it counts also while it rests.
  void Follow(int finger);
  /// The same for all of them, but only for a moment: who zooms may lift one and put it down again.
  void FollowAll();
  /// So many pixels are a millimetre on a phone, whose screen is 64 mm high.
  static float Millimetre();
  /// A finger that taps moves no farther.
  static bool IsSlip(Vector2 way);

  /// The first finger while it touches; a mouse also when it doesn't.
  struct Pointer {
    int finger = 0;
    Vector2 position;
    /// One that is forgotten is no longer down, and never went up.
    bool wentDown = false, isDown = false, wentUp = false;
  };
  const Pointer& Primary() const { return pointer; }
  /// Turns of the mouse wheel, away from the player.
  float Wheel() const { return wheel; }
  /// UTF-8, with 8 for backspace and 10 or 13 for enter.
  const std::string& Typed() const { return typed; }
  bool WasReleased(Key key) const;
  /// True only once: the first who takes the key has it, nobody after sees it.
  bool Take(Key key);

  // What happens outside, in its order, seen from the next frame on. A tap that is shorter than a frame
  // begins in one and ends in the next.
  void Press(Vector2 position, int finger = 0);
  void Move(Vector2 position, int finger = 0);
  void Release(int finger = 0) { End(finger, TouchPhase::Ended); }
  void Cancel(int finger = 0) { End(finger, TouchPhase::Cancelled); }
  /// The player is elsewhere, and nobody tells when the fingers leave the screen.
  void Forget();
  void TurnWheel(float turns);
  void Type(std::string_view text);
  void ReleaseKey(Key key);
  /// Reports with the calls above, asked at the start of each frame.
  std::function<void(Touches&)> device;

 private:
  /// Answers false when it must wait for the next frame.
  using Event = std::function<bool()>;
  void BeginFrame();
  void End(int finger, TouchPhase phase);
  /// Answers whether there were any; they are gone in the next frame.
  bool GiveUpRestingFingers();
  Touch* Held(int finger) { return const_cast<Touch*>(Find(finger)); }

  std::deque<Event> coming;
  std::vector<Touch> touches;
  Pointer pointer;
  float wheel = 0;
  std::string typed;
  std::vector<Key> released;
};

}  // namespace Velmora
