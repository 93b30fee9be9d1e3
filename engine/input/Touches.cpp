/*
 * Turns reports about fingers, mouse and keys into a picture that holds still for one frame. Each
 * report is queued as a closure. `BeginFrame` lets the device add its own, clears what belonged to
 * the last frame, and runs the queue from the front until a closure answers false. That one and
 * those behind it wait for the next frame, so the order is kept and a new touch is seen as begun
 * before it moves or ends.
 */
#include "engine/input/Touches.h"

#include <limits>

#include "engine/draw/gpu/Gpu.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

/// A finger rests when for so long it has moved no farther.
constexpr float RESTING_SECONDS = 0.5f, RESTING_MILLIMETRES = 1.5f;
constexpr float SLIP_MILLIMETRES = 3;
/// Who zooms may lift one finger for so long.
constexpr float ZOOM_PAUSE_SECONDS = 1.5f;

bool IsResting(const Touch& touch) {
  const double now = RealTime();
  // A finger followed without end never passes the second test, as no time reaches infinity.
  return !touch.IsOver() && now >= touch.followedUntil && now - touch.restingSince >= RESTING_SECONDS;
}

}  // namespace

Touches::Touches() {
  World::Get().At(Phase::Input, [this] { BeginFrame(); });
}

void Touches::BeginFrame() {
  if (device) device(*this);
  // Before the phases are reset: a finger that ended would otherwise turn stationary and never
  // leave the list.
  std::erase_if(touches, [](const Touch& touch) { return touch.IsOver(); });
  for (Touch& touch : touches) touch.phase = TouchPhase::Stationary;
  pointer.wentDown = pointer.wentUp = false;
  wheel = 0;
  typed.clear();
  released.clear();
  while (!coming.empty() && coming.front()()) coming.pop_front();
}

int Touches::FingersTouching() const {
  return int(
      std::count_if(touches.begin(), touches.end(), [](const Touch& touch) { return !touch.IsOver(); }));
}

const Touch* Touches::Find(int finger) const {
  const auto found = std::find_if(touches.begin(), touches.end(),
                                  [finger](const Touch& touch) { return touch.finger == finger; });
  return found == touches.end() ? nullptr : &*found;
}

void Touches::Follow(int finger) {
  if (Touch* touch = Held(finger)) touch->followedUntil = std::numeric_limits<double>::infinity();
}

void Touches::FollowAll() {
  for (Touch& touch : touches) touch.followedUntil = RealTime() + ZOOM_PAUSE_SECONDS;
}

// A screen 1280 pixels high has 20 to the millimetre, so a slip may be 60 pixels long.
float Touches::Millimetre() { return The<Gpu>().Size().y / 64; }
bool Touches::IsSlip(Vector2 way) { return way.Length() <= SLIP_MILLIMETRES * Millimetre(); }

bool Touches::GiveUpRestingFingers() {
  bool areThere = false;
  for (Touch& touch : touches) {
    if (!IsResting(touch)) continue;
    touch.phase = TouchPhase::Cancelled;
    areThere = true;
  }
  return areThere;
}

void Touches::Press(Vector2 position, int finger) {
  coming.push_back([=, this] {
    // A second press of a finger that still touches is dropped. If it left in this frame, the new
    // press waits until the old touch is erased.
    if (const Touch* touch = Find(finger)) return !touch->IsOver();
    // The cancelled fingers are shown for this frame; the press is tried again in the next, when
    // they are gone.
    if (GiveUpRestingFingers()) return false;
    touches.push_back({finger, position, TouchPhase::Began, position, RealTime()});
    // The pointer stays with its finger while that is in the list. A finger given up is no longer
    // found, so the next press takes the pointer over.
    if (pointer.isDown && Find(pointer.finger)) return true;
    pointer = {
        .finger = finger, .position = position, .wentDown = true, .isDown = true, .wentUp = pointer.wentUp};
    return true;
  });
}

void Touches::Move(Vector2 position, int finger) {
  coming.push_back([=, this] {
    Touch* touch = Held(finger);
    if (touch) {
      if (touch->phase == TouchPhase::Began || touch->IsOver()) return false;
      touch->position = position;
      touch->phase = TouchPhase::Moved;
      if ((position - touch->restingPlace).Length() > RESTING_MILLIMETRES * Millimetre()) {
        touch->restingPlace = position;
        touch->restingSince = RealTime();
      }
    }
    // While the pointer is down only its own finger moves it; otherwise a mouse that merely hovers
    // does too.
    if (!pointer.isDown || finger == pointer.finger) pointer.position = position;
    return true;
  });
}

void Touches::End(int finger, TouchPhase phase) {
  coming.push_back([=, this] {
    Touch* touch = Held(finger);
    if (!touch) return true;
    if (touch->phase == TouchPhase::Began) return false;
    touch->phase = phase;
    if (pointer.isDown && finger == pointer.finger) {
      pointer.isDown = false;
      pointer.wentUp = true;
    }
    return true;
  });
}

void Touches::Forget() {
  // Reports still waiting are dropped as well.
  touches.clear();
  pointer.isDown = false;
  // Whoever followed a finger must miss it for a frame, before another comes under its number.
  coming.assign(1, [isOver = false]() mutable { return std::exchange(isOver, true); });
}

void Touches::TurnWheel(float turns) {
  coming.push_back([=, this] {
    wheel += turns;
    return true;
  });
}

void Touches::Type(std::string_view text) {
  // Copied, because the caller's characters may be gone when the queue is run.
  coming.push_back([text = std::string(text), this] {
    typed += text;
    return true;
  });
}

void Touches::ReleaseKey(Key key) {
  coming.push_back([=, this] {
    released.push_back(key);
    return true;
  });
}

bool Touches::WasReleased(Key key) const {
  return std::find(released.begin(), released.end(), key) != released.end();
}

// Several releases of the same key in one frame are taken together.
bool Touches::Take(Key key) { return std::erase(released, key) > 0; }

}  // namespace Velmora
