#pragma once
#include <fmt/format.h>
#include <map>
#include <stdexcept>

namespace Velmora {

/// Pairs that can be looked up from either side. Each key stands in one pair only.
/// The game doesn't use it yet.
template <class TForwardKey, class TBackwardKey>
class TwoWayMap {
 public:
  /// Throws when one of them is held already, and `Forward` and `Backward` when theirs isn't.
  void Add(const TForwardKey& forwardKey, const TBackwardKey& backwardKey) {
    if (ContainsForward(forwardKey)) Throw("Forward key '{}' already exists.", forwardKey);
    if (ContainsBackward(backwardKey)) Throw("Backward key '{}' already exists.", backwardKey);
    forwards.emplace(forwardKey, backwardKey);
    backwards.emplace(backwardKey, forwardKey);
  }
  const TBackwardKey& Forward(const TForwardKey& key) const {
    const auto found = forwards.find(key);
    if (found == forwards.end()) Throw("Forward key '{}' not found.", key);
    return found->second;
  }
  const TForwardKey& Backward(const TBackwardKey& key) const {
    const auto found = backwards.find(key);
    if (found == backwards.end()) Throw("Backward key '{}' not found.", key);
    return found->second;
  }
  bool ContainsForward(const TForwardKey& key) const { return forwards.contains(key); }
  bool ContainsBackward(const TBackwardKey& key) const { return backwards.contains(key); }
  void RemoveForward(const TForwardKey& key) { Remove(key, Forward(key)); }
  void RemoveBackward(const TBackwardKey& key) { Remove(Backward(key), key); }

  const std::map<TForwardKey, TBackwardKey>& Forwards() const { return forwards; }
  const std::map<TBackwardKey, TForwardKey>& Backwards() const { return backwards; }

 private:
  template <class Key>
  [[noreturn]] static void Throw(fmt::format_string<const Key&> message, const Key& key) {
    throw std::invalid_argument(fmt::format(message, key));
  }
  void Remove(TForwardKey forwardKey, TBackwardKey backwardKey) {
    forwards.erase(forwardKey);
    backwards.erase(backwardKey);
  }

  std::map<TForwardKey, TBackwardKey> forwards;
  std::map<TBackwardKey, TForwardKey> backwards;
};

}  // namespace Velmora
