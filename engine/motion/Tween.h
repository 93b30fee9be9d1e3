#pragma once
#include <array>
#include <cstring>
#include <functional>
#include <initializer_list>
#include <memory>
#include <span>
#include <vector>

#include "engine/motion/Ease.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/WaitList.h"
#include "engine/value/Color.h"

namespace Velmora {

class Path;
class Renderer;
struct TweenRecord;

/// One value or several on their way. It is started by the call that makes it (`MoveTo`, `ScaleTo`, `TweenTo`
/// ...), goes on by itself before the frame tasks, ends exactly on its target values, and can be awaited by a
/// frame task. It ends quietly when its target is destroyed, or when a later tween begins to move the same
/// value. Keeping the handle is only needed to steer it.
class Tween {
 public:
  Tween() = default;
  explicit Tween(std::shared_ptr<TweenRecord> record) : record(std::move(record)) {}

  /// Goes on while the game is paused; by itself where its object does (`SceneObject::onRealTime`).
  Tween OnRealTime() const;
  /// Waits so long before it begins.
  Tween After(float seconds) const;
  /// Called when it has come to its end, not when it was stopped, replaced, or lost its target.
  Tween Then(std::function<void()> whenDone) const;

  /// From now on it moves only by `Advance`.
  Tween Pause() const;
  Tween Resume() const;
  void Advance(float seconds) const;
  /// Puts it at its end, as if its time had passed.
  void Complete() const;
  /// Leaves everything as it stands.
  void Stop() const;

  bool IsRunning() const;
  /// It came to its end.
  bool IsComplete() const;
  // Awaiting it answers the same.
  bool IsOver() const { return !IsRunning(); }
  WaitList& Waiters() const;
  bool Outcome() const { return IsComplete(); }
  /// With the delay, in seconds.
  float Elapsed() const;
  float Duration() const;

