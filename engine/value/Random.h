#pragma once
#include <cstdint>
#include <utility>

namespace Velmora {

/// Random numbers. The game draws from `The<Random>()`.
class Random {
 public:
  /// Others in each run.
  Random();
  /// The same for the same seed, on every device.
  explicit Random(std::uint64_t seed) : state(seed) {}

  /// From 0 up to, but without, `count`; 0 when there is nothing to choose from.
  int Whole(int count) { return count > 0 ? int((Next() >> 32) * std::uint64_t(count) >> 32) : 0; }
  /// From `first` up to, but without, `end`.
  int Whole(int first, int end) {
    return end > first
               ? int(first + std::int64_t((Next() >> 32) * std::uint64_t(std::int64_t(end) - first) >> 32))
               : first;
  }
  /// From 0 up to, but without, 1.
  float Float() { return float(Next() >> 40) / float(1 << 24); }
  float Float(float first, float end) {
    const float number = first + (end - first) * Float();
    return number < end || end < first ? number : first;  // rounding may have reached the end
  }
  bool Chance(float probability) { return Float() < probability; }

  template <class List>
  void Shuffle(List& list) {
    for (int i = int(list.size()); i > 1; --i)
      std::swap(list[std::size_t(i - 1)], list[std::size_t(Whole(i))]);
  }

 private:
  /// The generator "splitmix64".
  std::uint64_t Next() {
    std::uint64_t z = state += 0x9E3779B97F4A7C15;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    return z ^ z >> 31;
  }

  std::uint64_t state;
};

}  // namespace Velmora
