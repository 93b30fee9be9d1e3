#pragma once
#include <memory>

namespace Velmora {

/// Something that several can lock at once, each for itself: it is free when the last one has let go.
///
///     CountedLock buttonsOff(buttons.locks);   // a local object of the task that needs it
class LockCount {
 public:
  bool IsLocked() const { return held.use_count() > 1; }

 private:
  friend class CountedLock;
  std::shared_ptr<const char> held = std::make_shared<const char>();
};

/// Holds a lock as long as it lives; it may outlive what it locks.
class [[nodiscard("The lock is free again at once unless it has a name")]] CountedLock {
 public:
  CountedLock() = default;
  explicit CountedLock(const LockCount& count) : held(count.held) {}
  void Release() { held.reset(); }

 private:
  std::shared_ptr<const char> held;
};

}  // namespace Velmora
