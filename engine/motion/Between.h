#pragma once

namespace Velmora {

/// A value that is drawn anew each time, from one to another. In templates one value, or `{"low": 1, "high": 2}`.
template <class T>
struct Between {
  T low{}, high{};

  Between() = default;
  Between(T always) : low(always), high(always) {}
  Between(T low, T high) : low(low), high(high) {}
};

}  // namespace Velmora
