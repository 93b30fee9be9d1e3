#pragma once
#include <cstdint>
#include <fmt/format.h>
#include <vector>

#include "game/framework/KQLog.h"

namespace Velmora {

/// 32 flags, by their numbers. The game doesn't use it yet.
struct BitMask {
  static constexpr int SIZE = 32;
  std::uint32_t bitmask = 0;

  BitMask() = default;
  /// These are set, up to the first number that is too high.
  explicit BitMask(const std::vector<int>& bits) {
    for (const int bit : bits) {
      if (bit >= SIZE) {
        KQLog::LogError(fmt::format("Misuse of the BitMask constructor!! Element is {}", bit));
        return;
      }
      SetBit(bit);
    }
  }
  /// Those are set whose lists hold something.
  template <class T>
  explicit BitMask(const std::vector<std::vector<T>>& lists) {
    for (int i = 0; i < SIZE && i < std::ssize(lists); ++i) {
      if (!lists[i].empty()) SetBit(i);
    }
  }

  bool IsSet(int bit) const { return bitmask >> (unsigned(bit) % SIZE) & 1; }
  std::uint32_t SetBit(int bit) { return bitmask |= 1u << (unsigned(bit) % SIZE); }
  /// "101"
  std::string ToString() const { return fmt::format("{:b}", bitmask); }
};

}  // namespace Velmora
