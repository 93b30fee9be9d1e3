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
  template <std::invocable<Arguments...> Function>
    requires(!std::same_as<Function, Callback>)
  Callback(Function function) : function(std::move(function)) {}
  template <std::invocable<Arguments...> Function>
  Callback(const TaskHost& owner, Function function)
      : function(std::move(function)), owner(owner.Life()), owned(true) {}

  explicit operator bool() const { return function != nullptr; }
  bool HasOwner() const { return owned; }
  bool IsOwnerGone() const { return owned && owner.expired(); }
  /// Does nothing when it is empty or its owner is gone.
  void operator()(Arguments... arguments) const {
    if (function && !IsOwnerGone()) function(std::forward<Arguments>(arguments)...);
  }

 private:
  std::function<void(Arguments...)> function;
  std::weak_ptr<const void> owner;
  bool owned = false;
};

}  // namespace Velmora