 private:
  friend Tween InSequence(std::initializer_list<Tween> steps);
  friend Tween Together(std::initializer_list<Tween> tweens);
  friend Tween FadeAllTo(Ref<SceneObject> object, float alpha, float seconds, Ease ease, Inactive inactive);
  static Tween Join(std::span<const Tween> parts, bool oneAfterAnother);
  std::shared_ptr<TweenRecord> record;
};

/// One after another; each step keeps its own duration, ease, delay and callback. Each begins from where the
/// one before left the value.
Tween InSequence(std::initializer_list<Tween> steps);
/// Side by side as one tween, done when the last is.
Tween Together(std::initializer_list<Tween> tweens);

// Local position, unless the name says World. "By" is relative to where the object stands when it begins.
Tween MoveTo(Ref<SceneObject> object, Vector3 position, float seconds, Ease ease = Ease::QuadOut);
Tween MoveBy(Ref<SceneObject> object, Vector3 way, float seconds, Ease ease = Ease::QuadOut);
Tween MoveWorldTo(Ref<SceneObject> object, Vector3 position, float seconds, Ease ease = Ease::QuadOut);
Tween MoveWorldBy(Ref<SceneObject> object, Vector3 way, float seconds, Ease ease = Ease::QuadOut);
/// Along `Path::Through` these points at even speed; the first is where it starts.
Tween MoveAlong(Ref<SceneObject> object, std::vector<Vector3> points, float seconds,
                Ease ease = Ease::QuadOut);
Tween MoveWorldAlong(Ref<SceneObject> object, std::vector<Vector3> points, float seconds,
                     Ease ease = Ease::QuadOut);
Tween ScaleTo(Ref<SceneObject> object, Vector3 scale, float seconds, Ease ease = Ease::QuadOut);
Tween ScaleTo(Ref<SceneObject> object, float scale, float seconds, Ease ease = Ease::QuadOut);
Tween ScaleBy(Ref<SceneObject> object, Vector3 change, float seconds, Ease ease = Ease::QuadOut);
// Angles are plain numbers on their way: from 0 to 360 is a full turn, and so is "by" 360; from -8 to 8 is a
// small one.
Tween TurnTo(Ref<SceneObject> object, Vector3 angles, float seconds, Ease ease = Ease::QuadOut);
Tween TurnBy(Ref<SceneObject> object, Vector3 angles, float seconds, Ease ease = Ease::QuadOut);
Tween TurnWorldTo(Ref<SceneObject> object, Vector3 angles, float seconds, Ease ease = Ease::QuadOut);
Tween TurnWorldBy(Ref<SceneObject> object, Vector3 angles, float seconds, Ease ease = Ease::QuadOut);
/// The colour with which a sprite, text or other renderer is drawn, or only its alpha.
Tween ColorTo(Ref<Renderer> renderer, Color color, float seconds, Ease ease = Ease::QuadOut);
Tween FadeTo(Ref<Renderer> renderer, float alpha, float seconds, Ease ease = Ease::QuadOut);
/// All renderers on and below the object, as one tween.
Tween FadeAllTo(Ref<SceneObject> object, float alpha, float seconds, Ease ease = Ease::QuadOut,
                Inactive inactive = Inactive::Skip);

/// A value as a tween sees it: up to four numbers.
using TweenNumbers = std::array<float, 4>;
inline TweenNumbers ToNumbers(float v) { return {v}; }
inline TweenNumbers ToNumbers(Vector2 v) { return {v.x, v.y}; }
inline TweenNumbers ToNumbers(Vector3 v) { return {v.x, v.y, v.z}; }
inline TweenNumbers ToNumbers(Color v) { return {v.r, v.g, v.b, v.a}; }
template <class V>
V FromNumbers(const TweenNumbers& n) {
  if constexpr (std::is_same_v<V, float>) return n[0];
  if constexpr (std::is_same_v<V, Vector2>) return {n[0], n[1]};
  if constexpr (std::is_same_v<V, Vector3>) return {n[0], n[1], n[2]};
  if constexpr (std::is_same_v<V, Color>) return {n[0], n[1], n[2], n[3]};
}

/// Something that a tween can move.
struct TweenProperty {
  LifeId target;
  /// Tells it from the target's other properties; a colour also covers its own alpha.
  const char* place = nullptr;
  std::size_t size = 1;
  std::function<TweenNumbers()> read;
  std::function<void(const TweenNumbers&)> write;
  /// Whose time it moves by.
  Ref<SceneObject> object;
};
template <class T>
Ref<SceneObject> ObjectOf(Ref<T> target) {
  if constexpr (std::is_same_v<T, SceneObject>) return target;
  if constexpr (std::is_base_of_v<Component, T>) return target ? target->Object() : nullptr;
  return {};
}
enum class TweenWay { To, By };
Tween StartTween(TweenProperty property, TweenNumbers end, TweenWay way, float seconds, Ease ease);

/// A field of a component, or a function that answers a reference to one.
template <class T, class Field>
TweenProperty PropertyOf(Ref<T> target, Field field) {
  if (!target) return {};
  using V = std::remove_cvref_t<std::invoke_result_t<Field, T&>>;
  return {target.Life(),
          reinterpret_cast<const char*>(&std::invoke(field, *target.operator->())),
          sizeof(V),
          [=] { return ToNumbers(std::invoke(field, *target.operator->())); },
          [=](const TweenNumbers& n) { std::invoke(field, *target.operator->()) = FromNumbers<V>(n); },
          ObjectOf(target)};
}
/// What only functions reach. It has no address of its own, by which a new tween would find the one that it
/// replaces: that of the function that sets it stands in.
template <class T, class Get, class Set>
TweenProperty PropertyOf(Ref<T> target, Get get, Set set) {
  static const char otherPlace = 0;
  const char* place = &otherPlace;
  if constexpr (std::is_member_function_pointer_v<Set>) std::memcpy(&place, &set, sizeof place);
  using V = std::remove_cvref_t<std::invoke_result_t<Get, T&>>;
  return {target.Life(),
          place,
          1,
          [=] { return ToNumbers(std::invoke(get, *target.operator->())); },
          [=](const TweenNumbers& n) { std::invoke(set, *target.operator->(), FromNumbers<V>(n)); },
          ObjectOf(target)};
}

/// Any number, vector or colour of a component:
/// `TweenTo(sprite, &Sprite::size, {40, 40}, 0.3f)`,
/// `TweenTo(sprite, [](Sprite& s) -> float& { return s.color.a; }, 0, 0.3f)`.
template <class T, class Field, class V = std::remove_cvref_t<std::invoke_result_t<Field, T&>>>
Tween TweenTo(Ref<T> target, Field field, std::type_identity_t<V> end, float seconds,
              Ease ease = Ease::QuadOut) {
  return StartTween(PropertyOf(target, field), ToNumbers(end), TweenWay::To, seconds, ease);
}
template <class T, class Field, class V = std::remove_cvref_t<std::invoke_result_t<Field, T&>>>
Tween TweenBy(Ref<T> target, Field field, std::type_identity_t<V> change, float seconds,
              Ease ease = Ease::QuadOut) {
  return StartTween(PropertyOf(target, field), ToNumbers(change), TweenWay::By, seconds, ease);
}
/// The same for what only functions reach: `TweenTo(reel, &Reel::Angle, &Reel::SetAngle, 90, 0.5f)`.
template <class T, class Get, class Set, class V = std::remove_cvref_t<std::invoke_result_t<Get, T&>>,
          class = std::invoke_result_t<Set, T&, V>>
Tween TweenTo(Ref<T> target, Get get, Set set, std::type_identity_t<V> end, float seconds,
              Ease ease = Ease::QuadOut) {
  return StartTween(PropertyOf(target, get, set), ToNumbers(end), TweenWay::To, seconds, ease);
}

}  // namespace Velmora
