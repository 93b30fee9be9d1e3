#pragma once
#include <cstdint>
#include <functional>
#include <utility>

namespace Velmora {

/// Which thing it is, of all that ever lived in a scene: a place in the table of lives, and the turn of that
/// place.
struct LifeId {
  std::uint32_t slot = 0, turn = 0;
  constexpr bool operator==(const LifeId&) const = default;
};

/// Tells in a blink whether something of the scene still exists. A life has two ends: from the destroy call
/// on it is dying, and can be used until the frame ends; then it is gone.
class Lives {
 public:
  static LifeId Begin();
  static void Die(LifeId life);
  static void End(LifeId life);
  static bool IsAlive(LifeId life) { return turns[life.slot] == life.turn; }
  static bool IsUsable(LifeId life) { return (turns[life.slot] & ~1u) == life.turn; }

 private:
  static std::uint32_t* turns;  // even: alive; one more: dying; two more: gone
};

/// Base of what a Ref can hold: objects of the scene and their components.
class Target {
 public:
  const LifeId life;
  Target(const Target&) = delete;
  Target& operator=(const Target&) = delete;

 protected:
  Target() : life(Lives::Begin()) {}
  ~Target() { Lives::End(life); }
};

[[noreturn]] void ThrowUsedAfterItsEnd(const char* what);

/// The one way to hold or pass anything of the scene. Tests as none from the moment its target is destroyed;
/// `->` works until that frame ends and throws afterwards. Equal to every other Ref to the same target, also
/// after its end.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  /// For interfaces, whose lives stand in the component that has them.
  Ref(T* target, LifeId life) : target(target), life(life) {}
  template <class U, class = decltype(std::declval<void (&)(T*)>()(std::declval<U*>())),
            class = decltype(U::life)>
  Ref(U* target) : target(target) {
    if (target) life = target->life;
  }
  template <class U, class = decltype(std::declval<void (&)(T*)>()(std::declval<U*>()))>
  Ref(const Ref<U>& other) : target(other.target), life(other.life) {}

  explicit operator bool() const { return Lives::IsAlive(life); }
  T* operator->() const {
    if (!Lives::IsUsable(life)) ThrowUsedAfterItsEnd(__PRETTY_FUNCTION__);
    return target;
  }
  /// The same target as a U, an interface or subclass; none when it isn't one.
  template <class U>
  Ref<U> As() const {
    Ref<U> other;
    if (Lives::IsUsable(life) && (other.target = dynamic_cast<U*>(target))) other.life = life;
    return other;
  }
  LifeId Life() const { return life; }
  template <class U>
  bool operator==(const Ref<U>& other) const {
    return life == other.Life();
  }

 private:
  template <class U>
  friend class Ref;
  T* target = nullptr;
  LifeId life;
};

}  // namespace Velmora

template <class T>
struct std::hash<Velmora::Ref<T>> {
  std::size_t operator()(const Velmora::Ref<T>& ref) const {
    return std::hash<std::uint64_t>()(std::uint64_t(ref.Life().turn) << 32 | ref.Life().slot);
  }
};
