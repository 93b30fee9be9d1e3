#pragma once
#include <concepts>
#include <functional>
#include <memory>
#include <utility>

#include "engine/tasks/TaskHost.h"

namespace Velmora {

/// A function to be called later. One that belongs to somebody is skipped when they are gone:
/// `GetAsset(path, {*this, [this](Ref<Asset> asset) { ... }})`.
template <class... Arguments>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  template <std::invocable<Arguments...> Called>
    requires(!std::same_as<Called, Callback>)
  Callback(Called function) : function(Shared(std::move(function))) {}
  template <std::invocable<Arguments...> Called>
  Callback(const TaskHost& owner, Called function)
      : function(Shared(std::move(function))), owner(owner.Life()), owned(true) {}

  explicit operator bool() const { return function && *function; }
  bool HasOwner() const { return owned; }
  bool IsOwnerGone() const { return owned && owner.expired(); }
  /// Does nothing when it is empty or its owner is gone.
  void operator()(Arguments... arguments) const {
    if (!*this || IsOwnerGone()) return;
    const auto called = function;  // the call may put another in this one's place
    (*called)(std::forward<Arguments>(arguments)...);
  }

 private:
  using Function = std::function<void(Arguments...)>;
  static std::shared_ptr<const Function> Shared(Function function) {
    return std::make_shared<const Function>(std::move(function));
  }
  std::shared_ptr<const Function> function;
  std::weak_ptr<const void> owner;
  bool owned = false;
};

}  // namespace Velmora
