#pragma once
#include <atomic>

namespace Velmora {

/// As a member of a T, it counts how many of them the program has: for the search after leaks.
template <class T>
struct Counted {
  static inline std::atomic<int> alive = 0;

  Counted() { ++alive; }
  Counted(const Counted&) noexcept { ++alive; }
  Counted& operator=(const Counted&) noexcept { return *this; }
  ~Counted() { --alive; }
};

}  // namespace Velmora
